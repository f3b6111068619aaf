// AppInstallTracker reports the first start on this device, once.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

struct AppInstallTracker {
  static constexpr const char* FLAG = "ANALYTICS_EVENT_APP_INSTALL_FLAG";  // set once it is reported

  static Task<void> TrackIfNecessary();
};

}  // namespace game
