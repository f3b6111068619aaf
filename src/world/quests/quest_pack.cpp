/*
 * Builds a chapter's graph of quest nodes and transitions from its configuration, then estimates
 * how much there is to do in it. AddNodes creates all the nodes before LinkNodes turns ids into
 * pointers in both directions; Estimate has LongestWays mark nodes and sums their tasks and stars.
 * The pointers run between members of one pack, so a memberwise copy would still point into the
 * old one. Saving writes only the state and the last seen progress, as the graph is rebuilt on
 * loading.
 */
#include "world/quests/quest_pack.h"

#include <algorithm>
#include <map>
#include <ranges>

#include "core/text/format.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "progression/record_names.h"
#include "records/progression/stock.h"
#include "records/save/state.h"
#include "save/configs.h"

namespace game {
namespace {

// LongestWays finds the nodes on the longest way from a node to the chapter's end. Branches that run side by side all
// belong to it, and where they meet again they count once; of the alternatives after one task, only the longest does.
class LongestWays {
 public:
  using Way = std::vector<bool>;  // for each node of the chapter, whether it is on it

  LongestWays(const std::vector<QuestPack::Node>& nodes, std::vector<std::int32_t> lengths)
      : nodes_(nodes), lengths(std::move(lengths)), ways_(nodes.size()) {}

  const Way& From(const QuestPack::Node& node) {
    // The index comes from the address, so the node has to be an element of nodes_ itself and not
    // a copy.
    const auto place = std::size_t(&node - nodes_.data());
    Way& way = ways_[place];
    if (!way.empty()) return way;
    // Once it has a size the way counts as known, so a loop in the graph that leads back here gets
    // this unfinished way instead of recursing forever.
    way.resize(nodes_.size());
    way[place] = true;
    std::map<std::int32_t, Way> after_task;
    for (const QuestPack::Transition* transition : node.consequences) {
      Way branch(nodes_.size());
      for (const QuestPack::Node* child : transition->child_nodes) Join(branch, From(*child));
      // Transitions with the same task_index are alternatives. If task 0 leads to branches of 4
      // and 6 tasks, the one of 6 stays; on a tie the first stays.
      Way& longest = after_task.try_emplace(transition->conf->task_index, branch).first->second;
      if (Length(branch) > Length(longest)) longest = std::move(branch);
    }
    // Branches after different tasks are all followed, so a branch of 3 after task 1 joins the 6
    // kept for task 0: 9 in all if they share no node.
    for (const Way& branch : after_task | std::views::values) Join(way, branch);
    return way;
  }

 private:
  static void Join(Way& way, const Way& other) {
    for (std::size_t i = 0; i < way.size(); ++i) way[i] = way[i] || other[i];
  }
  std::int32_t Length(const Way& way) const {
    std::int32_t length = 0;
    for (std::size_t i = 0; i < way.size(); ++i) length += way[i] ? lengths[i] : 0;
    return length;
  }

