// UIBattlePassAllRewards shows at once all that a season has handed out at its end.
#pragma once

#include "common/settled_items.h"
#include "progression/inventory/item_lists.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/ui.h"

namespace game {

class UIBattlePassAllRewards final : public UIConditionalReward {
 public:
  static constexpr const char* kName = "UIBattlePassAllRewards";

  static void Open(const SettledItems& raw_rewards, std::function<void()> on_collect) {
    UIConditionalReward::Open(MergeItems(raw_rewards), std::move(on_collect), kName);
  }
};

}  // namespace game
