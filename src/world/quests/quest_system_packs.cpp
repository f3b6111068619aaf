#include <algorithm>
#include <ranges>

#include "analytics/game_analytics.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "progression/inventory/inventory.h"
#include "save/configs.h"
#include "world/quests/quest_system.h"

namespace game {
namespace {

// The progress of a chapter that is played.
class QuestProgressAdapter final : public QuestRewardMilestones::IAdapter {
 public:
  QuestProgressAdapter(QuestSystem& quests, QuestPack& pack) : quests(quests), pack(pack) {}

  std::int32_t GetCurrentlyCompleteTasksCount() const override {
    return pack.is_paying_out ? GetTotalTasksCount() : quests.GetCurrentlyCompleteTasksCount(&pack);
  }
  // A chapter that only plays cutscenes has its reward at its end, too.
  std::int32_t GetTotalTasksCount() const override { return std::max(pack.estimated_max_tasks_count, 1); }
  std::int32_t GetLastSeenTasksCount() const override { return pack.last_seen_progress; }
  bool StartsWithFakeQuest() const override {
    return std::ranges::any_of(pack.nodes, [](const QuestPack::Node& node) {
      return node.conf->outro_transition_mode == EnumSceneTransitionMode::NewChapter;
    });
  }
  void SetLastSeenTasksCount(std::int32_t count) override { pack.last_seen_progress = count; }
  void GrantReward(const std::vector<ItemAmount>& items, bool is_final) override {
    quests.GrantReward(items, is_final);
  }

 private:
  QuestSystem& quests;
  QuestPack& pack;
};

// A branch that an update leads into a junction holds up nobody who has passed it.
bool HasBeenReached(const QuestPack::Node& node, const QuestSystem& quests) {
  const Quest* quest = quests.GetById(node.quest_id());
  return quest && (quest->IsActive() || quest->IsComplete());
}

// A node without a quest, or whose quest an update has removed, is passed like one that only plays cutscenes.
bool HasNoQuest(const QuestPack::Node& node, Configs& configs) {
  return !configs.Find<ProtoQuest>(node.quest_id());
}

// AddNodeOnce returns false for a node that the list has.
bool AddNodeOnce(QuestSystem::Nodes& nodes, const QuestPack::Node* node) {
  if (std::ranges::find(nodes, node) != nodes.end()) return false;
  nodes.push_back(node);
  return true;
}

const QuestPack::Node* FindEnd(const QuestSystem::Nodes& walked) {
  const auto end = std::ranges::find_if(walked, &QuestPack::Node::IsTerminal);
  return end == walked.end() ? nullptr : *end;
}

void CollectSteps(const QuestPack::Node& node, QuestSystem::Nodes& walked, QuestPack::Transitions& steps) {
  if (node.IsRoot()) return;
  for (const QuestPack::Transition* transition : node.incoming_transitions)
    if (AddNodeOnce(walked, transition->owner_node)) CollectSteps(*transition->owner_node, walked, steps);
  std::ranges::copy(node.incoming_transitions, std::back_inserter(steps));
}

}  // namespace

// While it lives, tasks cost the player nothing, and neither listeners nor statistics hear of them.
class QuestSystem::Rewinding {
 public:
  explicit Rewinding(QuestSystem& quests) : quests(quests), players_inventory(quests.inventory) {
    quests.inventory = &purse;
    quests.notifications.muted = true;
    quests.reports_analytics = false;
  }
  ~Rewinding() {
    quests.inventory = players_inventory;
    quests.notifications.muted = false;
    quests.reports_analytics = true;
  }

