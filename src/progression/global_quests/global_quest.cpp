/*
 * Moves a quest from inactive to active, on to finished or spoiled, and then to the matching seen
 * state once the player knows the outcome. Tasks report through the events that Listen subscribes
 * to, and the handlers set the regeneration time, check for the end and pass the news on.
 * CheckSpoil and CheckRegen depend on the clock and are not called from here, so the owner has to
 * ask them. A regen_time of 0 means that no regeneration is pending.
 */
#include "progression/global_quests/global_quest.h"

#include <algorithm>

#include "progression/global_quests/global_quest_extensions.h"
#include "progression/global_quests/task_generator.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"

namespace game {

// A quest doesn't start while its pools yield no task at all.
void GlobalQuest::Start(bool is_restart) {
  if (IsActive()) return;
  ClearTasks();
  // MakeTask gives null for a pool that yields nothing and AddTask skips it, so a quest may run
  // with fewer tasks than its configuration lists.
  for (const ConfGlobalQuestTask& task_conf : conf.tasks) AddTask(MakeTask(task_conf, context.task_ids.NextId()));
  if (tasks.empty()) return;
  // Has to come before CreateTrackingProcessor, which does nothing unless the quest is active.
  state = EnumGlobalQuestState::Active;
  start_time = now();
  regen_time = 0;  // of its former tasks
  // A first start counts as seen at once; a restart waits for SetSeenReactivated.
  seen_restart = !is_restart;
  CreateTrackingProcessor();
}

// The tasks stay, because CheckSeenFinish still has to count which of them the player has seen
// complete.
void GlobalQuest::Finish() {
  finish_time = now();
  state = EnumGlobalQuestState::Finished;
}

void GlobalQuest::Spoil() {
  finish_time = now();
  state = EnumGlobalQuestState::Spoiled;
}

void GlobalQuest::SeenFinish() {
  ClearTasks();
  DestroyTrackingProcessor();
  state = EnumGlobalQuestState::SeenFinished;
}

void GlobalQuest::SetSeenSpoiled() {
  if (!IsSpoiled()) return;
  ClearTasks();
  DestroyTrackingProcessor();
  state = EnumGlobalQuestState::SeenSpoiled;
}

void GlobalQuest::SetSeenReactivated() {
  if (IsActive()) seen_restart = true;
}

void GlobalQuest::Reset() {
  state = EnumGlobalQuestState::Inactive;
  seen_restart = false;
  start_time = finish_time = regen_time = 0;
  regen_immediately = false;  // that went with what the player had bought for the quest
  ClearTasks();
  DestroyTrackingProcessor();
}

void GlobalQuest::TurnOnImmediateRegen() {
  constexpr std::uint32_t LONG_AGO = 1;
  regen_immediately = true;
  // When every task has been seen complete and no time is set, nothing would bring the next ones.
  // Since 0 stands for no time at all, the past is marked with 1.
  if (IsActive() && Regenerating() && regen_time == 0 && GetSeenCompleteTasksCount() >= GetTasksCount())
    regen_time = LONG_AGO;
}

// The player's clock may have been ahead when the quest began or a task was complete. Else the next tasks would not
// come until the clock is there again.
void GlobalQuest::FollowTheClockBack() {
  start_time = std::min(start_time, now());
  // Only times too far ahead are pulled in: at 1000 with an interval of 300, a regen_time of 5000
  // becomes 1300, while 1200 or 0 stays.
  regen_time = std::min(regen_time, now() + conf.regen_interval);
}

// The list is separate from `tasks`, so a handler that changes the quest's tasks during progress
// does not upset the caller's loop.
std::vector<GlobalQuest::TaskPtr> GlobalQuest::OpenTasks() const {
  std::vector<TaskPtr> open = tasks;
  std::erase_if(open, [](const TaskPtr& task) { return task->IsComplete(); });
  return open;
}

void GlobalQuest::TrackAction(std::uint32_t amount, std::uint32_t bonus_amount, const Filter& filter) {
  for (const TaskPtr& task : OpenTasks())
    if (filter(*task)) task->TrackAction(amount, bonus_amount);
}

// TrackUncommittedAction runs inside the board's ticks, so it makes no list.
void GlobalQuest::TrackUncommittedAction(std::uint32_t amount, std::uint32_t bonus_amount, const Filter& filter) {
  for (const TaskPtr& task : tasks)
    if (!task->IsComplete() && filter(*task)) task->TrackUncommittedAction(amount, bonus_amount);
}

void GlobalQuest::CommitProgress() {
  for (const TaskPtr& task : OpenTasks()) task->CommitProgress();
}

void GlobalQuest::RollbackProgress() {
  for (const TaskPtr& task : OpenTasks()) task->RollbackProgress();
}

void GlobalQuest::OnTaskProgressChanged(GlobalQuestTask& task) {
  // Only the first complete task sets the time. If it is done at 1000 with an interval of 300,
  // regen_time is 1300, and a second one done at 1100 does not move it.
  if (regen_time == 0 && task.IsComplete()) regen_time = now() + conf.regen_interval;
  // The state changes before listeners hear of the progress, so they already see a finished quest,
  // and the news of the finish itself comes last.
  const bool has_finished = CheckFinish();
  OnTaskProgress(*this, task);
  if (has_finished) OnFinished(*this);
}

void GlobalQuest::OnTaskLastSeenProgressChanged(GlobalQuestTask& task) {
  const bool is_over = CheckSeenFinish();
  OnTaskLastSeenProgress(*this, task);
  if (is_over) OnSeenFinished(*this);
}

bool GlobalQuest::CheckFinish() {
  // A quest that regenerates never finishes this way. The test for an empty list is needed because
  // zero of zero tasks would count as all complete.
  if (!IsActive() || Regenerating() || tasks.empty() || GetCompleteTasksCount() != GetTasksCount()) return false;
  Finish();
  return true;
}

bool GlobalQuest::CheckSeenFinish() {
  if (!IsFinished() || GetSeenCompleteTasksCount() != GetTasksCount()) return false;
  SeenFinish();
  return true;
}

bool GlobalQuest::CheckSpoil() {
  // A complete task that the player has not yet seen holds the end back.
  if (!IsActive() || HasNotSeenCompleteTasks()) return false;
  // A duration of 0 means no limit. The difference is taken in 64 bits so that it can be negative:
  // at 100 with a start of 160 it is -60, where unsigned numbers would wrap to a huge age and
  // spoil the quest.
  const bool time_is_up = conf.duration != 0 && std::int64_t{now()} - start_time >= conf.duration;
  const bool is_called_off = conf.spoil_condition.fn != 0 && CheckVEXACondition(conf.spoil_condition);
  if (time_is_up || is_called_off) Spoil();
  return IsSpoiled();
}

// False does not mean that nothing was replaced: tasks seen complete may have been, while another,
// complete but unseen, keeps its place and waits for a later call.
bool GlobalQuest::CheckRegen() {
  if (!IsActive() || !IsWaitForRegen() || !(IsRegenTime() || regen_immediately)) return false;
  const bool all_were_seen = !HasNotSeenCompleteTasks();
  Regenerate();
  return all_were_seen;
}

// A task stays in the list while its successor is rolled, so that its tags still count, unless nothing else is left.
void GlobalQuest::Regenerate() {
  // Going backwards keeps the indices still to come valid, even when a task is removed without a
  // successor.
  for (std::size_t i = tasks.size(); i-- > 0;) {
    if (!tasks[i]->IsSeenComplete()) continue;
    // Relies on each task carrying the id of an entry in conf.tasks.
    const ConfGlobalQuestTask& task_conf = *std::ranges::find(conf.tasks, tasks[i]->conf.id, &ConfGlobalQuestTask::id);
    TaskPtr successor = MakeTask(task_conf, context.task_ids.NextId());
    // Listeners are keyed by the task's address, so they go while it is still known. A task made
    // later could be given the same address.
    task_listeners.erase(tasks[i].get());
    const auto place = tasks.erase(tasks.begin() + std::ptrdiff_t(i));
    if (!successor) successor = MakeTask(task_conf, context.task_ids.NextId());
    if (!successor) continue;
    tasks.insert(place, successor);
    Listen(*successor);
  }
  // The time stays set while a complete task is unseen, so that it is replaced once the player has
  // seen it.
  if (!HasNotSeenCompleteTasks()) regen_time = 0;
}

std::int32_t GlobalQuest::GetCompleteTasksCount() const {
  return std::int32_t(std::ranges::count_if(tasks, &GlobalQuestTask::IsComplete));
}

std::int32_t GlobalQuest::GetSeenCompleteTasksCount() const {
  return std::int32_t(std::ranges::count_if(tasks, &GlobalQuestTask::IsSeenComplete));
}

std::uint32_t GlobalQuest::GetRegenInterval() const {
  // Compared before subtracting, as the unsigned difference would wrap once the time has passed.
  return IsWaitForRegen() && regen_time > now() ? regen_time - now() : 0;
}

std::int64_t GlobalQuest::RemainingTimeForRestart() const {
  if (!HasRestartInterval()) return 0;
  // With a start at 1000 and an interval of 600, 100 seconds remain at 1500, and at 1700 the -100
  // is raised to 0.
  return std::max<std::int64_t>(0, std::int64_t{start_time + restart_interval} - now());
}

// A quest whose time was up doesn't lead to the next of its chain.
bool GlobalQuest::WillBringTasks(std::uint32_t seconds_left) const {
  if ((IsSpoiled() || IsSeenSpoiled()) && !conf.can_be_restarted) return false;
  if (regen_immediately || (IsActive() && !IsSeenReactivated())) return true;
  if (!IsInactive() && !Regenerating() && !conf.can_be_restarted && IsLastOfChain()) return false;
  // The limit itself is excluded: with 3600 seconds left, a wait of 3599 counts and one of 3600
  // does not.
  return (Regenerating() ? GetRegenInterval() : RemainingTimeForRestart()) < seconds_left;
}

// A quest without a chain has none behind it either.
bool GlobalQuest::IsLastOfChain() const {
  const auto* const chain = context.configs.Find<ConfGlobalQuestSequence>(conf.quest_sequence);
  return !chain || chain->quests.back() == conf.id;
}

GlobalQuest::TaskPtr GlobalQuest::MakeTask(const ConfGlobalQuestTask& task_conf, std::uint32_t id) {
  if (task_conf.kind != EnumGlobalQuestTaskKind::Autogenerated) return GlobalQuestTask::Create(task_conf, id);
  const auto* const pool = context.configs.Find<ConfGlobalQuestTaskPool>(task_conf.task_pool);
  const ConfGlobalQuestTaskSpec* const spec = pool ? context.quest_task_generator_creator(*pool)->Generate() : nullptr;
  if (!spec) return nullptr;
  // The id of the spec goes along, so that RestoreTask can find the same one in the pool after a
  // save.
  return GlobalQuestTask::Create(GlobalQuestExtensions::ImportTaskSpec(task_conf, *spec), id, 0, 0, 0, spec->id);
}

void GlobalQuest::AddTask(const TaskPtr& task) {
  if (!task) return;
  Listen(*task);
  tasks.push_back(task);
}

void GlobalQuest::Listen(GlobalQuestTask& task) {
  // The handlers capture this, so the quest must stay at its address while it has tasks. Erasing
  // the entry ends both subscriptions.
  task_listeners[&task] = {
      task.OnProgressChanged.Subscribe([this](GlobalQuestTask& changed) { OnTaskProgressChanged(changed); }),
      task.OnLastSeenProgressChanged.Subscribe([this](GlobalQuestTask& seen) { OnTaskLastSeenProgressChanged(seen); })};
}

void GlobalQuest::ClearTasks() {
  task_listeners.clear();
  tasks.clear();
}

void GlobalQuest::CreateTrackingProcessor() {
  if (!IsActive()) return;
  const auto* const tracker = context.configs.Find<ConfGlobalQuestTaskTracker>(conf.tracker_id);
  tracking_processor = GlobalQuestTaskTrackerProcessor::Create(tracker);
}

void GlobalQuest::Restore(const DataGlobalQuest& row, const std::vector<DataGlobalQuestTask>& task_rows) {
  state = EnumGlobalQuestState(row.state);
  seen_restart = row.seen != 0;
  start_time = row.stime;
  finish_time = row.ftime;
  regen_time = row.regen_time;
  CreateTrackingProcessor();
  // In the other states a quest holds no tasks, so there is nothing to rebuild.
  if (!IsActive() && !IsFinished() && !IsSpoiled()) return;
  for (const ConfGlobalQuestTask& task_conf : conf.tasks) {
    const auto saved = std::ranges::find(task_rows, task_conf.id, &DataGlobalQuestTask::task_id);
    // A configured task without a saved row is made anew, and saved rows that match no configured
    // task are passed over.
    AddTask(saved == task_rows.end() ? MakeTask(task_conf, context.task_ids.NextId()) : RestoreTask(task_conf, *saved));
  }
  for (const TaskPtr& task : tasks) task->SetNotify();  // what an earlier run has brought is no news to the HUD

  // An update may have changed the tasks: what asks for more or comes again goes on, and what the player has seen done
  // is over. Since the first complete task sets `regen_time`, without it none has been paid, not even one that asks for
  // less now.
  if (IsActive() && regen_time == 0)
    for (const TaskPtr& task : tasks) task->ForgetSeenEnd();
  if (IsFinished() && (Regenerating() || GetCompleteTasksCount() < GetTasksCount())) {
    state = EnumGlobalQuestState::Active;
    // The earlier call did nothing, as the quest was not yet active then.
    CreateTrackingProcessor();
  }
  // Covers the opposite change: an active quest whose tasks are now all complete finishes here,
  // and if they were all seen it is closed as well.
  CheckFinish();
  CheckSeenFinish();
  // Restored tasks raised no event that could have set the time, so a complete one starts the wait
  // from now.
  if (IsActive() && regen_time == 0 && GetCompleteTasksCount() > 0) regen_time = now() + conf.regen_interval;
}

// RestoreTask rolls a task anew when the saved one has left its pool.
GlobalQuest::TaskPtr GlobalQuest::RestoreTask(const ConfGlobalQuestTask& task_conf, const DataGlobalQuestTask& row) {
  if (task_conf.kind != EnumGlobalQuestTaskKind::Autogenerated)
    return GlobalQuestTask::Create(task_conf, row.id, row.progress, row.bonus_amount, row.last_seen_progress);
  const auto* const pool = context.configs.Find<ConfGlobalQuestTaskPool>(task_conf.task_pool);
  if (!pool) return nullptr;
  const auto spec = std::ranges::find(pool->tasks, row.generated_id, &ConfGlobalQuestTaskSpec::id);
  // The new task keeps the id of the saved row but begins without progress.
  if (spec == pool->tasks.end()) return MakeTask(task_conf, row.id);
  return GlobalQuestTask::Create(GlobalQuestExtensions::ImportTaskSpec(task_conf, *spec), row.id, row.progress,
                                 row.bonus_amount, row.last_seen_progress, row.generated_id);
}

void GlobalQuest::Save(DataGame& data_game) const {
  data_game.global_quests.push_back(ToData());
  for (const TaskPtr& task : tasks) {
    DataGlobalQuestTask& row = data_game.global_quest_tasks.emplace_back();
    // A task without an id gets one in its row only; the task itself is left as it is.
    row.id = task->id != 0 ? task->id : context.task_ids.NextId();
    row.quest_id = conf.id;
    row.task_id = task->conf.id;
    row.progress = task->GetCumulativeProgress();
    row.last_seen_progress = task->GetLastSeenProgress();
    row.generated_id = task->GetGeneratedId();
  }
}

// The row does not hold regen_immediately, and Restore leaves that flag untouched.
DataGlobalQuest GlobalQuest::ToData() const {
  DataGlobalQuest row;
  row.proto_id = conf.id;
  row.state = std::uint32_t(state);
  row.stime = start_time;
  row.ftime = finish_time;
  row.seen = seen_restart;
  row.regen_time = regen_time;
  return row;
}

}  // namespace game
