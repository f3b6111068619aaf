/*
 * Brings assets by path from the program's own content or from one bundle file, which is loaded on
 * demand and kept. In the bundle loader a request becomes a list of full paths, tried in turn
 * until one gives an asset. Before each try the file's time is compared with that of the loaded
 * bundle, and a replaced file is loaded anew. The asynchronous way waits for the bundle and then
 * ends in the synchronous one, so both share these checks. The loading coroutines keep their
 * loader alive by shared_from_this, so loaders must be owned by a shared_ptr.
 */
#include "assets/asset_loaders.h"

#include <algorithm>

#include "assets/bundles/asset_bundle_atlas_compression.h"
#include "assets/bundles/asset_bundle_recompression.h"
#include "assets/files/ext_files.h"
#include "common/settings.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/error.h"

namespace game {
namespace {

// FileExtensions gives the extensions in the order in which they are tried.
std::vector<std::string_view> FileExtensions(AssetType type, const std::string& asset) {
  switch (type) {
    case AssetType::Layout: return {".prefab"};
    case AssetType::TileSet: return {".asset"};
    case AssetType::Material: return {".mat"};
    case AssetType::AnimationClip: return {".fbx", ".anim"};
    case AssetType::SpriteAtlas: break;
  }
  // Bundles can't give an atlas by a relative path: it must be asked for by Filename or Full, or
  // this throws.
  throw Error(Format("Failed to get possible asset file extensions for type {0} (asset: {1}) - {2}",
                     {NameOf(type), asset, "it is known by its name only"}));
}

// A wrong mode is only logged; the load goes on with the path as it is.
void CheckMode(const std::string& path, AssetLoading::AssetPathMode mode) {
  if (mode == AssetLoading::AssetPathMode::Relative) return;
  Log::Error(Format(
      "Bad path path {0} or mode {1} You can only load assets from resources by their relative path without extension",
      {path, mode == AssetLoading::AssetPathMode::Full ? "Full" : "Filename"}));
}

}  // namespace

// "ui/shop" is looked for as "_Delivery/ui/shop" first, and as "ui/shop" only when that gives
// nothing.
Asset AssetLoading::ResourcesLoader::LoadSync(const std::string& path, AssetType type, AssetPathMode mode) {
  CheckMode(path, mode);
  Asset asset = Load(PrefixedPath(path), type);
  return asset ? asset : Load(path, type);
}

Task<Asset> AssetLoading::ResourcesLoader::LoadAsync(std::string path, AssetType type, AssetPathMode mode) {
  const auto self = shared_from_this();
  CheckMode(path, mode);
  co_await NextFrame{};  // the frame that asked is drawn first
  Asset asset = self->Load(self->PrefixedPath(path), type);
  co_return asset ? asset : self->Load(path, type);
}

std::string AssetLoading::ResourcesLoader::PrefixedPath(const std::string& path) const {
  return path.starts_with(folder_prefix) ? path : folder_prefix + path;
}

// An atlas that wasn't found isn't remembered, so a later request looks for it again.
Asset AssetLoading::ResourcesLoader::Load(const std::string& path, AssetType type) {
  if (type != AssetType::SpriteAtlas) return LoadFromContent(path, type);
  const auto known = atlases.find(path);
  if (known != atlases.end()) return known->second;
  Asset atlas = LoadFromContent(path, type);
  if (atlas) atlases[path] = atlas;
  return atlas;
}

Asset AssetLoading::AssetBundleLoader::LoadSync(const std::string& path, AssetType type, AssetPathMode mode) {
  for (const std::string& full_path : FullPaths(path, type, mode))
    if (Asset asset = LoadSyncByFullPath(full_path, type)) return asset;
  return nullptr;
}

Task<Asset> AssetLoading::AssetBundleLoader::LoadAsync(std::string path, AssetType type, AssetPathMode mode) {
  const auto self = shared_from_this();  // a new configuration brings new loaders
  const std::vector<std::string> full_paths = self->FullPaths(path, type, mode);
  for (const std::string& full_path : full_paths)
    if (Asset asset = co_await self->LoadAsyncByFullPath(full_path, type)) co_return asset;
  co_return nullptr;
}

// Full is taken as it is, Filename goes through the atlas table, and Relative gives one path for
// each extension: an animation clip is tried as .fbx and then as .anim.
std::vector<std::string> AssetLoading::AssetBundleLoader::FullPaths(const std::string& path, AssetType type,
                                                                    AssetPathMode mode) const {
  if (mode == AssetPathMode::Full) return {path};
  if (mode == AssetPathMode::Filename) return {FilenameToFullPath(path, type)};
  std::vector<std::string> paths;
  for (const std::string_view extension : FileExtensions(type, path)) paths.push_back(AssetFullPath(path, extension));
  return paths;
}

// The file's time is checked first, since that may drop the bundle, which is then loaded again.
// The notice is for a missing bundle only; what a loaded one answers is returned as it is.
Asset AssetLoading::AssetBundleLoader::LoadSyncByFullPath(const std::string& full_path, AssetType type) {
  ValidateBundleFileMtime();
  if (!bundle) LoadAssetBundleSync();
  if (bundle) return bundle->LoadAsset(full_path, type);
  NotifyMissingAssetBundle(full_path, type);
  return nullptr;
}

// LoadAssetBundleSync takes a bundle at once that is still being loaded.
void AssetLoading::AssetBundleLoader::LoadAssetBundleSync() {
  // A finished request isn't used again, as its bundle may have been unloaded since; the file is
  // then loaded afresh.
  const bool is_loading = async_bundle_loading_request && !async_bundle_loading_request->IsDone();
  bundle = is_loading ? async_bundle_loading_request->Bundle() : AssetBundle::LoadFromFile(GetBundlePath());
}

Task<Asset> AssetLoading::AssetBundleLoader::LoadAsyncByFullPath(std::string full_path, AssetType type) {
  const auto self = shared_from_this();
  self->ValidateBundleFileMtime();
  if (!self->bundle) co_await self->EnsureBundleAsync();
  // The load is tried once more after the missing bundle was dealt with. For atlases
  // ResolveMissingAssetBundle answers false at once, so they end with null here.
  if (!self->bundle && co_await self->ResolveMissingAssetBundle(full_path, type)) co_await self->EnsureBundleAsync();
  if (!self->bundle) co_return nullptr;
  co_await NextFrame{};  // the frame that asked is drawn first; meanwhile a newer file may take the bundle's place
  try {
    co_return self->LoadSyncByFullPath(full_path, type);
  } catch (const Error& failure) {
    Log::Error(Format("Error loading asset '{0}': {1}", {full_path, failure.what()}));
  }
  co_return nullptr;
}

// EnsureBundleAsync lets all who need the bundle meanwhile wait for the same load.
Task<void> AssetLoading::AssetBundleLoader::EnsureBundleAsync() {
  const auto self = shared_from_this();
  if (self->bundle) co_return;
  if (!self->async_bundle_loading_request || self->async_bundle_loading_request->IsDone()) {
    const std::string path = self->GetBundlePath();
    if (self->rule.recompress_into != EnumAssetBundleCompression::Undefined)
      Log::Info("Loading bundle " + self->rule.asset_bundle + " from " + path);
    self->async_bundle_loading_request = AssetBundle::LoadFromFileAsync(path);
  }
  // The request is held locally, since a newer one may take the member's place while this one is
  // awaited.
  const auto request = self->async_bundle_loading_request;
  const auto is_done = [request] { return request->IsDone(); };
  co_await Until{is_done};
  if (!self->bundle) self->bundle = request->Bundle();
  if (!self->bundle) self->bundle = self->FindBundleInAlreadyLoaded();
}

// FindBundleInAlreadyLoaded finds a bundle that was loaded for the loader of an earlier configuration.
AssetBundle* AssetLoading::AssetBundleLoader::FindBundleInAlreadyLoaded() const {
  // The stem drops the folder and the last extension, so "shop.bundle" is looked for as "shop".
  return AssetBundle::FindLoaded(std::filesystem::path(bundle_file_name()).stem().string());
}

// With bundle set to null the next request loads it again. UnloadBundle passes true for
// unload_assets, while a replaced file is dropped with false.
void AssetLoading::AssetBundleLoader::UnloadBundleEx(bool unload_assets) {
  if (bundle) bundle->Unload(unload_assets);
  bundle = nullptr;
}

Task<bool> AssetLoading::AssetBundleLoader::OptimizeAssetBundle() {
  const std::string path = bundle_file_path();
  if (AssetBundleRecompression::GetRecompressedPath(path)) co_return true;
  co_return co_await AssetBundleRecompression::RecompressBundle(path, rule.recompress_into);
}

// A recompressed copy is taken only when the setting is on and the rule names a compression. An
// error in looking for it is reported, and the path from ExtFiles is used instead.
std::string AssetLoading::AssetBundleLoader::GetBundlePath() const {
  const std::string path = bundle_file_path();
  if (Settings::GAME_RECOMPRESS_ASSET_BUNDLES && rule.recompress_into != EnumAssetBundleCompression::Undefined) {
    try {
      if (const auto recompressed = AssetBundleRecompression::GetRecompressedPath(path)) return *recompressed;
    } catch (const std::exception& failure) {
      Log::ErrorRemote(Format("Error getting recompressed path for '{0}': {1}", {bundle_file_name(), failure.what()}))
          .Forget();
    }
  }
  return ExtFiles::GetFilePath(path);
}

void AssetLoading::AssetBundleLoader::ValidateBundleFileMtime() {
  if (!bundle) bundle = FindBundleInAlreadyLoaded();
  if (!bundle) return;
  std::error_code error;
  // This form of last_write_time doesn't throw: when the time can't be read, the loaded bundle
  // stays. A differing time counts as replaced even if it is older.
  const auto written = std::filesystem::last_write_time(GetBundlePath(), error);
  if (error || written == bundle->WrittenAt()) return;
  Log::Info("Asset bundle " + bundle_file_name() + " overwritten while loaded, unloading!");
  UnloadBundleEx(false);
}

// Paths are grouped by file name without extension, so "a/icons.x" and "b/icons.x" both stand
// under "icons", in the order given.
void AssetLoading::AssetBundleLoader::InitLateBoundAtlases(const std::vector<std::string>& atlas_full_paths) {
  late_bound_atlases.clear();
  for (const std::string& path : atlas_full_paths)
    late_bound_atlases[std::filesystem::path(path).stem().string()].push_back(path);
}

// Each list was made by its first push_back, so front() is valid. With compression variants the
// path must start with this variant's root; if none does, the result is empty rather than another
// variant's atlas.
std::string AssetLoading::AssetBundleLoader::FindAtlasFullPath(const std::string& atlas_name) const {
  const auto found = late_bound_atlases.find(atlas_name);
  if (found == late_bound_atlases.end()) return {};
  if (!has_compression_variants) return found->second.front();
  const std::string root = TC_VARIANTS_ATLASES_ROOT + GetCompressionVariant();
  const auto path = std::ranges::find_if(found->second, [&](const std::string& one) { return one.starts_with(root); });
  return path == found->second.end() ? std::string() : *path;
}

std::string AssetLoading::AssetBundleLoader::FilenameToFullPath(const std::string& filename, AssetType type) const {
  const std::string full_path = type == AssetType::SpriteAtlas ? FindAtlasFullPath(filename) : std::string();
  return full_path.empty() ? filename : full_path;
}

std::string AssetLoading::AssetBundleLoader::GetCompressionVariant() const {
  return has_compression_variants ? AssetBundleAtlasCompression::GetCompressionVariant(rule) : std::string();
}

std::string AssetLoading::AssetBundleLoader::ToString() const {
  return "AssetBundleLoader: " + bundle_file_name() + " (" + bundle_file_path() + ")";
}

// Atlases come again by themselves, so nobody is told of those.
void AssetLoading::AssetBundleLoader::NotifyMissingAssetBundle(const std::string& asset_path, AssetType asset_type) {
  if (asset_type != AssetType::SpriteAtlas)
    loading.OnMissingAssetBundleDetectedInSyncCall(asset_path, rule.asset_bundle);
}

// The flag is shared with the callback, so it lives as long as either side needs it. True says
// that loading may be tried again, not that the bundle is there.
Task<bool> AssetLoading::AssetBundleLoader::ResolveMissingAssetBundle(std::string asset_path, AssetType asset_type) {
  if (asset_type == AssetType::SpriteAtlas) co_return false;
  const auto may_proceed = std::make_shared<bool>(false);
  loading.ResolveMissingAssetBundle(asset_path, rule.asset_bundle, [may_proceed] { *may_proceed = true; });
  const auto proceeds = [may_proceed] { return *may_proceed; };
  co_await Until{proceeds};
  co_return true;
}

}  // namespace game