  const std::vector<QuestPack::Node>& nodes_;
  const std::vector<std::int32_t> lengths;
  std::vector<Way> ways_;  // as far as they are known
};

}  // namespace

// Without configs the graph is still built, but the rewards and the estimate keep their defaults,
// since OwnTasks needs configs to look quests up.
QuestPack::QuestPack(Configs* configs, const ProtoStoryChapter& chapter) : proto(&chapter), configs(configs) {
  AddNodes();
  LinkNodes();
  if (!configs) return;
  if (const auto* found = configs->Find<ConfStoryChapterRewards>(chapter.rewards)) rewards_conf = *found;
  if (root_node) estimated_max_tasks_count = Estimate(*root_node).tasks;
}

QuestPack::QuestPack(Configs& configs, const DataQuestPack& row)
    : QuestPack(&configs, configs.Get<ProtoStoryChapter>(row.proto_id)) {
  state = EnumQuestState(row.state);
  last_seen_progress = row.last_seen_progress;
}

void QuestPack::AddNodes() {
  nodes.reserve(proto->nodes.size());  // they point at each other
  for (const ConfQuestStoryNode& conf : proto->nodes) {
    Node& node = nodes.emplace_back();
    node.owner_chapter = proto;
    node.conf = &conf;
    // If an id or a quest occurs twice, the later node takes its place in the map. A quest id of 0
    // means that the node has no quest.
    nodes_by_id[conf.id] = &node;
    if (conf.quest_id != 0) nodes_by_quest[conf.quest_id] = &node;
    if (node.IsRoot()) root_node = &node;
    if (node.IsTerminal()) terminal_node = &node;
    if (node.IsJunction()) junctions.push_back(&node);
  }
  if (!root_node && !nodes.empty()) root_node = &nodes.front();  // its role is one of a later version
}

void QuestPack::LinkNodes() {
  for (Node& node : nodes) {
    for (const ConfQuestTaskConsequence& consequence : node.conf->consequences) {
      // Nodes keep pointers to this element, so the container must not move its elements as it
      // grows.
      Transition& transition = transitions.emplace_back(Transition{&consequence, &node, {}});
      node.consequences.push_back(&transition);
      for (const std::uint32_t child_id : consequence.leads_to_node_ids) {
        const auto child = nodes_by_id.find(child_id);
        // An id that the chapter lacks is skipped, and the transition keeps its other children.
        if (child == nodes_by_id.end()) continue;
        transition.child_nodes.push_back(child->second);
        child->second->incoming_transitions.push_back(&transition);
      }
    }
  }
}

// The way is chosen by its number of tasks alone; stars are only added up along it. The first
// node's own tasks are included.
QuestPack::TasksStat QuestPack::Estimate(const Node& first) const {
  std::vector<std::int32_t> lengths;
  for (const Node& each : nodes) lengths.push_back(OwnTasks(each).tasks);
  LongestWays ways(nodes, std::move(lengths));
  const LongestWays::Way& way = ways.From(first);
  TasksStat total;
  for (std::size_t i = 0; i < nodes.size(); ++i)
    if (way[i]) total = total + OwnTasks(nodes[i]);
  return total;
}

QuestPack::TasksStat QuestPack::OwnTasks(const Node& node) const {
  TasksStat stat;
  const auto* quest = configs->Find<ProtoQuest>(node.quest_id());
  // A node without a known quest adds nothing to the length, but the way still runs through it.
  if (!quest) return stat;
  for (const ConfQuestTask& task : quest->tasks) {
    ++stat.tasks;
    // A task that costs 2 stars and 50 of something else adds 2.
    for (const ItemAmount& cost : task.cost)
      if (cost.proto_id == std::uint32_t(EnumStock::M3_STAR)) stat.stars += std::int32_t(cost.amount);
  }
  return stat;
}

std::string QuestPack::StatsAlias() const {
  return game::StatsAlias(proto);
}

const QuestPack::Node* QuestPack::FindNode(std::uint32_t node_id) const {
  const auto found = nodes_by_id.find(node_id);
  return found == nodes_by_id.end() ? nullptr : found->second;
}

const QuestPack::Node& QuestPack::GetNode(std::uint32_t node_id) const {
  if (const Node* node = FindNode(node_id)) return *node;
  throw Error(Format("The chapter {0} has no node {1}", {proto->strid, node_id}));
}

// Returns null for a quest that no node has, unlike GetNode, which throws.
const QuestPack::Node* QuestPack::GetNodeForQuest(std::uint32_t quest_id) const {
  const auto found = nodes_by_quest.find(quest_id);
  return found == nodes_by_quest.end() ? nullptr : found->second;
}

void QuestPack::Save(DataGame& save) const {
  DataQuestPack& row = save.quest_packs.emplace_back();
  row.proto_id = id();
  row.state = std::uint32_t(state);
  row.last_seen_progress = last_seen_progress;
}

// One transition is kept for each node that is left, and the first one added wins.
void QuestExtensions::AddPredecessor(QuestPack::Transitions& list, const QuestPack::Transition& transition) {
  const auto leaves_same_node = [&](const QuestPack::Transition* other) {
    return other->owner_node->IsEqualTo(*transition.owner_node);
  };
  if (std::ranges::none_of(list, leaves_same_node)) list.push_back(&transition);
}

void QuestExtensions::AddFromVisitList(QuestPack::Transitions& list, const QuestPack::Transitions& visited) {
  // Going backwards lets the last entry win: if visited holds two transitions from node A with one
  // from node B between them, an empty list receives the second from A, then the one from B.
  for (const QuestPack::Transition* transition : visited | std::views::reverse) AddPredecessor(list, *transition);
}

}  // namespace game
