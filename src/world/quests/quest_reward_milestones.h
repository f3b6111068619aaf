// QuestRewardMilestones is a chapter's progress bar as numbers: where its chests stand, by tasks and from 0 to 1, which
// of them the player has reached, and which are still to be collected. The last one is the chapter's own reward.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "records/progression/story_extras.h"

namespace game {

class QuestRewardMilestones {
 public:
  using Milestone = ConfStoryChapterMilestone;

  // IAdapter is where the progress comes from, and the rewards go to.
  class IAdapter {
   public:
    virtual ~IAdapter() = default;
    virtual std::int32_t GetCurrentlyCompleteTasksCount() const = 0;
    virtual std::int32_t GetTotalTasksCount() const = 0;
    virtual std::int32_t GetLastSeenTasksCount() const = 0;
    virtual bool StartsWithFakeQuest() const = 0;  // its first task only turns the page, and moves no bar
    virtual void SetLastSeenTasksCount(std::int32_t count) = 0;
    virtual void GrantReward(const std::vector<ItemAmount>& items, bool is_final) = 0;
  };

  QuestRewardMilestones(const ConfStoryChapterRewards& conf, std::unique_ptr<IAdapter> adapter);

  // The first is the chapter's start and has no rewards.
  std::int32_t GetMilestonesCount() const { return std::int32_t(milestones.size()); }
  const Milestone& GetMilestoneAt(std::int32_t index) const { return milestones.at(std::size_t(index)); }
  std::int32_t GetReachedMilestoneForTasksCount(std::int32_t count) const;
  const Milestone& GetPrevMilestoneForTasksCount(std::int32_t count) const;
  const Milestone& GetNextMilestoneForTasksCount(std::int32_t count) const;

  float GetProgressForTasksCount(std::int32_t count) const;
  float GetCurrentProgress() const { return GetProgressForTasksCount(data->GetCurrentlyCompleteTasksCount()); }
  float GetLastSeenProgress() const { return GetProgressForTasksCount(data->GetLastSeenTasksCount()); }
  bool HasNewProgress() const { return data->GetLastSeenTasksCount() < data->GetCurrentlyCompleteTasksCount(); }

  bool HasPendingRewards() const;
  std::int32_t GetPendingMilestoneIndex() const;
  const Milestone& GetPendingMilestone() const { return GetMilestoneAt(GetPendingMilestoneIndex()); }
  bool IsMilestoneDepleted(std::int32_t index) const;
  void CheckPendingRewards(std::int32_t max_rewards);  // grants them, in order

 private:
  void FillMilestonesList(const ConfStoryChapterRewards& conf);
  void InterpolateProgress();
  std::int32_t TasksBasedOnUIProgress(const Milestone& milestone) const;
  const Milestone& progress_max() const { return milestones.back(); }

  std::unique_ptr<IAdapter> data;
  std::vector<Milestone> milestones;
};

}  // namespace game
