// The box of boosters that a step of a season gives.
#pragma once

#include "progression/rewards/windows/ui_step_box.h"

namespace game {

class UIBattlePassBoosterBox final : public UIStepBox {
 public:
  static constexpr const char* kName = "UIBattlePassBoosterBox";

  // It shows what has been granted.
  static void Show(int lockbox_index, std::vector<ItemAmount> rewards, const SceneObject* source,
                   std::function<void()> and_then);
};

}  // namespace game
