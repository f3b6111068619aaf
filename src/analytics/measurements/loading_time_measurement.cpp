#include "analytics/measurements/loading_time_measurement.h"

#include "analytics/game_analytics.h"
#include "engine/scene/scene.h"

namespace game {

void LoadingTimeMeasurement::Report(EnumGameLoadingInterval interval, double seconds) {
  constexpr double SHORTEST_REPORTED = 0.05;
  if (seconds < SHORTEST_REPORTED) return;
  auto event = GameAnalytics::MakeEvent<EventLoadingTime>();
  event.loading_interval = interval;
  event.duration_sec = seconds;
  GameAnalytics::Event(std::move(event));
}

void LoadingTimeMeasurement::ReportSinceGameStart(EnumGameLoadingInterval interval) {
  Report(interval, Scenes::Get().clock.real_time - game_start);
}

}  // namespace game
