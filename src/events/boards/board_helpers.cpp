/*
 * Helpers shared by the windows of event boards: they decide whether a board may open, where its
 * buttons lead, how rewards are presented and how the podium, timer and gift are filled. They keep
 * no state of their own and read everything from the event and the window passed in. Several hand
 * the event on by reference to callbacks that run later, so it has to outlive the windows and
 * timers they set up.
 */
#include "events/boards/board_helpers.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "core/text/format.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/windows/ui_gvnt_base.h"
#include "match3/mode/start/level_start_window.h"
#include "records/enum_names.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/idle/game_mode_idle.h"
#include "world/next_level.h"

namespace game::GvntBoard {

// Refuses while the level start window exists, even if the event is available; both cases log the
// same error.
bool CanOpen(const GvntBase& event) {
  if (event.hub.FindAvailable(event.info.type) && !UI::Exists<LevelStartWindow>()) return true;
  const std::string type(ToEnumName<EnumGvntType>(std::int32_t(event.info.type)));
  Log::Error(Format("No {0} event", {type}));
  return false;
}

// Does nothing for an event that is over or whose tutorial is unfinished. The window closes only
// if PlayNextLevel returns true, so otherwise the player stays on the board.
void Play(UIWindowBase& window, const GvntBase& event) {
  if (GvntExtensions::IsFinishedOrTimedOut(event) || !GvntExtensions::IsTutorialComplete(event)) return;
  if (UIM3Helper::PlayNextLevel(true)) window.CloseSelf();
}

void TellHowToEarn(GvntBase& event) {
  const auto give_event = [&event](UIGvntBase& window) { window.base_gvnt = &event; };
  UI::OpenAsync<UIGvntBase>(WindowClass::Named("UIGvntQuestTasksResourceInfo"), {.init = give_event}).Forget();
}

bool NeedConfirmEnding(const GvntBase& event) {
  return event.NeedConfirmEnding() && !event.progress().is_ending_confirmed &&
         GvntExtensions::IsFinishedOrTimedOut(event);
}

// An ending that still needs confirming comes before any level. If no level starts, the idle HUD
// is shown so that the player is not left without a screen.
void PlayOrConfirmEnding(GvntBase& event) {
  if (NeedConfirmEnding(event)) return event.ui_actions.EndingNotice();
  if (!UIM3Helper::PlayNextLevel(true)) UIIdleHudBase::Show();
}

// Unlike NeedConfirmEnding, this ignores whether the ending was confirmed and asks instead whether
// a reward can still be exchanged.
bool NeedShowEndingNotice(const GvntWithQuestRewards& event) {
  return GvntExtensions::IsFinishedOrTimedOut(event) && event.NeedConfirmEnding() &&
         (event.CanExchangeCurrentReward() || event.CanExchangeCurrentSpecialReward());
}

void LeaveTo(GvntWithQuestRewards& event) {
  if (NeedShowEndingNotice(event))
    event.ui_actions.EndingNotice();
  else
    G::self->idle_mode->IdleHudShowOrOpen();
}

// Returns false if the reward holds neither boxes nor presents; the window then stays open and
// back is not called, which leaves the next step to the caller. Otherwise the window closes and
// back runs after what is shown.
bool TryPresent(UIWindowBase& window, const GvntWithQuestRewards& event, const SettledItems& reward,
                std::function<void()> back) {
  Configs& configs = *event.hub.configs;
  const SeparatedGvntItems sorted = GvntExtensions::SeparateAllGvntItems(reward, configs);
  if (sorted.boxes.empty() && !sorted.HasPresents()) return false;
  window.CloseSelf();
  const auto& actions = event.ui_actions;
  // The chain is built from its end: back is wrapped first, so a reward with both shows the box,
  // then the presents, and then runs the caller's back.
  if (sorted.HasPresents())
    back = [&actions, reward, back = std::move(back)] { actions.NewRewardSeq(reward, {.on_close = back}); };
  if (sorted.boxes.empty())
    back();
  else
    actions.BoosterBoxReward(configs.Get<ProtoBoosterBox>(sorted.boxes[0].proto_id), back);
  return true;
}

void SetupTimer(SceneObject& label, const GvntBase& event, std::function<void()> on_time_run_out) {
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(label);
  timer.end_time_text = L::T("Закончен");
  // The callback and the end text are set before Init, which hands the timer its source of
  // seconds.
  timer.on_time_run_out = std::move(on_time_run_out);
  timer.Init([&event] { return event.SecondsLeft(); });
}

// The index is capped at the last child: with 3 children, a box index of 4 picks child 2.
void ShowGift(SceneObject& looks, const ConfGvntDecorShop& shop, Configs& configs, std::int32_t step) {
  UIExtensions::SelectBoxSprite(looks,
                                std::min(GvntExtensions::GetBoxIndex(shop, configs, step), looks.ChildCount() - 1));
}

void SetPodiumTitle(UIWindowBase& window) {
  const Place podium = window.FindPart("podium_anchor/podium");
  if (!podium) return;
  std::string title = L::T("Географическое общество");
  // Only the first blank becomes a line break, which splits the title over two lines; a
  // translation without blanks stays on one.
  if (const std::size_t blank = title.find(' '); blank != title.npos) title[blank] = '\n';
  podium["plate_with_text/image/txt"].Write(title);
}

void FillPodium(UIWindowBase& window, const GvntBase& event) {
  SetPodiumTitle(window);
  const GvntProgress& progress = event.progress();
  if (const Place label = window.FindPart("podium_anchor/podium/counter_plate/counter_text"))
    label.Write(Format("{0}/{1}", {progress.GetCurrentProgress(), progress.GetMaxProgress()}));
}

// A window without an animator has no opening to wait for, so it counts as open.
bool IsFullyOpen(const UIWindowBase& window) {
  const auto* animator = window.Owner().Get<Animator>();
  return !animator || animator->IsIn(UIAppearAnimations::StateOpened);
}

}  // namespace game::GvntBoard
