// FirebaseAnalyticsReporter tells the mobile backend of revenue, levels and screens. Events and properties wait until
// the backend is ready.
#pragma once

#include <functional>
#include <vector>

#include "analytics/analytics_reporter.h"
#include "analytics/channels/reporter_storage.h"
#include "records/analytics/report.h"

namespace game {

class FirebaseAnalyticsReporter final : public AnalyticsReporter {
 public:
  FirebaseAnalyticsReporter(AnalyticsReporterStorage storage, std::function<bool()> backend_is_ready)
      : storage(std::move(storage)), backend_is_ready(std::move(backend_is_ready)) {}

  void ReportEvent(AnalyticsEvent& event) override;
  void SetCustomUserProperty(std::string_view key, const PropertyValue& value) override;

  static void UpdateCrossplatfromPlayerID();

 private:
  void TryReport(const AnalyticsEvent& event);
  void ReportEventToFirebase(const AnalyticsEvent& event);

  AnalyticsReporterStorage storage;
  const std::function<bool()> backend_is_ready;
  std::vector<Poly<AnalyticsEvent>> queue;
  UserProperties untold_properties;
};

}  // namespace game
