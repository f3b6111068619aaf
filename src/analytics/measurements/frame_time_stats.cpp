#include "analytics/measurements/frame_time_stats.h"

#include <algorithm>
#include <limits>

#include "analytics/game_analytics.h"
#include "core/log.h"
#include "engine/base/data.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/base/numbers.h"
#include "engine/device/preferences.h"
#include "engine/scene/scene.h"

namespace game {

FrameTimeStatsReporting::FrameTimeStatsReporting(std::function<float()> clock, std::function<EnumScreenFunnel()> screen,
                                                 bool manual_reporting)
    : GetTime(std::move(clock)), GetCurrentScreen(std::move(screen)), manual_reporting(manual_reporting) {
  reporting_period_sec.Passed(std::max(GetTime(), 0.1f));  // 0 would mean never
}

void FrameTimeStatsReporting::Tick() {
  CountFrame(Scenes::Get().clock.unscaled_delta, GetCurrentScreen());
  if (!manual_reporting && reporting_period_sec.Passed(GetTime())) ReportStatsNow();
}

void FrameTimeStatsReporting::CountFrame(float seconds, EnumScreenFunnel screen) {
  FrameStat& stat = frame_stats_by_screen[screen];
  ++stat.frames_total;
  stat.frames_accum_time_sec += seconds;
  stat.frames_slow += seconds > FRAME_THRESHOLD_SEC_SLOW;
  stat.frames_frozen += seconds > FRAME_THRESHOLD_SEC_FROZEN;
  stat.frames_anr += seconds > FRAME_THRESHOLD_SEC_ANR;
  if (stat.frames_total == std::numeric_limits<std::int32_t>::max()) ReportStatsNow();
}

void FrameTimeStatsReporting::ReportStatsNow() {
  for (EventFrameTimeStats& event : ExtractEvents()) GameAnalytics::Event(std::move(event));
}

std::vector<EventFrameTimeStats> FrameTimeStatsReporting::ExtractEvents() {
  std::vector<EventFrameTimeStats> events;
  for (const auto& [screen, stat] : std::exchange(frame_stats_by_screen, {})) {
    auto& event = events.emplace_back(GameAnalytics::MakeEvent<EventFrameTimeStats>());
    event.screen = std::int32_t(screen);
    event.frames_total = stat.frames_total;
    event.frames_slow = stat.frames_slow;
    event.frames_frozen = stat.frames_frozen;
    event.frames_anr = stat.frames_anr;
    event.frames_accum_time_sec = stat.frames_accum_time_sec;
  }
  ForgetSaved();
  return events;
}

// ForgetSaved reaches the disk at once, or the next run would count the same frames again after a kill.
void FrameTimeStatsReporting::ForgetSaved() {
  if (!Preferences::Get().Has(PREF_KEY_SAVED_DATA)) return;
  Preferences::Get().Delete(PREF_KEY_SAVED_DATA);
  Preferences::Get().Flush();
}

void FrameTimeStatsReporting::Save() const {
  Preferences::Get().SetString(PREF_KEY_SAVED_DATA, ToJson());
}

void FrameTimeStatsReporting::Load() {
  const std::string json = Preferences::Get().GetString(PREF_KEY_SAVED_DATA);
  if (json.empty()) return;
  try {
    FromJson(json);
  } catch (const Error& error) {
    Log::Error(std::string("Failed to load frame stats from prefs '") + PREF_KEY_SAVED_DATA + "': " + error.what());
    ForgetSaved();
  }
}

std::string FrameTimeStatsReporting::ToJson() const {
  Data stats = Data::List();
  for (const auto& [screen, stat] : frame_stats_by_screen)
    stats.Add(Data::Record({{"screen", std::int32_t(screen)},
                            {"frames_total", stat.frames_total},
                            {"frames_slow", stat.frames_slow},
                            {"frames_frozen", stat.frames_frozen},
                            {"frames_anr", stat.frames_anr},
                            {"frames_accum_time_sec", stat.frames_accum_time_sec}}));
  std::string json = Data::Record({{"stats", stats}}).Print();
  std::erase_if(json, [](char sign) { return sign == ' ' || sign == '\n'; });  // there are no texts in it
  return json;
}

void FrameTimeStatsReporting::FromJson(const std::string& json) {
  const Data saved = Data::Parse(json);
  for (const Data& stat : saved["stats"].Items()) {
    const auto count = [&](const char* name) { return ToInt(stat[name].Number()); };
    frame_stats_by_screen[EnumScreenFunnel(count("screen"))] = {count("frames_total"), count("frames_slow"),
                                                                count("frames_frozen"), count("frames_anr"),
                                                                stat["frames_accum_time_sec"].Number()};
  }
}

}  // namespace game
