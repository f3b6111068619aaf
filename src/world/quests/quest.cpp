/*
 * Keeps a quest's progress in step with its configuration, from a new quest or a saved row,
 * through play, to the next save. Loading pairs saved tasks with configured ones by position, and
 * ValidateLoadedData then mends what no longer fits. In play the current QuestTask is completed
 * first and ProceedToNextTask called after it, because the quest ends by its number of finished
 * tasks, not by its index. Quests and tasks point into the configuration, which has to outlive
 * them.
 */
#include "world/quests/quest.h"

#include <algorithm>

#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/engine_ns.h"
#include "progression/inventory/inventory.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {

// The table is shared by all tasks; if it declares a kind twice, the later action wins.
void QuestTask::InitActionMapping(const ConfQuestTaskActions& table) {
  action_mapping.clear();
  for (const ConfQuestTaskActionDecl& declaration : table.actions)
    action_mapping[declaration.kind] = declaration.action;
}

const ConfQuestTaskAction& QuestTask::GetAction() const {
  static const ConfQuestTaskAction nothing;
  const auto found = action_mapping.find(conf->action.kind);
  return found == action_mapping.end() ? nothing : found->second;
}

std::vector<ItemAmount> QuestTask::GetCost() const {
  return QuestExtensions::GetCost(*conf);
}

void QuestTask::Complete(std::uint32_t choice) {
  complete = true;
  player_choice_id = choice;
}

void QuestTask::Reset() {
  complete = false;
  player_choice_id = 0;
}

Quest::Quest(const ProtoQuest& conf) : conf(&conf) {
  AddMissingTasks();
}

Quest::Quest(Configs& configs, const DataQuest& row, std::span<const DataQuestTask> task_rows)
    : conf(&configs.Get<ProtoQuest>(row.proto_id)),
      current_task_idx(row.current_task),
      state(EnumQuestState(row.state)),
      seen(row.seen != 0) {
  // Five saved rows against three configured tasks load three; two rows load two, and
  // AddMissingTasks supplies the third.
  for (std::size_t i = 0; i < std::min(task_rows.size(), conf->tasks.size()); ++i) {
    QuestTask& task = tasks.emplace_back(conf->tasks[i], task_rows[i].id);
    task.complete = task_rows[i].progress != 0;
    task.player_choice_id = task_rows[i].choice_id;
  }
  ValidateLoadedData();
}

void Quest::AddMissingTasks() {
  while (tasks.size() < conf->tasks.size()) {
    // The index fills the top four bits of the id: task 2 of quest 5 gets 5 | 2 << 28 =
    // 0x20000005.
    const std::int32_t index = GetTasksCount();
    QuestTask& task = tasks.emplace_back(conf->tasks[tasks.size()], QuestTask::MakeTaskUID(conf->id, index));
    task.complete = index < current_task_idx || IsComplete();  // what is done stays done, however it has grown
  }
}

// The quest may have gained or lost tasks since it was saved. A quest that has lost all of its open tasks is done.
void Quest::ValidateLoadedData() {
  // The number of finished tasks is also the index of the first open one, as tasks are done in
  // order.
  if (current_task_idx < 0) current_task_idx = GetCompleteTasksCount();
  const bool is_open = state == EnumQuestState::Active || state == EnumQuestState::Suspended;
  // This compares with the configured count before missing tasks are added. With three tasks
  // finished, a quest that has grown to five stays open, and one cut down to those three becomes
  // Complete.
  if (is_open && std::ssize(conf->tasks) == GetCompleteTasksCount()) state = EnumQuestState::Complete;
  if (tasks.size() == conf->tasks.size() && current_task_idx < GetTasksCount()) return;
  Log::ErrorRemote(Format("Bad data for quest {0}: current_task_idx = {1}, tasks.Count = {2}, conf.tasks.Count = {3}",
                          {conf->strid, current_task_idx, tasks.size(), conf->tasks.size()}))
      .Forget();
  AddMissingTasks();
}

std::int32_t Quest::GetCompleteTasksCount() const {
  return std::int32_t(std::ranges::count_if(tasks, &QuestTask::IsComplete));
}

std::int32_t Quest::GetCurrentTaskIdx() const {
  // Without tasks this gives -1, for which GetTaskAt throws.
  return std::min(current_task_idx, GetTasksCount() - 1);
}

std::int32_t Quest::IndexOfTask(const QuestTask& task) const {
  // Ids are compared, not addresses, so a copy of a task is found too.
  std::int32_t index = GetTasksCount() - 1;
  while (index >= 0 && GetTaskAt(index).id != task.id) --index;
  return index;
}

void Quest::ProceedToNextTask() {
  ++current_task_idx;
  // The book has not shown the new current task yet, so seen is cleared.
  if (GetCompleteTasksCount() < GetTasksCount())
    seen = false;
  else
    state = EnumQuestState::Complete;
}

void Quest::Suspend() {
  state = IsComplete() ? EnumQuestState::SuspendedComplete : EnumQuestState::Suspended;
}

bool Quest::Resume() {
  // A finished quest returns to Complete and then fails the next check, so the caller gets false,
  // as for a quest that is already active.
  if (state == EnumQuestState::SuspendedComplete) state = EnumQuestState::Complete;
  if (state != EnumQuestState::Inactive && state != EnumQuestState::Suspended) return false;
  state = EnumQuestState::Active;
  return true;
}

void Quest::Reset() {
  seen = false;
  current_task_idx = 0;
  state = EnumQuestState::Suspended;
  for (QuestTask& task : tasks) task.Reset();
}

void Quest::Save(DataGame& save) const {
  save.quests.push_back(ToData());
  SaveTasks(save);
}

DataQuest Quest::ToData() const {
  DataQuest row;
  row.proto_id = conf->id;
  // The limited index is saved: a finished quest of three tasks has current_task_idx 3 but writes
  // 2, which passes the range check on loading.
  row.current_task = GetCurrentTaskIdx();
  row.state = std::uint32_t(state);
  row.seen = seen;
  return row;
}

void Quest::SaveTasks(DataGame& save) const {
  for (const QuestTask& task : tasks) {
    DataQuestTask& row = save.quest_tasks.emplace_back();
    row.id = task.id;
    row.quest_id = conf->id;
    row.progress = task.complete;
    row.choice_id = task.player_choice_id;
  }
}

std::vector<ItemAmount> QuestExtensions::GetCost(const ConfQuestTask& task) {
  std::vector<ItemAmount> cost = task.cost;
  // GetMainCost relies on this to skip empty entries: item 0 followed by one of item 7 gives item
  // 7.
  std::erase_if(cost, [](const ItemAmount& item) { return item.proto_id == 0 || item.amount <= 0; });
  return cost;
}

ItemAmount QuestExtensions::GetMainCost(const ConfQuestTask& task) {
  const std::vector<ItemAmount> cost = GetCost(task);
  return cost.empty() ? IInventory::MakeItem(0, 0) : cost.front();
}

std::uint32_t QuestExtensions::GetMainCostProtoId(const ConfQuestTask& task) {
  return GetMainCost(task).proto_id;
}

std::int64_t QuestExtensions::GetMainCostAmount(const ConfQuestTask& task) {
  return GetMainCost(task).amount;
}

}  // namespace game
