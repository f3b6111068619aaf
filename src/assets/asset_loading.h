// AssetLoading decides which loader serves an asset: that of the bundle which holds it, or that of the assets which
// come with the program. It loads bundles when something of them is first asked for, and unloads those that nobody
// needs.
//
// Atlases may come late: one whose bundle isn't here yet, or whose room is still locked, is asked for again when that
// changes.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "assets/asset.h"
#include "assets/asset_loading_performance.h"
#include "assets/bundles/sprite_atlas.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"

namespace game {

struct ConfAssetBundleRule;
struct ConfAssetBundles;

class AssetLoading {
 public:
  // AssetPathMode says what a path is: below the content and without extension, as in the bundle, or the bare name of
  // an atlas.
  enum class AssetPathMode { Relative, Full, Filename };
  enum class BundleUsage { Undefined, InUse, Unused };
  enum class DeferReason { AssetBundleUnavailable, PostponedByGameplayCondition };
  enum class AssetFilterStatus { ShouldLoad, ShouldDeferLoading };
  enum class AtlasLateBindingApproach { Async, Sync };
  using BundleUsageHeuristic = std::function<BundleUsage(const ConfAssetBundleRule& bundle_conf)>;
  using AtlasLateBindingFilter = std::function<AssetFilterStatus(const std::string& atlas_name)>;
  using Action = std::function<void()>;
  using AssetCb = std::function<void(const Asset& asset)>;
  using AtlasCb = std::function<void(SpriteAtlas& atlas)>;

  class ILoader;
  class ResourcesLoader;
  class AssetBundleLoader;

  inline static const std::string BUNDLED_ASSETS_ROOT = "Assets/_Delivery/";
  inline static const std::string ATLASES_ROOT = "Assets/art/_atlases";
  inline static const std::string TC_VARIANTS_ATLASES_ROOT = ATLASES_ROOT + "/_on_demand/";

  AssetLoading();
  ~AssetLoading();

  // Assets that no bundle holds come with the program, and so do all before Configure. It throws when the list of what
  // the bundles hold can't be read or doesn't fit the rules; what does fit counts all the same. Loaded bundles stay
  // loaded.
  void Configure(const ConfAssetBundles& conf);
  void Reset();
  bool IsConfigured() const { return !bundle_name2loader.empty(); }

  // Assets, by path below the content, without extension
  Asset LoadAsset(const std::string& path, AssetType type);
  Task<Asset> LoadAssetAsync(std::string path, AssetType type);
  ILoader& ResolveLoader(const std::string& path, AssetType type) const;
  bool IsFromResources(const std::string& path, AssetType type) const;

  // Bundles
  bool AssetBundleIsLoaded(const ConfAssetBundleRule& rule) const;
  std::string GetCompressionVariant(const ConfAssetBundleRule& rule) const;  // empty for none
  void RegisterBundleUsageHeuristic(BundleUsageHeuristic heuristic);
  bool AssetBundleIsInUse(const ConfAssetBundleRule& bundle_conf) const;  // unless one says that it is not
  void UnloadUnusedBundles();
  // OptimizeAssetBundle makes copies that load faster, of the bundles whose rules ask for it. A failure is logged and
  // does no harm.
  Task<void> OptimizeAssetBundle(std::string bundle_name);
  Task<void> OptimizeAssetBundles();

  void ResolveMissingAssetBundle(const std::string& asset_path, const std::string& bundle_name, const Action& proceed);

  // A load waits until the listener calls proceed, then it tries once more.
  Event<const std::string& /*asset_path*/, const std::string& /*bundle_name*/, const Action& /*proceed*/>
      OnMissingAssetBundleDetected;
  // A synchronous load can't wait and has failed.
  Event<const std::string& /*asset_path*/, const std::string& /*bundle_name*/> OnMissingAssetBundleDetectedInSyncCall;

  // Atlases that come late. Of several who wait for one the latest is called.
  void RequestLateBindingAtlas(std::string atlas_name, AtlasCb completion_cb);
  void RegisterAtlasLateBindingFilter(AtlasLateBindingFilter filter);
  void LoadDeferred(std::string path, AssetType type, AssetPathMode mode, AssetCb on_complete);
  void NotifyAssetBundlesRefreshed();
  void NotifyGameplayAssetRequirementsChanged();
  bool DeferredRequestProcessingIsInProgress() const { return deferred_request_processing; }

