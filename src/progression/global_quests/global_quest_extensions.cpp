/*
 * Answers stateless questions about quests and task records: which task has a given id, which icon
 * stands for a task, whether a quest's start condition holds, and what a task record becomes once
 * a spec is laid over it.
 */
#include "progression/global_quests/global_quest_extensions.h"

#include "common/g.h"
#include "progression/global_quests/global_quest.h"
#include "records/match3/elements.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"

namespace game {

GlobalQuestTask* GlobalQuestExtensions::GetQuestTaskById(const GlobalQuest& quest, std::uint32_t task_id) {
  for (const auto& task : quest.tasks)
    if (task->conf.id == task_id) return task.get();
  return nullptr;
}

std::string GlobalQuestExtensions::GetTaskTargetIcon(const GlobalQuestTask& task) {
  // An icon named in the record wins over the one derived from the kind.
  if (!task.conf.icon.empty()) return task.conf.icon;
  if (task.conf.kind == EnumGlobalQuestTaskKind::M3WinLevel) return GlobalQuestTaskIcons::M3WinLevel;
  if (task.conf.kind == EnumGlobalQuestTaskKind::M3KillChip) return GlobalQuestTaskIcons::M3KillChip(task.conf.args);
  return {};
}

bool GlobalQuestExtensions::CheckStart(const ConfGlobalQuest& conf) {
  return CheckVEXACondition(conf.start_condition);
}

// The id stays that of the task's own record, while the spec supplies the other fields set here.
ConfGlobalQuestTask GlobalQuestExtensions::ImportTaskSpec(const ConfGlobalQuestTask& task_conf,
                                                          const ConfGlobalQuestTaskSpec& spec) {
  ConfGlobalQuestTask task;
  task.id = task_conf.id;
  task.kind = spec.kind;
  task.args = spec.args;
  task.amount = spec.amount;
  task._title = spec._title;
  task.__title = spec.__title;
  task.reward = spec.reward;
  task.tags = spec.tags;
  task.icon = spec.icon;
  return task;
}

// No arguments or an unknown chip give an empty string, which GetTaskTargetIcon passes on.
std::string GlobalQuestTaskIcons::M3KillChip(const std::vector<std::string>& args) {
  const auto* const chip = args.empty() ? nullptr : G::self->conf->Find<M3ConfChip>(std::string_view(args.front()));
  return chip ? chip->prefab : "";
}

}  // namespace game
