// GvntWithLevelRewards gives something for won levels: mystery boxes mostly. Its families say how much a win is worth,
// and the events how it is granted.
#pragma once

#include "common/settled_items.h"
#include "events/families/level_rewards.h"
#include "events/gvnt_base.h"
#include "match3/mode/result/result_ui_hook.h"

namespace game {

class GvntWithLevelRewards : public GvntBase, public IM3ResultUIHook {
 public:
  using Items = SettledItems;

  GvntWithLevelRewards(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& base_config, std::uint32_t m3_rewards)
      : GvntBase(hub, info, base_config), rewards(*this, m3_rewards) {}

  std::uint32_t GetBigBoxProtoId() const { return rewards.GetBoxProtoId(LevelRewards::Big, GetBigBoxStrid()); }
  std::uint32_t GetMiddleBoxProtoId() const { return rewards.GetBoxProtoId(LevelRewards::Middle, GetMediumBoxStrid()); }
  std::uint32_t GetSmallBoxProtoId() const { return rewards.GetBoxProtoId(LevelRewards::Small, GetSmallBoxStrid()); }
  bool IsTutorialBox(std::uint32_t proto_id) const { return rewards.IsTutorialBox(proto_id); }

  // GetAmountRewardPopup counts what the HUD lets fly after a level; the families choose the item.
  std::uint32_t GetAmountRewardPopup() const { return rewards.GetAmount(); }
  void RewardPopupReset() { rewards.Reset(); }

  // IsOfUse is false when the rewards of levels lead to nothing any more. Levels give them all the same, but nobody is
  // asked to play for them, or congratulated.
  bool IsOfUse() const;

  void EnqueueUIM3Loss(UIQueue&, M3GameSession&) override {}

 protected:
  virtual bool HasUseForRewards() const { return true; }  // in the event's window, while it opens
  virtual std::string GetSmallBoxStrid() const = 0;
  virtual std::string GetMediumBoxStrid() const = 0;
  virtual std::string GetBigBoxStrid() const = 0;
  virtual void ClaimReward(const Items& reward, Items& applied, Items& applied_bonus) = 0;

  void OnLevelStart() override;
  bool GiveReward(const Items& reward);  // false: the level had none

  LevelRewards rewards;
  bool new_resources_was_earned = false;       // since its window was last seen
  Items applied_reward, applied_bonus_reward;  // for the last level
};

}  // namespace game
