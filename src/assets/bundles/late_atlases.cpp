// The part of AssetLoading that brings atlases late or ahead of their use.

#include <algorithm>

#include "assets/asset_loaders.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/busy.h"
#include "engine/base/error.h"

namespace game {

// Returns at once; the atlas arrives later through the callback. Both arguments are taken by value
// since the coroutine outlives this call.
void AssetLoading::RequestLateBindingAtlas(std::string atlas_name, AtlasCb completion_cb) {
  BindLate(std::move(atlas_name), std::move(completion_cb)).Forget();
}

// Waits for a running preload of the same atlas before anything else, so that the atlas isn't
// loaded twice. Only when the cache has nothing does it register the callback and start a load.
Task<void> AssetLoading::BindLate(std::string atlas_name, AtlasCb completion_cb) {
  if (SpriteAtlas* preloaded = co_await AtlasPreloadCacheRetrieve(atlas_name)) {
    CompleteAtlasRequest(atlas_name, *preloaded, completion_cb);
    co_return;
  }
  // While a request for the atlas is pending, another one replaces its callback and starts no
  // second load. Two requests in a row for one name therefore make one load, and the second
  // callback gets the atlas.
  const auto [pending, is_first] = atlas_pending_late_binding_callbacks.insert_or_assign(atlas_name, completion_cb);
  if (!is_first) co_return;
  Log::Info("Requested atlas via late binding: " + atlas_name);
  LoadDeferred(atlas_name, AssetType::SpriteAtlas, AssetPathMode::Filename,
               [this](const Asset& asset) { OnDeferredAtlasRequestComplete(asset); });
}

void AssetLoading::RegisterAtlasLateBindingFilter(AtlasLateBindingFilter filter) {
  atlas_late_binding_filters.push_back(std::move(filter));
}

// The reason given here is only a first value; Defer sets the real one if the request has to wait.
// The request is shared because both the running coroutine and the list of deferred requests hold
// it.
void AssetLoading::LoadDeferred(std::string path, AssetType type, AssetPathMode mode, AssetCb on_complete) {
  LoadOrDefer(std::make_shared<DeferredRequest>(DeferredRequest{DeferReason::AssetBundleUnavailable, std::move(path),
                                                                type, mode, std::move(on_complete)}))
      .Forget();
}

Task<void> AssetLoading::LoadOrDefer(std::shared_ptr<DeferredRequest> request) {
  // The filters are asked before the load, so a postponed atlas costs no loading.
  if (ShouldDeferAssetRequestDueToGameplayConditions(request->path, request->type)) {
    Defer(DeferReason::PostponedByGameplayCondition, request);
    co_return;
  }
  const Asset asset = co_await LoadImmediate(request->path, request->type, request->mode);
  if (asset)
    request->OnComplete(asset);
  else
    Defer(DeferReason::AssetBundleUnavailable, request);
}

// One filter that says to defer is enough. Assets of other types are never held back, and the
// filters aren't even asked about them.
bool AssetLoading::ShouldDeferAssetRequestDueToGameplayConditions(const std::string& path, AssetType type) const {
  return type == AssetType::SpriteAtlas && std::ranges::any_of(atlas_late_binding_filters, [&](const auto& filter) {
           return filter(path) == AssetFilterStatus::ShouldDeferLoading;
         });
}

// In the Sync approach the load is finished before the coroutine goes on; otherwise it is awaited.
// An empty asset is a normal answer, which callers must check.
Task<Asset> AssetLoading::LoadImmediate(std::string path, AssetType type, AssetPathMode mode) {
  ILoader& loader = ResolveLoader(path, type);
  if (preferred_atlas_late_binding_approach == AtlasLateBindingApproach::Sync)
    co_return loader.LoadSync(path, type, mode);
  co_return co_await loader.LoadAsync(path, type, mode);
}

void AssetLoading::Defer(DeferReason reason, std::shared_ptr<DeferredRequest> request) {
  Log::Info(Format(
      "Deferred request {0} ({1}) has NO result ready immediately - scheduling until later ({2})",
      {request->path, NameOf(request->type),
       reason == DeferReason::AssetBundleUnavailable ? "AssetBundleUnavailable" : "PostponedByGameplayCondition"}));
  // The reason decides which notification picks the request up again: refreshed bundles or changed
  // gameplay requirements.
  request->reason = reason;
  deferred_requests.push_back(std::move(request));
}

// Runs as the completion of the request that BindLate made. The pending callback is looked up by
// the atlas's own name, not by the requested path, so it is found only where the two are the same.
void AssetLoading::OnDeferredAtlasRequestComplete(const Asset& asset) {
  const auto atlas = std::dynamic_pointer_cast<SpriteAtlas>(asset);
  if (!atlas) throw Error("Failed to load late binding atlas");
  const std::string& name = atlas->Name();
  // The entry is taken out before the callback runs, so a callback that asks for the same atlas
  // again counts as a first request and starts a new load. Without an entry an empty callback
  // stands in, and OnAtlasBound is still called.
  const auto pending = atlas_pending_late_binding_callbacks.extract(name);
  if (!pending)
    Log::Error(Format("CompleteAtlasRequest '{0}' -> '{1}' called but no pending callbacks found!", {name, name}));
  CompleteAtlasRequest(name, *atlas, pending ? pending.mapped() : AtlasCb([](SpriteAtlas&) {}));
}

void AssetLoading::CompleteAtlasRequest(const std::string& atlas_name, SpriteAtlas& atlas,
                                        const AtlasCb& completion_cb) {
  // Exceptions stop here, so a callback that throws doesn't make the deferred request run again.
  // It does keep OnAtlasBound from being called.
  try {
    completion_cb(atlas);
    OnAtlasBound(atlas_name, atlas);
  } catch (const std::exception& failure) {
    Log::Error("Error completing atlas request: " + std::string(failure.what()));
  }
}

// Passes no test for postponing, so the filters have no say in this run.
void AssetLoading::NotifyAssetBundlesRefreshed() {
  ProcessDeferredAssetRequests(DeferReason::AssetBundleUnavailable, {}).Forget();
}

// The filters are asked anew for each request; those they still hold back stay in the list.
void AssetLoading::NotifyGameplayAssetRequirementsChanged() {
  ProcessDeferredAssetRequests(DeferReason::PostponedByGameplayCondition, [this](const std::string& path,
                                                                                 AssetType type) {
    return ShouldDeferAssetRequestDueToGameplayConditions(path, type);
  }).Forget();
}

// ProcessDeferredAssetRequests makes one run at a time. Requests that are deferred meanwhile wait for the next.
Task<void> AssetLoading::ProcessDeferredAssetRequests(DeferReason deferred_for_reason, ShouldPostpone should_postpone) {
  co_await Until{[this] { return !deferred_request_processing; }};
  const Busy processing(deferred_request_processing);
  // The loop runs over a copy because the list can change during each await, when new requests are
  // deferred. It goes backwards, so the latest request is served first.
  const auto requests = deferred_requests;
  for (auto next = requests.rbegin(); next != requests.rend(); ++next) {
    const auto request = *next;
    if (request->reason != deferred_for_reason) continue;
    if (should_postpone && should_postpone(request->path, request->type)) continue;
    const std::string name = request->path + " (" + std::string(NameOf(request->type)) + ")";
    Log::Info("Processing deferred request " + name);
    const Asset asset =
        co_await ResolveLoader(request->path, request->type).LoadAsync(request->path, request->type, request->mode);
    // The request stays in the list with its old reason, so only a later run for that same reason
    // tries it again.
    if (!asset) {
      Log::Info("Processing deferred request " + name + " got no result, skipping it until later");
      continue;
    }
    // The request leaves the list only after its completion has returned. One that throws, such as
    // for an asset that is no atlas, stays for the next run.
    try {
      request->OnComplete(asset);
      std::erase(deferred_requests, request);
    } catch (const std::exception& failure) {
      Log::ErrorRemote("Error while processing deferred atlas request: " + std::string(failure.what())).Forget();
    }
  }
}

// Gives 1 when this call loaded the atlas, and 0 when another preload of it is running, when it is
// cached or when the load brought nothing. The name in the pending set is what makes BindLate
// wait.
Task<std::int32_t> AssetLoading::PreloadAtlas(std::string atlas_name) {
  if (!atlases_pending_preload.insert(atlas_name).second) co_return 0;
  // Takes the name out of the pending set on every way out, exceptions included. Without it a
  // failed preload would leave AtlasPreloadCacheRetrieve waiting forever. After a successful store
  // the name is gone already, and erasing it again does nothing.
  const struct Preload {
    ~Preload() { pending.erase(name); }
    std::set<std::string>& pending;
    const std::string name;
  } preload{atlases_pending_preload, atlas_name};
  if (AtlasPreloadCacheCheck(atlas_name)) co_return 0;
  const Asset asset = co_await LoadImmediate(atlas_name, AssetType::SpriteAtlas, AssetPathMode::Filename);
  if (!asset) co_return 0;
  AtlasPreloadCacheStore(atlas_name, static_cast<SpriteAtlas*>(asset.get()));
  co_return 1;
}

// Loads without regard to the pending set, though the store below takes the name out of it. A
// failed load stores null, which the next check drops, so a later call tries again.
SpriteAtlas* AssetLoading::PreloadAtlasSync(const std::string& atlas_name) {
  if (SpriteAtlas* cached = AtlasPreloadCacheCheck(atlas_name)) return cached;
  const Asset asset = ResolveLoader(atlas_name, AssetType::SpriteAtlas)
                          .LoadSync(atlas_name, AssetType::SpriteAtlas, AssetPathMode::Filename);
  AtlasPreloadCacheStore(atlas_name, static_cast<SpriteAtlas*>(asset.get()));
  return static_cast<SpriteAtlas*>(asset.get());
}

// An entry can outlive its atlas: Get then gives null, and the entry is erased and counts as a
// miss.
SpriteAtlas* AssetLoading::AtlasPreloadCacheCheck(const std::string& atlas_name) {
  const auto cached = preloaded_atlases_cache.find(atlas_name);
  if (cached == preloaded_atlases_cache.end()) return nullptr;
  if (SpriteAtlas* atlas = cached->second.Get()) return atlas;
  preloaded_atlases_cache.erase(cached);
  return nullptr;
}

// The atlas is in the cache before the name stops being pending, so whoever waited for the preload
// finds it there.
void AssetLoading::AtlasPreloadCacheStore(const std::string& atlas_name, SpriteAtlas* atlas) {
  preloaded_atlases_cache[atlas_name] = atlas;
  atlases_pending_preload.erase(atlas_name);
}

// Waits for the end of a preload, not for its success. After a failed one it gives null, and
// BindLate loads the atlas itself.
Task<SpriteAtlas*> AssetLoading::AtlasPreloadCacheRetrieve(std::string atlas_name) {
  const auto is_loaded = [this, atlas_name] { return !atlases_pending_preload.contains(atlas_name); };
  co_await Until{is_loaded};
  co_return AtlasPreloadCacheCheck(atlas_name);
}

}  // namespace game
