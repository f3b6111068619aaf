// QuestSystem keeps the quests and chapters of one story. It completes tasks, takes their cost, and walks the chapter's
// graph to start whatever a finished task leads to. Its events are heard at once, in the middle of all that.
//
// Tasks are in quest_system.cpp, chapters in quest_system_packs.cpp, the save and its repair in quest_system_save.cpp.
#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "common/in_game_events.h"
#include "world/quests/quest.h"
#include "world/quests/quest_notifications.h"
#include "world/quests/quest_pack.h"
#include "world/quests/quest_pending_task_environment.h"

namespace game {

class IInventory;
struct PackedDataQuest;

class QuestSystem final : public IQuestsRegistry {
 public:
  using Event = QuestEvent;
  using EventKind = QuestEventKind;
  using Node = QuestPack::Node;
  using Nodes = std::vector<const Node*>;
  using NodeFilter = std::function<bool(const Node&)>;

  static constexpr std::int32_t MAX_ACTIVE_QUESTS_AT_ONCE = 3;  // more are reported, not refused
  static constexpr std::int32_t REWIND_TASKS_NONE = 0;
  static constexpr std::int32_t REWIND_TASKS_ALL = std::numeric_limits<std::int32_t>::max();

  QuestSystem(InGameEvents& events_system, IInventory& inventory, Configs& configs);
  QuestSystem(const QuestSystem&) = delete;
  void Destroy();

  // Quests
  Quest* GetById(std::uint32_t quest_id) const override;
  std::int32_t ActiveCount() const { return std::int32_t(active_quests.size()); }
  Quest& GetActiveAt(std::int32_t index) const { return *active_quests.at(std::size_t(index)); }
  Quest& StartQuest(const ProtoQuest& proto, const Node* node);
  Quest& StartQuest(std::uint32_t quest_id, const Node* node);
  void SuspendQuest(Quest& quest);
  void ResetQuest(Quest& quest);
  void ResumeQuest(Quest& quest, const Node* node);
  void SuspendAllActiveQuests();
  void ResetAllActiveQuests();
  void MarkAllQuestsAsSeen();

  // Tasks; windows start them through task_context.
  bool CanSpendCompletionCost(const QuestTask& task) const;
  bool CompleteCurrentTaskNow(Quest& quest, std::uint32_t choice);  // false: it can't be paid, and nothing has changed
  void GrantReward(const std::vector<ItemAmount>& items, bool is_final);

  // ChoiceWithAWay returns this choice, if the story goes on from the quest's current task with it, or else the first
  // with which it does. An update may have added what the player has chosen, or have left nothing to choose from.
  std::uint32_t ChoiceWithAWay(const Quest& quest, std::uint32_t choice) const;
  static std::uint32_t ChoiceWithAWay(const Node& node, std::int32_t task_index, std::uint32_t choice);

  // Chapters
  QuestPack* GetCurrentPack() const;  // the last active one, or else the last complete one
  QuestPack* GetLastCompletePack() const;
  QuestPack* GetPackById(std::uint32_t chapter_id) const;
  QuestPack* GetPackByQuestId(std::uint32_t quest_id) const;
  const Node* GetNodeForQuest(const Quest& quest) const;  // in the current pack
  QuestPack& StartPack(const ProtoStoryChapter& chapter);
  QuestPack& AddPack(const ProtoStoryChapter& chapter);
  void RemoveConflictingPackInEmergency(QuestPack& pack);

  // A junction waits for the quests of all nodes that lead into it.
  bool JunctionRequiredQuestComplete(const Node& junction, std::size_t index) const;
  std::size_t JunctionCountRequiredCompleteQuests(const Node& junction) const;
  bool JunctionAllRequiredQuestsComplete(const Node& junction) const;
  bool JunctionIsPending(const Node& junction) const;
  bool IsClosedByChoice(const QuestPack::Transition& transition) const;  // the player has chosen another way

  // Progress
  std::int32_t GetCurrentlyCompleteTasksCount(const QuestPack* pack) const;
  std::int32_t GetCurrentlyCompleteTasksCount() const { return GetCurrentlyCompleteTasksCount(GetCurrentPack()); }
  void MarkPackProgressAsSeen(QuestPack& pack) const;
  Nodes GetLastCompletedNodes() const;                    // those right before the active quests
  Nodes GetActivePackNodes(const QuestPack& pack) const;  // its terminal node when no quest is active
  const Node& GetActivePackNode(const QuestPack& pack) const { return *GetActivePackNodes(pack).back(); }
  const Node* GetActiveCurrentPackNode() const;  // none without a pack

