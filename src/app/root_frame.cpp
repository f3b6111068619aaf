#include "analytics/channels/user_acquisition.h"
#include "analytics/game_analytics.h"
#include "analytics/in_house/in_house_reporter.h"
#include "analytics/measurements/frame_time_stats.h"
#include "analytics/measurements/lifetime_tracker.h"
#include "app/bot/ext_bot.h"
#include "app/root.h"
#include "clubs/clubs_hub.h"
#include "common/game_loop.h"
#include "common/side_activities.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "core/device/main_thread_dispatcher.h"
#include "core/log.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/limits.h"
#include "progression/mail/pendings.h"
#include "progression/mail/pendings_handling.h"
#include "script/nodes/flow_nodes.h"
#include "services/haptics.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_yes_no_dialog.h"
#include "ui/motion/vfx.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "world/hud/ui_idle_hud.h"

namespace game {

void Root::Update() {
  if (!is_started) return;
  const Clock& now = Scenes::Get().clock;
  Log::frame_count = now.frame;
  GameAnalytics::DiscardPendingEvent();
  RefreshTimeStamp();
  http->Pump();
  main_thread_dispatcher->Tick();
  if (Input::Get().BackWentDown()) AndroidOnBack();
  UI::Tick();
  self_saving.Tick();
  if (fatal_stop) return ExtBot::QuitAfterFailure();

  VFX::TickAll(now.delta);
  if (now.frame % 15 != 0) limits->RemoveAllExpired(GetTimeStamp());
  script_tasks->Tick();
  loader_tasks->Tick();
  ExtBot::Tick();
  if (Scenes::Get().HasQuit()) return;  // the managers are gone
  tutorial->Tick();
  game_loop->Tick();
  lifetime->Tick();
  if (in_house_analytics) in_house_analytics->Tick();
  Sound::Tick(now.time);
  Haptics::Tick();

  CheckPendings();
  CheckClubs();
  if (side_activities && IsStoryManaged()) side_activities->Check(now.real_time, IsOnline());

  if (IsStoryManaged() && ua_info) ua_info->Tick();
  frame_time_stats->Tick();
}

// The title screen's mini-game hides all windows; a question would wait behind it.
void Root::AndroidOnBack() {
  if (UI::root->IsActive() && !UI::HandleAndroidBackButton()) UIYesNoDialog::ShowQuit();
}

bool Root::TouchesAreFarEnough(const Touch& first, const Touch& second) {
  return (first.position - second.position).SqrLength() > 200 * 200;
}

bool Root::IsStoryManaged() const {
  return game_loop->current_mode() == GameMode::StoryManaged;
}

// Passed begins the interval anew, so a check that returns before asking keeps its interval for later.
bool Root::Passed(TimeIntervalFlag& check) const {
  return check.Passed(Scenes::Get().clock.real_time);
}

void Root::CheckPendings() {
  if (UI::Find<UIIdleHud>() && Passed(last_pendings_check)) DoCheckPendings().Forget();
}

Task<void> Root::DoCheckPendings() {
  co_await pendings->Sync(*server_api);
  if (IsStoryManaged()) PendingsHandling::ReceiveAutomatic();  // a level or a restart may have begun meanwhile
}

void Root::CheckClubs() {
  if (!IsOnline()) return;
  if (!IsStoryManaged()) {
    const bool is_leaving =
        clubs_hub && clubs_hub->api.is_connected() && game_loop->current_mode() != GameMode::Loading;
    if (is_leaving) clubs_hub->api.Disconnect();
    return;
  }
  if (clubs_hub->api.is_used_interactively()) return;
  if (Passed(last_club_mail_check)) clubs_hub->CheckNewMail(*m3_levels);
  if (game_data->IsAttachedToServer() && Passed(last_club_msgs_check))
    clubs_hub->CheckNewMessages(game_data->PLAYER_ID(), *limits);
  if (Passed(last_club_check)) clubs_hub->CheckMyLastClub().Forget();
  if (Passed(change_club_check)) CheckForChangeClub().Forget();
}

// CheckForChangeClub decides whether the club windows push the player to join a club, or let them leave theirs for
// another.
Task<void> Root::CheckForChangeClub() {
  clubs_hub->force_change_available = clubs_hub->force_join_available = false;
  Passed(change_club_check);  // a call from loading puts the next periodic one off
  if (!co_await clubs_hub->CheckMyLastClub() || !clubs_hub) co_return;  // a restart takes the hub away

  const LimitId first_time{EnumLimit::club_join_ui_opened_first_time};
  if (!limits->IsMax(first_time) && clubs_hub->BecameAvailable(*m3_levels, *limits, GetTimeStamp())) {
    limits->Inc(first_time, GetTimeStamp());
    clubs_hub->force_join_available = true;
  } else if (clubs_hub->ForceChangeClubAvailable(*m3_levels, game_data->PLAYER_ID(), GetTimeStamp())) {
    co_await TmntHub::OfferAnotherClub(game_data->PLAYER_ID());
  }
}

}  // namespace game
