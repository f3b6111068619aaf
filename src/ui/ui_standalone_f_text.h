// UIStandaloneFText is a short text that appears at an element of a window and floats away.
#pragma once

#include <cstdint>
#include <string>

#include "engine/engine_ns.h"
#include "engine/math.h"
#include "engine/scene_object.h"

namespace game {

class UIStandaloneFText {
 public:
  static void ShowAt(SceneObject& /*target*/, const std::string& /*text*/, bool /*block_input*/, std::int32_t /*lifetime_ms*/,
                     float /*text_width*/, Vec3 /*offset*/) {}  // stub: the floating text
};

}  // namespace game
