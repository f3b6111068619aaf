// IdleCameraBounds says how far around its object the player may look. A location has one for each stage.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/fields.h"
#include "records/world/presentation_enums.h"

namespace game {

constexpr auto NamesOf(EnumCameraBoundsStage) {
  return Names("intro", "default");
}

class IdleCameraBounds final : public Component {
 public:
  static constexpr const char* NAME = "idle_camera_bounds";
  static void Fields(auto& field) {
    field("soft", &IdleCameraBounds::BoundsSizeSoft);
    field("hard", &IdleCameraBounds::BoundsSizeHard);
    field("stage", &IdleCameraBounds::stage);
  }

  // Whole width and height along the camera's axes; both must be larger than the widest view.
  Vec2 BoundsSizeSoft{20, 20};  // the camera springs back into these
  Vec2 BoundsSizeHard{22, 22};  // and never leaves these
  EnumCameraBoundsStage stage = EnumCameraBoundsStage::Intro;
};

}  // namespace game
