// GvntBurningProgress offers an extra reward beside a step of an event, for a short time only. It is not saved.
#pragma once

#include <cstdint>
#include <deque>

#include "common/settled_items.h"
#include "records/events/base.h"

namespace game {

class Configs;
class GvntProgressTracker;
class IGvnt;

class GvntBurningProgress {
 public:
  GvntBurningProgress(const IGvnt& gvnt, const std::vector<ConfGvntBurningReward>& rewards,
                      GvntProgressTracker& main_progress);

  const ConfGvntBurningReward* GetBurningReward(std::int32_t step) const;
  bool HasBurningReward(std::int32_t step) const;  // while its time runs

  // PostponeReward keeps a reward that was taken, to be shown with the next one.
  void PostponeReward(std::int32_t step, SettledItems given) {
    postponed_reward_index = step;
    postponed_reward = std::move(given);
  }
  void ResetPostponedReward() { postponed_reward_index = -1; }
  bool HasPostponedReward(std::int32_t step) const { return postponed_reward_index == step; }
  const SettledItems& GetPostponedReward() const { return postponed_reward; }
  std::int32_t GetPostponedRewardIndex() const;  // the look of its box

  const std::uint32_t gvnt_id;

 private:
  const IGvnt& gvnt;
  const std::vector<ConfGvntBurningReward>& rewards;
  GvntProgressTracker& main_progress;
  std::int32_t postponed_reward_index = -1;
  SettledItems postponed_reward;
};

class GvntBurningProgressTracker {
 public:
  GvntBurningProgressTracker(Configs& configs, GvntProgressTracker& gvnt_progress)
      : configs(configs), gvnt_progress(gvnt_progress) {}

  GvntBurningProgress& GetProgress(const IGvnt& gvnt);  // of a merge event; made when there is none

 private:
  const std::vector<ConfGvntBurningReward>& GetRewards(const IGvnt& gvnt) const;

  Configs& configs;
  GvntProgressTracker& gvnt_progress;
  std::deque<GvntBurningProgress> progresses;  // they stay where they are
};

}  // namespace game
