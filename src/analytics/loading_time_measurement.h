// How long players wait: for the game to load and for downloads.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "records/analytics/event_bases_enums.h"

namespace game {

class LoadingTimeMeasurement {
 public:
  // The callback of a profiling timer.
  explicit LoadingTimeMeasurement(EnumGameLoadingInterval interval) : interval(interval) {}
  void operator()(double seconds) const { Report(interval, seconds); }

  static void Report(EnumGameLoadingInterval, double /*seconds*/) {}  // stub: sends it
  static void ReportSinceGameStart(EnumGameLoadingInterval) {}        // stub: the same

 private:
  EnumGameLoadingInterval interval;
};

class DownloadMeasurement {
 public:
  static DownloadMeasurement Start(EnumDownloadType) { return {}; }  // stub: begins to measure
  // Gives the seconds that it took.
  template <class SyncResult>
  double Commit(const SyncResult&) {
    return 0;  // stub: sends how it went
  }
};

}  // namespace game
