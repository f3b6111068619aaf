/*
 * Moves events from a queue in memory to stored reports and from there to the sender. ReportEvent
 * fills the queue, StoreQueue turns it into a report, and Tick decides when the oldest report
 * leaves. OnReportSent then deletes that report or leaves it in front for another try. Tick has to
 * be called regularly for anything to be sent, and Suspend before the app may be killed, as the
 * queue itself lives only in memory.
 */
#include "analytics/in_house/in_house_reporter.h"

#include "analytics/stats_util.h"
#include "common/platform.h"
#include "engine/device/files.h"

namespace game {

std::unique_ptr<InHouseAnalyticsReporter> InHouseAnalyticsReporter::CreateDefault(const std::string& url,
                                                                                  const std::string& token, Http& http,
                                                                                  ServerAPI& server_api,
                                                                                  bool allow_expedited_events) {
  auto sender = url.empty() ? nullptr : std::make_unique<ReportsSenderWebRequest>(url, token, http, server_api);
  return std::make_unique<InHouseAnalyticsReporter>(GameFolders().temporary / "statist.bytes", std::move(sender),
                                                    allow_expedited_events);
}

InHouseAnalyticsReporter::InHouseAnalyticsReporter(std::filesystem::path file, std::unique_ptr<IReportsSender> sender,
                                                   bool allow_expedited_events)
    : accumulator(EVENTS_IN_REPORT, allow_expedited_events), storage(std::move(file)), sender(std::move(sender)) {}

void InHouseAnalyticsReporter::ReportEvent(AnalyticsEvent& event) {
  if (!sender) return;
  accumulator.AddEvent(event);
  if (accumulator.IsFull()) StoreQueue();
}

void InHouseAnalyticsReporter::SetCustomUserProperty(std::string_view key, const PropertyValue& value) {
  custom_user_properties[key] = value;
}

void InHouseAnalyticsReporter::Tick() {
  if (!sender || sender->IsSending()) return;
  if (storage.GetReportsCount() == 0 && accumulator.IsEmpty()) {
    // While nothing waits, the stamp moves along with the clock, so an ordinary event after a long
    // idle time still waits the full 60 seconds for company.
    last_send_stamp = StatsUtil::GetTimeStamp();
    return;
  }
  if (!IsTimeToSend()) return;
  // A partly filled queue becomes a report only when no stored one is left. With 45 events, two
  // reports of 20 go first and the last five keep gathering.
  if (storage.GetReportsCount() == 0) StoreQueue();
  if (!Platform::InternetIsTurnedOff() && storage.GetReportsCount() > 0) Send();
}

// Nothing is urgent enough to knock at a failing endpoint every frame. A clock that was set back ends the wait.
bool InHouseAnalyticsReporter::IsTimeToSend() const {
  const std::int64_t waited = std::int64_t{StatsUtil::GetTimeStamp()} - last_send_stamp;
  return waited >= send_period_sec || waited < 0 || (accumulator.HasExpeditedEvents() && !last_send_failed);
}

void InHouseAnalyticsReporter::Suspend() {
  StoreQueue();
  storage.HandleAppSuspend();
}

void InHouseAnalyticsReporter::StoreQueue() {
  if (accumulator.IsEmpty()) return;
  storage.Store(accumulator.GetAccumulatedEvents());
  accumulator.Clear();
}

void InHouseAnalyticsReporter::Send() {
  // Zero lets the next stored report follow at once after a success. It is set before the call, so
  // that an answer given during SendReport is not overwritten.
  last_send_stamp = 0;
  sender->SendReport(storage.ReadCurrentReport(), custom_user_properties,
                     [this](bool delivered) { OnReportSent(delivered); });
}

void InHouseAnalyticsReporter::OnReportSent(bool delivered) {
  last_send_failed = !delivered;
  if (delivered) storage.DeleteCurrentReport();
  if (!delivered || storage.GetReportsCount() == 0) last_send_stamp = StatsUtil::GetTimeStamp();
}

}  // namespace game
