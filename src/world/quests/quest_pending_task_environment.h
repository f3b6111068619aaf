// The one task that the player is busy with: from the tap that starts it until it is done or given up.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

class Quest;
class QuestSystem;
class QuestTask;
struct ConfQuestTaskAction;
struct QuestEvent;

class QuestPendingTaskEnvironment {
 public:
  enum class Status : std::int32_t {
    Started = 0,
    NotStartedNoResources = 1,
    NotStartedBusy = 2,
    Cancelled = 3,
    Completed = 4,
    NotStartedAssetsMissing = 5,
  };

  explicit QuestPendingTaskEnvironment(QuestSystem& quests);

  bool StartTask(Quest& quest);  // its current one; the listeners hear why not
  Status CheckTaskStart(const QuestTask& task, const Quest& quest) const;
  void Reset(Status status);

  bool InProgress() const { return current_task != nullptr; }
  const ConfQuestTaskAction& action() const;  // of the task in progress

  Event<Status, QuestTask&, Quest*> OnUpdate;                       // without the quest when the task ends
  std::function<bool(const QuestTask&, const Quest&)> CheckAssets;  // whether what it shows is on the device

  Quest* current_quest = nullptr;
  QuestTask* current_task = nullptr;

 private:
  void CommenceTask();
  void OnQuestEvent(const QuestEvent& event);
  void Notify(Status status, QuestTask& task, Quest* quest) const { OnUpdate(status, task, quest); }

  QuestSystem& quests;
  Subscription quest_events;
};

}  // namespace game
