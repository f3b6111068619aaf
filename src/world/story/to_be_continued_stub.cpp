/*
 * Builds a chapter and its quest from one fixed record and gives the chapter a progress of one
 * task out of one, already seen.
 */
#include "world/story/to_be_continued_stub.h"

#include "save/configs.h"

namespace game {

// FakeProgress says that all is done and seen, and that there is nothing to get.
class ToBeContinuedStub::FakeProgress final : public QuestRewardMilestones::IAdapter {
 public:
  std::int32_t GetCurrentlyCompleteTasksCount() const override { return 1; }
  std::int32_t GetTotalTasksCount() const override { return 1; }
  std::int32_t GetLastSeenTasksCount() const override { return 1; }
  bool StartsWithFakeQuest() const override { return false; }
  void SetLastSeenTasksCount(std::int32_t) override {}
  void GrantReward(const std::vector<ItemAmount>&, bool) override {}
};

// The quest is looked up through the root node of pack, so pack must stay declared before quest:
// members are built in that order.
ToBeContinuedStub::ToBeContinuedStub(Configs& configs)
    : pack(&configs, configs.Get<ProtoStoryChapter>("@story/to_be_continued")),
      quest(configs.Get<ProtoQuest>(pack.root_node->quest_id())) {
  pack.rewards = std::make_unique<QuestRewardMilestones>(pack.rewards_conf, std::make_unique<FakeProgress>());
  quest.MarkSeen(true);
}

}  // namespace game
