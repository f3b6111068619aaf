#include "analytics/measurements/download_measurement.h"

#include "analytics/game_analytics.h"
#include "core/text/text.h"
#include "engine/scene/scene.h"

namespace game {

DownloadMeasurement DownloadMeasurement::Start(EnumDownloadType type) {
  DownloadMeasurement measurement;
  measurement.type = type;
  measurement.start_time = Scenes::Get().clock.real_time;
  return measurement;
}

double DownloadMeasurement::Commit(const ExtFiles::SyncResult& result) {
  const double duration = Scenes::Get().clock.real_time - start_time;
  Commit(FromSyncResult(result), duration, result.expected_size_bytes, result.downloaded_size_bytes);
  return duration;
}

void DownloadMeasurement::Commit(EnumDownloadResult result, double duration, std::int64_t expected_bytes,
                                 std::int64_t downloaded_bytes) {
  if (result == EnumDownloadResult::Success && expected_bytes == 0) return;
  auto event = GameAnalytics::MakeEvent<EventDownloadResult>();
  event.result = std::uint8_t(result);
  event.expected_size_bytes = expected_bytes;
  event.downloaded_size_bytes = downloaded_bytes;
  event.download_type = std::uint8_t(std::exchange(type, EnumDownloadType::None));
  event.duration_sec = duration;
  event.duration_bucket = std::uint8_t(DurationToBucket(duration));
  event.avg_speed_bytes_per_sec = duration > 0 ? double(downloaded_bytes) / duration : 0;
  GameAnalytics::Event(std::move(event));
}

EnumDownloadDurationBucket DownloadMeasurement::DurationToBucket(double seconds) {
  using enum EnumDownloadDurationBucket;
  if (seconds <= 0) return None;
  if (seconds < 60) return A_Under_1_Munute;
  if (seconds < 120) return B_1_2_Minutes;
  if (seconds < 180) return C_2_3_Minutes;
  return seconds < 300 ? D_3_5_Minutes : E_Over_5_Minutes;
}

EnumDownloadResult DownloadMeasurement::FromSyncResult(const ExtFiles::SyncResult& result) {
  if (result.IsOk()) return EnumDownloadResult::Success;
  return ContainsAnyOf(result.error, {"ConnectionTimedOut"}) ? EnumDownloadResult::Timeout : EnumDownloadResult::Error;
}

}  // namespace game
