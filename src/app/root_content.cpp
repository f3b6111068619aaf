// The root tells the loading of assets here what that doesn't know: which location is shown, when the game is ready for
// new content, and what to do about a bundle that has not come yet.
#include <algorithm>

#include "account/player_avatar_sprites.h"
#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/remote_switch.h"
#include "app/root.h"
#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "assets/bundles/asset_bundle_atlas_compression.h"
#include "assets/sprite_atlas_cellar.h"
#include "common/game_loop.h"
#include "common/settings.h"
#include "core/device/main_thread_dispatcher.h"
#include "core/log.h"
#include "core/time/profiling_timer.h"
#include "engine/base/busy.h"
#include "engine/base/error.h"
#include "engine/drawing/material.h"
#include "net/content/dlc_dependencies.h"
#include "records/content/bundles.h"
#include "records/progression/story_extras.h"
#include "records/save/services_enums.h"
#include "records/world/locations.h"
#include "records/world/presentation.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "script/runtime/task_manager.h"
#include "world/camera/idle_camera_control.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/locations/locked_rooms_atlas_filter.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

constexpr const char* PERIPHERY = "location_mansion_periphery";

}  // namespace

void Root::ConfigureAssetLoaders() {
  AssetBundleAtlasCompression::remote_compression_switch = [](std::string_view key) {
    return Get().remote_switch->GetString(key);
  };
  AssetLoading& loader = Assets::loader();
  const auto& bundles = conf->Get<ConfAssetBundles>("@global/asset_bundles");
  try {
    loader.Configure(bundles);
  } catch (const Error& mismatch) {
    // The configuration and the list of what the bundles hold are downloaded apart, and one of them may have failed to
    // come: the next sync needs a game that starts.
    Log::ErrorRemote(mismatch.what()).Forget();
  }
  dlc_dependencies->Configure(bundles, server_api->client(), Settings::USE_DLC);
  content_handlers.push_back(dlc_dependencies->OnSyncEvent.Subscribe(
      [](DLCDependencies::SyncEvent event, float, const std::string& file) { OnDLCSyncEvent(event, file).Forget(); }));
  loader.RegisterBundleUsageHeuristic(
      [](const ConfAssetBundleRule& rule) { return AssetBundleUsageBasedOnLocation(rule); });
  content_handlers.push_back(loader.OnMissingAssetBundleDetected.Subscribe(
      [](const std::string& path, const std::string& bundle, const std::function<void()>& proceed) {
        MissingAssetBundleResolve(path, bundle, proceed).Forget();
      }));
  content_handlers.push_back(loader.OnMissingAssetBundleDetectedInSyncCall.Subscribe(
      [this](const std::string& path, const std::string& bundle) { MissingAssetBundleRemember(path, bundle); }));
  story_based_atlas_filter = std::make_unique<SpriteAtlasLateBindingFilterBasedOnLockedRooms>(
      GetLocationObjectManager, SettingsOf<ConfLockPartUUIDs>(*conf, "@locations/rooms_mansion"));
  loader.RegisterAtlasLateBindingFilter(
      [](const std::string& atlas) { return Get().story_based_atlas_filter->CheckStatusForAtlas(atlas); });
}

void Root::ResetAssetLoaders() {
  dlc_dependencies->Reset();
  Assets::loader().Reset();
  content_handlers.clear();
}

// New content is taken up when the player is in the world, where it shows.
Task<void> Root::OnDLCSyncEvent(DLCDependencies::SyncEvent event, std::string file) {
  using enum DLCDependencies::SyncEvent;
  const bool counts = event == Complete || (event == FileDownloaded && file.find(PERIPHERY) != file.npos);
  if (dlc_sync_event_is_being_processed || !counts) co_return;
  const Busy busy(dlc_sync_event_is_being_processed);
  co_await Until{[] { return Get().game_loop->current_mode() == GameMode::StoryManaged; }};
  Assets::loader().NotifyAssetBundlesRefreshed();
  UpdateCameraBoundsAccordingToDLCState();
  WarmupDLCFonts();
}

