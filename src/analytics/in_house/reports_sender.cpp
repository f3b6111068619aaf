/*
 * Sends a report in one coroutine: the user properties go to the game server first, then the
 * events are packed and posted to the statistics endpoint, and the delegate hears the outcome
 * last. The task in sending is both the busy sign and the means to cancel, so there is room for
 * one report at a time and callers ask IsSending first.
 */
#include "analytics/in_house/reports_sender.h"

#include "analytics/stats_util.h"
#include "engine/online/http.h"
#include "net/server_api.h"
#include "records/meta_data.h"
#include "records/net/service_calls.h"

namespace game {
namespace {

DataAnalyticsProp ToProp(const std::string& name, const PropertyValue& value) {
  DataAnalyticsProp prop;
  prop.name = name;
  if (const auto* const text = std::get_if<std::string>(&value))
    prop.string_value = *text;
  else
    prop.int_value = std::get<std::int64_t>(value);
  return prop;
}

std::string CompileReport(EventBatch events) {
  AnalyticsReport report;
  report.events = std::move(events);
  // The time is taken when the report is packed, which is after the property calls, not when
  // SendReport was called.
  report.sent_timestamp = StatsUtil::GetTimeStamp();
  report.user_id = StatsUtil::GetUserId();
  report.advertising_id = StatsUtil::advertising_id.Get();
  std::string bytes;
  MetaData::Save(report, bytes);
  return bytes;
}

}  // namespace

void ReportsSenderWebRequest::SendReport(EventBatch events, const UserProperties& properties, ReportSentDelegate done) {
  sending = Send(std::move(events), &properties, std::move(done));
}

Task<void> ReportsSenderWebRequest::Send(EventBatch events, const UserProperties* properties, ReportSentDelegate done) {
  // The outcome is not looked at: after three failed attempts of 3 seconds each, the report still
  // goes out.
  co_await SendUserProperties(properties);
  const bool delivered = co_await Post(CompileReport(std::move(events)));
  done(delivered);
}

Task<void> ReportsSenderWebRequest::SendUserProperties(const UserProperties* properties) {
  for (int attempt = 0; attempt < PROPERTIES_ATTEMPTS; ++attempt) {
    RPC_ANALYTICS_SET_USER_PROPS call;
    for (const auto& [name, value] : *properties) call.req.props.push_back(ToProp(name, value));
    if (co_await rpc_api.Call(call, PROPERTIES_TIMEOUT_SEC)) co_return;
  }
}

Task<bool> ReportsSenderWebRequest::Post(std::string body) {
  HttpRequest request{.method = "POST", .url = URL, .body = std::move(body)};
  request.headers = {{"TOKEN", TOKEN}, {"Content-Type", "application/octet-stream"}};
  request.connect_timeout = request.timeout = timeout_sec;
  const auto call = http.Send(std::move(request));
  while (!call->IsDone()) co_await NextFrame{};
  // An exchange that finished can still carry an error status, so both are checked before the
  // report counts as delivered.
  if (call->state != HttpState::Finished || !call->response.IsSuccess()) {
    const std::string reason = call->error.empty() ? "status " + std::to_string(call->response.status) : call->error;
    StatsUtil::Msg("Failed to send in-house stats report: " + reason);
    co_return false;
  }
  StatsUtil::Msg("In-house stats report sent successfully");
  co_return true;
}

}  // namespace game
