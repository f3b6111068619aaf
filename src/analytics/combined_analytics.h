// CombinedAnalytics is the one reporter that the facade knows. It hands everything to the channels in their order, and
// before each event tells them again who the player is. They also know which tests the player is in.
#pragma once

#include <memory>
#include <vector>

#include "analytics/analytics_reporter.h"
#include "records/save/tracking.h"

namespace game {

class ABTesting;

class CombinedAnalytics final : public AnalyticsReporter {
 public:
  explicit CombinedAnalytics(std::vector<AnalyticsReporter*> borrowed) : reporters(std::move(borrowed)) {}

  // Before the first event.
  void AddReporter(AnalyticsReporter& borrowed) { reporters.push_back(&borrowed); }
  void AddReporter(std::unique_ptr<AnalyticsReporter> owned);
  void ProvideABTesting(const ABTesting& testing) { ab_testing = &testing; }

  void ReportEvent(AnalyticsEvent& event) override;
  void SetCustomUserProperty(std::string_view key, const PropertyValue& value) override;

 private:
  void RefreshAcquisitionProperties();
  void RefreshUserProperties(const AnalyticsEvent& event);
  void RefreshABTestProperties();
  bool KnowAllTests() const;

  std::vector<AnalyticsReporter*> reporters;
  std::vector<std::unique_ptr<AnalyticsReporter>> owned_reporters;
  const ABTesting* ab_testing = nullptr;
  std::vector<DataABTest> told_tests;  // as the channels know them: there may be a thousand
};

}  // namespace game
