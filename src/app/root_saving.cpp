#include <cstdlib>

#include "account/deletion/account_deleting_manager.h"
#include "account/sign_in/sign_in.h"
#include "account/social/socnet.h"
#include "analytics/game_analytics.h"
#include "analytics/in_house/in_house_reporter.h"
#include "analytics/lines/nstats_writer.h"
#include "analytics/measurements/app_install_tracker.h"
#include "analytics/measurements/frame_time_stats.h"
#include "analytics/measurements/loading_time_measurement.h"
#include "analytics/remote_switch.h"
#include "analytics/stats_util.h"
#include "app/bot/ext_bot.h"
#include "app/failures/anr_supervision_helper.h"
#include "app/failures/fatal_error_ui.h"
#include "app/root.h"
#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "common/exception_handling.h"
#include "common/feature_list.h"
#include "common/game_loop.h"
#include "common/l.h"
#include "common/platform.h"
#include "common/side_activities.h"
#include "competitions/derby/derby_hub.h"
#include "core/time/wall_clock.h"
#include "engine/device/preferences.h"
#include "engine/device/program.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_assistant.h"
#include "net/content/dlc_dependencies.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/absence_rewards.h"
#include "save/local_persistent.h"
#include "script/nodes/flow_nodes.h"
#include "services/notifications/notifications_manager.h"
#include "services/publisher/pkit_bridge.h"
#include "shop/ads/rewarded_ads_provider.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// The absence of a player who leaves before the house could reward it goes on.
void RememberStopTime(G& g) {
  const bool is_still_away = g.absence_rewards && g.absence_rewards->AwaitsPlayer();
  if (g.game_stop_time && !is_still_away) g.game_stop_time->value = G::GetTimeStamp();
}

// A script that is stopped undoes what it has left in place. To do so it asks the managers, and may open windows.
void StopScripts(const G& g) {
  g.script_tasks->Stop();
  g.loader_tasks->Stop();
  if (g.tutorial) g.tutorial->Clear();
}

// ForgetPreferencesOfGame keeps what belongs to the installation: the mark that it was reported, and the account of a
// game that the player may get back.
void ForgetPreferencesOfGame() {
  Preferences& preferences = Preferences::Get();
  const bool is_reported = preferences.Has(AppInstallTracker::FLAG);
  const std::string removed_account = preferences.GetString(Root::REMOVED_ACCOUNT);
  preferences.DeleteAll();
  if (is_reported) preferences.SetInt(AppInstallTracker::FLAG, 1);
  if (!removed_account.empty()) preferences.SetString(Root::REMOVED_ACCOUNT, removed_account);
  preferences.Flush();
}

}  // namespace

Task<bool> Root::SaveStateAsync() {
  return DoSaveStateAsync(2);
}

Task<bool> Root::DoSaveStateAsync(int attempts_left) {
  // Another device may go on from here: the player was not away until then. Who has minimised the game is away.
  if (!application_pause) RememberStopTime(*this);
  self_saving.preferences_lack_news = true;
  self_saving.servers_lack_news = false;
  for (; attempts_left > 0; --attempts_left) {
    const GameData::SaveResult result = co_await game_data->SaveAsync(*server_api);
    if (!game_data->CanSave()) break;  // then nothing is sent, and that is no error
    if (result.IsOk()) {
      game_data->RememberSuccessfulSave();
      co_return true;
    }
    if (!result.local_err.IsOk() && attempts_left == 1) self_saving.Warn(result);
  }
  self_saving.servers_lack_news = true;
  co_return false;
}

void Root::SaveToDevice() {
  side_activities->SaveToDevice([](ILocalPersistentBase& feature) { feature.SaveToLocal(); });
  account_deleting->SaveToLocal();
  absence_rewards->SaveToLocal();
}

// While the game connects or loads nothing is written: the managers still belong to the game before, or don't know yet
// what they kept.
void Root::SaveStateLocal() {
  if (game_data->CanSave() && game_data->SaveLocal().IsOk()) {
    game_data->RememberSuccessfulSave();
    SaveToDevice();  // a gift that the preferences call taken has to be in the file
    self_saving.servers_lack_news = true;
  }
  clock->StateSave();
  frame_time_stats->Save();
  Preferences::Get().Flush();
}

void Root::Pause(bool pause) {
  if (!is_started) return;
  RefreshTimeStamp();  // a phone runs no frames in the background
  application_pause = pause;
  if (nstats_lifecycle) nstats_lifecycle->Pause(pause);
  if (rewarded_ads) rewarded_ads->OnApplicationPause(pause);
  if (notifications) notifications->Pause(pause);
  pause ? GoToBackground() : ComeBack();
  if (idle_mode) idle_mode->Pause(pause);
}

void Root::GoToBackground() {
  RememberStopTime(*this);
  if (daily_sessions_counter) daily_sessions_counter->Inc();
  SaveStateLocal();
  GameAnalytics::AppPause();
  if (in_house_analytics) in_house_analytics->Suspend();
}

