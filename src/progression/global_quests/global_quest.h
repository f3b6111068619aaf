// GlobalQuest is a list of tasks that levels advance. It finishes when they are complete, or else replaces them and
// goes on; it spoils when its time is up. Nothing is cleared away before the player has seen it.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "progression/global_quests/global_quest_task.h"
#include "progression/global_quests/tracker_processor.h"
#include "records/save/progress.h"
#include "save/auto_increment_id_factory.h"

namespace game {

class Configs;
class GlobalQuestTaskGenerator;
struct DataGame;

// GlobalQuestContext is what the quests of one system share.
struct GlobalQuestContext {
  using GeneratorCreator = std::function<std::unique_ptr<GlobalQuestTaskGenerator>(const ConfGlobalQuestTaskPool&)>;

  Configs& configs;
  std::function<std::uint32_t()> time_getter;
  GeneratorCreator quest_task_generator_creator;
  AutoIncrementIdFactory task_ids;
};

class GlobalQuest {
 public:
  using TaskPtr = std::shared_ptr<GlobalQuestTask>;
  using Filter = std::function<bool(const GlobalQuestTask&)>;

  GlobalQuest(GlobalQuestContext& context, const ConfGlobalQuest& conf)
      : conf(conf), restart_interval(conf.restart_interval), context(context) {}
  GlobalQuest(const GlobalQuest&) = delete;

  void Start(bool is_restart);
  void Finish();
  void Spoil();
  void SeenFinish();
  void SetSeenSpoiled();
  void SetSeenReactivated();
  void Reset();
  void TurnOnImmediateRegen();  // tasks are replaced as soon as they have been seen complete
  void FollowTheClockBack();

  // Progress is tracked, committed and rolled back only for tasks that are not complete.
  void TrackAction(std::uint32_t amount, std::uint32_t bonus_amount, const Filter& filter);
  void TrackUncommittedAction(std::uint32_t amount, std::uint32_t bonus_amount, const Filter& filter);
  void CommitProgress();
  void RollbackProgress();

  // These checks return whether they have changed the quest's state.
  bool CheckFinish();
  bool CheckSeenFinish();
  bool CheckSpoil();
  bool CheckRegen();  // whether it was time, and every complete task has been replaced

  bool IsInactive() const { return state == EnumGlobalQuestState::Inactive; }
  bool IsActive() const { return state == EnumGlobalQuestState::Active; }
  bool IsFinished() const { return state == EnumGlobalQuestState::Finished; }
  bool IsSpoiled() const { return state == EnumGlobalQuestState::Spoiled; }
  bool IsSeenFinished() const { return state == EnumGlobalQuestState::SeenFinished; }
  bool IsSeenSpoiled() const { return state == EnumGlobalQuestState::SeenSpoiled; }
  bool IsSeenReactivated() const { return seen_restart; }

  std::int32_t GetTasksCount() const { return std::int32_t(tasks.size()); }
  std::int32_t GetCompleteTasksCount() const;
  std::int32_t GetSeenCompleteTasksCount() const;
  bool HasNotSeenCompleteTasks() const { return GetCompleteTasksCount() != GetSeenCompleteTasksCount(); }

  bool Regenerating() const { return conf.regen_interval != 0; }
  bool IsWaitForRegen() const { return Regenerating() && regen_time != 0; }
  bool IsRegenTime() const { return IsWaitForRegen() && now() >= regen_time; }
  std::uint32_t GetRegenInterval() const;  // seconds from now
  bool HasRestartInterval() const { return restart_interval != 0; }
  std::int64_t RemainingTimeForRestart() const;
  bool CanRestartNow() const { return RemainingTimeForRestart() == 0; }
  // Whether others follow the tasks that are done, before whatever the quest belongs to is over.
  bool WillBringTasks(std::uint32_t seconds_left) const;

  void Restore(const DataGlobalQuest& row, const std::vector<DataGlobalQuestTask>& task_rows);
  void Save(DataGame& data_game) const;
  DataGlobalQuest ToData() const;
  void Dispose() { task_listeners.clear(); }

  const ConfGlobalQuest& conf;
  std::vector<TaskPtr> tasks;                                           // windows may sort them
  std::unique_ptr<GlobalQuestTaskTrackerProcessor> tracking_processor;  // at least while it is active
  EnumGlobalQuestState state = EnumGlobalQuestState::Inactive;
  bool seen_restart = false;
  std::uint32_t start_time = 0, finish_time = 0;
  std::uint32_t regen_time = 0;    // 0: nothing is due
  std::uint32_t restart_interval;  // counted from the start
  bool regen_immediately = false;
  Event<GlobalQuest&> OnFinished, OnSeenFinished;
  Event<GlobalQuest&, GlobalQuestTask&> OnTaskProgress, OnTaskLastSeenProgress;

 private:
  struct TaskListeners {
    Subscription progress, last_seen_progress;
  };

  std::uint32_t now() const { return context.time_getter(); }
  bool IsLastOfChain() const;
  TaskPtr MakeTask(const ConfGlobalQuestTask& task_conf, std::uint32_t id);  // none when its pool yields nothing
  TaskPtr RestoreTask(const ConfGlobalQuestTask& task_conf, const DataGlobalQuestTask& row);
  void AddTask(const TaskPtr& task);
  void Listen(GlobalQuestTask& task);
  std::vector<TaskPtr> OpenTasks() const;
  void Regenerate();
  void ClearTasks();
  void CreateTrackingProcessor();
  void DestroyTrackingProcessor() { tracking_processor.reset(); }
  void OnTaskProgressChanged(GlobalQuestTask& task);
  void OnTaskLastSeenProgressChanged(GlobalQuestTask& task);

  GlobalQuestContext& context;
  std::map<const GlobalQuestTask*, TaskListeners> task_listeners;
};

}  // namespace game
