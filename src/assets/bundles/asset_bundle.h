// AssetBundle is a file of assets that comes to the device by itself, a package of content. While it is loaded its
// assets are there, each made when it is first asked for.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/content/content.h"

namespace game {

class AssetBundle final : public Object {
 public:
  // Request is a load that runs beside the frames. Asking for the bundle earlier ends it at once.
  class Request {
   public:
    explicit Request(std::string file) : file_(std::move(file)) {}
    bool IsDone() const { return is_done; }
    AssetBundle* Bundle();  // none if the file is absent or broken

   private:
    friend class AssetBundle;
    std::string file_;
    Ref<AssetBundle> bundle;
    bool is_done = false;
  };

  // LoadFromFile gives none if the file is absent or broken, or a bundle of its name is loaded already.
  static AssetBundle* LoadFromFile(const std::string& file);
  static std::shared_ptr<Request> LoadFromFileAsync(const std::string& file);
  static AssetBundle* FindLoaded(std::string_view name);

  const std::string& Name() const { return name; }  // its file's, without extension
  std::filesystem::file_time_type WrittenAt() const { return package_->WrittenAt(); }
  // LoadAsset takes the full path, "Assets/_Delivery/ui/shop.prefab"; it gives none if the bundle holds no such asset
  // of this type.
  Asset LoadAsset(const std::string& full_path, AssetType type);
  // The bundle is gone after Unload; what was made of it goes along or stays for those who have it.
  void Unload(bool unload_assets);

 private:
  static std::vector<std::shared_ptr<AssetBundle>>& Loaded();
  static AssetBundle* Add(const std::string& file, std::unique_ptr<Package> package);
  static Task<void> Run(std::shared_ptr<Request> request);

  std::string name;
  std::unique_ptr<Package> package_;
  std::map<std::pair<std::string, AssetType>, Asset> assets;  // by full path
};

}  // namespace game
