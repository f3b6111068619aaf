// GvntAttemptsRewards gives for a won level the more, the fewer attempts it took. How the reward is granted is the
// event's matter.
#pragma once

#include "events/families/level_rewards.h"
#include "events/gvnt_base.h"
#include "match3/mode/result/result_ui_hook.h"

namespace game {

class GvntAttemptsRewards : public GvntBase, public IM3ResultUIHook {
 public:
  using Items = std::vector<ItemAmount>;

  GvntAttemptsRewards(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& base_config, std::uint32_t m3_rewards)
      : GvntBase(hub, info, base_config), rewards(*this, m3_rewards) {}

  // Empty without a level.
  Items PickCurrentLevelReward(std::int32_t attempt_offset) const;
  Items PickCurrentReward() const { return PickCurrentLevelReward(0); }
  virtual Items PickNextAttemptReward() const { return PickCurrentLevelReward(1); }
  static const Items& PickLevelReward(const ConfGvntM3ExtraReward& conf, M3LevelOfDifficulty difficulty,
                                      std::int32_t attempt);
  bool HasReward() const { return !PickCurrentReward().empty(); }
  bool RewardWillChangeOnNextAttempt() const;

  std::uint32_t GetBigBoxProtoId() const { return rewards.GetBoxProtoId(LevelRewards::Big, GetBigBoxStrid()); }
  std::uint32_t GetMiddleBoxProtoId() const { return rewards.GetBoxProtoId(LevelRewards::Middle, GetMediumBoxStrid()); }
  std::uint32_t GetSmallBoxProtoId() const { return rewards.GetBoxProtoId(LevelRewards::Small, GetSmallBoxStrid()); }
  bool IsTutorialBox(std::uint32_t proto_id) const { return rewards.IsTutorialBox(proto_id); }

  // What the HUD lets fly, in this order.
  const ItemAmount* RewardPopupGet() const;
  std::uint32_t GetAmountRewardPopup() const { return rewards.GetAmount(); }
  void RewardPopupReset() { rewards.Reset(); }

  void EnqueueUIM3Victory(UIQueue& queue, M3GameSession& session) override;
  void EnqueueUIM3Loss(UIQueue&, M3GameSession&) override {}

 protected:
  virtual std::string GetSmallBoxStrid() const = 0;
  virtual std::string GetMediumBoxStrid() const = 0;
  virtual std::string GetBigBoxStrid() const = 0;
  virtual void ClaimReward(const Items& reward, Items& applied, Items& applied_bonus) = 0;

  void OnLevelStart() override;
  void OnLevelFinished() override;

  LevelRewards rewards;
  bool new_resources_was_earned = false;       // since its window was last seen
  Items applied_reward, applied_bonus_reward;  // for the last level

 private:
  Items PickRewardIn(const M3GameSession& session, std::int32_t attempt_offset) const;
};

}  // namespace game
