#include <algorithm>
#include <ranges>

#include "common/g.h"
#include "core/log.h"
#include "core/text/format.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "world/quests/quest_system.h"

namespace game {
namespace {

// An update may have shortened a chapter to less than the player has seen of it, or to just what they have done. Its
// last chest is still to come. Who has counted all tasks and still has one to do may have opened it already.
void KeepLastChest(QuestPack& pack, const QuestSystem& quests) {
  if (pack.state == EnumQuestState::Complete) return;
  const std::int32_t total = pack.estimated_max_tasks_count;
  if (quests.ActiveCount() == 0 || quests.GetCurrentlyCompleteTasksCount(&pack) < total)
    pack.last_seen_progress = std::min(pack.last_seen_progress, std::max(total - 1, 0));
}

}  // namespace

// A saved quest with the rows of its tasks.
struct PackedDataQuest {
  static std::vector<PackedDataQuest> Load(const DataGame& save);

  DataQuest data_quest;
  std::vector<DataQuestTask> data_tasks;

 private:
  using Places = std::unordered_map<std::uint32_t, std::size_t>;  // in the list, by quest

  static void FillQuests(const DataGame& save, std::vector<PackedDataQuest>& list, Places& places);
  static void FillQuestTasks(const DataGame& save, std::vector<PackedDataQuest>& list, const Places& places);
};

std::vector<PackedDataQuest> PackedDataQuest::Load(const DataGame& save) {
  std::vector<PackedDataQuest> list;
  Places places;
  FillQuests(save, list, places);
  FillQuestTasks(save, list, places);
  return list;
}

void PackedDataQuest::FillQuests(const DataGame& save, std::vector<PackedDataQuest>& list, Places& places) {
  for (const DataQuest& row : save.quests) {
    const auto [place, is_new] = places.try_emplace(row.proto_id, list.size());
    if (is_new) list.emplace_back();
    list[place->second].data_quest = row;
  }
}

void PackedDataQuest::FillQuestTasks(const DataGame& save, std::vector<PackedDataQuest>& list, const Places& places) {
  for (const DataQuestTask& row : save.quest_tasks) {
    if (row.quest_id == 0) {
      Log::Error(Format("Empty quest id ad task data {0}", {row.id}));
      continue;
    }
    const auto place = places.find(row.quest_id);
    if (place == places.end()) continue;
    PackedDataQuest& quest = list[place->second];
    DataQuestTask& task = quest.data_tasks.emplace_back(row);
    if (EnumQuestState(quest.data_quest.state) == EnumQuestState::Complete && task.progress == 0) task.progress = 1;
  }
}

void QuestSystem::Save(DataGame& save) const {
  for (const auto& quest : all_quests) quest->Save(save);
  for (const auto& pack : all_packs) pack->Save(save);
}

void QuestSystem::Load(const DataGame& save) {
  active_quests.clear();
  all_quests_by_id.clear();
  all_quests.clear();
  all_packs.clear();
  for (const DataQuestPack& row : save.quest_packs)
    if (!QuestPackIdFilter || QuestPackIdFilter(row.proto_id))
      SetupPackRewards(*all_packs.emplace_back(std::make_unique<QuestPack>(configs, row)));
  // Chapters stand in the story's order, whatever the rows had: the servers give them back by their ids.
  std::ranges::stable_sort(all_packs, {}, [this](const auto& pack) { return GetChronoOrder(*pack); });

  const std::vector<PackedDataQuest> saved = PackedDataQuest::Load(save);
  if (G::InGame() || !all_packs.empty())
    LoadQuestsByPacks(saved);
  else
    LoadAllQuests(saved);
  for (const auto& pack : all_packs) KeepLastChest(*pack, *this);

  RecoveryReopenWays();
  RecoveryIntegrateNewlyAddedQuests();
  RecoverTweakActivePackAccordingToQuests();
  RecoveryFixRestartedQuestThatShouldBeComplete();
  RecoveryFixActivePacksWithNoQuests();
}

void QuestSystem::LoadQuestsByPacks(const std::vector<PackedDataQuest>& saved) {
  std::unordered_map<std::uint32_t, const PackedDataQuest*> by_id;
  for (const PackedDataQuest& quest : saved) by_id.emplace(quest.data_quest.proto_id, &quest);
  // A quest on several nodes is loaded once: its copies would each be paid for, and double its rows with every save.
  for (const auto& pack : all_packs)
    for (const Node& node : pack->nodes)
      if (const auto quest = by_id.extract(node.quest_id())) LoadQuest(*quest.mapped());
  // An update may have moved a quest into a chapter that is yet to come. Its finished tasks stay finished.
  for (const PackedDataQuest& quest : saved) {
    if (!by_id.contains(quest.data_quest.proto_id)) continue;
    LoadQuest(quest);
    Quest* moved = GetById(quest.data_quest.proto_id);
    if (moved && moved->IsActive()) SuspendQuest(*moved);
  }
}

void QuestSystem::LoadAllQuests(const std::vector<PackedDataQuest>& saved) {
  for (const PackedDataQuest& quest : saved) LoadQuest(quest);
}

void QuestSystem::LoadQuest(const PackedDataQuest& saved) {
  const auto* proto = configs.Find<ProtoQuest>(saved.data_quest.proto_id);
  if (!proto) return;  // an update has removed it
  Quest& quest = AddQuest(std::make_unique<Quest>(configs, saved.data_quest, saved.data_tasks));
  if (quest.IsActive()) active_quests.push_back(&quest);
}

std::int32_t QuestSystem::GetChronoOrder(const QuestPack& pack) const {
  return QuestPackChronoOrderHint ? QuestPackChronoOrderHint(pack) : 0;
}

// NodeIsInNewlyAddedBranch tells whether an untouched way leads from the node to the chapter's end. There is no such
// way from nodes that were put in before the player's place.
bool QuestSystem::NodeIsInNewlyAddedBranch(const Node& node) const {
  if (node.IsTerminal()) return true;
  const Quest* quest = GetById(node.quest_id());
  if (node.IsBypassed() || (quest && quest->state != EnumQuestState::Inactive)) return false;
  for (const QuestPack::Transition* transition : node.consequences)
    for (const Node* child : transition->child_nodes)
      if (NodeIsInNewlyAddedBranch(*child)) return true;
  return false;
}

// RecoveryReopenWays is for players whose choice an update has taken out of the story: they go on by the first way
// left.
void QuestSystem::RecoveryReopenWays() {
  const QuestPack* pack = GetCurrentPack();
  if (!pack || pack->state != EnumQuestState::Active) return;
  for (const Node& node : pack->nodes) {
    Quest* quest = GetById(node.quest_id());
    for (std::int32_t i = 0; quest && i < quest->GetTasksCount(); ++i)
      if (QuestTask& task = quest->GetTaskAt(i); task.IsComplete())
        task.player_choice_id = ChoiceWithAWay(node, i, task.player_choice_id);
  }
}

void QuestSystem::RecoveryIntegrateNewlyAddedQuests() {
  const QuestPack* pack = GetCurrentPack();
  if (!pack || pack->state != EnumQuestState::Active) return;
  TraverseQuestsUnlock(pack->root_node, [this](const Node& node) { return NodeIsInNewlyAddedBranch(node); });
}

void QuestSystem::RecoverTweakActivePackAccordingToQuests() {
  QuestPack* current = GetCurrentPack();
  QuestPack* latest = current;  // a stray quest of an earlier chapter must not take the story back
  for (const Quest* quest : active_quests | std::views::reverse) {
    QuestPack* pack = GetPackByQuestId(quest->conf->id);
    if (pack && (!latest || GetChronoOrder(*pack) > GetChronoOrder(*latest))) latest = pack;
  }
  if (!latest || !current || latest->id() == current->id()) return;

  DebugRemoteErr(
      Format("[QuestRecovery] Current pack is {0} ({1}) ", {current->proto->strid, EventText(current->state)}) +
      Format("but quests from later pack {0} ({1}) found. ", {latest->proto->strid, EventText(latest->state)}) +
      "Activating newer pack!");
  if (current->state == EnumQuestState::Active) current->state = EnumQuestState::Suspended;
  latest->state = EnumQuestState::Active;
}

void QuestSystem::RecoveryFixRestartedQuestThatShouldBeComplete() {
  for (std::int32_t i = ActiveCount() - 1; i >= 0; --i) {
    Quest& quest = GetActiveAt(i);
    const QuestPack* pack = GetPackByQuestId(quest.conf->id);
    if (!pack || pack->state == EnumQuestState::Active) continue;

    const EnumQuestState state_before = quest.state;
    const bool suspends = pack->state == EnumQuestState::Suspended;
    if (suspends) {
      SuspendQuest(quest);
    } else {
      for (QuestTask& task : quest.tasks) task.Complete(0);
      quest.ProceedToNextTask();
      CompleteQuest(quest, nullptr);
    }
    const QuestPack* current = GetCurrentPack();
    DebugRemoteErr(Format("[QuestRecovery] Force-{0} quest {1} ({2}): ",
                          {suspends ? "suspend" : "complete", quest.conf->strid, EventText(state_before)}) +
                   Format("belongs to pack {0} ({1}), ", {pack->StatsAlias(), EventText(pack->state)}) +
                   (current ? Format("current pack {0} ({1})", {current->StatsAlias(), EventText(current->state)})
                            : "no current pack"));
  }
}

void QuestSystem::RecoveryFixActivePacksWithNoQuests() {
  const QuestPack* pack = GetCurrentPack();
  if (!pack || pack->state != EnumQuestState::Active || !active_quests.empty()) return;
  UnlockAvailablePackQuests();
  const std::string outcome =
      active_quests.empty()
          ? ", and recovery failed to start any quests"
          : ", recovery force-started the following: " + TraceActiveQuestNames() + " (via UnlockAvailablePackQuests)";
  DebugRemoteErr(
      Format("Player has quest pack {0} ({1}) but no active quests", {pack->StatsAlias(), EventText(pack->state)}) +
      outcome);
}

}  // namespace game
