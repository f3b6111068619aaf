/*
 * Runs the steps around the HUD's appearance, each split into CanRun, which decides whether there
 * is anything to do, and Run, which starts it. A step that finishes at once calls Proceed, while
 * one that waits hands a callback to a routine, a letter, the markers or the HUD. RemindNoLives
 * passes no callback and ends through IsOver alone. The quest progress mark lives in the owner,
 * and the want of lives in a static flag, so both can be set before their step is asked.
 */
#include "world/idle/tasks/hud_tasks.h"

#include <utility>

#include "common/g.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/mail/letter.h"
#include "progression/mail/letters_manager.h"
#include "progression/progression_windows.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/ui.h"
#include "ui/windows/failures.h"
#include "ui/windows/notices.h"
#include "ui/windows/window_end.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"
#include "world/quests/quest_pack.h"
#include "world/quests/quest_reward_milestones.h"
#include "world/quests/quest_system.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/quests/windows/ui_quest_new_task_label.h"
#include "world/quests/windows/ui_quest_progress_bar.h"
#include "world/quests/windows/ui_quest_reward.h"

namespace game {

bool ShowQuestProgress::CanRun() {
  // The mark stays with the owner, so it can outlast the progress that set it. Run then starts
  // ShowBars all the same, which skips its loop and goes straight to done.
  if (!pack || !pack->rewards) return false;
  if (pack->rewards->HasNewProgress()) owner().MarkNewQuestProgress();
  return owner().has_new_quest_progress() && !UI::Find<UIQuestProgressBar>();
}

void ShowQuestProgress::Run() {
  showing = owner().StartRoutine(ShowBars(pack, ProceedLater()));
}

void ShowQuestProgress::deinit() {
  EnterIdleTask::deinit();
  // ShowBars waits over many frames and holds the callback to proceed, so it must not go on after
  // the step has ended.
  showing.Stop();
}

Task<void> ShowQuestProgress::ShowBars(QuestPack* pack, Action done) {
  co_await WaitForNewTaskLabel();
  // Each pass shows one bar and waits until that bar and a reward opened meanwhile are gone.
  // Progress is asked for again afterwards, because a single window may not use it all up.
  while (pack->rewards->HasNewProgress()) {
    const WindowEnd end;
    auto& bar = OpenNotice<UIQuestProgressBar>();
    bar.quests = owner().quests;
    bar.pack = pack;
    bar.AddCloseCb(end);
    co_await end.Comes();
    while (UIQuestReward::IsUnderWay()) co_await NextFrame{};
    // A window that failed can't be relied on to have paid or marked anything. Without PayUnseen
    // the progress could stay new, and the loop would open the same window again.
    if (HasFailed(WindowClass::Of<UIQuestProgressBar>()) || HasFailed(WindowClass::Of<UIQuestReward>()))
      PayUnseen(*pack);
  }
  done();
}

void ShowQuestProgress::PayUnseen(QuestPack& pack) {
  pack.rewards->CheckPendingRewards(pack.rewards->GetMilestonesCount());
  owner().quests->MarkPackProgressAsSeen(pack);
}

// Waits in three stages: until the label has loaded, until an existing one can be found, and until
// it reports "closed". Without a label it returns at once, and a label that is destroyed early
// ends the last wait too, since its Ref turns null.
Task<void> ShowQuestProgress::WaitForNewTaskLabel() {
  while (UIQuestNewTaskLabel::is_loading) co_await NextFrame{};
  while (UI::Exists<UIQuestNewTaskLabel>() && !UI::Find<UIQuestNewTaskLabel>(UI::Any)) co_await NextFrame{};
  const Ref<UIQuestNewTaskLabel> label = UI::Find<UIQuestNewTaskLabel>(UI::Any);
  if (!label) co_return;
  bool is_closed = false;
  // The handler writes to the local is_closed by reference, so the subscription must not outlive
  // this coroutine.
  const Subscription listening =
      AddComponentOnce<AnimationEventListner>(label->Owner()).on_event.Subscribe([&is_closed](const std::string& name) {
        is_closed = is_closed || name == "closed";
      });
  while (label && !is_closed) co_await NextFrame{};
}

bool ShowLetters::CanRun() {
  return G::self->letters_manager->GetLettersCount() > 0;
}

void ShowLetters::Run() {
  ShowNextLetter();
}

// Shows one letter and passes itself on as the callback, so the chain runs until no letter is
// found. Only then do the HUD and the markers return and the step proceeds.
void ShowLetters::ShowNextLetter() {
  LettersManager& letters = *G::self->letters_manager;
  const std::uint32_t count = letters.GetLettersCount();
  const std::shared_ptr<ILetter> letter = count > 0 ? letters.FindFirstLetter() : nullptr;
  if (!letter) {
    UIIdleHudBase::Show();
    UIMarkersUtil::Show();
    return Proceed();
  }
  UIIdleHudBase::Hide();  // again, when a letter with a window of its own has brought it back
  UIMarkersUtil::Hide();
  const Action show_next = Later([this] { ShowNextLetter(); });
  // The first argument tells the letter whether it is the last: true with one letter left, false
  // with three. A letter that returns true has taken over the display and the callback, so the
  // common window and the save below are left out.
  if (letter->CustomShow(count == 1, show_next)) return;
  ShowLetter(letter, show_next);
  G::self->SaveStateAsync().Forget();
}

// Tests the opposite of RefreshExistingHUD, so at a given moment just one of the two finds work:
// markers are spawned without a HUD and refreshed with one.
bool SpawnQuestMarkers::CanRun() {
  return !UI::Find<UIIdleHud>();
}

void SpawnQuestMarkers::Run() {
  UIMarkersUtil::Show();
  UIQuestMarker::ShowAll(ProceedLater());
}

bool RefreshExistingHUD::CanRun() {
  return UI::Find<UIIdleHud>() != nullptr;
}

void RefreshExistingHUD::Run() {
  UIQuestMarker::Refresh();
  UIMarkersUtil::Show();
  Proceed();
}

bool HUDAwaitFullOpen::CanRun() {
  // IsOver watches this Ref. If the HUD is destroyed before it has opened, after_full_open can't
  // be counted on, and the empty Ref ends the step instead.
  hud = owner().ui;
  return hud && !hud->IsFullyOpen();
}

void HUDAwaitFullOpen::Run() {
  hud->after_full_open = ProceedLater();
}

// Time, or a letter on the way home, may have brought all the lives that the player can have.
bool RemindNoLives::CanRun() {
  // The exchange clears the flag whatever the state of the lives is, so one call of Arm gives at
  // most one reminder. If the lives are full by now, the reminder is dropped and not kept for
  // later.
  return std::exchange(no_lives, false) &&
         G::self->player_lives->GetState() == PeriodicRegenerator::State::Regenerating;
}

void RemindNoLives::Run() {
  owner().ShowMoreLives();
}

// The window counts from the moment at which it is asked for.
bool RemindNoLives::IsOver() {
  return !UI::RequiresUserInteraction();
}

}  // namespace game
