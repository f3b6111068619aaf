// FrameTimeStatsReporting counts for each screen how many frames were slow, and reports that every few minutes. What is
// not reported yet is kept on the device for the next run.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/time/time_utils.h"
#include "records/analytics/app_events.h"
#include "records/save/tracking_enums.h"

namespace game {

class FrameTimeStatsReporting {
 public:
  static constexpr float FRAME_THRESHOLD_SEC_SLOW = 0.04f;
  static constexpr float FRAME_THRESHOLD_SEC_FROZEN = 0.2f;
  static constexpr float FRAME_THRESHOLD_SEC_ANR = 1.0f;
  static constexpr const char* PREF_KEY_SAVED_DATA = "FrameTimeStatsReporting_SavedData";

  FrameTimeStatsReporting(std::function<float()> GetTime, std::function<EnumScreenFunnel()> GetCurrentScreen,
                          bool manual_reporting);

  void Tick();
  void CountFrame(float seconds, EnumScreenFunnel screen);
  void ReportStatsNow();
  std::vector<EventFrameTimeStats> ExtractEvents();  // one for each screen; the counting begins anew

  void Save() const;
  void Load();
  std::string ToJson() const;

 private:
  struct FrameStat {  // the counts nest: a frozen frame is slow, too
    std::int32_t frames_total = 0, frames_slow = 0, frames_frozen = 0, frames_anr = 0;
    double frames_accum_time_sec = 0;
  };

  void FromJson(const std::string& json);
  static void ForgetSaved();

  const std::function<float()> GetTime;
  const std::function<EnumScreenFunnel()> GetCurrentScreen;
  const bool manual_reporting;
  TimeIntervalFlag reporting_period_sec{180};
  std::map<EnumScreenFunnel, FrameStat> frame_stats_by_screen;
};

}  // namespace game
