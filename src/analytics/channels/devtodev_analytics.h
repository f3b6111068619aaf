// DevToDevAnalytics tells a second statistics service of sessions, payments, levels, offers and what is earned and
// spent.
#pragma once

#include "analytics/analytics_reporter.h"
#include "analytics/channels/service_parameters.h"
#include "analytics/event_table.h"

namespace game {

class DevToDevAnalytics final : public AnalyticsReporter {
 public:
  // Add is for features that keep the calls for their events themselves, as they register.
  static void Add(std::initializer_list<EventTable<std::vector<ServiceCall>>::Row> rows);

  void Init();
  void UpdateUserProfile();  // once the servers have said who the player is

  void ReportEvent(AnalyticsEvent& event) override;
  void SetCustomUserProperty(std::string_view key, const PropertyValue& value) override;
};

}  // namespace game
