// UIBattlePassAllRewards shows at once all that a season has handed out at its end.
#pragma once

#include "progression/inventory/item_lists.h"
#include "progression/rewards/windows/ui_conditional_reward.h"
#include "ui/ui.h"

namespace game {

class UIBattlePassAllRewards final : public UIConditionalReward {
 public:
  static constexpr const char* kName = "UIBattlePassAllRewards";

  static void Open(const std::vector<ItemAmount>& raw_rewards, std::function<void()> on_collect) {
    const auto init = [=](UIBattlePassAllRewards& window) {
      window.rewards = MergeItems(raw_rewards);
      window.on_collect = on_collect;
    };
    UI::OpenAsync<UIBattlePassAllRewards>(init).Forget();
  }
};

}  // namespace game
