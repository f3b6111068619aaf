// The loaders among which AssetLoading chooses: one for the assets that come with the program, and one for each bundle.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "assets/asset_loading.h"
#include "assets/bundles/asset_bundle.h"
#include "records/content/bundles.h"

namespace game {

class AssetLoading::ILoader {
 public:
  virtual ~ILoader() = default;
  // LoadSync and LoadAsync give none where there is no such asset.
  virtual Asset LoadSync(const std::string& path, AssetType type, AssetPathMode mode) = 0;
  virtual Task<Asset> LoadAsync(std::string path, AssetType type, AssetPathMode mode) = 0;
};

class AssetLoading::ResourcesLoader final : public ILoader, public std::enable_shared_from_this<ResourcesLoader> {
 public:
  Asset LoadSync(const std::string& path, AssetType type, AssetPathMode mode) override;
  Task<Asset> LoadAsync(std::string path, AssetType type, AssetPathMode mode) override;
  std::string PrefixedPath(const std::string& path) const;

 private:
  Asset Load(const std::string& path, AssetType type);

  std::string folder_prefix = "_Delivery/";
  std::map<std::string, Asset> atlases;  // those that use them only borrow them
};

// AssetBundleLoader loads its bundle with the first asset that is asked for and keeps it. When the bundle's file was
// replaced meanwhile, the next request takes the new one.
class AssetLoading::AssetBundleLoader final : public ILoader, public std::enable_shared_from_this<AssetBundleLoader> {
 public:
  AssetBundleLoader(AssetLoading& loading, const ConfAssetBundleRule& rule) : rule(rule), loading(loading) {}

  Asset LoadSync(const std::string& path, AssetType type, AssetPathMode mode) override;
  Task<Asset> LoadAsync(std::string path, AssetType type, AssetPathMode mode) override;

  bool IsBundleLoaded() const { return bool(bundle); }
  void UnloadBundle() { UnloadBundleEx(true); }
  void UnloadBundleEx(bool unload_assets);
  Task<bool> OptimizeAssetBundle();  // whether it has a copy that loads faster

  void InitLateBoundAtlases(const std::vector<std::string>& atlas_full_paths);
  std::string FindAtlasFullPath(const std::string& atlas_name) const;  // empty for none
  std::string FilenameToFullPath(const std::string& filename, AssetType type) const;

  std::string GetCompressionVariant() const;  // empty for none
  std::string bundle_file_name() const { return BundleFileName(rule.asset_bundle, GetCompressionVariant()); }
  std::string bundle_file_path() const { return BundleFullName(rule.asset_bundle, GetCompressionVariant()); }
  std::string GetBundlePath() const;
  std::string ToString() const;

  const ConfAssetBundleRule& rule;        // of the configuration
  bool has_compression_variants = false;  // then its file and its atlases exist once for each
  bool is_being_optimized = false;        // two at once would write the same files

 private:
  std::vector<std::string> FullPaths(const std::string& path, AssetType type,
                                     AssetPathMode mode) const;  // as they are tried
  Asset LoadSyncByFullPath(const std::string& full_path, AssetType type);
  Task<Asset> LoadAsyncByFullPath(std::string full_path, AssetType type);
  void LoadAssetBundleSync();
  Task<void> EnsureBundleAsync();
  AssetBundle* FindBundleInAlreadyLoaded() const;
  void ValidateBundleFileMtime();
  void NotifyMissingAssetBundle(const std::string& asset_path, AssetType asset_type);
  Task<bool> ResolveMissingAssetBundle(std::string asset_path, AssetType asset_type);

  AssetLoading& loading;
  std::map<std::string, std::vector<std::string>> late_bound_atlases;  // full paths by name
  Ref<AssetBundle> bundle;
  std::shared_ptr<AssetBundle::Request> async_bundle_loading_request;
};

}  // namespace game
