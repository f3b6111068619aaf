// QuestPack is a chapter of the story as a graph. Most nodes carry a quest, some only cutscenes; a transition leads
// from one task of a quest, and where the story branches from one choice, to the nodes that follow.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "records/progression/stories.h"
#include "records/progression/story_extras.h"
#include "records/save/world_enums.h"
#include "world/quests/quest_reward_milestones.h"

namespace game {

class Configs;
struct DataGame;
struct DataQuestPack;

class QuestPack {
 public:
  struct Node;

  struct Transition {
    const ConfQuestTaskConsequence* conf = nullptr;
    const Node* owner_node = nullptr;  // the one it leaves
    std::vector<Node*> child_nodes;
  };
  using Transitions = std::vector<const Transition*>;

  struct Node {
    std::uint32_t id() const { return conf->id; }
    std::uint32_t quest_id() const { return conf->quest_id; }  // 0: it has none
    bool IsBypassed() const { return conf->cutscene_only_flag; }
    bool IsEqualTo(const Node& other) const {
      return owner_chapter->id == other.owner_chapter->id && id() == other.id();
    }
    bool IsRoot() const { return conf->role == EnumQuestStoryNodeRole::EntryPoint; }
    bool IsTerminal() const { return conf->role == EnumQuestStoryNodeRole::Terminal; }
    bool IsJunction() const { return conf->role == EnumQuestStoryNodeRole::Junction || IsTerminal(); }

    const ProtoStoryChapter* owner_chapter = nullptr;
    const ConfQuestStoryNode* conf = nullptr;
    Transitions incoming_transitions;
    Transitions consequences;
  };

  struct TasksStat {
    TasksStat operator+(const TasksStat& other) const { return {tasks + other.tasks, stars + other.stars}; }

    std::int32_t tasks = 0;
    std::int32_t stars = 0;
  };

  QuestPack(Configs* configs, const ProtoStoryChapter& chapter);  // without a store it is the bare graph
  QuestPack(Configs& configs, const DataQuestPack& row);
  QuestPack(const QuestPack&) = delete;
  QuestPack& operator=(const QuestPack&) = delete;

  std::uint32_t id() const { return proto->id; }
  std::string StatsAlias() const;

  const Node* FindNode(std::uint32_t node_id) const;
  const Node& GetNode(std::uint32_t node_id) const;  // throws for one that the chapter lacks
  const Node* GetNodeForQuest(std::uint32_t quest_id) const;
  bool HasQuest(std::uint32_t quest_id) const { return nodes_by_quest.contains(quest_id); }

  void Save(DataGame& save) const;

  const ProtoStoryChapter* proto;
  EnumQuestState state = EnumQuestState::Active;
  std::int32_t last_seen_progress = 0;  // complete tasks, as far as the player was shown and rewarded
  bool is_paying_out = false;           // it was read to its end: all chests are due, whichever way led there
  ConfStoryChapterRewards rewards_conf;
  std::unique_ptr<QuestRewardMilestones> rewards;  // of a pack that is played

  std::vector<Node> nodes;
  std::vector<const Node*> junctions;
  const Node* root_node = nullptr;
  const Node* terminal_node = nullptr;
  std::int32_t estimated_max_tasks_count = 0;  // on the longest way through it

 private:
  void AddNodes();
  void LinkNodes();
  TasksStat Estimate(const Node& first) const;  // of the longest way on from there
  TasksStat OwnTasks(const Node& node) const;

  Configs* configs;
  std::deque<Transition> transitions;
  std::unordered_map<std::uint32_t, Node*> nodes_by_id;
  std::unordered_map<std::uint32_t, Node*> nodes_by_quest;
};

namespace QuestExtensions {

// AddPredecessor does nothing when the list has a transition that leaves the same node.
void AddPredecessor(QuestPack::Transitions& list, const QuestPack::Transition& transition);
// A walk backwards finds the latest step first; this adds them in the order of the story.
void AddFromVisitList(QuestPack::Transitions& list, const QuestPack::Transitions& visited);

}  // namespace QuestExtensions

}  // namespace game
