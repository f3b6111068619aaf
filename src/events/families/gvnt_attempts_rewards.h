// GvntAttemptsRewards gives for a won level the more, the fewer attempts it took. How the reward is granted is the
// event's matter.
#pragma once

#include "events/families/gvnt_with_level_rewards.h"

namespace game {

class GvntAttemptsRewards : public GvntWithLevelRewards {
 public:
  using GvntWithLevelRewards::GvntWithLevelRewards;

  // PickCurrentLevelReward returns an empty list when there is no level.
  Items PickCurrentLevelReward(std::int32_t attempt_offset) const;
  Items PickCurrentReward() const { return PickCurrentLevelReward(0); }
  virtual Items PickNextAttemptReward() const { return PickCurrentLevelReward(1); }
  static const std::vector<ItemAmount>& PickLevelReward(const ConfGvntM3ExtraReward& conf,
                                                        M3LevelOfDifficulty difficulty, std::int32_t attempt);
  bool HasReward() const { return IsOfUse() && !PickCurrentReward().empty(); }
  bool RewardWillChangeOnNextAttempt() const;

  const ItemAmount* RewardPopupGet() const;
  void EnqueueUIM3Victory(UIQueue& queue, M3GameSession& session) override;

 protected:
  void OnLevelFinished() override { GiveReward(PickCurrentReward()); }

 private:
  Items PickRewardIn(const M3GameSession& session, std::int32_t attempt_offset) const;
};

}  // namespace game
