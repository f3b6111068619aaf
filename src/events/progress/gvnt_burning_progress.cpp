/*
 * Finds the timed extra reward for a step and tells whether its time still runs. The time is
 * counted from the start stamp in the event's main progress, which GvntProgressTracker supplies.
 * GetProgress makes a record on the first call for an event id and returns the same one
 * afterwards.
 */
#include "events/progress/gvnt_burning_progress.h"

#include <algorithm>

#include "common/g.h"
#include "events/i_gvnt.h"
#include "events/progress/gvnt_progress_tracker.h"
#include "events/ui/gvnt_helper.h"
#include "records/events/merge_field.h"
#include "records/net/gvnt_info.h"
#include "save/configs.h"

namespace game {

GvntBurningProgress::GvntBurningProgress(const IGvnt& gvnt, const std::vector<ConfGvntBurningReward>& rewards,
                                         GvntProgressTracker& main_progress)
    : gvnt_id(gvnt.Info().id), gvnt(gvnt), rewards(rewards), main_progress(main_progress) {}

const ConfGvntBurningReward* GvntBurningProgress::GetBurningReward(std::int32_t step) const {
  const auto found = std::ranges::find(rewards, step, &ConfGvntBurningReward::progress_required);
  return found == rewards.end() ? nullptr : &*found;
}

bool GvntBurningProgress::HasBurningReward(std::int32_t step) const {
  const ConfGvntBurningReward* const reward = GetBurningReward(step);
  // With a start of 1000 and a duration of 600 the reward is there up to 1599 and gone at 1600.
  return reward && G::GetTimeStamp() - main_progress.GetProgress(gvnt).last_seen_start_stime < reward->duration;
}

std::int32_t GvntBurningProgress::GetPostponedRewardIndex() const {
  const ConfGvntBurningReward* const reward = GetBurningReward(postponed_reward_index);
  // With nothing postponed the index is -1, and a step that has no reward gives box 0.
  return reward ? reward->box : 0;
}

GvntBurningProgress& GvntBurningProgressTracker::GetProgress(const IGvnt& gvnt) {
  const auto known = std::ranges::find(progresses, gvnt.Info().id, &GvntBurningProgress::gvnt_id);
  return known == progresses.end() ? progresses.emplace_back(gvnt, GetRewards(gvnt), gvnt_progress) : *known;
}

const std::vector<ConfGvntBurningReward>& GvntBurningProgressTracker::GetRewards(const IGvnt& gvnt) const {
  // The records keep a reference to the returned list, so the empty one has to outlive the call.
  static const std::vector<ConfGvntBurningReward> NONE;
  const auto& conf =
      dynamic_cast<const ConfGvntMergeField&>(*UIGvntHelper::GetGvntConfByType(gvnt.Info().type, configs));
  const auto* const rewards = configs.Find<ConfGvntBurningRewards>(conf.burning_rewards);
  return rewards ? rewards->items : NONE;
}

}  // namespace game
