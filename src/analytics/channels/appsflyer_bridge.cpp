/*
 * Turns a handful of game events into calls to AppsFlyer and relays the attribution data that
 * comes back. ReportEvent takes the one branch that fits the event and ignores the rest. Data from
 * the service runs the other way: the static listener functions log it and raise a static event,
 * and a bridge that has been through Init raises its own event with the same text. Init must also
 * come before an EventAdSegmentChange is reported, since that branch reads the storage which Init
 * fills.
 */
#include "analytics/channels/appsflyer_bridge.h"

#include "analytics/analytics_extensions.h"
#include "analytics/channels/outside_service.h"
#include "analytics/event_paths.h"
#include "analytics/stats_util.h"
#include "common/settings.h"
#include "core/log.h"
#include "engine/base/data.h"

namespace game {
namespace {

void TellAttribution(std::string operation, std::string name, ServiceParameters parameters = {}) {
  OutsideServices::Send(OutsideService::AppsFlyer, {std::move(operation), std::move(name), std::move(parameters)});
}

// No name means that the event is no milestone, and nothing is sent.
void AttributeMilestone(const std::optional<std::string>& name) {
  if (name) TellAttribution("event", *name);
}

// QA users have their revenue divided by 100, so 5 becomes 0.05 for them and stays 5 for other
// players.
void AttributePurchase(const EventBillingPayment& event) {
  const float revenue = StatsUtil::IsQAUser() ? float(event.revenue) / 100 : float(event.revenue);
  TellAttribution("event", "af_purchase",
                  {{"af_currency", "USD"},
                   {"af_revenue", EventPaths::Path("{0}", revenue)},
                   {"af_quantity", "1"},
                   {"af_content_id", event.sku}});
}

// ListPairs gives the text itself where it is no JSON.
std::string ListPairs(const std::string& json) {
  // Text members go in without quotes, the others as printed: {"campaign": "x", "media": "y"}
  // gives "campaign: x; media: y".
  try {
    const Data data = Data::Parse(json);
    std::string list;
    for (const auto& [key, value] : data.Members())
      list += (list.empty() ? "" : "; ") + key + ": " + (value.IsText() ? value.Text() : value.Print());
    return list;
  } catch (const Error&) {
    return json;
  }
}

}  // namespace

// Subscribers get the raw text even where it is no JSON, so they have to check it themselves.
void AFConversionDataListener::onConversionDataSuccess(const std::string& data) {
  TellAttribution("log", "onConversionDataSuccess", {{"text", data}});
  Log::Info("Conversion data: " + ListPairs(data));
  OnConversionData(data);
}

void AFConversionDataListener::onAppOpenAttribution(const std::string& data) {
  TellAttribution("log", "onAppOpenAttribution", {{"text", data}});
  Log::Info("Attribution data: " + ListPairs(data));
  OnConversionData(data);
}

void AFConversionDataListener::onConversionDataFail(const std::string& error) {
  TellAttribution("log", "onConversionDataFail", {{"text", error}});
}

void AFConversionDataListener::onAppOpenAttributionFailure(const std::string& error) {
  TellAttribution("log", "onAppOpenAttributionFailure", {{"text", error}});
}

void AppsFlyerBridge::Init(AnalyticsReporterStorage its_storage) {
  storage.emplace(std::move(its_storage));
  // The subscription captures this, so the bridge must stay where it is. It is made before the
  // service is started, so that early data finds a listener.
  conversion_listener =
      AFConversionDataListener::OnConversionData.Subscribe([this](const std::string& data) { OnConversionData(data); });
  TellAttribution("init", "", {{"dev_key", Settings::APPSFLYER_DEV_KEY}, {"app_id", Settings::APPSFLYER_IOS_APP_ID}});
  TellAttribution("start", "");
}

void AppsFlyerBridge::ReportEvent(AnalyticsEvent& event) {
  if (const auto* const payment = EventAs<EventBillingPayment>(event)) {
    AttributePurchase(*payment);
  } else if (EventAs<EventOnboardingComplete>(event)) {
    AttributeMilestone("af_tutorial_completion");
  } else if (const auto* const level = EventAs<EventM3LevelFinished>(event)) {
    if (level->won) AttributeMilestone(StatsUtil::ToAdOptimizationEvent(*level));
  } else if (const auto* const task = EventAs<EventQuestCompleteTask>(event)) {
    AttributeMilestone(StatsUtil::ToAdOptimizationEvent(*task));
  } else if (const auto* const change = EventAs<EventAdSegmentChange>(event)) {
    for (const std::string& name : storage.value().TakePromotions(*change)) AttributeMilestone(name);
  }
}

}  // namespace game
