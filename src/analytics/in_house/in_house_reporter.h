// InHouseAnalyticsReporter delivers every event to the maker's own statistics. It gathers events into reports, keeps
// the reports until the endpoint has confirmed them, and sends them one at a time, oldest first.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

#include "analytics/analytics_reporter.h"
#include "analytics/in_house/event_queue.h"
#include "analytics/in_house/reports_sender.h"
#include "analytics/in_house/reports_storage.h"

namespace game {

class InHouseAnalyticsReporter final : public AnalyticsReporter {
 public:
  static constexpr std::int32_t EVENTS_IN_REPORT = 20;
  static constexpr std::int64_t send_period_sec = 60;

  static std::unique_ptr<InHouseAnalyticsReporter> CreateDefault(const std::string& url, const std::string& token,
                                                                 Http& http, ServerAPI& server_api,
                                                                 bool allow_expedited_events);
  // InHouseAnalyticsReporter keeps nothing without a sender, as there is nobody to tell.
  InHouseAnalyticsReporter(std::filesystem::path file, std::unique_ptr<IReportsSender> sender,
                           bool allow_expedited_events);

  void ReportEvent(AnalyticsEvent& event) override;
  void SetCustomUserProperty(std::string_view key, const PropertyValue& value) override;
  void Tick();
  void Suspend();  // brings all that waits to the disk

 private:
  bool IsTimeToSend() const;
  void StoreQueue();
  void Send();
  void OnReportSent(bool delivered);

  SimpleEventQueue accumulator;
  ReportsStoragePlainTextFile storage;
  UserProperties custom_user_properties;
  const std::unique_ptr<IReportsSender> sender;
  std::int64_t last_send_stamp = 0;  // the period is counted from here; 0 sends at once
  bool last_send_failed = false;
};

}  // namespace game
