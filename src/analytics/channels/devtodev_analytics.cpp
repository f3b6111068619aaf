/*
 * Translates events and player properties into calls to the DevToDev service. ReportEvent looks
 * the event up in the CALLS table, whose rows hold either fixed calls or a function that builds
 * them from the event, and sends the result in order. It then tells of the resources the event
 * brought and cost, whether or not the table has a row for it. The table is shared by all
 * instances, and features extend it through Add. Events and properties are skipped while there are
 * no outside services.
 */
#include "analytics/channels/devtodev_analytics.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "analytics/analytics_extensions.h"
#include "analytics/channels/service_parameters.h"
#include "analytics/event_table.h"
#include "analytics/stats_util.h"
#include "common/settings.h"
#include "core/text/text.h"
#include "records/analytics/progress_events.h"

namespace game {
namespace {
namespace devtodev {

using Calls = std::vector<ServiceCall>;
using Extensions = AnalyticsExtensions;

// SetCustomUserProperty silently drops a key that is not listed here. UpdateUserProfile goes
// through the same check, so its cohort and kind need their places in the list; UA_Campaign has
// none and is not sent.
constexpr std::string_view custom_properties_whitelist[] = {"billing_table",   "QA_Role",          "LTV",
                                                            "DaySincePayment", "M3LevelsComplete", "DLC_Compress",
                                                            "UA_Cohort",       "UA_Kind",          "M3Audience"};
// The first is sent with the first attempt at level 1, the second when onboarding is complete.
constexpr std::int32_t TUTORIAL_STARTED = -1, TUTORIAL_FINISHED = -2;
constexpr std::size_t LONGEST_CURRENCY_NAME = 24;

void Send(const ServiceCall& call) {
  OutsideServices::Send(OutsideService::DevToDev, call);
}

void SendCurrentLevel() {
  Send({"current_level", "", {{"level", StatsUtil::GetMainPlaythroughM3LevelNumber()}}});
}

ServiceCall TutorialStep(std::int32_t step) {
  return {"tutorial", "", {{"step", step}}};
}

// A negative index means that the player is in no group.
std::string GroupName(std::int32_t group) {
  return group < 0 ? "none" : ABTesting::GetGroupLetter(group);
}

// One payment makes two calls: the payment itself, named by its transaction, and an event that
// ties it to the level being played. Revenue goes out undivided for QA users too; they are marked
// by the "cheater" call in UpdateUserProfile.
Calls Payment(const EventBillingPayment& event) {
  const bool is_main = event.m3_sequence == StatsUtil::GetM3MainSequenceId();
  const ServiceCall payment{
      "real_payment", event.tx_id, {{"price", double(event.revenue)}, {"sku", event.sku}, {"currency", "USD"}}};
  const ServiceCall by_level{"event",
                             "PaymentByM3Level",
                             {{"level_id", StatsUtil::GetResourceName(event.m3_level_id)},
                              {"level_sequence", is_main ? "MAIN" : StatsUtil::GetResourceName(event.m3_sequence)},
                              {"level_num", event.m3_lnum},
                              {"level_attempt", event.m3_attempt},
                              {"level_seed", event.m3_level_seed},
                              {"level_revision", event.m3_level_rev},
                              {"payment_count", event.payments_count},
                              {"payment_sku", event.sku},
                              {"payment_table", StatsUtil::GetResourceName(event.billing_table)}}};
  return {payment, by_level};
}

Calls LevelStart(const EventM3LevelStarted& event) {
  Calls calls;
  // Level 1 at attempt 1 gives a tutorial step and then the progression; at attempt 2 it gives the
  // progression alone.
  if (event.level_num == 1 && event.attempt == 1) calls.push_back(TutorialStep(TUTORIAL_STARTED));
  calls.push_back({"start_progression", Extensions::LevelName(event), {}});
  return calls;
}

Calls LevelEnd(const EventM3LevelFinished& event) {
  // The name comes from the same LevelName as in LevelStart, so that the end can be matched with
  // its start. Change both or neither.
  ServiceCall progression{"end_progression", Extensions::LevelName(event), {{"successful", event.won}}};
  AddSpentBoosters(progression.parameters, event);

  ServiceParameters details;
  AddSpentBoosters(details, event);
  details["level_id"] = StatsUtil::GetResourceName(event.level_id);
  details["level_name"] = Extensions::LevelName(event);
  AddLevelOutcome(details, event);
  details["level_used_boosters_total"] = event.used_boosters_total;
  details["level_revision"] = event.level_rev;
  details["goal_1_collected"] = event.goal_1_collected;
  details["goal_2_collected"] = event.goal_2_collected;
  details["goal_3_collected"] = event.goal_3_collected;
  details["goal_1_required"] = event.goal_1_required;
  details["goal_2_required"] = event.goal_2_required;
  details["goal_3_required"] = event.goal_3_required;

  Calls calls{progression, {"event", "M3LevelFinished", details}};
  // The level reached is the one after the level won: winning 21 tells 22. A lost level sends only
  // the two calls above.
  if (event.won) calls.push_back({"level_up", "", {{"level", event.level_num + 1}}});
  return calls;
}

// A cancelled ad gives an empty list, so nothing is sent. It is ruled out before errors are looked
// at; an error then tells its placement and message in place of the header parameters.
Calls AdImpression(const EventRewardedAdImpression& event) {
  if (Extensions::IsCancelled(event)) return {};
  const bool is_offerwall = Extensions::IsOfferwallImpression(event);
  if (Extensions::IsError(event)) {
    const ServiceParameters error{{"placement", Extensions::GetPlacementName(event)},
                                  {"error", Extensions::GetStatusMessage(event)}};
    return {{"event", is_offerwall ? "OfferwallImpressionError" : "RewardedAdError", error}};
  }
  ServiceParameters header;
  AddHeaderParameters(header, event);
  return {{"event", is_offerwall ? "OfferwallImpression" : "RewardedAdImpression", header}};
}

Calls OfferwallReward(const EventOfferwallReward& event) {
  ServiceParameters parameters{{"placement", event.sdk_placement}};
  AddHeaderParameters(parameters, event);
  // Only the first resource is told here. The full list still goes out through SendAccruals, and
  // the check keeps front() from being called on an empty list.
  if (!event.res_received.empty()) parameters["coins_received"] = event.res_received.front().amount;
  if (!event.error_msg.empty()) parameters["error_msg"] = event.error_msg;
  return {{"event", Extensions::IsSuccess(event) ? "OfferwallRewardGranted" : "OfferwallRewardError", parameters}};
}

Calls Notification(const EventLocalNotification& event, const std::string& what) {
  const ServiceParameters parameters{{"notification", Extensions::GetName(event)},
                                     {"AB_group", GroupName(event.ab_group_index)}};
  return {{"event", "LocalNotification" + what, parameters}};
}

// A template, so that the started, purchased and earned events can share it by their field names.
// A negative pack_index leaves the parameter out, as for an offer that has only started, while 0
// is a real index and is sent. A plan_id of 0 means no plan.
template <class OfferEvent>
Calls Offer(const OfferEvent& event, const std::string& what, std::int32_t pack_index) {
  ServiceParameters parameters{{"pack_1_price", event.offer_pack_1},
                               {"pack_2_price", event.offer_pack_2},
                               {"pack_3_price", event.offer_pack_3},
                               {"offer", Extensions::SpecialOfferStr(event.offer_proto_id)},
                               {"AB_group", GroupName(event.ab_group_index)}};
  if (event.plan_id != 0) parameters["plan"] = Extensions::SpecialOfferPlanForYouStr(event.plan_id);
  if (pack_index >= 0) parameters["pack_index"] = pack_index;
  return {{"event", "SpecialOffer" + what, parameters}};
}

// Not const, because DevToDevAnalytics::Add puts further rows in.
EventTable<Calls> CALLS{
    On<EventSysAppStart>(Calls{{"start_session", "", {}}}),
    On<EventSysAppStop>(Calls{{"end_session", "", {}}}),
    On<EventOnboardingComplete>(Calls{TutorialStep(TUTORIAL_FINISHED)}),
    On<EventBillingPayment>(Payment),
    On<EventM3LevelStarted>(LevelStart),
    On<EventM3LevelFinished>(LevelEnd),
    On<EventRewardedAdImpression>(AdImpression),
    On<EventOfferwallReward>(OfferwallReward),
    On<EventLocalNotificationSent>([](auto& e) { return Notification(e, "Sent"); }),
    On<EventLocalNotificationClicked>([](auto& e) { return Notification(e, "Clicked"); }),
    On<EventLocalNotificationLured>([](auto& e) { return Notification(e, "Lured"); }),
    On<EventSpecialOfferStart>([](auto& e) { return Offer(e, "Started", -1); }),
    On<EventSpecialOfferPurchase>([](auto& e) { return Offer(e, "Purchased", e.offer_pack_index); }),
    On<EventSpecialOfferEarn>([](auto& e) { return Offer(e, "Earned", e.offer_pack_index); }),
};

// Each resource makes a call of its own, so an event that brings two sends two, even if both are
// the same resource. Spending, by contrast, is summed into one call.
void SendAccruals(const AnalyticsEvent& event) {
  const char* const how = EventAs<EventBillingPayment>(event) ? "purchased" : "earned";
  for (const AnalyticsResource& resource : event.res_received)
    Send({"currency_accrual", StatsUtil::GetResourceName(resource.id), {{"amount", resource.amount}, {"type", how}}});
}

void SendSpending(const AnalyticsEvent& event) {
  if (event.res_spent.empty()) return;
  // Names are shortened before they serve as keys, so repeated resources, and names that become
  // equal by shortening, add up: amounts of 5 and 7 under one name are told as 12.
  Entries<std::string, std::int64_t> sums;
  for (const AnalyticsResource& resource : event.res_spent)
    sums[TruncateStart(StatsUtil::GetResourceName(resource.id), LONGEST_CURRENCY_NAME)] += resource.amount;
  const std::string type(event.getTable().name);
  // The whole list is judged once: spent money makes a purchase named after the event's type,
  // anything else a common event with the type as a parameter. The sums are added to either.
  ServiceCall call = StatsUtil::IsMoneyCurrency(event.res_spent)
                         ? ServiceCall{"in_app_purchase", type, {{"type", type}, {"count", 1}}}
                         : ServiceCall{"event", "SpentCustomResource", {{"Type", type}}};
  for (const auto& [name, sum] : sums) call.parameters["spent_" + name] = sum;
  Send(call);
}

}  // namespace devtodev
}  // namespace

void DevToDevAnalytics::Add(std::initializer_list<EventTable<std::vector<ServiceCall>>::Row> rows) {
  devtodev::CALLS.Add(rows);
}

// The log level and the player's level are sent ahead of "init", which closes the sequence.
void DevToDevAnalytics::Init() {
  devtodev::Send({"log_level", "none", {}});
  devtodev::SendCurrentLevel();
  devtodev::Send(
      {"init", "", {{"app_key", Settings::DEVTODEV_APP_KEY}, {"app_secret", Settings::DEVTODEV_APP_SECRET}}});
}

// The level is sent again because the player may be known only now, and what Init sent can be out
// of date.
void DevToDevAnalytics::UpdateUserProfile() {
  devtodev::SendCurrentLevel();
  SetCustomUserProperty(PROP_KEY_UA_COHORT, StatsName(StatsUtil::GetUserAcquisitionCohort()));
  SetCustomUserProperty(PROP_KEY_UA_KIND, StatsName(StatsUtil::GetUserAcquisitionKind()));
  devtodev::Send({"user_id", std::to_string(StatsUtil::GetInGamePlayerId()), {}});
  devtodev::Send({"cheater", "", {{"value", StatsUtil::IsQAUser() ? 1 : 0}}});
}

void DevToDevAnalytics::ReportEvent(AnalyticsEvent& event) {
  if (!OutsideServices::AreThere()) return;
  // The event's own calls go first, then what was received, then what was spent. An event without
  // a row skips only this step.
  if (const auto calls = devtodev::CALLS.Find(event)) std::ranges::for_each(*calls, devtodev::Send);
  devtodev::SendAccruals(event);
  devtodev::SendSpending(event);
}

void DevToDevAnalytics::SetCustomUserProperty(std::string_view key, const PropertyValue& value) {
  if (!OutsideServices::AreThere() || std::ranges::count(devtodev::custom_properties_whitelist, key) == 0) return;
  // Text stays text and a number stays a number, unlike in the Firebase reporter, which turns both
  // into text.
  const auto as_it_is = [](const auto& text_or_number) { return ServiceValue(text_or_number); };
  devtodev::Send({"user_property", std::string(key), {{"value", std::visit(as_it_is, value)}}});
}

}  // namespace game
