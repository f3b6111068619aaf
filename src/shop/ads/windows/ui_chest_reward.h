// Show what a video of the chest has paid. It lies in the inventory already.
#pragma once

#include <cstdint>

#include "engine/base/task.h"
#include "engine/input/pointer_events.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class AnimatedStockCounterLabel;

// UIChestRewardBase ends with any tap, and coins fly to their counter.
class UIChestRewardBase : public UIWindowBase, public PointerClickHandler {
 public:
  void Remove();
  void OnPointerClick(PointerEvent&) override { Remove(); }
  void OnBackgroundClick() override { Remove(); }
  bool OnAndroidBack() override;

  std::int64_t amount_money = 0;

 private:
  bool is_removed = false;
};

// Coins alone.
class UIChestReward final : public UIChestRewardBase {
 public:
  static constexpr const char* NAME = "UIChestReward";

  void Start() override;

  bool auto_skip = true;

 private:
  Task<void> RemoveLater();
};

// Coins, and the prize of the full chest.
class UIOpenChest final : public UIChestRewardBase {
 public:
  static constexpr const char* NAME = "UIOpenChest";

  void Init(std::int64_t coins, const ItemAmount& booster);
  void Start() override;

 private:
  void ShowRewards();
  Task<void> CountCoinsLater();

  Ref<AnimatedStockCounterLabel> money;
  ItemAmount reward_booster;
};

}  // namespace game
