// Advertisers want to know which new players soon earn the most from advertisements, and to be told once. A storage
// remembers among the player's limits what its service has been told.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "records/shared/limits_enums.h"

namespace game {

class Limits;
struct EventAdSegmentChange;

class AnalyticsReporterStorage {
 public:
  static constexpr std::int64_t AD_SEGMENTS_CHANGE_TRACK_INTERVAL = 604800;  // seconds from the registration

  AnalyticsReporterStorage(EnumLimit limit_type, Limits& limits, std::function<std::uint32_t()> time_getter)
      : limit_type(limit_type), limits(limits), time_getter(std::move(time_getter)) {}

  // TakePromotions gives the names of the events that are due for this change. They count as sent from now on.
  std::vector<std::string> TakePromotions(const EventAdSegmentChange& change);

 private:
  bool HasEverBeenSent(std::uint32_t kind) const;
  void MarkSent(std::uint32_t kind);

  const EnumLimit limit_type;
  Limits& limits;
  const std::function<std::uint32_t()> time_getter;
};

}  // namespace game