 private:
  QuestSystem& quests;
  IInventory* players_inventory;
  Inventory purse;
};

QuestPack* QuestSystem::LastPackIn(EnumQuestState state) const {
  for (const auto& pack : all_packs | std::views::reverse)
    if (pack->state == state) return pack.get();
  return nullptr;
}

QuestPack* QuestSystem::GetCurrentPack() const {
  QuestPack* active = LastPackIn(EnumQuestState::Active);
  return active ? active : GetLastCompletePack();
}

QuestPack* QuestSystem::GetLastCompletePack() const {
  return LastPackIn(EnumQuestState::Complete);
}

// GetPackById searches from the end, where the chapter is that frames ask for.
QuestPack* QuestSystem::GetPackById(std::uint32_t chapter_id) const {
  for (const auto& pack : all_packs | std::views::reverse)
    if (pack->id() == chapter_id) return pack.get();
  return nullptr;
}

QuestPack* QuestSystem::GetPackByQuestId(std::uint32_t quest_id) const {
  for (const auto& pack : all_packs)
    if (pack->HasQuest(quest_id)) return pack.get();
  return nullptr;
}

const QuestPack::Node* QuestSystem::GetNodeForQuest(const Quest& quest) const {
  const QuestPack* pack = GetCurrentPack();
  return pack ? pack->GetNodeForQuest(quest.conf->id) : nullptr;
}

QuestPack& QuestSystem::StartPack(const ProtoStoryChapter& chapter) {
  if (QuestPack* current = GetCurrentPack(); current && current->state != EnumQuestState::Complete) {
    SuspendAllActiveQuests();
    current->state = EnumQuestState::Suspended;
  }
  QuestPack* known = GetPackById(chapter.id);
  QuestPack& pack = known ? *known : AddPack(chapter);
  pack.state = EnumQuestState::Active;
  SetupPackRewards(pack);
  UnlockAvailablePackQuests();
  return pack;
}

// AddPack keeps the story's order: an update may put a chapter before the player's, which stays the current one.
QuestPack& QuestSystem::AddPack(const ProtoStoryChapter& chapter) {
  auto pack = std::make_unique<QuestPack>(&configs, chapter);
  const std::int32_t place = GetChronoOrder(*pack);
  const auto next = std::ranges::find_if(all_packs, [&](const auto& known) { return GetChronoOrder(*known) > place; });
  return **all_packs.insert(next, std::move(pack));
}

void QuestSystem::SetupPackRewards(QuestPack& pack) {
  pack.rewards =
      std::make_unique<QuestRewardMilestones>(pack.rewards_conf, std::make_unique<QuestProgressAdapter>(*this, pack));
}

void QuestSystem::CompleteCurrentPack() {
  QuestPack& pack = *GetCurrentPack();
  pack.state = EnumQuestState::Complete;
  notifications.Fire(EventKind::PackComplete, nullptr, pack.terminal_node);
}

void QuestSystem::RemoveConflictingPackInEmergency(QuestPack& pack) {
  for (std::int32_t i = ActiveCount() - 1; i >= 0; --i)
    if (pack.HasQuest(GetActiveAt(i).conf->id)) SuspendQuest(GetActiveAt(i));
  pack.state = EnumQuestState::Complete;
  GameAnalytics::DiagnosticMessage("emergency_quest_pack_suspension/" + pack.StatsAlias());
}

void QuestSystem::UnlockAvailablePackQuests() {
  const QuestPack& pack = *GetCurrentPack();
  if (!pack.root_node) throw Error("The chapter " + pack.proto->strid + " has no entry point");
  notifications.Fire(EventKind::PackStarted, nullptr, pack.root_node);
  TraverseQuestsUnlock(pack.root_node, nullptr);
}

void QuestSystem::UnlockRelatedQuests(const Quest& quest, const Nodes& passed, const Nodes& waiting) {
  const NodeFilter is_new = [&](const Node& node) { return std::ranges::find(passed, &node) == passed.end(); };
  Nodes walked;
  if (const Node* node = GetNodeForQuest(quest)) TraverseQuestsUnlock(*node, is_new, walked);
  for (const Node* junction : waiting) TraverseQuestsUnlock(*junction, is_new, walked);
  if (const Node* end = FindEnd(walked)) ReachTerminalNode(*end);
}

// WaitingJunctions lists those that the player has come to by one way while others hold them up. The last of these
// others may end with a choice that leads past the junction.
QuestSystem::Nodes QuestSystem::WaitingJunctions() const {
  Nodes waiting;
  if (const QuestPack* pack = GetCurrentPack())
    for (const Node* junction : pack->junctions)
      if (IsLedTo(*junction) && !HasBeenReached(*junction, *this) && !JunctionAllRequiredQuestsComplete(*junction))
        waiting.push_back(junction);
  return waiting;
}

bool QuestSystem::IsLedTo(const Node& node) const {
  const auto leads_here = [this](const QuestPack::Transition* way) {
    if (HasNoQuest(*way->owner_node, configs)) return IsLedTo(*way->owner_node);
    const Quest* quest = GetById(way->owner_node->quest_id());
    return quest && ConditionIsMatched(quest, *way->conf);
  };
  return node.IsRoot() || std::ranges::any_of(node.incoming_transitions, leads_here);
}

// PassedScenes lists the nodes without a quest that earlier tasks of this one have led to. Nothing else tells that they
// were reached, and their scenes would be played again with each further task.
QuestSystem::Nodes QuestSystem::PassedScenes(const Quest& quest) {
  Nodes passed;
  TraverseQuestsUnlock(GetNodeForQuest(quest), [&](const Node& node) {
    if (HasNoQuest(node, configs)) passed.push_back(&node);
    return false;
  });
  return passed;
}

void QuestSystem::TraverseQuestsUnlock(const Node* node, const NodeFilter& filter) {
  Nodes walked;
  if (node) TraverseQuestsUnlock(*node, filter, walked);
  if (const Node* end = FindEnd(walked)) ReachTerminalNode(*end);
}

void QuestSystem::TraverseQuestsUnlock(const Node& node, const NodeFilter& filter, Nodes& walked) {
  if (!AddNodeOnce(walked, &node)) return;
  if (node.IsTerminal()) return;
  if (node.IsJunction() && !HasBeenReached(node, *this) && !JunctionAllRequiredQuestsComplete(node)) return;

  Quest* quest = GetById(node.quest_id());
  if (HasNoQuest(node, configs)) {
    if (FilterApproves(filter, node)) notifications.Fire(EventKind::NodeReached, nullptr, &node);
  } else if (!quest || quest->state == EnumQuestState::Inactive) {
    if (FilterApproves(filter, node)) StartQuest(node.quest_id(), &node);
    return;
  } else if (quest->IsSuspended()) {
    ResumeQuest(*quest, &node);  // what its tasks have led to was suspended, too
  }

  for (const QuestPack::Transition* transition : node.consequences) {
    if (!ConditionIsMatched(quest, *transition->conf)) continue;
    for (const Node* child : transition->child_nodes) TraverseQuestsUnlock(*child, filter, walked);
  }
}

// A chapter ends once a way leads to its end and no branch is open any more.
void QuestSystem::ReachTerminalNode(const Node& node) {
  const QuestPack& pack = *GetCurrentPack();
  if (pack.proto != node.owner_chapter || pack.state == EnumQuestState::Complete) return;
  const auto is_open = [&pack](const Quest* quest) { return pack.HasQuest(quest->conf->id); };
  if (std::ranges::any_of(active_quests, is_open)) return;
  notifications.Fire(EventKind::NodeReached, nullptr, &node);
  CompleteCurrentPack();
}

bool QuestSystem::ConditionIsMatched(const Quest* quest, const ConfQuestTaskConsequence& consequence) {
  if (!quest) return true;
  const QuestTask& task = quest->GetTaskAt(consequence.task_index);
  return task.IsComplete() &&
         (consequence.player_choice_id == 0 || consequence.player_choice_id == task.GetPlayerChoice());
}

bool QuestSystem::JunctionRequiredQuestComplete(const Node& junction, std::size_t index) const {
  const Node& before = *junction.incoming_transitions.at(index)->owner_node;
  if (before.IsBypassed() || HasNoQuest(before, configs)) return JunctionAllRequiredQuestsComplete(before);
  const Quest* quest = GetById(before.quest_id());
  return quest && quest->IsComplete();
}

std::size_t QuestSystem::JunctionCountRequiredCompleteQuests(const Node& junction) const {
  std::size_t count = 0;
  for (std::size_t i = 0; i < junction.incoming_transitions.size(); ++i)
    count += JunctionRequiredQuestComplete(junction, i);
  return count;
}

bool QuestSystem::JunctionAllRequiredQuestsComplete(const Node& junction) const {
  for (std::size_t i = 0; i < junction.incoming_transitions.size(); ++i)
    if (!JunctionRequiredQuestComplete(junction, i) && !IsClosedByChoice(*junction.incoming_transitions[i]))
      return false;
  return true;
}

bool QuestSystem::IsClosedByChoice(const QuestPack::Transition& transition) const {
  Nodes closed;
  return IsClosedByChoice(transition, closed);
}

// The first open way ends the search, so what has been walked before is closed.
bool QuestSystem::IsClosedByChoice(const QuestPack::Transition& transition, Nodes& closed) const {
  const Node& node = *transition.owner_node;
  const Quest* quest = GetById(node.quest_id());
  if (quest && (quest->IsActive() || quest->IsComplete()))
    return quest->GetTaskAt(transition.conf->task_index).IsComplete() && !ConditionIsMatched(quest, *transition.conf);
  if (!AddNodeOnce(closed, &node)) return true;
  return !node.incoming_transitions.empty() && std::ranges::all_of(node.incoming_transitions, [&](const auto* way) {
    return IsClosedByChoice(*way, closed);
  });
}

bool QuestSystem::JunctionIsPending(const Node& junction) const {
  const std::size_t count = JunctionCountRequiredCompleteQuests(junction);
  return count >= 1 && count < junction.incoming_transitions.size();
}

std::int32_t QuestSystem::GetCurrentlyCompleteTasksCount(const QuestPack* pack) const {
  if (!pack) return 0;
  std::int32_t count = 0;
  for (const Node& node : pack->nodes)
    if (const Quest* quest = GetById(node.quest_id()); quest && !quest->IsSuspended())
      count += quest->GetCompleteTasksCount();
  return count;
}

// MarkPackProgressAsSeen counts the pack's own tasks: while a chapter's last chest is shown the next chapter is the
// current one, and that one's count would make all chests due again.
void QuestSystem::MarkPackProgressAsSeen(QuestPack& pack) const {
  pack.last_seen_progress = std::max(pack.last_seen_progress, GetCurrentlyCompleteTasksCount(&pack));
}

QuestSystem::Nodes QuestSystem::GetActivePackNodes(const QuestPack& pack) const {
  Nodes nodes;
  for (const Quest* quest : active_quests)
    if (const Node* node = pack.GetNodeForQuest(quest->conf->id)) nodes.push_back(node);
  if (!nodes.empty()) return nodes;
  if (!pack.terminal_node) throw Error("The chapter " + pack.proto->strid + " has no terminal node");
  return {pack.terminal_node};
}

const QuestPack::Node* QuestSystem::GetActiveCurrentPackNode() const {
  const QuestPack* pack = GetCurrentPack();
  return pack ? &GetActivePackNode(*pack) : nullptr;
}

QuestSystem::Nodes QuestSystem::GetLastCompletedNodes() const {
  const Node* root = GetCurrentPack()->root_node;
  Nodes walked, found;
  CollectLastCompletedNodes(*root, walked, found);
  if (!found.empty() && found != Nodes{root}) return found;

  // The chapter has only just begun: what was done last lies in the one before.
  const QuestPack* previous = GetLastCompletePack();
  if (!previous) return {};
  for (const QuestPack::Transition* transition : previous->terminal_node->incoming_transitions)
    AddNodeOnce(found, transition->owner_node);
  return found;
}

void QuestSystem::CollectLastCompletedNodes(const Node& node, Nodes& walked, Nodes& found) const {
  if (!AddNodeOnce(walked, &node)) return;
  for (const QuestPack::Transition* transition : node.consequences) {
    for (const Node* child : transition->child_nodes) {
      const Quest* quest = GetById(child->quest_id());
      if (!quest || quest->state == EnumQuestState::Complete)
        CollectLastCompletedNodes(*child, walked, found);
      else if (quest->IsActive())
        AddNodeOnce(found, &node);
    }
  }
}

QuestPack::Transitions QuestSystem::RewindPackToNode(std::uint32_t chapter_id, std::uint32_t node_id,
                                                     bool complete_node, std::uint32_t choice) {
  ResetAllActiveQuests();
  QuestPack* pack = GetCurrentPack();
  if (chapter_id != 0 && (!pack || pack->id() != chapter_id))
    pack = &StartPack(configs.Get<ProtoStoryChapter>(chapter_id));
  if (!pack) throw Error("There is no chapter to rewind");

  const Rewinding rewinding(*this);
  pack->last_seen_progress = 0;
  const Node& node = pack->GetNode(node_id);
  CompleteTasks(node, complete_node ? REWIND_TASKS_ALL : REWIND_TASKS_NONE, choice);
  const QuestPack::Transitions steps = QuestExtensions::StepsBefore(node);
  for (const QuestPack::Transition* step : steps)
    CompleteTasks(*step->owner_node, step->conf->task_index + 1, step->conf->player_choice_id);
  pack->state = &node == pack->terminal_node ? EnumQuestState::Complete : EnumQuestState::Active;
  return {steps.rbegin(), steps.rend()};
}

void QuestSystem::CompleteTasks(const Node& node, std::int32_t tasks, std::uint32_t choice) {
  if (HasNoQuest(node, configs)) return;
  Quest& quest = StartQuest(node.quest_id(), &node);
  // Another way from this node may have completed some of the tasks.
  for (std::int32_t i = quest.GetCompleteTasksCount(); i < std::min(tasks, quest.GetTasksCount()); ++i) {
    for (const ItemAmount& price : quest.GetCurrentTask().GetCost()) inventory->Add(price.proto_id, price.amount);
    CompleteCurrentTaskNow(quest, i == tasks - 1 ? choice : 0);
  }
}

QuestPack::Transitions QuestExtensions::StepsBefore(const QuestPack::Node& node) {
  QuestSystem::Nodes walked;
  QuestPack::Transitions steps;
  CollectSteps(node, walked, steps);
  return steps;
}

}  // namespace game
