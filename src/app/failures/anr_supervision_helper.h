// ANRSupervisionHelper watches over phones on which the game may stop responding. Other systems have no such watchdog.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "records/settings/services.h"

namespace game {

class ANRSupervisionHelper {
 public:
  enum class Mode : std::int32_t { Auto = 1, AutoBackground = 2, AutoForeground = 3, Manual = 4 };

  static void SetupANRSupervisor(const ConfANRSupervisor& conf);
  static void SendExistingReport();
  static Mode PickMode(const ConfANRSupervisor& conf);
  static void ShutdownANRSupervisor();
};

}  // namespace game
