// The player's time in the game: sessions, screens, frames, errors.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/device/program.h"
#include "engine/scene/component.h"
#include "records/save/tracking_enums.h"

namespace game {

class PlayerLifetimeTrackerInfo {
 public:
  void TrackError() {}      // stub: counted in the save
  void TrackException() {}  // stub: the same

  std::int32_t SessionNumber = 0;  // stub: counted in the save
};

class PlayerLifetimeTracker {
 public:
  PlayerLifetimeTracker(PlayerLifetimeTrackerInfo&, std::int32_t /*milestone_interval*/,
                        std::int32_t /*reporting_limit*/) {}
  void Tick() {}                                                                   // stub: reports milestones
  EnumScreenFunnel GetCurrentScreen() const { return EnumScreenFunnel::Unknown; }  // stub: as StatsUtil was told
};

class FrameTimeStatsReporting {
 public:
  FrameTimeStatsReporting(std::function<float()> /*clock*/, std::function<EnumScreenFunnel()> /*screen*/,
                          bool /*manual*/) {}
  void Load() {}  // stub: kept in the preferences
  void Save() {}  // stub: the same
  void Tick() {}  // stub: counts slow frames by screen
};

class PerfStats : public Component {};  // stub: what the device has to offer

struct PerfFPSOptimizer {
  static void Init() { SetTargetFrameRate(60); }
};
struct PerfExternalUtils {
  static void Init() {}  // stub: the device's performance tuner
};

}  // namespace game
