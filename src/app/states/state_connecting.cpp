#include "app/states/state_connecting.h"

#include "analytics/measurements/download_measurement.h"
#include "analytics/measurements/loading_time_measurement.h"
#include "analytics/stats_util.h"
#include "app/root.h"
#include "app/title/ui_splash_screen.h"
#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "common/l.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/text/version_utils.h"
#include "core/time/wall_clock.h"
#include "ui/loading/loading_tasks.h"
#include "ui/ui.h"

namespace game {

void GameLoop::StateConnecting::Enter() {
  initial_loading_timer = std::make_unique<ProfilingTimer>("Loading : enter game, overall");
  AssetLoadingPerformance::HintBackground();
  Assets::loader().preferred_atlas_late_binding_approach = AssetLoading::AtlasLateBindingApproach::Async;
  Root& root = Root::Get();
  root.game_data->ResetForbidSaves();
  root.InitBaseGameplayEntities();
  if (!G::mock) UI::OpenSync<UISplashScreen>();
  syncing = root.StartRoutine(SyncExtFiles());
}

void GameLoop::StateConnecting::Update() {
  const UISplashScreen* const splash = UI::Find<UISplashScreen>(UI::Any);
  if (splash && !splash->is_fully_opened) return;
  if (const auto& loader = Root::Get().loader; loader && loader->mgr.IsBusy()) return;
  if (Root::Get().clock->MayJump()) return;  // what has begun would be taken for yet to come
  if (G::ext_files_synced) fsm->SwitchTo(Root::Get().TryRunExtBot() ? GameMode::ExtBot : GameMode::Loading);
}

// A failed sync doesn't stop the start: the game goes on with the files that it has.
Task<void> GameLoop::StateConnecting::SyncExtFiles() {
  G::ext_files_synced = false;
  if (Platform::InternetIsTurnedOff()) {
    G::ext_files_synced = true;
    co_return;
  }
  const ProfilingTimer timer("SyncExtFiles", LoadingTimeMeasurement(EnumGameLoadingInterval::SyncExtFilesTotal));

  const ExtFiles::SyncResult built_in = co_await SyncTrack(
      ExtFiles::BuiltIn(), EnumDownloadType::SplashScreenSyncExtFiles, EnumGameLoadingInterval::SyncExtFilesBuiltIn);
  if (!built_in.IsOk()) {
    Log::Error("Could not sync extfiles: " + built_in.error);
  } else if (built_in.new_content) {
    Root::Get().LoadConfigs();
    L::ReloadDictionary();
  }
  UpdateConfBundleVersionInfo(built_in.IsOk() ? built_in.bundle_version : std::string());
  SplashScreenResetDownloadProgress();

  const ExtFiles::SyncResult platform =
      co_await SyncTrack(ExtFiles::PlatformSpecific(), EnumDownloadType::SplashScreenSyncPlatformFiles,
                         EnumGameLoadingInterval::SyncExtFilesPlatform);
  if (!platform.IsOk())
    Log::Error("Could not sync platform-specific extfiles (e.g. built-in asset bundles): " + platform.error);
  if (built_in.new_content || platform.new_content) RenewBaseGameplayEntities();
  G::ext_files_synced = true;
  if (auto* splash = UI::Find<UISplashScreen>()) splash->SetLoadingMode(false);
}

// Managers are made anew because they, and what is known of the asset bundles, come from the old files.
void GameLoop::StateConnecting::RenewBaseGameplayEntities() {
  Root& root = Root::Get();
  root.DestroyBaseGameplayEntities();
  root.ResetAssetLoaders();
  root.InitBaseGameplayEntities();
}

Task<ExtFiles::SyncResult> GameLoop::StateConnecting::SyncTrack(ExtFiles& track, EnumDownloadType type,
                                                                EnumGameLoadingInterval interval) {
  DownloadMeasurement measurement = DownloadMeasurement::Start(type);
  ExtFiles::SyncResult result = co_await track.Sync(Root::Get().server_api->client(), SplashScreenPostDownloadProgress);
  LoadingTimeMeasurement::Report(interval, measurement.Commit(result));
  co_return result;
}

void GameLoop::StateConnecting::SplashScreenPostDownloadProgress(std::int64_t total, std::int64_t downloaded,
                                                                 const std::string& file) {
  auto* const splash = UI::Find<UISplashScreen>();
  if (!splash) return;
  splash->SetDownloadMode(false);
  if (total > 0) splash->SetDownloadProgress(float(downloaded) / float(total), file);
}

void GameLoop::StateConnecting::SplashScreenResetDownloadProgress() {
  if (auto* splash = UI::Find<UISplashScreen>()) splash->ResetProgress();
}

void GameLoop::StateConnecting::UpdateConfBundleVersionInfo(const std::string& bundle_version) {
  PrefString& stored = StatsUtil::conf_bundle_version;
  if (!bundle_version.empty())
    stored.Update(bundle_version);
  else if (stored.Get().empty() || VersionUtils::Compare(stored.Get(), Settings::VERSION()) < 0)
    stored.Update(Settings::VERSION());
}

}  // namespace game
