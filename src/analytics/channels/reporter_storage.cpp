/*
 * Decides which one-time advertising events a change of segment earns, from two overlapping lists
 * of segments and a limit counter for each kind of event that is raised as soon as its name is
 * handed out.
 */
#include "analytics/channels/reporter_storage.h"

#include <algorithm>

#include "analytics/analytics_extensions.h"
#include "progression/inventory/limits.h"
#include "records/analytics/settings_enums.h"

namespace game {
namespace {

constexpr std::string_view TRACKED_AD_SEGMENTS_TOP_10[] = {"High1", "High2", "High3", "Huge1", "Huge2", "Huge3"};
constexpr std::string_view TRACKED_AD_SEGMENTS_TOP_25[] = {"Med1",  "Med2",  "Med3",  "High1", "High2",
                                                           "High3", "Huge1", "Huge2", "Huge3"};

}  // namespace

std::vector<std::string> AnalyticsReporterStorage::TakePromotions(const EventAdSegmentChange& change) {
  std::vector<std::string> due;
  // Widening to 64 bits lets the age be negative when the clock is behind reg_time; such a player
  // counts as new.
  const bool is_new = std::int64_t{time_getter()} - change.reg_time <= AD_SEGMENTS_CHANGE_TRACK_INTERVAL;
  if (!change.promotion_up || !is_new) return due;
  // Both services number their two events alike.
  const auto take = [&](EnumAFAnalyticsEvent kind, const auto& segments) {
    if (HasEverBeenSent(std::uint32_t(kind)) || std::ranges::count(segments, change.new_segment) == 0) return;
    due.push_back(StatsName(kind));
    MarkSent(std::uint32_t(kind));
  };
  take(EnumAFAnalyticsEvent::Adtop10, TRACKED_AD_SEGMENTS_TOP_10);
  // A first rise to High1 yields both names. Med2 yields Adtop25 alone, and a later High1 then
  // adds Adtop10, once the limit of Adtop25 is full.
  take(EnumAFAnalyticsEvent::Adtop25, TRACKED_AD_SEGMENTS_TOP_25);
  return due;
}

bool AnalyticsReporterStorage::HasEverBeenSent(std::uint32_t kind) const {
  return limits.IsMax({limit_type, kind});
}

void AnalyticsReporterStorage::MarkSent(std::uint32_t kind) {
  limits.IncIfNotMax({limit_type, kind}, time_getter());
}

}  // namespace game
