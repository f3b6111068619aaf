// Measurement of a content download: how long it took, how much it fetched and how it ended.
#pragma once

#include <cstdint>

#include "assets/files/ext_files.h"
#include "records/analytics/event_bases_enums.h"

namespace game {

class DownloadMeasurement {
 public:
  static DownloadMeasurement Start(EnumDownloadType type);

  double Commit(const ExtFiles::SyncResult& result);  // gives the seconds that it took
  // A success that had nothing to fetch isn't reported.
  void Commit(EnumDownloadResult result, double duration, std::int64_t expected_bytes, std::int64_t downloaded_bytes);

  static EnumDownloadDurationBucket DurationToBucket(double seconds);
  static EnumDownloadResult FromSyncResult(const ExtFiles::SyncResult& result);

 private:
  EnumDownloadType type = EnumDownloadType::None;
  double start_time = 0;
};

}  // namespace game
