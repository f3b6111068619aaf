// How conditional rewards are shown.
#pragma once

#include <functional>
#include <vector>

#include "records/shared/shared.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIConditionalReward : public UIWindowBase {
 public:
  static void Open(const std::vector<ItemAmount>&, const std::function<void()>& /*on_collect*/) {}  // stub: the window

  std::vector<ItemAmount> rewards;
};

struct ConditionalRewardsUtils {
  static void TrySetupRewardToSlot(SceneObject& /*slot*/, const std::vector<ItemAmount>&) {
  }  // stub: with its own picture
};

}  // namespace game
