// The marks over things in the world that wait for the player.
#pragma once

#include "engine/engine_ns.h"

namespace game {

struct UIQuestMarker {
  inline static bool need_camera_flight = false;  // stub: the camera flies to the next one that appears
};

struct UIMarkersUtil {
  static void Hide() {}  // stub: the marks
};

}  // namespace game