  // Completes, unheard and for free, all that leads to the node. Answers the transitions on the way, the latest first.
  QuestPack::Transitions RewindPackToNode(std::uint32_t chapter_id, std::uint32_t node_id, bool complete_node,
                                          std::uint32_t choice);

  void Load(const DataGame& save);  // and mends what no longer fits the configuration
  void Save(DataGame& save) const;

  void SetDebugRemoteLogFunc(std::function<void(const std::string&)> log) { DebugRemoteLogLogFunc = std::move(log); }
  std::string TraceActiveQuestNames() const;

  QuestNotifications notifications;
  QuestPendingTaskEnvironment task_context{*this};
  std::function<std::int32_t(const QuestPack&)> QuestPackChronoOrderHint;  // the chapter's place in the story
  std::function<bool(std::uint32_t pack_id)> QuestPackIdFilter;            // which saved packs are this story's

 private:
  class Rewinding;

  Quest& AddQuest(std::unique_ptr<Quest> quest);
  void ActivateQuest(Quest& quest, const Node* node);
  void CompleteQuest(Quest& quest, const Node* node);
  void OnInGameEvent(const InGameEvents::Payload& payload);
  bool CheckQuestProgress(Quest& quest, const InGameEvents::Payload& payload);
  bool MatchQuestTaskObjective(const QuestTask& task, const InGameEvents::Payload& payload);
  bool SpendCompletionCost(const Quest& quest, const QuestTask& task);
  void DebugRemoteErr(const std::string& text) const;

  QuestPack* LastPackIn(EnumQuestState state) const;
  void SetupPackRewards(QuestPack& pack);
  void CompleteCurrentPack();
  void UnlockAvailablePackQuests();
  void UnlockRelatedQuests(const Quest& quest, const Nodes& passed, const Nodes& waiting);
  Nodes WaitingJunctions() const;
  bool IsLedTo(const Node& node) const;
  void TraverseQuestsUnlock(const Node* node, const NodeFilter& filter);
  void TraverseQuestsUnlock(const Node& node, const NodeFilter& filter, Nodes& walked);
  Nodes PassedScenes(const Quest& quest);
  void ReachTerminalNode(const Node& node);
  static bool FilterApproves(const NodeFilter& filter, const Node& node) { return !filter || filter(node); }
  bool IsClosedByChoice(const QuestPack::Transition& transition, Nodes& closed) const;
  static bool ConditionIsMatched(const Quest* quest, const ConfQuestTaskConsequence& consequence);
  void CollectLastCompletedNodes(const Node& node, Nodes& walked, Nodes& found) const;
  void CompleteTasks(const Node& node, std::int32_t tasks, std::uint32_t choice);

  void LoadQuestsByPacks(const std::vector<PackedDataQuest>& saved);
  void LoadAllQuests(const std::vector<PackedDataQuest>& saved);
  void LoadQuest(const PackedDataQuest& saved);
  std::int32_t GetChronoOrder(const QuestPack& pack) const;
  bool NodeIsInNewlyAddedBranch(const Node& node) const;
  void RecoveryReopenWays();
  void RecoveryIntegrateNewlyAddedQuests();
  void RecoverTweakActivePackAccordingToQuests();
  void RecoveryFixRestartedQuestThatShouldBeComplete();
  void RecoveryFixActivePacksWithNoQuests();

  IInventory* inventory;
  Configs& configs;
  std::vector<std::unique_ptr<Quest>> all_quests;  // every one that the player ever got
  std::unordered_map<std::uint32_t, Quest*> all_quests_by_id;
  std::vector<Quest*> active_quests;
  std::vector<std::unique_ptr<QuestPack>> all_packs;
  bool reports_analytics = true;
  std::function<void(const std::string&)> DebugRemoteLogLogFunc;
  Subscription in_game_events;
};

namespace QuestExtensions {

// StepsBefore lists the transitions on all ways to the node, in the order of the story. Each is there once: where every
// quest offers a choice, there are millions of ways through a chapter.
QuestPack::Transitions StepsBefore(const QuestPack::Node& node);

}  // namespace QuestExtensions

}  // namespace game
