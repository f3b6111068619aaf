// Hands out what a place in a competition has earned. The rewards are in the inventory already.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "progression/rewards/windows/ui_conditional_reward.h"

namespace game {

class UITmntRewardCongrats final : public UIWindowBase {  // stub: the lockbox that brings them, and the message
 public:
  static constexpr const char* kName = "UITmntRewardCongrats";
  enum class LockboxMode : std::int32_t {
    GOLD = 1,
    SILVER = 2,
    BRONZE = 3,
    WOODEN = 4,
    MEDAL_REWARD = 5,
    MILESTONE_REWARD = 7,
    PARTICIPATION = 255
  };

  static Task<void> Open(std::string /*message*/, std::vector<ItemAmount> rewards, LockboxMode,
                         std::function<void()> on_collect = {}, std::int32_t /*lockbox_index*/ = 0) {
    UIConditionalReward::Open(std::move(rewards), std::move(on_collect));
    co_return;
  }
};

}  // namespace game
