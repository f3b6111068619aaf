/*
 * Routes each asset request to a loader by looking its path up in maps that Configure fills from
 * the bundle rules and the mapping file; a path that is in none goes to the loader for built-in
 * resources. Before Configure and after Reset the maps are empty, so everything resolves to
 * resources. Heuristics registered after Configure decide which bundles are unloaded, and
 * recompression takes the bundles one after another. The static functions at the end compose the
 * file names.
 */
#include "assets/asset_loading.h"

#include "assets/asset_loaders.h"
#include "assets/files/ext_files.h"
#include "common/settings.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/busy.h"
#include "engine/base/error.h"
#include "engine/content/content.h"
#include "records/content/dependencies.h"

namespace game {

AssetLoading::AssetLoading() : resources_loader(std::make_shared<ResourcesLoader>()) {}
AssetLoading::~AssetLoading() = default;

// Drops the registered heuristics and late binding filters as well, so they have to be registered
// again after each call. Preloaded atlases stay, unlike in Reset.
void AssetLoading::Configure(const ConfAssetBundles& conf) {
  bundle_name2loader.clear();
  asset_name2loader.clear();
  picture_name2loader.clear();
  bundle_usage_heuristics.clear();
  atlas_late_binding_filters.clear();
  for (const ConfAssetBundleRule& rule : conf.bundle_rules)
    bundle_name2loader[rule.asset_bundle] = std::make_shared<AssetBundleLoader>(*this, rule);
  // False means that waiting for a bundle would not help: no bundle holds the picture, or the one
  // that does is already loaded.
  request_absent_picture = [this](const std::string& path) {
    const auto found = picture_name2loader.find(path);
    if (found == picture_name2loader.end() || found->second->IsBundleLoaded()) return false;
    RequestLateBindingAtlas(path, [](SpriteAtlas&) {});  // it is shown as soon as its bundle is open
    return true;
  };
  request_absent_layout = [this](const std::string& path) {
    return !IsFromResources(path, AssetType::Layout) && LoadAsset(path, AssetType::Layout);
  };
  // Comes last because it may throw; by then the loaders and both callbacks are in place.
  FillBundleLoaderMapping();
}

void AssetLoading::FillBundleLoaderMapping() {
  if (Settings::ASSET_BUNDLES_SKIP_MAPPING_GEN)
    throw Error(
        "Asset bundle mapping required for client builds. Rebuild with ASSET_BUNDLES_SKIP_MAPPING_GEN set to 0");
  ConfAssetsByBundleDistribution mapping;
  std::string problem, its_bundle;
  try {
    mapping = ExtFiles::LoadMetaStruct<ConfAssetsByBundleDistribution>(MAPPING_REPORT_FILE());
  } catch (const std::exception& failure) {
    problem = failure.what();
  }
  // Entries without a rule are skipped instead of ending the loop, so the fitting ones are mapped
  // before the error is thrown. If there are several, the error names the last. If reading failed,
  // mapping is empty and nothing runs here.
  for (const ConfAssetsByBundle& entry : mapping.bundles) {
    const auto found = bundle_name2loader.find(entry.bundle);
    if (found == bundle_name2loader.end()) {
      problem = "there is no rule for this bundle";
      its_bundle = entry.bundle;
      continue;
    }
    const auto& loader = found->second;
    loader->InitLateBoundAtlases(entry.atlases);
    loader->has_compression_variants = entry.has_compression_variants;
    for (const std::string& asset : entry.assets) asset_name2loader[asset] = loader;
    for (const std::string& atlas : entry.atlas_filenames) picture_name2loader[atlas] = loader;
  }
  if (!problem.empty())
    throw Error(Format("Failed to read asset bundle mapping file {0}: {1}, (current bundle: '{2}')",
                       {MAPPING_REPORT_FILE(), problem, its_bundle}));
}

void AssetLoading::Reset() {
  request_absent_picture = request_absent_layout = nullptr;
  bundle_name2loader.clear();
  asset_name2loader.clear();
  picture_name2loader.clear();
  bundle_usage_heuristics.clear();
  atlas_late_binding_filters.clear();
  preloaded_atlases_cache.clear();
}

Asset AssetLoading::LoadAsset(const std::string& path, AssetType type) {
  return ResolveLoader(path, type).LoadSync(path, type, AssetPathMode::Relative);
}

Task<Asset> AssetLoading::LoadAssetAsync(std::string path, AssetType type) {
  return ResolveLoader(path, type).LoadAsync(path, type, AssetPathMode::Relative);
}

// The type picks the map, as a layout and a picture may share a path. If fair/flag is listed only
// as a picture, SpriteAtlas gets its bundle's loader and Layout gets resources_loader. The
// reference doesn't keep the loader alive.
AssetLoading::ILoader& AssetLoading::ResolveLoader(const std::string& path, AssetType type) const {
  const bool is_picture = type == AssetType::SpriteAtlas || type == AssetType::TileSet;
  const auto& loaders = is_picture ? picture_name2loader : asset_name2loader;
  const auto found = loaders.find(path);
  if (found == loaders.end()) return *resources_loader;
  return *found->second;
}

// True also for a path that exists nowhere, as only the maps are consulted.
bool AssetLoading::IsFromResources(const std::string& path, AssetType type) const {
  return &ResolveLoader(path, type) == resources_loader.get();
}

AssetLoading::AssetBundleLoader* AssetLoading::FindLoader(const ConfAssetBundleRule& rule) const {
  const auto found = bundle_name2loader.find(rule.asset_bundle);
  return found == bundle_name2loader.end() ? nullptr : found->second.get();
}

bool AssetLoading::AssetBundleIsLoaded(const ConfAssetBundleRule& rule) const {
  const AssetBundleLoader* loader = FindLoader(rule);
  return loader && loader->IsBundleLoaded();
}

std::string AssetLoading::GetCompressionVariant(const ConfAssetBundleRule& rule) const {
  const AssetBundleLoader* loader = FindLoader(rule);
  return loader ? loader->GetCompressionVariant() : std::string();
}

void AssetLoading::RegisterBundleUsageHeuristic(BundleUsageHeuristic heuristic) {
  bundle_usage_heuristics.push_back(std::move(heuristic));
}

// One Unused is enough to release a bundle. Undefined counts like InUse, and without heuristics
// every bundle is in use.
bool AssetLoading::AssetBundleIsInUse(const ConfAssetBundleRule& bundle_conf) const {
  for (const BundleUsageHeuristic& heuristic : bundle_usage_heuristics)
    if (heuristic(bundle_conf) == BundleUsage::Unused) return false;
  return true;
}

void AssetLoading::UnloadUnusedBundles() {
  for (const auto& [name, loader] : bundle_name2loader)
    if (!AssetBundleIsInUse(loader->rule)) loader->UnloadBundle();
  // Has to follow the unloading: an entry tests false once its atlas has gone with its bundle.
  std::erase_if(preloaded_atlases_cache, [](const auto& cached) {
    if (cached.second) return false;
    Log::Info("Removing unloaded atlas from preload cache: " + cached.first);
    return true;
  });
}

Task<void> AssetLoading::OptimizeAssetBundles() {
  std::vector<std::string> names;  // a restart meanwhile brings other loaders
  for (const auto& [name, loader] : bundle_name2loader) names.push_back(name);
  for (const std::string& name : names) co_await OptimizeAssetBundle(name);
}

Task<void> AssetLoading::OptimizeAssetBundle(std::string bundle_name) {
  const auto found = bundle_name2loader.find(bundle_name);
  if (!Settings::GAME_RECOMPRESS_ASSET_BUNDLES || found == bundle_name2loader.end()) co_return;
  auto optimizing = OptimizeAssetBundle(found->second);  // ends by itself, and leaves no half-made file
  co_await optimizing.ToItsEnd();
}

// Takes the shared_ptr by value, so the loader outlives a Configure or Reset that empties the maps
// while the recompression is suspended.
Task<void> AssetLoading::OptimizeAssetBundle(std::shared_ptr<AssetBundleLoader> loader) {
  if (loader->rule.recompress_into == EnumAssetBundleCompression::Undefined || loader->is_being_optimized) co_return;
  const Busy optimizing(loader->is_being_optimized);
  const std::string name = loader->rule.asset_bundle;
  try {
    co_await loader->OptimizeAssetBundle();
  } catch (const std::exception& failure) {
    // Not thrown on, so OptimizeAssetBundles goes on with the next bundle.
    Log::Error("Recompress bundle '" + name + "' failed: " + failure.what());
  }
}

// Without a listener proceed runs at once, so the load that waits for it isn't stuck; with
// listeners it is up to them to call it.
void AssetLoading::ResolveMissingAssetBundle(const std::string& asset_path, const std::string& bundle_name,
                                             const Action& proceed) {
  if (OnMissingAssetBundleDetected.HasListeners())
    OnMissingAssetBundleDetected(asset_path, bundle_name, proceed);
  else
    proceed();
}

std::string AssetLoading::AssetFullPath(std::string_view path, std::string_view extension) {
  return BUNDLED_ASSETS_ROOT + std::string(path) + std::string(extension);
}

std::string AssetLoading::FileFullName(std::string_view rel_path) {
  return "bundles/" + GetPlatformPrefix() + "/" + std::string(rel_path);
}

std::string AssetLoading::SysFileFullName(std::string_view file_name) {
  return FileFullName("sys_info/" + std::string(file_name));
}

// The underscore belongs to the variant: fair with default gives fair_default.engine3d, circus
// without one gives circus.engine3d. BundleFullName puts bundles/standalone/ in front.
std::string AssetLoading::BundleFileName(std::string_view short_name, std::string_view compression_variant) {
  std::string name(short_name);
  if (!compression_variant.empty()) name += "_" + std::string(compression_variant);
  return name + ".engine3d";
}

std::string AssetLoading::BundleFullName(std::string_view short_name, std::string_view compression_variant) {
  return FileFullName(BundleFileName(short_name, compression_variant));
}

}  // namespace game
