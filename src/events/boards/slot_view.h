// SlotView is one card of an event's quest board. It shows a task of a global quest as the player last saw it, and has
// the motions that lead to how the task stands now.
//
// Its board runs the motions on its window, and stops them before the card goes.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "records/events/currency_events.h"
#include "ui/place.h"

namespace engine {
class Image;
}

namespace game {

class AnimatedStockCounterLabel;
class GlobalQuest;
class GlobalQuestSequence;
class GlobalQuestSystem;
class GlobalQuestTask;
class GvntWithQuestRewards;
class LinearSmoothProgressBar;
class SmoothProgressText;

class SlotView {
 public:
  static constexpr float PROGRESS_TWEEN_TIME = 0.5f;

  SlotView(const GvntWithQuestRewards& gvnt, const ConfGvntQuestTaskSlot& spec, SceneObject& slot_root);
  SlotView(const SlotView&) = delete;

  void Update();
  GlobalQuest& GetQuest() const;
  GlobalQuestTask* FindTask() const;  // none when the quest has rolled no such task

  bool IsActivated() const;
  bool IsSpoiled() const;
  bool IsComplete() const;
  bool IsSeenComplete() const;
  bool HasNotSeenProgress() const;
  bool IsSeenSpoiled() const { return is_seen_spoiled; }
  bool IsSeenActivated() const { return is_seen_activated; }

  // The quests remember what the player has seen of them.
  void SetSeenSpoiled();
  void SetSeenReactivated();
  void UpdateLastSeenProgress();

  Task<void> UpdateProgress();       // without the part that a bonus has added, if that has a bar of its own
  Task<void> UpdateBonusProgress();  // that part
  Task<void> PlayCompleteAnim();
  Task<void> PlayFlipAnim();  // half way the card shows how things stand
  Task<void> PlaySpoilAnim();

  std::uint32_t quest_id = 0;  // shown now
  const std::uint32_t task_id;
  const Place slot_root;
  Place reward_icon;
  Event<SlotView&> OnReactivated, OnProgressChanged, OnClick;

 private:
  void Init();
  void ShowComingSoon();
  void ShowTask(GlobalQuestTask& task);
  void SetTaskPartsActive(bool active) const;
  void OnAnimEvent(const std::string& name);
  void ConsiderNewTask(const GlobalQuest& quest);
  Place Plate(const char* path) const;
  std::uint32_t GetCurrentQuestId() const;

  const GvntWithQuestRewards& gvnt;
  GlobalQuestSystem& quests;
  const ConfGvntQuestTaskSlot spec;
  const GlobalQuestSequence* quest_sequence = nullptr;
  Ref<LinearSmoothProgressBar> progressbar, bonus_progressbar;  // a card may have no bonus
  Ref<SmoothProgressText> text_progress;
  Ref<Animator> animator, progress_x2_animator, done_mark, reward_root;
  bool is_seen_spoiled = false, is_seen_activated = false;
  std::vector<Subscription> handlers;
};

// An event's currency, and how much of it the player has.
class ResourceCounter {
 public:
  ResourceCounter(Place icon, SceneObject& text, std::uint32_t currency);
  ResourceCounter(Place root, std::uint32_t currency);
  void Hold(bool hold) const;  // what it shows, while something is on its way to it

  Ref<SceneObject> icon;
  Ref<AnimatedStockCounterLabel> counter;
};

}  // namespace game
