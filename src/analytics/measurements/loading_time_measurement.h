// LoadingTimeMeasurement tells how long players wait for the game to load.
#pragma once

#include "records/analytics/event_bases_enums.h"

namespace game {

class LoadingTimeMeasurement {
 public:
  // A LoadingTimeMeasurement is the callback of a profiling timer.
  explicit LoadingTimeMeasurement(EnumGameLoadingInterval interval) : interval(interval) {}
  void operator()(double seconds) const { Report(interval, seconds); }

  static void Report(EnumGameLoadingInterval interval, double seconds);  // unless nobody would notice it
  static void ReportSinceGameStart(EnumGameLoadingInterval interval);

  inline static double game_start = 0;  // in the engine's real time; later for a game that has begun anew

 private:
  EnumGameLoadingInterval interval;
};

}  // namespace game
