// UIWidgetRewardHintPopup shows what a chest holds, in a bubble at the chest.
#pragma once

#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "records/shared/shared.h"

namespace game {

class UIWidgetRewardHintPopup final : public Component {
 public:
  void Display(const std::vector<ItemAmount>& /*rewards*/, SceneObject& /*attach_to*/, bool /*is_interactive*/) {
  }  // stub: the bubble
  static void FillSlots(SceneObject& /*slots*/, const std::vector<ItemAmount>& /*rewards*/) {
  }  // stub: a picture for each
};

}  // namespace game
