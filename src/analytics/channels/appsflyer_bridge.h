// AppsFlyerBridge tells the attribution service of purchases and of the milestones that advertisers pay for, and passes
// on what that service knows of where the player came from.
#pragma once

#include <optional>
#include <string>

#include "analytics/analytics_reporter.h"
#include "analytics/channels/reporter_storage.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

// The service calls these on the main thread, with its data as JSON. It outlives the bridges.
struct AFConversionDataListener {
  static void onConversionDataSuccess(const std::string& data);
  static void onAppOpenAttribution(const std::string& data);
  static void onConversionDataFail(const std::string& error);
  static void onAppOpenAttributionFailure(const std::string& error);

  inline static Event<const std::string&> OnConversionData;
};

class AppsFlyerBridge final : public AnalyticsReporter {
 public:
  void Init(AnalyticsReporterStorage its_storage);
  void ReportEvent(AnalyticsEvent& event) override;

  Event<const std::string&> OnConversionData;

 private:
  std::optional<AnalyticsReporterStorage> storage;
  Subscription conversion_listener;
};

}  // namespace game
