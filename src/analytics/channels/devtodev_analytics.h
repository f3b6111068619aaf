// DevToDevAnalytics tells a second statistics service of sessions, payments, levels, offers and what is earned and
// spent.
#pragma once

#include "analytics/analytics_reporter.h"

namespace game {

class DevToDevAnalytics final : public AnalyticsReporter {
 public:
  void Init();
  void UpdateUserProfile();  // once the servers have said who the player is

  void ReportEvent(AnalyticsEvent& event) override;
  void SetCustomUserProperty(std::string_view key, const PropertyValue& value) override;
};

}  // namespace game
