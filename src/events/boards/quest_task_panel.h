// QuestTaskPanel is the row of an event's quest cards: two for daily quests, three for permanent ones. It plays what
// has changed since the player last looked, card by card: progress, rewards, and tasks that come and go.
//
// Both boards have one. A board says what surrounds the cards, as an IQuestBoard.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "events/boards/slot_view.h"
#include "ui/place.h"

namespace engine {
class ScrollView;
}

namespace game {

class GlobalQuest;
class GlobalQuestTask;
class GvntWithQuestRewards;

class IQuestBoard {
 public:
  virtual void BeforeQuestTaskSlotsUpdate() {}
  virtual Task<void> BeforeCards();  // when all cards are brought up to date
  virtual Task<void> PlayRewardFlightAnim(SlotView& slot) = 0;
  virtual Task<void> AfterCards();
  virtual void AfterQuestTaskSlotsUpdate() {}
  virtual void OnQuestSlotClick() = 0;

 protected:
  ~IQuestBoard() = default;
};

class QuestTaskPanel {
 public:
  static constexpr std::size_t DAILY_SLOTS_AMOUNT = 2;
  static constexpr float SCROLL_TWEEN_TIME = 0.25f;

  QuestTaskPanel(Place root, GvntWithQuestRewards& gvnt, Component& host, IQuestBoard& board);
  QuestTaskPanel(const QuestTaskPanel&) = delete;
  ~QuestTaskPanel() { sequence.Stop(); }

  void UpdateSlots();                                 // at once, as the player last saw them
  void UpdateTaskProgress() { wants_update = true; }  // plays all that is new
  void CheckAfterCards() { wants_after_cards = true; }
  void ScrollToFirstAvailableSlot();  // at once
  void Update();                      // once a frame, while cards may move
  bool IsBusy() const { return sequence.IsRunning(); }

 private:
  enum class Change { None, Spoiled, Complete, Progress };
  // Step keeps what was new when it was decided to show it; the quest may go on meanwhile.
  struct Step {
    SlotView* slot;
    Change change;
    bool has_progress;
    GlobalQuest* quest;
    std::shared_ptr<GlobalQuestTask> task;
  };

  void InitQuestTasks();
  void AddCards(const char* block, std::size_t amount);  // for the next tasks
  void UpdateTimer() const;
  SlotView* FindFirstActiveSlot() const;

  static Step Plan(SlotView& slot);
  std::vector<std::vector<Step>> PlanAll() const;  // by quest
  Task<void> PlayAll();
  Task<void> PlaySlotSeq(SlotView& slot);
  Task<void> PlayAfterCards();
  Task<void> Play(Step step);
  Task<void> PlaySpoiled(Step step);
  Task<void> PlayCompletion(Step step);
  Task<void> PlayNewProgress(SlotView& slot);
  Task<void> PlayActivated(SlotView& slot);
  Task<void> PlayMultipleCompletion(std::vector<Step> steps);
  Task<void> Pay(Step step);
  Task<void> TryRunQuestTutorial(SlotView& slot);

  Task<void> PlayScrollToSlot(SlotView& slot, bool right_edge = true);
  float GetScrollPos(const SlotView& slot, bool right_edge) const;
  float GetSlotPos(const SlotView& slot, bool right_edge) const;

  const Place root;
  GvntWithQuestRewards& gvnt;
  Component& host;
  IQuestBoard& board;
  Ref<ScrollView> scroll_rect;
  Place timer_root;
  std::vector<std::unique_ptr<SlotView>> slot_views;   // the daily ones first
  std::vector<std::vector<SlotView*>> slots_by_quest;  // as the board opened
  std::deque<SlotView*> unseen_slots_queue;
  Routine sequence;
  bool wants_update = false, wants_after_cards = false, first_show = true;
  std::vector<Subscription> handlers;
};

}  // namespace game
