// UIQuestCardBehaviour shows one task of a season's quest. It shows the progress that the player has seen, until the
// tab lets it play what is new; and it follows its task when that is replaced or its quest begins again.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/motion/animation.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "progression/global_quests/global_quest.h"
#include "ui/place.h"

namespace game {

class BattlePass;
class GlobalQuestSystem;
class LinearSmoothProgressBar;
class SmoothProgressText;

enum class QuestCardType { Daily, Permanent };

class UIQuestCardBehaviour final : public engine::Component, public engine::AnimationListener {
 public:
  static constexpr float PROGRESS_TWEEN_TIME = 0.25f;
  static constexpr float OPEN_TIME = 0.2f, CLOSE_TIME = 1;  // of its width, in the row

  void Init(const BattlePass& pass, GlobalQuest& quest, std::uint32_t task_id, GlobalQuestSystem& quests,
            QuestCardType type, std::function<void()> on_change);
  void UpdateContent();

  GlobalQuest& GetQuest() const { return *quest; }
  const std::shared_ptr<GlobalQuestTask>& GetTask() const { return task; }

  // News that the player has to be shown
  bool IsComplete() const;
  bool IsSeenComplete() const;
  bool HasNotSeenProgress() const;
  bool IsActivated() const { return quest->IsActive(); }
  bool IsFolded() const;  // the card that counts down has its place
  bool IsClosed() const { return task && task->IsCardClosed(); }
  bool BeginsAnew() const { return quest->IsActive() && !is_seen_activated; }
  bool IsSeenSpoiled() const { return is_seen_spoiled; }
  bool IsSeenReactivatedTask() const { return is_seen_reactivated_task; }

  void SetSeenReactivated();
  void SetSeenSpoiled();
  void SetSeenReactivatedTask() { is_seen_reactivated_task = true; }
  void SetClosed(bool closed);
  void UpdateLastSeenProgress();
  void UpdateTask();  // its quest may have replaced it

  engine::Task<void> UpdateProgress();
  engine::Task<void> UpdateBonusProgress();  // what counted double
  engine::Task<void> PlayOpenAnim();
  engine::Task<void> PlayCloseAnim();
  engine::Task<void> PlayCompleteAnim();

  void OnAnimationEvent(const std::string& name) override;

 private:
  void Listen(GlobalQuestSystem& quests);
  void OnQuestReactivated(GlobalQuest& started);
  void ShowPlaceholder(bool is_shown);
  void FillTask();
  bool IsOver() const;  // nothing of the quest is left to be shown
  engine::Task<void> PlayFlipAnim();
  Place Part(std::string_view path) const;

  const BattlePass* pass = nullptr;
  GlobalQuest* quest = nullptr;
  std::shared_ptr<GlobalQuestTask> task;  // none while the quest has none
  std::uint32_t task_id = 0;
  QuestCardType type = QuestCardType::Daily;
  std::function<void()> on_change;
  engine::Ref<LinearSmoothProgressBar> progressbar, bonus_progressbar;
  engine::Ref<SmoothProgressText> text_progress;
  std::array<Subscription, 5> events;
  float width = 0;
  bool is_seen_spoiled = false, is_seen_activated = false, is_seen_reactivated_task = true;
  bool skip_seen = false;  // it closes: a new beginning is not seen yet
};

// Changes an object's width over time.
engine::Task<void> ChangeWidth(engine::Ref<engine::SceneObject> object, float duration, float from, float to);

}  // namespace game