// Save conflicts are checked only once the game is loaded. While it connects nobody knows yet what the player has, and
// the login asks about conflicts anyway.
void Root::ComeBack() {
  ResetShowNeedUpdateClient();
  if (meta_gameplay_entities_inited) server_api->CheckSaveConflict().Forget();
  game_start_time = GetTimeStamp();
  GameAnalytics::AppResume();
  if (remote_switch) remote_switch->Sync();
  if (derby_hub) derby_hub->Resume();
  if (competitive_activities_starting_limiter) competitive_activities_starting_limiter->Reset();
  if (absence_rewards && game_stop_time) absence_rewards->UpdateLastAbsenceTime(game_stop_time->value);
  if (m3_assistant && game_stop_time) m3_assistant->UpdateLastAbsenceTime(game_stop_time->value);
  if (M3GameSession* session = GetActiveM3Session()) session->GetLevelSequence()->ResetLossStreak();
}

// No failure here may keep the program from ending; each step that failed is in the log.
void Root::OnQuit() {
  if (!is_started) return;
  ExceptionHandling::show_fatal_ui = false;
  const auto attempt = [](const char* step, const auto& work) {
    try {
      work();
    } catch (const std::exception& error) {
      Log::Error(std::string("Quitting: ") + step + ": " + error.what());
    }
  };
  attempt("scripts", [this] { StopScripts(*this); });
  attempt("windows", [] {
    UI::Shutdown();
    UI::CloseAllImmediately();
  });
  attempt("reports", [this] {
    RememberStopTime(*this);
    if (daily_sessions_counter) daily_sessions_counter->Inc();
    GameAnalytics::AppPause();
    if (notifications) notifications->Pause(true);
    if (in_house_analytics) in_house_analytics->Suspend();
    if (notifications) notifications->Destroy();
  });
  attempt("saving", [this] { SaveStateLocal(); });
  attempt("managers", [this] { Reset(); });
  attempt("watchdog", [] { ANRSupervisionHelper::ShutdownANRSupervisor(); });
  is_started = false;  // the frame in which the player leaves still comes to its end
  KillProcessTheHardWay();
}

// Some services keep an Android process alive when the game is over. Elsewhere the program ends by itself.
void Root::KillProcessTheHardWay() {
  if (Platform::IsAndroid() && !Platform::IsBluestacks()) std::_Exit(0);
}

void Root::UserInitiatedQuit() {
  const bool hides =
      Platform::IsAndroid() && feature_list && feature_list->IsEnable(EnumFeature::ANDROID_HIDE_INSTEAD_OF_QUIT);
  hides ? Platform::AndroidMoveAppToBackground() : CloseWindow();
}

void Root::Reset() {
  game_data->UnregisterPersistentStructures();  // they go now: nothing is saved until the next ones are there
  game_data->UnregisterLocalPersistentStructures();
  StopScripts(*this);  // again: windows may have begun some as they closed
  ExtBot::Stop();
  DestroyBaseGameplayEntities();
  DestroyMetaGameplayEntities();
  Assets::UnloadUnused(0, AssetUnloadMode::Everything);
  ResetAssetLoaders();
  GameAnalytics::ResetValidation();
}

void Root::RestartGame() {
  StopScripts(*this);
  if (idle_mode) idle_mode->Leave();
  pkit->ForgetGDPRRequest();  // or the dialog that closes now would count as declined
  UI::CloseAllImmediately();
  // The windows that said why the game stands still are gone. If the reason still holds, it will be said again.
  if (!FatalErrorUI::shown) fatal_stop = update_client_window_shown = false;
  self_saving.next_warning = 0;
  ExtBot::PersistActiveCmd();
  Reset();
  while (!UI::input_enabled()) UI::EnableInput(true);  // a script that was cut off doesn't give it back
  LoadingTimeMeasurement::game_start = Scenes::Get().clock.real_time;
  game_loop->SwitchTo(GameMode::Connecting);
}

void Root::ResetProgressAndRestart(bool preserve_identity) {
  account_deleting->ForgetRequests();
  ForgetPreferencesOfGame();  // before the save: what they know of the old game would bring it back
  game_data->ResetProgress(preserve_identity);
  game_data->ForbidSaves();
  L::TrySwitchToSystemLanguage();
  // The new game would be offered the old one that belongs to these accounts.
  if (socnet) socnet->LogOut();
  if (apple_sign_in) apple_sign_in->SignOut(nullptr);
  if (pinefield_sign_in) pinefield_sign_in->SignOut(nullptr);
  server_api->ResetSession().Forget();
  RestartGame();
  game_loop->AllowEmergencyRestore(false);  // last: leaving the loading allows it again
}

M3GameSession* Root::GetActiveM3Session() {
  return StatsUtil::GetActiveM3Session();
}

}  // namespace game
