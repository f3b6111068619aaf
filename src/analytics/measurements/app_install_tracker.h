// Reports the first start on this device, once.
#pragma once

#include "engine/base/task.h"

namespace game {

struct AppInstallTracker {
  static engine::Task<void> TrackIfNecessary();
};

}  // namespace game
