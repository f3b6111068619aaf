#include "world/quests/quest_system.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "core/text/format.h"
#include "progression/inventory/inventory.h"
#include "progression/record_names.h"
#include "save/configs.h"
#include "world/story/story_picker.h"

namespace game {
namespace {

EventQuestCompleteTask MakeCompleteTaskEvent(const Quest& quest, const QuestTask& task) {
  auto event = GameAnalytics::MakeEvent<EventQuestCompleteTask>();
  event.quest_id = quest.conf->id;
  event.quest_task_index = quest.IndexOfTask(task);
  event.quest_task_name = StatsAliasWithout(quest.conf, "quest/");
  if (quest.GetTasksCount() > 1) event.quest_task_name += ":" + std::to_string(event.quest_task_index + 1);
  if (G::self && G::self->story_picker) event.ab_group_index = G::self->story_picker->GetAbGroup();
  return event;
}

}  // namespace

QuestSystem::QuestSystem(InGameEvents& events_system, IInventory& inventory, Configs& configs)
    : inventory(&inventory), configs(configs) {
  in_game_events = events_system.OnEvent.Subscribe([this](const auto& payload) { OnInGameEvent(payload); });
}

void QuestSystem::Destroy() {
  QuestPackChronoOrderHint = nullptr;
  in_game_events.Leave();
}

Quest* QuestSystem::GetById(std::uint32_t quest_id) const {
  const auto found = all_quests_by_id.find(quest_id);
  return found == all_quests_by_id.end() ? nullptr : found->second;
}

Quest& QuestSystem::StartQuest(std::uint32_t quest_id, const Node* node) {
  return StartQuest(configs.Get<ProtoQuest>(quest_id), node);
}

Quest& QuestSystem::StartQuest(const ProtoQuest& proto, const Node* node) {
  if (Quest* known = GetById(proto.id)) {
    ResumeQuest(*known, node);
    return *known;
  }
  Quest& quest = AddQuest(std::make_unique<Quest>(proto));
  ActivateQuest(quest, node);
  return quest;
}

Quest& QuestSystem::AddQuest(std::unique_ptr<Quest> quest) {
  all_quests_by_id[quest->conf->id] = quest.get();
  return *all_quests.emplace_back(std::move(quest));
}

void QuestSystem::ActivateQuest(Quest& quest, const Node* node) {
  const std::int32_t count_before = ActiveCount();
  const auto is_same = [&](const Quest* other) { return other->conf->id == quest.conf->id; };
  if (std::ranges::none_of(active_quests, is_same)) active_quests.push_back(&quest);
  if (count_before <= MAX_ACTIVE_QUESTS_AT_ONCE && ActiveCount() > MAX_ACTIVE_QUESTS_AT_ONCE) {
    DebugRemoteErr(Format("Quest {0} started and there's now {1} active quests: {2}",
                          {quest.conf->strid, ActiveCount(), TraceActiveQuestNames()}));
  }
  notifications.Fire(EventKind::NodeReached, &quest, node);
  notifications.Fire(EventKind::QuestAdded, &quest, node);
}

void QuestSystem::SuspendQuest(Quest& quest) {
  quest.Suspend();
  std::erase(active_quests, &quest);
}

void QuestSystem::ResetQuest(Quest& quest) {
  quest.Reset();
  std::erase(active_quests, &quest);
}

void QuestSystem::ResumeQuest(Quest& quest, const Node* node) {
  if (quest.Resume()) ActivateQuest(quest, node);
}

void QuestSystem::CompleteQuest(Quest& quest, const Node* node) {
  notifications.Fire(EventKind::QuestComplete, &quest, node);
  std::erase(active_quests, &quest);
}

void QuestSystem::SuspendAllActiveQuests() {
  for (const auto& quest : all_quests)
    if (quest->IsActive() || quest->IsComplete()) SuspendQuest(*quest);
}

void QuestSystem::ResetAllActiveQuests() {
  for (const auto& quest : all_quests) ResetQuest(*quest);
}

void QuestSystem::MarkAllQuestsAsSeen() {
  for (Quest* quest : active_quests) quest->MarkSeen(true);
}

// OnInGameEvent goes by index: a quest that this event starts hears of it, too.
void QuestSystem::OnInGameEvent(const InGameEvents::Payload& payload) {
  for (std::size_t i = 0; i < all_quests.size(); ++i) CheckQuestProgress(*all_quests[i], payload);
}

bool QuestSystem::CheckQuestProgress(Quest& quest, const InGameEvents::Payload& payload) {
  return quest.IsActive() && MatchQuestTaskObjective(quest.GetCurrentTask(), payload) &&
         CompleteCurrentTaskNow(quest, ChoiceWithAWay(quest, payload.arg));
}

std::uint32_t QuestSystem::ChoiceWithAWay(const Quest& quest, std::uint32_t choice) const {
  const Node* node = GetNodeForQuest(quest);
  return node ? ChoiceWithAWay(*node, quest.GetCurrentTaskIdx(), choice) : choice;
}

std::uint32_t QuestSystem::ChoiceWithAWay(const Node& node, std::int32_t task_index, std::uint32_t choice) {
  std::uint32_t first = 0;
  for (const ConfQuestTaskConsequence& way : node.conf->consequences) {
    if (way.task_index > task_index && !way.leads_to_node_ids.empty()) return choice;
    if (way.task_index != task_index) continue;
    if (way.player_choice_id == 0 || way.player_choice_id == choice) return choice;
    if (first == 0) first = way.player_choice_id;
  }
  return first != 0 ? first : choice;
}

bool QuestSystem::MatchQuestTaskObjective(const QuestTask& task, const InGameEvents::Payload& payload) {
  const ConfQuestTaskAction& action = task.GetAction();
  if (payload.e == action.cancel) {
    notifications.Fire(EventKind::TaskInterrupted, nullptr, nullptr);
    return false;
  }
  return payload.e == action.complete && (task.GetActionArg() == 0 || task.GetActionArg() == payload.sender_id);
}

bool QuestSystem::CompleteCurrentTaskNow(Quest& quest, std::uint32_t choice) {
  QuestTask& task = quest.GetCurrentTask();
  if (!SpendCompletionCost(quest, task)) return false;
  const Nodes passed = PassedScenes(quest), waiting = WaitingJunctions();
  task.Complete(choice);
  const Node* node = GetNodeForQuest(quest);
  notifications.Fire(EventKind::TaskComplete, &quest, node);
  quest.ProceedToNextTask();
  if (quest.IsComplete()) CompleteQuest(quest, node);
  UnlockRelatedQuests(quest, passed, waiting);

  const QuestPack* pack = GetCurrentPack();
  if (active_quests.empty() && pack && pack->state == EnumQuestState::Active) {
    DebugRemoteErr("Quest " + quest.conf->strid + " completed and there's now no active quests, yet pack '" +
                   pack->proto->strid + "' is active");
    // An update may have put quests into a branch that the player has passed, and a junction waits for them.
    TraverseQuestsUnlock(pack->root_node,
                         [this](const Node& node) { return configs.Find<ProtoQuest>(node.quest_id()) != nullptr; });
  }
  return true;
}

bool QuestSystem::CanSpendCompletionCost(const QuestTask& task) const {
  return inventory->Has(task.GetCost());
}

bool QuestSystem::SpendCompletionCost(const Quest& quest, const QuestTask& task) {
  if (!reports_analytics) return inventory->Spend(task.GetCost());
  GameAnalytics::EventBegin(MakeCompleteTaskEvent(quest, task));
  const bool is_paid = inventory->Spend(task.GetCost());
  if (is_paid)
    GameAnalytics::EventCommit();
  else
    GameAnalytics::DiscardPendingEvent();  // or the next exchange would be reported as this task
  return is_paid;
}

void QuestSystem::GrantReward(const std::vector<ItemAmount>& items, bool /*is_final*/) {
  GameAnalytics::EventBegin(GameAnalytics::MakeEvent<EventQuestReward>());
  inventory->Add(Inventory::OpenBoosterBoxIfExists(items, configs));
  GameAnalytics::EventCommit();
}

void QuestSystem::DebugRemoteErr(const std::string& text) const {
  if (DebugRemoteLogLogFunc) DebugRemoteLogLogFunc(text);
}

std::string QuestSystem::TraceActiveQuestNames() const {
  std::string names;
  for (const Quest* quest : active_quests) names += (names.empty() ? "" : ", ") + quest->conf->strid;
  return active_quests.empty() ? "<empty list>" : names;
}

}  // namespace game
