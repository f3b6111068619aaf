// Vibration of the device.
#pragma once

#include "engine/engine_ns.h"

namespace game {

class Haptics {
 public:
  static void AttachToM3() {}    // stub: prepares the device for a level
  static void DetachFromM3() {}  // stub: releases it
};

}  // namespace game
