#include "world/quests/quest_pending_task_environment.h"

#include "common/g.h"
#include "records/shop/shop.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"
#include "script/runtime/interpreter.h"
#include "world/quests/quest_system.h"

namespace game {
namespace {

// LacksItsThing tells that an update has removed what the task is about, or all that there was to choose from.
bool LacksItsThing(const ConfQuestTaskActionRef& action) {
  using enum EnumQuestActionKind;
  const bool needs_thing = action.kind != Nothing && action.kind != PetName;
  if (action.arg == 0) return needs_thing;
  const auto* record = G::self->conf->Find<ConfBase>(action.arg);
  const auto* furniture = dynamic_cast<const ConfShopDecor*>(record);
  const auto* clothes = dynamic_cast<const ConfShopClothing*>(record);
  return !record || (furniture && furniture->items.empty()) || (clothes && clothes->items.empty());
}

}  // namespace

QuestPendingTaskEnvironment::QuestPendingTaskEnvironment(QuestSystem& quests) : quests(quests) {
  quest_events = quests.notifications.OnEvent.Subscribe([this](const auto& payload) { OnQuestEvent(payload.e); });
}

bool QuestPendingTaskEnvironment::StartTask(Quest& quest) {
  QuestTask& task = quest.GetCurrentTask();
  const Status status = CheckTaskStart(task, quest);
  if (status == Status::Started) {
    current_quest = &quest;
    current_task = &task;
  }
  Notify(status, task, &quest);
  if (status != Status::Started) return false;
  CommenceTask();
  return true;
}

QuestPendingTaskEnvironment::Status QuestPendingTaskEnvironment::CheckTaskStart(const QuestTask& task,
                                                                                const Quest& quest) const {
  if (InProgress() || task.IsComplete()) return Status::NotStartedBusy;  // the tap came late
  if (!quests.CanSpendCompletionCost(task)) return Status::NotStartedNoResources;
  if (CheckAssets && !CheckAssets(task, quest)) return Status::NotStartedAssetsMissing;
  return Status::Started;
}

const ConfQuestTaskAction& QuestPendingTaskEnvironment::action() const {
  return current_task->GetAction();
}

// A task whose piece of furniture, dress or lesson an update has removed leaves nothing to do but to pay for it.
void QuestPendingTaskEnvironment::CommenceTask() {
  if (action().complete == EnumInGameEvent::None || LacksItsThing(current_task->conf->action)) {
    quests.CompleteCurrentTaskNow(*current_quest, quests.ChoiceWithAWay(*current_quest, 0));
    return;
  }
  // Pushed only when the script starts: other scripts run before it, on the same stack.
  const auto push_arg = [arg = current_task->GetActionArg()] {
    Interpreter::instance().PushValue(DynVal::NewNum(arg));
  };
  G::self->script_tasks->Add(
      Script::Seq(MakeNode<SysScript::DelegateExec>(push_arg), MakeNode<VEXA_Node>(action().prepare_script)));
}

void QuestPendingTaskEnvironment::OnQuestEvent(const QuestEvent& event) {
  if (!InProgress()) return;
  if (event.kind == QuestEventKind::TaskInterrupted)
    Reset(Status::Cancelled);
  else if (event.kind == QuestEventKind::TaskComplete)
    Reset(Status::Completed);
}

void QuestPendingTaskEnvironment::Reset(Status status) {
  current_quest = nullptr;
  if (QuestTask* task = std::exchange(current_task, nullptr)) Notify(status, *task, nullptr);
}

}  // namespace game
