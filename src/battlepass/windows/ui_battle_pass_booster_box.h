// The box of boosters that a step of a season gives.
#pragma once

#include "common/settled_items.h"
#include "progression/rewards/step_box.h"

namespace game {

struct ProtoBattlePass;

class UIBattlePassBoosterBox final : public UIStepBox {
 public:
  static constexpr const char* NAME = "UIBattlePassBoosterBox";

  // Show shows what has been granted. A season may have a window of its own for that.
  static void Show(const ProtoBattlePass& season, int lockbox_index, SettledItems rewards, const SceneObject* source,
                   std::function<void()> and_then);
};

}  // namespace game
