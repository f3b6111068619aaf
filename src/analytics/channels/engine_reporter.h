// The two services that are told little and nothing: the engine's own, and the social network's.
#pragma once

#include "analytics/analytics_reporter.h"

namespace game {

class EngineAnalyticsReporter final : public AnalyticsReporter {
 public:
  void ReportEvent(AnalyticsEvent& event) override;
};

// FacebookAnalyticsReporter tells nothing: the network counts by itself what it wants to know.
class FacebookAnalyticsReporter final : public AnalyticsReporter {
 public:
  void ReportEvent(AnalyticsEvent&) override {}
};

}  // namespace game
