/*
 * Reads packages from files, keeps the loaded bundles in one static list and makes their assets on
 * demand. The direct and the asynchronous load both end in Add, which alone enters a bundle in the
 * list. A Request's is_done settles whether the worker's package or a direct read delivers the
 * bundle. The list owns the bundles, so the plain pointers given out hold until Unload.
 */
#include "assets/bundles/asset_bundle.h"

#include <algorithm>
#include <filesystem>

#include "assets/asset_loading.h"
#include "engine/base/error.h"

namespace game {
namespace {

// FileKind says how the content spells the files of a bundle.
struct FileKind {
  AssetType type;
  std::string_view asset_extension, folder, extension;
};
// The rows are tried from first to last and the first file present wins, so an atlas description
// goes before a picture, and .svg before .png. Every path ends with an empty extension, so those
// rows take it unchanged.
constexpr FileKind FILE_KINDS[] = {
    {AssetType::Layout, ".prefab", "layouts/", ".json"},  {AssetType::SpriteAtlas, ".spriteatlas", "atlases/", ".json"},
    {AssetType::SpriteAtlas, "", "art/", ".svg"},         {AssetType::SpriteAtlas, "", "art/", ".png"},
    {AssetType::TileSet, ".asset", "art/", ".svg"},       {AssetType::TileSet, ".asset", "art/", ".png"},
    {AssetType::Material, ".mat", "materials/", ".json"}, {AssetType::AnimationClip, ".anim", "animations/", ".json"},
};

// ContentPath is the path by which the content knows the asset, for those that the package holds.
std::string ContentPath(const Package& package, std::string_view full_path, AssetType type) {
  const std::string atlases = AssetLoading::ATLASES_ROOT + "/";
  // The roots are removed in this order, so a path that begins with the first and goes on with the
  // second loses both.
  for (const std::string_view root : {std::string_view(AssetLoading::BUNDLED_ASSETS_ROOT), std::string_view(atlases)})
    if (full_path.starts_with(root)) full_path.remove_prefix(root.size());
  for (const FileKind& kind : FILE_KINDS) {
    if (kind.type != type) continue;
    std::string_view path = full_path;
    if (path.ends_with(kind.asset_extension))
      path.remove_suffix(kind.asset_extension.size());
    else if (type != AssetType::SpriteAtlas)
      continue;  // an atlas may be asked for by its bare name
    // As a Layout, ui/shop.prefab is looked up as layouts/ui/shop.json, and ui/shop is returned.
    if (package.Has(std::string(kind.folder) + std::string(path) + std::string(kind.extension)))
      return std::string(path);
  }
  return {};
}

// Drops the folder and the last extension only: packs/shop.en.bundle becomes shop.en.
std::string NameOfFile(const std::string& file) {
  return std::filesystem::path(file).stem().string();
}

}  // namespace

std::vector<std::shared_ptr<AssetBundle>>& AssetBundle::Loaded() {
  static auto& bundles =
      *new std::vector<std::shared_ptr<AssetBundle>>;  // as long as the program, like the caches of content
  return bundles;
}

AssetBundle* AssetBundle::FindLoaded(std::string_view name) {
  const auto found =
      std::ranges::find(Loaded(), name, [](const auto& bundle) -> std::string_view { return bundle->Name(); });
  return found == Loaded().end() ? nullptr : found->get();
}

AssetBundle* AssetBundle::LoadFromFile(const std::string& file) {
  return Add(file, Package::Read(file));
}

AssetBundle* AssetBundle::Add(const std::string& file, std::unique_ptr<Package> package) {
  // Names are compared without folders, so files of one name in two folders can't be loaded
  // together. A refused package is never opened.
  if (!package || FindLoaded(NameOfFile(file))) return nullptr;
  auto bundle = std::make_shared<AssetBundle>();
  bundle->name = NameOfFile(file);
  bundle->package_ = std::move(package);
  bundle->package_->Open();
  Loaded().push_back(bundle);
  return bundle.get();
}

std::shared_ptr<AssetBundle::Request> AssetBundle::LoadFromFileAsync(const std::string& file) {
  auto request = std::make_shared<Request>(file);
  // The running task shares the request, so the caller may drop it.
  Run(request).Forget();
  return request;
}

Task<void> AssetBundle::Run(std::shared_ptr<Request> request) {
  auto read = [file = request->file_] { return Package::Read(file); };
  auto package = co_await OnWorker(read);
  co_await NextFrame{};             // never within the call that asks, however quick the worker was
  // Bundle() may have loaded the file during the wait; the package read here is then dropped.
  if (request->is_done) co_return;  // somebody could not wait
  request->bundle = Add(request->file_, std::move(package));
  request->is_done = true;
}

AssetBundle* AssetBundle::Request::Bundle() {
  // The flag is set before the load, which makes Run stop when it resumes. A failure is remembered
  // too: later calls give none without reading again.
  if (!std::exchange(is_done, true)) bundle = LoadFromFile(file_);
  return bundle.Get();
}

Asset AssetBundle::LoadAsset(const std::string& full_path, AssetType type) {
  const auto known = assets.find({full_path, type});
  if (known != assets.end()) return known->second;
  const std::string path = ContentPath(*package_, full_path, type);
  if (path.empty()) return nullptr;
  // The key is the path as it was asked for, so an atlas asked for by bare name and with its
  // extension has two entries. A path that isn't found is not stored and is looked up again next
  // time.
  return assets[{full_path, type}] = LoadFromContent(path, type);
}

void AssetBundle::Unload(bool unload_assets) {
  package_->Close(unload_assets);
  // Holds the assets for the rest of the program, since the bundle's own map goes with it.
  static auto& left_behind = *new std::vector<Asset>;
  if (!unload_assets)
    for (const auto& [path, asset] : assets) left_behind.push_back(asset);
  // Comes last: the list holds the bundle, so this can destroy the object whose method is running.
  std::erase_if(Loaded(), [this](const auto& bundle) { return bundle.get() == this; });
}

}  // namespace game
