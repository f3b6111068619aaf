/*
 * Fills and opens the river rumble's notices, which share one window class. Each Show turns a
 * contest's records into texts, a caption and callbacks, packs them into an init function and
 * hands it to Open; Start then puts them into the layout. A press goes through Answer, which lets
 * the chosen callback run as the window closes, while closing by the timer runs neither on_button
 * nor on_dismiss. Since the window opens asynchronously, init functions hold copies of what they
 * need and not references to the contest.
 */
#include "competitions/river_rumble/windows/ui_river_rumble_notices.h"

#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "competitions/river_rumble/river_rumble_helper.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "core/text/format.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/failures.h"

namespace game {
namespace {

using Text = UIRiverRumbleNotice::Text;

// Returns without waiting for the window. Start reads the fields that init sets, so init has to
// run before it.
void Open(const ConfUI& ui, std::function<void(UIRiverRumbleNotice&)> init, bool wait_other_ui) {
  UI::OpenAsync<UIRiverRumbleNotice>(ui, {.init = std::move(init), .wait_other_ui = wait_other_ui}).Forget();
}

// JoinsInAnyCase tells whether a player who dismisses the invitation joins as well. Some players always do, and the
// others until the lesson on the main screen has begun.
bool JoinsInAnyCase(const RiverRumbleHub& hub, const ProtoRiverRumble& proto) {
  const auto* const lesson = hub.configs.Find<ProtoTutorial>(proto.tutorial_main_ui);
  const bool is_first = lesson && G::self->tutorial->GetTutorialState(lesson->id) == EnumTutorialState::Inactive;
  return is_first || hub.IsAutoJoin();
}

// Both invitations end up here and differ only in join, which is copied into the lambdas because
// the caller's function may be gone when the player answers. Without a proto nothing is shown and
// start is dropped. hub is held by reference and has to outlive the window.
void ShowWelcome(RiverRumbleHub& hub, const ProtoRiverRumble* proto, std::uint32_t finish_time,
                 const std::function<void()>& join, std::function<void()> start, bool wait_other_ui) {
  if (!proto) return;
  // Set before the window opens, so that start is in place whichever way the player comes to join.
  hub.SetJoinCallback(std::move(start));
  const auto join_in_time = [join, finish_time] {
    // Time is checked again at the moment of joining, as the window may have been open for long.
    // With finish_time 1000 a press at 999 joins and one at 1000 does nothing.
    if (G::time_stamp() < finish_time) join();
  };
  const auto init = [=, &hub](UIRiverRumbleNotice& window) {
    window.texts = {{"title/text", proto->name()},
                    {"description", Format(proto->ui_welcome_description(), {proto->level_count})},
                    {"reward_widget/amount", Format("{0:N0}", {proto->reward_gold_amount})}};
    // While the hub is busy with a join the caption stays empty, and Start then hides the button
    // and shows "loading" instead.
    if (!hub.IsJoinBusy()) window.caption = L::T("Играть");
    window.finish_time = finish_time;
    window.closes_with_timer = true;
    window.has_prize = true;
    window.on_button = join_in_time;
    if (JoinsInAnyCase(hub, *proto)) window.on_dismiss = join_in_time;
  };
  Open(proto->welcome_ui, init, wait_other_ui);
}

}  // namespace

void UIRiverRumbleNotice::Start() {
  const std::string panel = UIRiverRumbleHelper::PANEL;
  for (const Text& text : texts) Part(panel + text.path).Write(text.text);
  // The close button and "loading" are optional, as not every layout has them; the green button is
  // required.
  if (const Place close = FindPart(panel + "close_btn")) close.OnPress([this] { Answer(on_dismiss); });
  const Place button = Part(panel + "green_btn");
  button.Show(!caption.empty());
  if (const Place loading = FindPart(panel + "loading")) loading.Show(caption.empty());
  button["image/text"].Write(caption);
  button.OnPress([this] { Answer(on_button); });
  if (finish_time != 0) ShowTimer();
  if (has_prize)
    UIRiverRumbleHelper::SetupConditionalReward(Part(panel + "reward_widget/gifts_message/gifts_message_anim"), 1,
                                                EnumIconDisplayMode::InstantiatePrefab);
  // Set last: OnClose takes a window without it for one that was never seen.
  is_shown = true;
}

void UIRiverRumbleNotice::OnClose() {
  // Added before the base class closes the window, so that on_unseen is among the callbacks when
  // they run.
  if (!is_shown) AddCloseCb(on_unseen);
  UIWindowBase::OnClose();
}

void UIRiverRumbleNotice::Answer(const Action& action) {
  // Only the first answer counts. A second press while the window is closing would otherwise add
  // another callback, for instance both play and cancel.
  if (std::exchange(is_answered, true)) return;
  AddCloseCb(action);
  CloseSelf();
}

void UIRiverRumbleNotice::ShowTimer() {
  auto& timer = AddComponentOnce<TimerView>(Part(std::string(UIRiverRumbleHelper::PANEL) + "time_counter/text"));
  timer.format = TimerView::Format::Interval;
  // Stops at zero: with finish_time 100 and the clock at 103 the result is 0 and not a difference
  // below zero.
  timer.Init([end = finish_time] { return end > G::time_stamp() ? end - G::time_stamp() : 0; });
  if (closes_with_timer) timer.on_time_run_out = [this] { CloseSelf(); };
}

void UIRiverRumbleWelcome::Show(RiverRumbleHub& hub, const RiverRumbleTimetableItem& item, Action start,
                                bool wait_other_ui) {
  // The finish is reckoned from the timetable, as no contest exists yet: a start_stamp of 1000 and
  // a duration of 600 give 1600. The id is copied, since item is only a reference.
  ShowWelcome(
      hub, hub.configs.Find<ProtoRiverRumble>(item.proto_id), item.start_stamp + item.duration,
      [&hub, id = item.id] { hub.TryJoin(id); }, std::move(start), wait_other_ui);
}

void UIRiverRumbleWelcome::Show(RiverRumbleHub& hub, const RiverRumble& rumble, Action start, bool wait_other_ui) {
  ShowWelcome(
      hub, rumble.FindProto(), rumble.GetFinishTime(), [&hub, id = rumble.id] { hub.TryReJoin(id); }, std::move(start),
      wait_other_ui);
}

void UIRiverRumbleRestart::Show(const RiverRumble& rumble, bool wait_other_ui) {
  const ProtoRiverRumble* const proto = rumble.FindProto();
  if (!proto) return;
  const auto init = [proto, end = rumble.CooldownEnd()](UIRiverRumbleNotice& window) {
    window.texts = {{"title/text", proto->name()}, {"description", proto->ui_restart_description()}};
    window.caption = L::T("Закрыть");
    window.finish_time = end;
    window.closes_with_timer = true;
  };
  Open(proto->restart_ui, init, wait_other_ui);
}

void UIRiverRumbleGuide::Show(const RiverRumble& rumble) {
  const ProtoRiverRumble* const proto = rumble.FindProto();
  if (!proto || rumble.steps.empty()) return;
  // count_players leaves out the player, so one is added: 99 others make a contest of 100. Both
  // numbers are taken now, before the window opens.
  const auto init = [proto, players = rumble.steps.front().count_players + 1,
                     levels = rumble.target_progress](UIRiverRumbleNotice& window) {
    window.texts = {{"title/text", proto->name()},
                    {"reward_widget/amount", Format("{0:N0}", {proto->reward_gold_amount})},
                    {"step_1/text", Format(proto->ui_guide_description_step1(), {players})},
                    {"step_2/text", Format(proto->ui_guide_description_step2(), {levels})},
                    {"step_3/text", proto->ui_guide_description_step3()},
                    {"description", proto->ui_guide_description_lose()}};
    window.caption = L::T("Нажмите для продолжения /note on a button");
  };
  Open(proto->guide_ui, init, false);
}

void UIRiverRumbleEnd::Show(const RiverRumble& rumble) {
  const ProtoRiverRumble* const proto = rumble.FindProto();
  if (!proto) return;
  const bool won = rumble.status == EnumRiverRumbleStatus::WinFinished;
  const auto init = [proto, won](UIRiverRumbleNotice& window) {
    window.texts = {{"title/text", proto->name()},
                    {"description", won ? proto->ui_end_description_win() : proto->ui_end_description_lose()},
                    {"description_1", proto->ui_end_description()}};
    window.caption = L::T("Хорошо");
  };
  Open(proto->end_ui, init, true);
}

// The level must not be lost because of this notice: play runs at once when there is no proto or
// window class, and also when the window fails to open. Otherwise the player's answer picks play
// or cancel.
void UIRiverRumbleWarning::Show(const RiverRumble& rumble, Action play, Action cancel) {
  const ProtoRiverRumble* const proto = rumble.FindProto();
  const WindowClass* const type = proto ? WindowClass::Find(proto->warning_ui.ui_class) : nullptr;
  if (!type) return play();
  // Levels still to be won: a target of 7 with progress 3 leaves 4. The result is unsigned, so
  // progress must not exceed the target.
  const std::uint32_t left = rumble.target_progress - rumble.progress;
  const auto init = [=](UIRiverRumbleNotice& window) {
    window.texts = {{"title/text", L::T("Внимание!")},
                    {"description", Format(proto->ui_warning_description(), {left})},
                    {"description_1", proto->ui_warning_description1()}};
    window.caption = L::T("Хорошо");
    window.on_button = play;
    window.on_dismiss = cancel;
    window.on_unseen = [type, play] {
      // A window that was merely closed before it showed starts nothing; only a failed one lets
      // the level begin.
      if (HasFailed(*type)) play();
    };
  };
  Open(proto->warning_ui, init, true);
}

}  // namespace game