  Event<const std::string& /*atlas_name*/, const SpriteAtlas&> OnAtlasBound;
  AtlasLateBindingApproach preferred_atlas_late_binding_approach = AtlasLateBindingApproach::Async;

  // Atlases loaded ahead of their use
  Task<std::int32_t> PreloadAtlas(std::string atlas_name);  // 1 if this call has loaded it
  SpriteAtlas* PreloadAtlasSync(const std::string& atlas_name);
  SpriteAtlas* AtlasPreloadCacheCheck(const std::string& atlas_name);  // none if it isn't there or is gone
  void AtlasPreloadCacheStore(const std::string& atlas_name, SpriteAtlas* atlas);
  void AtlasPreloadCacheRemove(const std::string& atlas_name) { preloaded_atlases_cache.erase(atlas_name); }
  Task<SpriteAtlas*> AtlasPreloadCacheRetrieve(std::string atlas_name);  // waits for one that is being loaded

  // Names of files, as the external files know them
  static std::string AssetFullPath(std::string_view path, std::string_view extension);
  static std::string GetPlatformPrefix() { return "standalone"; }
  static std::string FileFullName(std::string_view rel_path);
  static std::string SysFileFullName(std::string_view file_name);
  static std::string BundleFileName(std::string_view short_name, std::string_view compression_variant);
  static std::string BundleFullName(std::string_view short_name, std::string_view compression_variant);
  static std::string MAPPING_REPORT_FILE() { return SysFileFullName("asset_bundle_mapping.bytes"); }

 private:
  struct DeferredRequest {
    DeferReason reason;
    std::string path;
    AssetType type;
    AssetPathMode mode;
    AssetCb OnComplete;
  };
  using ShouldPostpone = std::function<bool(const std::string& path, AssetType type)>;

  void FillBundleLoaderMapping();
  static Task<void> OptimizeAssetBundle(std::shared_ptr<AssetBundleLoader> loader);
  AssetBundleLoader* FindLoader(const ConfAssetBundleRule& rule) const;

  Task<void> BindLate(std::string atlas_name, AtlasCb completion_cb);
  Task<void> LoadOrDefer(std::shared_ptr<DeferredRequest> request);
  Task<Asset> LoadImmediate(std::string path, AssetType type, AssetPathMode mode);
  void Defer(DeferReason reason, std::shared_ptr<DeferredRequest> request);
  bool ShouldDeferAssetRequestDueToGameplayConditions(const std::string& path, AssetType type) const;
  Task<void> ProcessDeferredAssetRequests(DeferReason deferred_for_reason, ShouldPostpone should_postpone);
  void OnDeferredAtlasRequestComplete(const Asset& asset);
  void CompleteAtlasRequest(const std::string& atlas_name, SpriteAtlas& atlas, const AtlasCb& completion_cb);

  std::vector<BundleUsageHeuristic> bundle_usage_heuristics;
  std::vector<AtlasLateBindingFilter> atlas_late_binding_filters;
  std::map<std::string, Ref<SpriteAtlas>> preloaded_atlases_cache;  // by name as asked for
  std::shared_ptr<ResourcesLoader> resources_loader;
  std::map<std::string, std::shared_ptr<AssetBundleLoader>> bundle_name2loader;
  // The loaders go by path below the content, without extension. A layout and its picture often have the same, and may
  // lie apart.
  std::unordered_map<std::string, std::shared_ptr<AssetBundleLoader>> asset_name2loader;
  std::unordered_map<std::string, std::shared_ptr<AssetBundleLoader>> picture_name2loader;  // and atlases by their name
  std::vector<std::shared_ptr<DeferredRequest>> deferred_requests;                          // as they came
  bool deferred_request_processing = false;
  std::map<std::string, AtlasCb> atlas_pending_late_binding_callbacks;
  std::set<std::string> atlases_pending_preload;
};

}  // namespace game
