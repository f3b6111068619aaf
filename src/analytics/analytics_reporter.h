// A reporter is one channel of the statistics: it turns events and facts about the player into calls or records of its
// own.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

#include "analytics/entries.h"

namespace game {

struct AnalyticsEvent;

using PropertyValue = std::variant<std::string, std::int64_t>;
using UserProperties = Entries<std::string, PropertyValue>;

inline std::string PropertyText(const PropertyValue& value) {
  const auto* const text = std::get_if<std::string>(&value);
  return text ? *text : std::to_string(std::get<std::int64_t>(value));
}

class AnalyticsReporter {
 public:
  static constexpr const char* PROP_KEY_UA_CAMPAIGN = "UA_Campaign";
  static constexpr const char* PROP_KEY_UA_COHORT = "UA_Cohort";
  static constexpr const char* PROP_KEY_UA_KIND = "UA_Kind";

  virtual ~AnalyticsReporter() = default;

  // The event is lent for the call. What a reporter changes in it, those after it see.
  virtual void ReportEvent(AnalyticsEvent& event) = 0;
  // SetCustomUserProperty is called a dozen times before every event: keep it cheap.
  virtual void SetCustomUserProperty(std::string_view /*key*/, const PropertyValue& /*value*/) {}
};

}  // namespace game
