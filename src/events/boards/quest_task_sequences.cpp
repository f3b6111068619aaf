// The sequences that the cards of a quest board play. Each is a routine of the window and locks its input while a card
// moves.
#include <algorithm>
#include <cmath>
#include <optional>

#include "common/g.h"
#include "engine/canvas/scroll_view.h"
#include "events/boards/quest_task_panel.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "progression/global_quests/global_quest.h"
#include "records/events/rewards.h"
#include "script/runtime/interpreter.h"
#include "tutorials/tutorial.h"
#include "ui/motion/tween.h"
#include "ui/windows/input_lock.h"

namespace game {

// Runs the card motions of a quest board one routine at a time, so no two ever move cards
// together. A request that comes while one plays stays in its flag or queue until a later call
// finds the panel idle. A full replay goes before the board's closing step, and that before single
// cards from unseen_slots_queue. Plan turns what a slot has not shown yet into a Step, and Play
// carries it out: it scrolls to the card, fills the bars, pays, marks as seen and turns the card.
// Marks come after the bars, which move only while progress is unseen.
void QuestTaskPanel::Update() {
  if (IsBusy()) return;
  if (std::exchange(wants_update, false)) {
    sequence = host.StartRoutine(PlayAll());
  } else if (std::exchange(wants_after_cards, false)) {
    sequence = host.StartRoutine(PlayAfterCards());
  } else if (!unseen_slots_queue.empty()) {
    SlotView& slot = *unseen_slots_queue.front();
    unseen_slots_queue.pop_front();
    sequence = host.StartRoutine(PlaySlotSeq(slot));
  }
}

// Settles on one change per card. Spoiled outranks Complete, and Complete outranks Progress;
// has_progress is kept beside it, since a spoiled or complete card may still have a bar to fill
// first.
QuestTaskPanel::Step QuestTaskPanel::Plan(SlotView& slot) {
  GlobalQuest& quest = slot.GetQuest();
  Step step{&slot, Change::None, slot.HasNotSeenProgress(), &quest, nullptr};
  if (slot.IsSpoiled() && !slot.IsSeenSpoiled())
    step.change = Change::Spoiled;
  else if (slot.IsComplete() && !slot.IsSeenComplete())
    step.change = Change::Complete;
  else if (step.has_progress)
    step.change = Change::Progress;
  // IsComplete was true, so FindTask finds a task here. The step shares ownership of it, because
  // the quest may let go of the task before Pay hands it to ClaimTaskReward.
  if (step.change == Change::Complete) step.task = slot.FindTask()->shared_from_this();
  return step;
}

std::vector<std::vector<QuestTaskPanel::Step>> QuestTaskPanel::PlanAll() const {
  std::vector<std::vector<Step>> all;
  for (const auto& slots : slots_by_quest) {
    auto& steps = all.emplace_back();
    for (SlotView* slot : slots) steps.push_back(Plan(*slot));
  }
  return all;
}

Task<void> QuestTaskPanel::PlayAll() {
  board.BeforeQuestTaskSlotsUpdate();
  co_await board.BeforeCards();
  // All steps are planned before the first card moves, so a payment for one card doesn't change
  // what is planned for the next. Each group must hold a slot, as steps[0] is read unchecked.
  for (std::vector<Step>& steps : PlanAll()) {
    if (steps[0].quest->IsFinished() && steps[0].quest->GetTasksCount() > 1) {
      co_await PlayMultipleCompletion(std::move(steps));
      continue;
    }
    for (const Step& step : steps) co_await Play(step);
  }
  // The flag is cleared whether or not an active slot is found, so this scroll is tried only in
  // the first full replay.
  if (SlotView* slot = std::exchange(first_show, false) ? FindFirstActiveSlot() : nullptr)
    co_await PlayScrollToSlot(*slot, false);
  co_await board.AfterCards();
  board.AfterQuestTaskSlotsUpdate();
}

Task<void> QuestTaskPanel::PlaySlotSeq(SlotView& slot) {
  board.BeforeQuestTaskSlotsUpdate();
  // Planned when its turn comes and not when it was queued, so the step takes in whatever has
  // changed in between.
  co_await Play(Plan(slot));
  co_await board.AfterCards();
  board.AfterQuestTaskSlotsUpdate();
}

Task<void> QuestTaskPanel::PlayAfterCards() {
  co_await board.AfterCards();
}

// The card of a task that has come back says nothing of it until it has turned.
Task<void> QuestTaskPanel::Play(Step step) {
  if (step.slot->IsActivated() && !step.slot->IsSeenActivated()) co_await PlayActivated(*step.slot);
  switch (step.change) {
    case Change::None: break;
    case Change::Spoiled: co_await PlaySpoiled(step); break;
    case Change::Complete: co_await PlayCompletion(step); break;
    case Change::Progress: co_await PlayNewProgress(*step.slot); break;
  }
}

Task<void> QuestTaskPanel::PlaySpoiled(Step step) {
  const InputLock lock;
  co_await PlayScrollToSlot(*step.slot);
  if (step.has_progress) {
    co_await step.slot->UpdateProgress();
    co_await step.slot->UpdateBonusProgress();
  }
  // This has to stand between the bars and PlaySpoilAnim. Any earlier, the bars would find nothing
  // unseen and stay still; any later, the quest would count as seen spoiled and
  // UpdateLastSeenProgress would return without a mark.
  step.slot->UpdateLastSeenProgress();
  co_await step.slot->PlaySpoilAnim();
  co_await step.slot->PlayFlipAnim();
}

Task<void> QuestTaskPanel::PlayCompletion(Step step) {
  co_await Pay(step);
  const InputLock lock;
  co_await step.slot->PlayFlipAnim();
}

// The grant and the mark that it was granted lie in one frame, so that no save falls between them.
Task<void> QuestTaskPanel::Pay(Step step) {
  // Held in an optional so that the lock can be let go and taken again half way through.
  std::optional<InputLock> lock(std::in_place);
  co_await PlayScrollToSlot(*step.slot);
  if (step.has_progress) {
    co_await step.slot->UpdateProgress();
    co_await step.slot->UpdateBonusProgress();
  }
  lock.reset();  // a lesson wants taps
  co_await TryRunQuestTutorial(*step.slot);
  lock.emplace();
  gvnt.ClaimTaskReward(*step.quest, *step.task);
  step.slot->UpdateLastSeenProgress();
  // From here on the routine only shows what is already granted and marked.
  co_await board.PlayRewardFlightAnim(*step.slot);
  co_await step.slot->PlayCompleteAnim();
}

Task<void> QuestTaskPanel::PlayNewProgress(SlotView& slot) {
  const InputLock lock;
  co_await PlayScrollToSlot(slot);
  co_await slot.UpdateProgress();
  co_await slot.UpdateBonusProgress();
  slot.UpdateLastSeenProgress();
}

Task<void> QuestTaskPanel::PlayActivated(SlotView& slot) {
  const InputLock lock;
  co_await PlayScrollToSlot(slot);
  // Marked before the turn, since SlotView::Update, which redraws the card half way, shows an
  // active quest as coming soon until the mark is set.
  slot.SetSeenReactivated();
  co_await slot.PlayFlipAnim();
}

// PlayMultipleCompletion pays for all tasks before the first card turns.
Task<void> QuestTaskPanel::PlayMultipleCompletion(std::vector<Step> steps) {
  // With the changes Complete, None and Complete, the first and third cards are paid in turn, then
  // both turn in the same order, and the second stays still.
  for (const Step& step : steps) {
    if (step.change == Change::Complete)
      co_await Pay(step);
    else if (step.has_progress)
      co_await PlayNewProgress(*step.slot);
  }
  const InputLock lock;
  for (const Step& step : steps)
    if (step.change == Change::Complete) co_await step.slot->PlayFlipAnim();
}

Task<void> QuestTaskPanel::TryRunQuestTutorial(SlotView& slot) {
  Tutorial& tutorial = *gvnt.hub.tutorial;
  const std::uint32_t id = gvnt.GetFirstQuestTutorial();
  // An id of 0 means there is no lesson to run. One that has left the Inactive state isn't started
  // again, and a busy tutorial isn't interrupted.
  if (id == 0 || tutorial.IsBusy() || tutorial.GetTutorialState(id) != EnumTutorialState::Inactive) co_return;
  const auto push_card = [card = slot.slot_root] { Interpreter::instance().PushValue(DynVal::NewObj(card.Get())); };
  tutorial.RunTutorial(id, {.push_arguments = push_card});
  const auto is_over = [&tutorial] { return !tutorial.IsBusy(); };  // also when another one has cut it off
  co_await Until(is_over);
}

Task<void> QuestTaskPanel::PlayScrollToSlot(SlotView& slot, bool right_edge) {
  const float target = GetScrollPos(slot, right_edge);
  // A card already in place costs neither a lock nor a wait: at 0.4995 with a target of 0.5 the
  // gap is 0.0005, and the routine ends at once.
  if (std::abs(scroll_rect->HorizontalPosition() - target) < 0.001f) co_return;
  const InputLock lock;
  Tween::ScrollTo(*scroll_rect, {target, 0}, SCROLL_TWEEN_TIME);
  // The tween runs by itself, so the routine waits for as long as it takes; without this the lock
  // would go while the row still moves.
  co_await Seconds{SCROLL_TWEEN_TIME};
}

}  // namespace game
