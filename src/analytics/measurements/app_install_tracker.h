// AppInstallTracker reports the first start on this device, once.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

struct AppInstallTracker {
  static Task<void> TrackIfNecessary();
};

}  // namespace game
