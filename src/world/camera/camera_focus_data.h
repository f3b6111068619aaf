// The place at which the idle camera shall look, and how closely.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"

namespace game {

struct CameraFocusData {
  struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
  };

  float orth_size = 0;
  Vec3 position;    // comes under the middle of the screen
  Padding padding;  // of the screen; the position allows for it already
};

}  // namespace game
