/*
 * Sends events and user properties to Firebase and holds both back until the backend is ready.
 * ReportEvent either queues a copy of the event or empties the queue and then reports the new one.
 * Each report passes through TryReport, which sets the standing properties and the player's id
 * before the event's calls go out. Those calls come from the CALLS table, except for ad segment
 * promotions, which are taken from the storage.
 */
#include "analytics/channels/firebase_reporter.h"

#include <algorithm>

#include "analytics/analytics_extensions.h"
#include "analytics/channels/service_parameters.h"
#include "analytics/event_table.h"
#include "analytics/mobile_backend.h"
#include "analytics/stats_util.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/text/format.h"
#include "core/text/version_utils.h"

namespace game {
namespace {
namespace firebase {

using Calls = std::vector<ServiceCall>;
using Extensions = AnalyticsExtensions;

constexpr std::size_t LONGEST_PROPERTY_KEY = 24;

void Send(const ServiceCall& call) {
  OutsideServices::Send(OutsideService::Firebase, call);
}

ServiceCall TotalMonetization(const std::string& currency, double value) {
  return {"event", "total_monetization", {{"currency", currency}, {"value", value}}};
}

Calls Payment(const EventBillingPayment& event) {
  Calls calls;
  // Only the first payment makes a FirstPurchase, but each one adds to total_monetization.
  if (event.payments_count == 1) {
    calls.push_back({"event", "FirstPurchase", {}});
    AddHeaderParameters(calls.back().parameters, event);
  }
  calls.push_back(TotalMonetization("USD", event.revenue));
  return calls;
}

// Errors and cancelled ads are left out here. Without revenue data a shown ad makes one call; with
// it, four: the reward, the same revenue under two event names, and the monetization total.
Calls AdImpression(const EventRewardedAdImpression& event) {
  if (!Extensions::IsSuccess(event)) return {};
  ServiceCall reward{"event", "RewardedAdReward", {{"creative_slot", Extensions::GetPlacementName(event)}}};
  AddHeaderParameters(reward.parameters, event);
  if (!Extensions::HasRevenueData(event)) return {reward};
  const ServiceParameters revenue{{"ad_platform", event.ad_platform},   {"ad_source", event.ad_source_network},
                                  {"ad_unit_name", event.ad_unit_name}, {"ad_format", event.ad_format},
                                  {"currency", event.revenue_currency}, {"value", event.revenue_amount}};
  return {reward,
          {"event", "ad_revenue", revenue},
          {"event", "ad_impression", revenue},
          TotalMonetization(event.revenue_currency, event.revenue_amount)};
}

Calls LevelStart(const EventM3LevelStarted& event) {
  const ServiceParameters parameters{{"level", StatsUtil::GetResourceName(event.level_id)},
                                     {"level_name", Extensions::LevelName(event)},
                                     {"level_seed", event.seed},
                                     {"level_attempt", event.attempt}};
  return {{"event", "level_start", parameters}};
}

Calls LevelEnd(const EventM3LevelFinished& event) {
  ServiceParameters parameters;
  AddSpentBoosters(parameters, event);
  parameters["level"] = event.level_num;
  parameters["level_proto_id"] = StatsUtil::GetResourceName(event.level_id);
  parameters["level_name"] = Extensions::LevelName(event);
  AddLevelOutcome(parameters, event);
  Calls calls{{"event", "level_end", parameters}};
  // A won level 21 adds level_up with 22 and, where the level is a milestone, an event such as
  // "lvl21".
  if (!event.won) return calls;
  calls.push_back({"event", "level_up", {{"level", event.level_num + 1}}});
  if (const auto milestone = StatsUtil::ToAdOptimizationEvent(event)) calls.push_back({"event", *milestone, {}});
  return calls;
}

Calls ScreenView(const EventScreenChanged& event) {
  return {{"event", "screen_view", {{"screen_name", std::to_string(event.screen)}}}};
}

const EventTable<Calls> CALLS{
    On<EventBillingPayment>(Payment),
    On<EventRewardedAdImpression>(AdImpression),
    On<EventOnboardingComplete>(Calls{{"event", "tutorial_complete", {}}}),
    On<EventM3LevelStarted>(LevelStart),
    On<EventM3LevelFinished>(LevelEnd),
    On<EventScreenChanged>(ScreenView),
};

}  // namespace firebase
}  // namespace

void FirebaseAnalyticsReporter::ReportEvent(AnalyticsEvent& event) {
  if (backend_is_ready()) {
    // The queue is emptied before the loop, so no event is sent twice. Older events go first, and
    // as TryReport catches exceptions, one failure does not hold up the rest.
    for (const Poly<AnalyticsEvent>& earlier : std::exchange(queue, {})) TryReport(*earlier);
    TryReport(event);
  } else if (Platform::UsesFirebase() && MobileBackend::sdk) {
    // The event is only lent for the call, so a copy is kept. Where no backend exists the event is
    // dropped, since nothing might ever empty the queue.
    queue.push_back(AnalyticsExtensions::Copy(event));
  }
}

void FirebaseAnalyticsReporter::SetCustomUserProperty(std::string_view key, const PropertyValue& value) {
  // A key of more than 24 characters is dropped without a word; "RegistrationStampCopy" has 21 and
  // fits.
  if (key.size() > firebase::LONGEST_PROPERTY_KEY) return;
  // A value set again while waiting replaces the earlier one, so only the latest is told.
  untold_properties[key] = value;
  const bool is_paused = G::InGame() && G::self->application_pause;
  if (is_paused || !backend_is_ready()) return;
  // Everything that waited goes out, not just this key. A property whose sending throws is logged
  // and not put back, while the others still go.
  for (const auto& [name, latest] : std::exchange(untold_properties, {})) {
    try {
      firebase::Send({"user_property", name, {{"value", PropertyText(latest)}}});
    } catch (const std::exception& error) {
      StatsUtil::Msg(error.what());
    }
  }
}

void FirebaseAnalyticsReporter::UpdateCrossplatfromPlayerID() {
  // A player id of 0 means that the player is not known yet, so no id is sent.
  if (const std::uint32_t player = StatsUtil::GetInGamePlayerId(); player != 0)
    firebase::Send({"user_id", Format("{0}_{1}", {Settings::PACKAGE_ID, player}), {}});
}

// TryReport loses only this one event when something goes wrong with the backend.
void FirebaseAnalyticsReporter::TryReport(const AnalyticsEvent& event) {
  try {
    // These go before the event, and setting them also releases properties that were waiting,
    // unless the game is paused.
    SetCustomUserProperty("AdvertisingID", StatsUtil::advertising_id.Get());
    SetCustomUserProperty("RegistrationStamp", StatsUtil::GetRegTime());
    SetCustomUserProperty("RegistrationStampCopy", StatsUtil::GetRegTime());
    SetCustomUserProperty("VersionCode", VersionUtils::GetCode(StatsUtil::conf_bundle_version.Get()));
    UpdateCrossplatfromPlayerID();
    ReportEventToFirebase(event);
  } catch (const std::exception& error) {
    StatsUtil::Msg(error.what());
  }
}

void FirebaseAnalyticsReporter::ReportEventToFirebase(const AnalyticsEvent& event) {
  if (const auto calls = firebase::CALLS.Find(event)) std::ranges::for_each(*calls, firebase::Send);
  if (const auto* const change = EventAs<EventAdSegmentChange>(event))
    for (const std::string& name : storage.TakePromotions(*change)) firebase::Send({"event", name, {}});
}

}  // namespace game
