// The windows that hand out what competitions give. The rewards are in the inventory already: these only show them.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "ui/rewards/ui_gift_box.h"

namespace game {

// A box that flies in, opens on a tap, and lets its rewards fly to the HUD on the next.
class UITmntRewardCongrats final : public UIGiftBox {
 public:
  static constexpr const char* NAME = "UITmntRewardCongrats";
  static constexpr std::size_t MAX_SLOTS = 8;  // more rewards are not shown

  // The box has its look by this number and the index.
  enum class LockboxMode : std::int32_t {
    GOLD = 1,
    SILVER = 2,
    BRONZE = 3,
    WOODEN = 4,
    MEDAL_REWARD = 5,
    MILESTONE_REWARD = 7,
    PARTICIPATION = 255
  };
  using Action = std::function<void()>;

  // Open shows the window at once, over whatever is open; the task ends when it is open. The callback comes when the
  // rewards have landed.
  static Task<void> Open(std::string message, SettledItems rewards, LockboxMode mode, Action on_collect = {},
                         std::int32_t lockbox_index = 0);
  static void OpenForParticipation(SettledItems rewards, Action on_collect);  // in the individual tournament

  void Start() override;

  std::string message;
  LockboxMode lockbox_mode = LockboxMode::WOODEN;
  std::int32_t lockbox_index = 0;

 private:
  void CollectRewards() override;
};

// The rewards alone; the first tap lets them fly.
class UITmntRewardsOnlyCongrats final : public UIWindowBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UITmntRewardsOnlyCongrats";

  static void Open(std::string message, SettledItems rewards, std::function<void()> on_close);

  void Start() override;
  void OnPointerClick(PointerEvent&) override { CollectRewards(); }
  void OnBackgroundClick() override { CollectRewards(); }

  std::string message;
  SettledItems rewards;
  std::function<void()> on_close;

 private:
  void CollectRewards();

  std::vector<SceneObject*> slots;
  bool is_collected = false;
};

}  // namespace game
