// UIGvntBoosterBoxReward opens one of the boxes of boosters that the player has from an event. Its contents are rolled
// and given as the window starts.
#pragma once

#include "events/rewards/ui_gvnt_box.h"

namespace game {

struct ProtoBoosterBox;

class UIGvntBoosterBoxReward final : public UIGvntBox {
 public:
  static constexpr const char* NAME = "UIGvntBoosterBoxReward";
  static constexpr int BOOSTER_BOX_VARIANTS_AMOUNT = 3;

  void SafeStart() override;
  void OnClose() override;

  // Whoever opens the window sets what follows.
  const ProtoBoosterBox* box_proto = nullptr;
  Action on_collect;

 private:
  void Collect() override;

  Items reward;
  bool is_open = false;
};

}  // namespace game