void Root::UpdateCameraBoundsAccordingToDLCState() {
  const Root& root = Get();
  const auto stage = root.dlc_dependencies->GetAvailableCameraBounds(
      SettingsOf<ConfCameraBoundsDeps>(*root.conf, "@global/camera_bounds"));
  IdleCameraControl* const control = root.idle_mode ? root.idle_mode->camera_control.Get() : nullptr;
  if (control && control->cam)
    control->SetStage(stage);
  else
    IdleCameraControl::current_stage(stage);  // for the next one
}

void Root::WarmupDLCFonts() {
  const ProfilingTimer timer("Prewarm fonts");
  if (Get().dlc_dependencies->GetCurrentStatus(DLCDependencies::FONTS_BUNDLE) == EnumDLCBundleStatus::DownloadedOK)
    Assets::LoadRawAsset<Material>("fonts/PT_Sans-Web-BoldItalic SDF Material_Thin");
}

AssetLoading::BundleUsage Root::AssetBundleUsageBasedOnLocation(const ConfAssetBundleRule& rule) {
  using enum AssetLoading::BundleUsage;
  if (rule.used_in_location.empty()) return Undefined;
  WorldSceneContext& world = *Get().location_context;
  const auto is_used_in = [&](std::uint32_t location) {
    return std::ranges::find(rule.used_in_location, location) != rule.used_in_location.end();
  };
  if (world.IsInLocation() ? is_used_in(world.current_location()->proto->id)
                           : std::ranges::any_of(world.loading_location_ids, is_used_in))
    return InUse;
  if (Assets::loader().AssetBundleIsLoaded(rule)) AttributeAtlasUsageToLocation(rule.used_in_location, rule);
  return Unused;
}

void Root::AttributeAtlasUsageToLocation(const std::vector<std::uint32_t>& locations, const ConfAssetBundleRule& rule) {
  for (const std::uint32_t location : locations)
    for (const std::string& atlas : rule.late_binding_atlases)
      Get().location_context->sprite_cellar().AttributeAtlasToLocation(location, atlas);
}

// Players of the emergency group wait until the missing bundle has come. Missing bundles are dealt with one after the
// other.
Task<void> Root::MissingAssetBundleResolve(std::string asset_path, std::string bundle, std::function<void()> proceed) {
  Root& root = Get();
  if (root.ab_testing->GetGroupFromConf("@dev/dlc_emergency_switch") != 1) {
    proceed();
    co_return;
  }
  co_await Until{[] { return !missing_bundle_resolution_in_progress; }};
  const Busy busy(missing_bundle_resolution_in_progress);
  Log::Error("Requested asset '" + asset_path + "' from missing DLC bundle '" + bundle + "'");
  MissingAssetBundleReport("request", bundle, asset_path);
  root.dlc_dependencies->RequestExplicitly(bundle);
  try {
    co_await root.dlc_dependencies->SyncEssentialWithIndicator(false);
  } catch (...) {
    proceed();  // whoever waits for it goes on without it, or learns that its window has gone with the game
    throw;
  }
  proceed();
  MissingAssetBundleReport("complete", bundle, asset_path);
}

// A request that can't wait finds its bundle the next time, even if the game fails now.
void Root::MissingAssetBundleRemember(const std::string& asset_path, const std::string& bundle) {
  Log::Error("Requested asset '" + asset_path + "' from missing DLC bundle '" + bundle + "' SYNCHRONOUSLY");
  MissingAssetBundleReport("request_sync", bundle, asset_path);
  dlc_dependencies->RequestExplicitly(bundle);
  SaveStateLocal();
}

void Root::MissingAssetBundleReport(const std::string& event, const std::string& bundle,
                                    const std::string& asset_path) {
  GameAnalytics::DiagnosticMessage("dlc_emergency/" + event + "/" + bundle + "/" +
                                   asset_path.substr(asset_path.find_last_of('/') + 1));
}

// Memory is trimmed in a later frame: the one at work may be using what can go.
void Root::OnMetaGameLowMemory() {
  main_thread_dispatcher->Enqueue([this] { MetaGameTrimMemory(); });
}

void Root::MetaGameTrimMemory() {
  if (player_avatars) player_avatars->TrimMemory();
  Script::PoolRemoveUnused();
  Assets::UnloadUnused(0, AssetUnloadMode::Everything);
}

}  // namespace game
