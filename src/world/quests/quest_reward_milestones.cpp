#include "world/quests/quest_reward_milestones.h"

#include <algorithm>
#include <cmath>

namespace game {
namespace {

// ShareOfTheWay tells how far the count has come between the two, from 0 to 1.
float ShareOfTheWay(std::int32_t count, std::int32_t from, std::int32_t to) {
  return from == to ? 0 : std::clamp(float(count - from) / float(to - from), 0.0f, 1.0f);
}

}  // namespace

QuestRewardMilestones::QuestRewardMilestones(const ConfStoryChapterRewards& conf, std::unique_ptr<IAdapter> adapter)
    : data(std::move(adapter)) {
  FillMilestonesList(conf);
  InterpolateProgress();
}

void QuestRewardMilestones::FillMilestonesList(const ConfStoryChapterRewards& conf) {
  const Milestone progress_zero;
  milestones = {progress_zero};
  milestones.insert(milestones.end(), conf.milestones.begin(), conf.milestones.end());
  Milestone& end = milestones.emplace_back();
  end.complete_tasks = data->GetTotalTasksCount();
  end.ui_progress = 1;
  end.rewards = conf.complete;
}

// Milestones with a place on the bar are anchors; the others are spread between them by their tasks. Each has a task of
// its own, as long as there are enough: of two chests for the same task, only the first would be shown.
void QuestRewardMilestones::InterpolateProgress() {
  for (Milestone& milestone : milestones)
    if (milestone.complete_tasks == 0) milestone.complete_tasks = TasksBasedOnUIProgress(milestone);
  for (std::size_t i = milestones.size() - 1; i-- > 1;)
    milestones[i].complete_tasks =
        std::min(milestones[i].complete_tasks, std::max(milestones[i + 1].complete_tasks - 1, 1));

  auto previous = milestones.begin();
  for (auto anchor = previous + 1; anchor != milestones.end(); ++anchor) {
    if (anchor->ui_progress <= 0) continue;
    for (auto waiting = previous + 1; waiting != anchor; ++waiting) {
      const float share = ShareOfTheWay(waiting->complete_tasks, previous->complete_tasks, anchor->complete_tasks);
      waiting->ui_progress = std::lerp(previous->ui_progress, anchor->ui_progress, share);
    }
    previous = anchor;
  }
}

std::int32_t QuestRewardMilestones::TasksBasedOnUIProgress(const Milestone& milestone) const {
  return std::int32_t(std::ceil(std::clamp(milestone.ui_progress, 0.0f, 1.0f) * float(progress_max().complete_tasks)));
}

std::int32_t QuestRewardMilestones::GetReachedMilestoneForTasksCount(std::int32_t count) const {
  std::int32_t index = GetMilestonesCount() - 1;
  while (index > 0 && GetMilestoneAt(index).complete_tasks > count) --index;
  return index;
}

const QuestRewardMilestones::Milestone& QuestRewardMilestones::GetPrevMilestoneForTasksCount(std::int32_t count) const {
  return GetMilestoneAt(GetReachedMilestoneForTasksCount(count));
}

const QuestRewardMilestones::Milestone& QuestRewardMilestones::GetNextMilestoneForTasksCount(std::int32_t count) const {
  return GetMilestoneAt(std::min(GetReachedMilestoneForTasksCount(count) + 1, GetMilestonesCount() - 1));
}

float QuestRewardMilestones::GetProgressForTasksCount(std::int32_t count) const {
  const Milestone& prev = GetPrevMilestoneForTasksCount(count);
  const Milestone& next = GetNextMilestoneForTasksCount(count);
  const std::int32_t from = prev.complete_tasks == 0 && data->StartsWithFakeQuest() ? 1 : prev.complete_tasks;
  return std::lerp(prev.ui_progress, next.ui_progress, ShareOfTheWay(count, from, next.complete_tasks));
}

bool QuestRewardMilestones::HasPendingRewards() const {
  return GetPendingMilestoneIndex() <= GetReachedMilestoneForTasksCount(data->GetCurrentlyCompleteTasksCount());
}

std::int32_t QuestRewardMilestones::GetPendingMilestoneIndex() const {
  return GetReachedMilestoneForTasksCount(data->GetLastSeenTasksCount()) + 1;
}

bool QuestRewardMilestones::IsMilestoneDepleted(std::int32_t index) const {
  return data->GetLastSeenTasksCount() >= GetMilestoneAt(index).complete_tasks;
}

void QuestRewardMilestones::CheckPendingRewards(std::int32_t max_rewards) {
  const std::int32_t first = GetPendingMilestoneIndex();
  const std::int32_t reached = GetReachedMilestoneForTasksCount(data->GetCurrentlyCompleteTasksCount());
  for (std::int32_t i = first; i <= reached; ++i) {
    // A milestone that stands on the same task as the last one granted counts as collected from now on, so it goes
    // along.
    if (i - first >= max_rewards && !IsMilestoneDepleted(i)) return;
    data->GrantReward(GetMilestoneAt(i).rewards, i == GetMilestonesCount() - 1);
    data->SetLastSeenTasksCount(GetMilestoneAt(i).complete_tasks);
  }
}

}  // namespace game
