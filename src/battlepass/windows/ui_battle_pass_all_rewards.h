// UIBattlePassAllRewards shows at once all that a season has handed out at its end.
#pragma once

#include "assets/lent_layouts.h"
#include "common/settled_items.h"
#include "ui/rewards/ui_conditional_reward.h"

namespace game {

class UIBattlePassAllRewards final : public UIConditionalReward {
 public:
  static constexpr const char* NAME = "UIBattlePassAllRewards";
  static void Open(const SettledItems& raw_rewards, std::function<void()> on_collect);

  void OnRelease() override;

 private:
  void FillSlot(Place slot, const ItemAmount& reward) override;

  LentLayouts lent_layouts;
};

}  // namespace game
