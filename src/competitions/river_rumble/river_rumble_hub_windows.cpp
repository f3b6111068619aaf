// The windows that the river rumble shows, and when.
#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/river_rumble/river_rumble_icon_controller.h"
#include "competitions/river_rumble/windows/ui_river_rumble_main_screen.h"
#include "competitions/river_rumble/windows/ui_river_rumble_notices.h"
#include "competitions/river_rumble/windows/ui_river_rumble_win.h"
#include "competitions/shared/conditional_reward_step.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/analytics/competition_events.h"
#include "records/progression/stories.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"

namespace game {

DLCDependencies::SyncStatus RiverRumbleDLCLock::CheckStatus(DLCDependencies& dlcs) {
  return dlcs.CheckEssentials(DLCDependencies::Activity::RiverRumble);
}

bool RiverRumbleDLCLock::CheckWithUI() {
  return G::self->dlc_dependencies->CheckEssentialsWithUI(DLCDependencies::Activity::RiverRumble);
}

// Windows in the house

bool RiverRumbleHub::CheckUI() {
  if (std::exchange(check_ui_lock, true)) return true;
  QueueOwedRewards();
  QueueWelcome();
  const bool has_windows = uiq.Count() > 0;
  uiq.Add([this] { check_state_lock = false; });
  uiq.Add([this] { check_ui_lock = false; });
  uiq.Run();
  return has_windows;
}

// QueueOwedRewards also finds contests that were won before the game was last closed, or whose windows were not on the
// device yet.
void RiverRumbleHub::QueueOwedRewards() {
  for (RiverRumble* rumble : joined)
    if (rumble->status == EnumRiverRumbleStatus::WinFinished && rumble->IsRewardOwed() && !dlc_lock.CheckLocked())
      QueueReward(uiq, *rumble);
}

// QueueWelcome shows the welcome once for each contest, when nothing is left to say of the last one.
void RiverRumbleHub::QueueWelcome() {
  if (uiq.Count() > 0) return;
  CompetitiveActivitiesLimiter& limiter = *G::self->competitive_activities_starting_limiter;
  if (!icon_controller->IsActive() || G::self->tutorial->IsBusy() || limiter.IsLimited(*this)) return;
  const auto [item, rumble] = icon_controller->GetItems();
  if (!item || rumble) return;
  constexpr auto GROUP = EnumUIAttentionGroup::RIVER_RUMBLE_INTRO;
  const LimitId shown{EnumLimit::river_rumble_intro, item->id};
  if (G::self->limits->IsMax(shown) || !G::self->ui_attention->Allow(GROUP) || dlc_lock.CheckLocked()) return;
  uiq.Add([this] { icon_controller->Click(); });
  G::self->ui_attention->Paid(GROUP);
  G::self->limits->Inc(shown, G::time_stamp());
  limiter.Consider(*this);
}

// CheckIntroTutorial keeps everything else of the river rumble back, once the lesson was shown, until the player takes
// part.
bool RiverRumbleHub::CheckIntroTutorial(bool skip_check) {
  if (!joined.empty() || skip_check) return check_tutorial_lock = false;
  if (check_tutorial_lock) return true;
  if (UI::HaveOpenWindowOrDialog() || UI::HasWindowsWithTint() || !icon_controller->IsActive()) return false;
  const auto* const lesson = configs.Find<ProtoTutorial>("@river_rumble/tutorials/intro_01");
  Tutorial& tutorial = *G::self->tutorial;
  if (!lesson || tutorial.IsBusy() || tutorial.GetTutorialState(lesson->id) == EnumTutorialState::Complete)
    return false;
  return check_tutorial_lock = tutorial.RunTutorial(*lesson);
}

// Rewards of won contests are queued by CheckUI.
void RiverRumbleHub::OnChangeStatusHandler(const RiverRumble& rumble) {
  if (dlc_lock.CheckLocked()) return;
  if (rumble.status == EnumRiverRumbleStatus::TimeIsOverFinished) {
    uiq.Add([&rumble] { UIRiverRumbleEnd::Show(rumble); });
    rumble.StatistEvent(EnumContestRiverRumbleEvent::TimeIsOver, std::int32_t(rumble.progress), 0);
  }
  DoSync(timetable);
}

void RiverRumbleHub::OnJoinHandler(bool success) {
  UILongLoadingIndicator::Close();
  if (!success)
    UIMaintenance::Show(L::T("Нет сети!"), L::T("Ой! Кажется, что-то сломалось!"),
                        L::T("Проверьте подключение к интернету или попробуйте позже!"), nullptr, "", true);
  else if (const auto callback = on_join_callback)
    callback();
}

void RiverRumbleHub::ShowMainScreen(RiverRumble& rumble) {
  const ProtoRiverRumble* const proto = rumble.FindProto();
  if (!proto) return;
  G::self->idle_mode->CloseHud();
  G::self->idle_mode->SetUIModeRiverRumble(rumble);
  const auto init = [&rumble](UIRiverRumbleMainScreen& window) { window.rr = &rumble; };
  UI::OpenAsync<UIRiverRumbleMainScreen>({.init = init, .prefab = proto->main_ui.prefab}).Forget();
  UIMarkersUtil::Hide();
}

void RiverRumbleHub::ReturnToIdleScreen() {
  GameModeIdle* const idle = G::self ? G::self->idle_mode.Get() : nullptr;
  if (idle && !idle->IsUIModeDefault()) idle->ReturnToHouse();
}

// Windows after a level

void RiverRumbleHub::EnqueueUIM3Victory(UIQueue& queue, const M3GameSession& session) {
  RiverRumble* const rumble = session.FindLastAttachedRiverRumble();
  if (!rumble || dlc_lock.CheckLocked() || (rumble->IsProgressComplete() && rumble->awarded)) return;
  if (QueueProgress(queue, *rumble) && rumble->IsRewardOwed()) QueueReward(queue, *rumble);
}

void RiverRumbleHub::EnqueueUIM3Loss(UIQueue& queue, const M3GameSession& session) {
  RiverRumble* const rumble = session.FindLastAttachedRiverRumble();
  if (rumble && !dlc_lock.CheckLocked() && !rumble->IsProgressComplete()) QueueProgress(queue, *rumble);
}

// QueueProgress returns whether there is anything to show: time may have run out during the level.
bool RiverRumbleHub::QueueProgress(UIQueue& queue, RiverRumble& rumble) {
  const ProtoRiverRumble* const proto = rumble.FindProto();
  if (!proto || G::time_stamp() >= rumble.GetFinishTime()) return false;
  queue.Add(proto->main_progress_ui, UI::Untyped<UIRiverRumbleMainScreenBase>([&rumble](auto& window) {
              window.rr = &rumble;
              window.show_progress = true;
            }));
  return true;
}

void RiverRumbleHub::QueueReward(UIQueue& queue, RiverRumble& rumble) {
  const ProtoRiverRumble* const proto = rumble.FindProto();
  if (!proto) return;
  queue.Add(proto->win_ui, UI::Untyped<UIRiverRumbleWin>([&rumble](auto& window) { window.rr = &rumble; }));
  queue.Add([this, &rumble] { ApplyReward(rumble); });
  queue.Add(std::make_unique<ConditionalRewardStep>(EnumActivityType::RiverRumble, rumble.id));
}

void RiverRumbleHub::ApplyReward(RiverRumble& rumble) {
  if (!rumble.IsRewardOwed() || !rumble.FindProto()) return;
  rumble.awarded = true;
  const std::int64_t amount = rumble.GetRewardShare();
  auto event = GameAnalytics::MakeEvent<EventRiverRumbleReward>();
  event.proto_id = rumble.proto_id;
  GameAnalytics::EventBegin(std::move(event));
  G::self->player_inventory->Add(EnumStock::MONEY, amount);
  G::self->conditional_rewards->TryApplyRiverRumbleReward(rumble.id, 1);
  GameAnalytics::EventCommit();
  rumble.StatistEvent(EnumContestRiverRumbleEvent::GetReward, -1, std::int32_t(amount));
}

}  // namespace game
