// Events as paths, "booster/spent" or "/tmnt/clubs/place_4_10": how the line statistics and the resource log both name
// what made the player gain or lose something.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "analytics/event_table.h"
#include "core/text/format.h"

namespace game {

struct AnalyticsEvent;
struct EventRewardedAdImpression;

namespace EventPaths {

// `Find` gives none for a class that has no row in the common table, and an empty text where the row has no path for
// this event.
std::optional<std::string> Find(const AnalyticsEvent& event);
void Add(std::initializer_list<EventTable<std::string>::Row> rows);  // of a feature that keeps its own, as it registers
std::string Misc(const AnalyticsEvent& event);  // for those without a row; empty when they move no resources

// OfferInPlan gives an offer's event once more, under the plan that chose the offer. It is empty for other events, and
// without a plan.
std::string OfferInPlan(const AnalyticsEvent& event);

// Pieces
template <class... Args>
std::string Path(std::string_view pattern, const Args&... args) {
  const FormatArg list[] = {args...};
  return Format(pattern, list, Culture::Invariant());
}
std::string ABGroup(std::int32_t group);  // empty for -1
std::string BillingPrefix();
std::string AdPrefix(const EventRewardedAdImpression& event);
std::string WithoutLeadingSlashes(std::string_view path);

}  // namespace EventPaths
}  // namespace game
