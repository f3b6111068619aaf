// A quest is a list of tasks that the player does one after the other; a task costs something, mostly a star, and may
// ask for something to be done in the world.
#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <vector>

#include "records/progression/stories.h"
#include "records/save/world_enums.h"

namespace game {

class Configs;
struct DataGame;
struct DataQuest;
struct DataQuestTask;

class QuestTask {
 public:
  QuestTask(const ConfQuestTask& conf, std::uint32_t id) : conf(&conf), id(id) {}

  // Ids of the configuration leave their top four bits free.
  static std::uint32_t MakeTaskUID(std::uint32_t quest_id, std::int32_t index) {
    return quest_id | std::uint32_t(index) << 28;
  }

  static void InitActionMapping(const ConfQuestTaskActions& table);
  const ConfQuestTaskAction& GetAction() const;  // nothing to do for a kind that the table lacks
  std::uint32_t GetActionArg() const { return conf->action.arg; }
  std::vector<ItemAmount> GetCost() const;

  void Complete(std::uint32_t choice);
  void Reset();
  bool IsComplete() const { return complete; }
  std::uint32_t GetPlayerChoice() const { return player_choice_id; }

  const ConfQuestTask* conf;
  std::uint32_t id;
  bool complete = false;
  std::uint32_t player_choice_id = 0;

 private:
  inline static std::map<EnumQuestActionKind, ConfQuestTaskAction> action_mapping;
};

class Quest {
 public:
  explicit Quest(const ProtoQuest& conf);
  Quest(Configs& configs, const DataQuest& row, std::span<const DataQuestTask> task_rows);

  std::int32_t GetTasksCount() const { return std::int32_t(tasks.size()); }
  std::int32_t GetCompleteTasksCount() const;
  std::int32_t GetCurrentTaskIdx() const;  // a finished quest stays at its last task
  QuestTask& GetCurrentTask() { return GetTaskAt(GetCurrentTaskIdx()); }
  const QuestTask& GetCurrentTask() const { return GetTaskAt(GetCurrentTaskIdx()); }
  QuestTask& GetTaskAt(std::int32_t index) { return tasks.at(std::size_t(index)); }
  const QuestTask& GetTaskAt(std::int32_t index) const { return tasks.at(std::size_t(index)); }
  std::int32_t IndexOfTask(const QuestTask& task) const;  // -1: not one of these

  bool IsComplete() const { return state == EnumQuestState::Complete || state == EnumQuestState::SuspendedComplete; }
  bool IsActive() const { return state == EnumQuestState::Active; }
  bool IsSuspended() const { return state == EnumQuestState::Suspended || state == EnumQuestState::SuspendedComplete; }

  void ProceedToNextTask();
  void Suspend();
  bool Resume();  // whether it became active
  void Reset();   // suspended, with nothing done
  void MarkSeen(bool value) { seen = value; }

  void Save(DataGame& save) const;

  const ProtoQuest* conf;
  std::vector<QuestTask> tasks;
  std::int32_t current_task_idx = 0;
  EnumQuestState state = EnumQuestState::Active;
  bool seen = false;  // the book has shown its current task

 private:
  void AddMissingTasks();
  void ValidateLoadedData();
  DataQuest ToData() const;
  void SaveTasks(DataGame& save) const;
};

// IQuestsRegistry finds a quest by the id of its record, or returns null if the player never got it.
class IQuestsRegistry {
 public:
  virtual Quest* GetById(std::uint32_t quest_id) const = 0;

 protected:
  ~IQuestsRegistry() = default;
};

namespace QuestExtensions {

std::vector<ItemAmount> GetCost(const ConfQuestTask& task);  // without entries that name no item, or an amount of 0
// GetMainCost returns what windows show of a task's cost: its first entry, or nothing of no item.
ItemAmount GetMainCost(const ConfQuestTask& task);
std::uint32_t GetMainCostProtoId(const ConfQuestTask& task);
std::int64_t GetMainCostAmount(const ConfQuestTask& task);

}  // namespace QuestExtensions

}  // namespace game
