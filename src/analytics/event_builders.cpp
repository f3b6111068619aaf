// The builders of GameAnalytics that fill particular events from what the game hands them.
#include <map>

#include "analytics/analytics_extensions.h"
#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "core/device/device_id.h"
#include "core/text/text.h"
#include "events/i_gvnt.h"
#include "match3/session/game_session.h"
#include "records/net/gvnt_info.h"
#include "shop/ads/ad_results.h"
#include "shop/billing/purchase_request.h"

namespace game {
namespace {

// CounterOfKind gives none for a booster that is counted in the total alone.
std::uint32_t* CounterOfKind(EventM3LevelFinished& event, EnumStock booster) {
  using enum EnumStock;
  // Plain, burning and winstreak forms share counters, and a few go where the name does not lead:
  // the winstreak bug counts as a rocket, winstreak steps as bonus moves. The pointer reaches into
  // the event, so it is good only while that event stays where it is.
  switch (booster) {
    case M3_BOOSTER_GLOVE:
    case M3_BOOSTER_BURNING_GLOVE: return &event.used_boosters_glove;
    case M3_BOOSTER_HAMMER:
    case M3_BOOSTER_BURNING_HAMMER: return &event.used_boosters_hammer;
    case M3_BOOSTER_HBBOMB:
    case M3_BOOSTER_BURNING_HBBOMB: return &event.used_boosters_hbbomb;
    case M3_BOOSTER_RAINBOW:
    case M3_BOOSTER_BURNING_RAINBOW:
    case M3_BOOSTER_WINSTREAK_RAINBOW: return &event.used_boosters_rainbow;
    case M3_BOOSTER_DOUBLE_ROCKET:
    case M3_BOOSTER_BURNING_ROCKET:
    case M3_BOOSTER_WINSTREAK_BUG: return &event.used_boosters_rocket;
    case M3_BOOSTER_SLEDGEHAMMER:
    case M3_BOOSTER_BURNING_SLEDGEHAMMER: return &event.used_boosters_sledgehammer;
    case M3_BOOSTER_BONUS_MOVES:
    case M3_BOOSTER_EXTRA_MOVES:
    case M3_BOOSTER_ONE_MOVE:
    case M3_BOOSTER_WINSTREAK_STEPS: return &event.used_boosters_bonus_moves;
    case M3_BOOSTER_BURNING_HBOMB:
    case M3_BOOSTER_WINSTREAK_HVBOMB: return &event.used_boosters_hbomb;
    case M3_BOOSTER_BURNING_VBOMB:
    case M3_BOOSTER_WINSTREAK_VBOMB: return &event.used_boosters_vbomb;
    case M3_BOOSTER_BURNING_BBOMB:
    case M3_BOOSTER_WINSTREAK_BBOMB: return &event.used_boosters_bbomb;
    default: return nullptr;
  }
}

// Fills the list, the total and the counters by kind in one pass. In a fresh event, two gloves and
// one burning glove give two entries in used_boosters, a total of 3 and a used_boosters_glove of
// 3. The numbers are added to what is there, so a second call would count twice.
void FillUsedBoosters(EventM3LevelFinished& event, const M3GameSession::BoostersList& boosters) {
  // The copy into a map sorts by id, so the list does not depend on the order in which the session
  // holds its boosters.
  for (const auto& [id, count] : std::map(boosters.used.begin(), boosters.used.end())) {
    event.used_boosters.push_back(AnalyticsExtensions::MakeResource(id, count));
    event.used_boosters_total += std::uint32_t(count);
    std::uint32_t* const of_kind = CounterOfKind(event, EnumStock(id));
    // A booster without a counter is already in the list and the total by now. A count of zero or
    // less leaves the counter of its kind alone.
    if (of_kind && count > 0) *of_kind += std::uint32_t(count);
  }
  // Bought turns count as a booster here, so flag_purchased_turns has to be set before this
  // function runs, as FillFromSession does.
  event.flag_used_any_boosters = !event.used_boosters.empty() || event.flag_purchased_turns;
}

// The session counts its goals from 0 and the event from 1. Three are copied; reporting a fourth
// would need new fields in the event.
void FillGoals(EventM3LevelFinished& event, const M3GameSession::GoalsSummary& goals) {
  event.goal_1_collected = goals.Get(0).collected;
  event.goal_1_required = goals.Get(0).required;
  event.goal_2_collected = goals.Get(1).collected;
  event.goal_2_required = goals.Get(1).required;
  event.goal_3_collected = goals.Get(2).collected;
  event.goal_3_required = goals.Get(2).required;
}

void FillFromSession(EventM3LevelFinished& event, const M3GameSession& session) {
  event.turns_taken = session.turns_taken;
  // More turns than the limit means that some were bought: with a limit of 25, 25 turns give false
  // and 26 give true. TurnsLimit is handed the event itself, so the fields that describe the level
  // must be filled before this.
  event.flag_purchased_turns = std::int64_t{session.turns_taken} > AnalyticsExtensions::TurnsLimit(event);
  event.flag_used_free_ad_booster = session.used_free_ad_booster;
  event.used_money_total = std::int32_t(session.used_money_total);
  FillUsedBoosters(event, session.boosters);
  FillGoals(event, session.goals);
}

// Fills what the login events have in common. Session number and screen are those of the moment of
// the call, so make the event while the screen of the login is still the current one.
void InitSocialNetworkLoginEvent(EventSocialNetworkLogin& event, std::int32_t status, std::string_view name,
                                 std::int32_t ab_group) {
  event.status = status;
  event.name = Truncate(name, 64);
  event.ab_group_index = ab_group;
  event.session_number = StatsUtil::GetSessionNumber();
  event.screen = StatsUtil::GetCurrentScreen();
}

// T has to derive from EventSocialNetworkLogin, since the new event is filled as one. It comes
// back as its own type.
template <class T>
T MakeLoginEvent(std::int32_t status, std::string_view name, std::int32_t ab_group) {
  T event = GameAnalytics::MakeEvent<T>();
  InitSocialNetworkLoginEvent(event, status, name, ab_group);
  return event;
}

}  // namespace

// Asks StatsUtil anew at each call, so a caller that needs several fields of one level should keep
// the result, as MakePaymentEvent does.
AnalyticsM3Level GameAnalytics::CurrentLevel() {
  return StatsUtil::GetCurrentM3LevelInfo();
}

std::uint8_t GameAnalytics::RFMCategory() {
  return StatsUtil::GetRFMCategory();
}

void GameAnalytics::InitEventGvnt(EventGvnt& event, const IGvnt& gvnt) {
  event.gvnt_type = std::int32_t(gvnt.Info().type);
  event.gvnt_id = gvnt.Info().id;
}

// Copies the fields, so later changes to the level do not reach the event. The seed is the level's
// own here, while M3LevelFinishedMake sets it again from its argument.
void GameAnalytics::InitEventM3(EventM3& event, const AnalyticsM3Level& level) {
  event.level_id = level.id;
  event.level_num = level.num;
  event.sequence = level.sequence;
  event.attempt = level.attempt;
  event.seed = level.seed;
  event.level_rev = level.revision;
}

// Passes the event to Event at once, unlike M3LevelFinishedMake, which returns it to the caller.
void GameAnalytics::M3LevelStarted(const AnalyticsM3Level& level, std::int32_t /*seed*/) {
  Event(MakeEventM3<EventM3LevelStarted>(level));
}

// The session may be null: turns, goals, money and boosters then keep the initial values of the
// event, while the level, the result and the times are still filled.
EventM3LevelFinished GameAnalytics::M3LevelFinishedMake(const AnalyticsM3Level& level, bool won, std::int32_t seed,
                                                        const M3GameSession* session) {
  auto event = MakeEventM3<EventM3LevelFinished>(level);
  // Set after MakeEventM3, so that the caller's seed is the one reported.
  event.seed = seed;
  event.won = won;
  if (session) FillFromSession(event, *session);
  event.sequence_ab_audience_tag = StatsUtil::GetM3ABTestAudienceTag();
  event.stime = level.start;
  // The end is the time of this call, not one kept with the level: a call 5 seconds late makes the
  // level 5 seconds longer.
  event.ftime = StatsUtil::GetTimeStamp();
  event.rfm = StatsUtil::GetRFMCategory();
  event.last_quest_task = StatsUtil::GetLastQuestTaskName();
  return event;
}

void GameAnalytics::M3PlaytestStarted(std::uint32_t playtest) {
  auto event = MakeEvent<EventM3PlaytestStarted>();
  event.playtest = playtest;
  Event(std::move(event));
}

// The offer of the request must not be null, as it is dereferenced at once. All level fields come
// from one copy of the current level, so they belong together.
EventBillingPayment_Runtime GameAnalytics::MakePaymentEvent(const PurchaseRequest& request) {
  const Offer& offer = *request.offer;
  const AnalyticsM3Level level = CurrentLevel();
  auto event = MakeEventWithRFM<EventBillingPayment_Runtime>();
  event.sku = Truncate(offer.sku, 128);
  event.tx_id = Truncate(request.transaction_id, 128);
  event.country = StatsUtil::GetCountryCode();
  event.currency = StatsUtil::GetCurrencyCode();
  // This is the price in dollars; it is not converted into the currency that the event names.
  event.revenue = offer.usd_price;
  event.billing_table = StatsUtil::billing_table_id;
  // The counter as it stands now: whether this payment is included depends on whether the caller
  // has counted it already.
  event.payments_count = StatsUtil::GetMetricUint(EnumAnalyticsUserMetric::PaymentsCount);
  event.reg_time = StatsUtil::GetRegTime();
  event.m3_level_seed = level.seed;
  event.m3_lnum = level.num;
  event.m3_level_id = level.id;
  event.m3_sequence = level.sequence;
  event.m3_attempt = level.attempt;
  event.m3_level_rev = level.revision;
  event.coins_received = std::uint32_t(offer.GetHardCurrencyAmount());
  // The pointer form of dynamic_cast gives null for an offer of another class, and
  // special_offer_proto_id then keeps its initial value.
  if (const auto* localized = dynamic_cast<const OfferLocalized*>(&offer))
    event.special_offer_proto_id = localized->special_offer_proto_id;
  event.runtime_info = request.runtime_info;
  return event;
}

EventProtractedFail GameAnalytics::MakeProtractedFailEvent(EnumProtractedFailWndType window, std::uint32_t index) {
  auto event = MakeEventWithRFM<EventProtractedFail>();
  // The cast keeps eight bits, so the values of EnumProtractedFailWndType have to stay below 256
  // to remain distinct.
  event.wnd_id = std::uint8_t(window);
  event.wnd_index = index;
  event.m3_attempt = CurrentLevel().attempt;
  event.billing_table = StatsUtil::billing_table_id;
  return event;
}

// Balances, boosters and the count of sessions are read during the call, so whatever is spent or
// gained afterwards is missing from the event.
EventSysAppStop GameAnalytics::MakeSysAppStopEvent() {
  auto event = MakeEventWithRFM<EventSysAppStop>();
  event.stime = StatsUtil::GetGameStartTime();
  event.ftime = StatsUtil::GetGameStopTime();
  event.sessions_count = StatsUtil::GetDailySessionsCount();
  event.country = StatsUtil::GetCountryCode();
  event.currency = StatsUtil::GetCurrencyCode();
  event.money_paid = StatsUtil::GetPaidCurrencyAmount();
  event.money_bonus = StatsUtil::GetBonusCurrencyAmount();
  event.starting_boosters = StatsUtil::GetStartingBoostersAmount();
  event.instant_boosters = StatsUtil::GetInstantBoostersAmount();
  return event;
}

EventSysAppInstall GameAnalytics::MakeSysAppInstallEvent() {
  auto event = MakeEvent<EventSysAppInstall>();
  event.device_id = DeviceId();
  return event;
}

EventUIOpen GameAnalytics::MakeUIOpenEvent(std::string_view ui_name, std::int32_t ab_group) {
  auto event = MakeEvent<EventUIOpen>();
  // Names that agree in their first 32 characters become one in the reports, so the part that
  // tells them apart belongs at the front.
  event.ui_name = Truncate(ui_name, 32);
  event.ab_group_index = ab_group;
  return event;
}

EventButtonPressed GameAnalytics::MakeButtonPressedEvent(std::string_view button_name, std::int32_t ab_group) {
  auto event = MakeEvent<EventButtonPressed>();
  event.button_name = Truncate(button_name, 64);
  event.ab_group_index = ab_group;
  return event;
}

// The path is taken by value and moved into the event, which spares a copy when the caller passes
// a temporary. It is not cut, unlike the names of windows and buttons.
EventGame GameAnalytics::MakeGameEvent(std::string path, std::int64_t count) {
  auto event = MakeEventWithRFM<EventGame>();
  event.path = std::move(path);
  event.count = count;
  return event;
}

EventFacebookLogin GameAnalytics::MakeFacebookLoginEvent(std::int32_t status, std::string_view name,
                                                         std::int32_t ab_group) {
  return MakeLoginEvent<EventFacebookLogin>(status, name, ab_group);
}

EventAppleLogin GameAnalytics::MakeAppleLoginEvent(std::int32_t status, std::string_view name, std::int32_t ab_group) {
  return MakeLoginEvent<EventAppleLogin>(status, name, ab_group);
}

EventPinefieldLogin GameAnalytics::MakePinefieldLoginEvent(std::int32_t status, std::string_view name,
                                                           std::int32_t ab_group) {
  return MakeLoginEvent<EventPinefieldLogin>(status, name, ab_group);
}

// A show that failed gives an event too: status, placement and error are copied whatever the
// outcome.
EventRewardedAdImpression GameAnalytics::MakeAdEvent(const AdShowResult& result) {
  auto event = MakeEvent<EventRewardedAdImpression>();
  event.status = std::int32_t(result.status);
  event.sdk_placement = result.sdk_placement;
  event.placement_id = std::int32_t(result.placement);
  event.error_msg = result.sdk_error;
  event.error_code = result.sdk_error_code;
  // Without valid revenue the platform, network, format, unit, currency and amount all keep their
  // initial values, so they are filled together or not at all.
  if (const RevenueData& revenue = result.revenue_data; revenue.IsValid()) {
    event.ad_platform = Truncate(revenue.ad_platform, 64);
    event.ad_source_network = Truncate(revenue.ad_source_network, 64);
    event.ad_format = Truncate(revenue.ad_format, 64);
    event.ad_unit_name = Truncate(revenue.ad_unit_name, 64);
    event.revenue_currency = Truncate(revenue.revenue_currency, 8);
    event.revenue_amount = revenue.revenue_amount;
  }
  return event;
}

// The caller decides promotion_up; it is not checked against the two segments.
// AnalyticsReporterStorage::TakePromotions gives no names when it is false, so a rise passed
// without it is never told as a promotion.
EventAdSegmentChange GameAnalytics::MakeAdSegmentChangeEvent(std::string segment, std::string old_segment,
                                                             double revenue, bool promotion_up) {
  auto event = MakeEvent<EventAdSegmentChange>();
  event.new_segment = std::move(segment);
  event.old_segment = std::move(old_segment);
  event.revenue = revenue;
  event.device_id = DeviceId();
  event.promotion_up = promotion_up;
  return event;
}

EventRemoteOfferDebug GameAnalytics::MakeEventRemoteOfferDebug(std::uint32_t remote_offer_id, std::string action) {
  auto event = MakeEvent<EventRemoteOfferDebug>();
  event.remote_offer_id = remote_offer_id;
  event.action = std::move(action);
  return event;
}

// The sku and tx_id go in at full length, whereas MakePaymentEvent cuts its own to 128, so very
// long ones may differ between the two events.
EventSpecialOfferPurchase GameAnalytics::MakeSpecialOfferPurchaseEvent(std::uint32_t offer_id, std::string sku,
                                                                       std::string tx_id) {
  auto event = MakeOfferEvent<EventSpecialOfferPurchase>(offer_id);
  event.sku = std::move(sku);
  event.tx_id = std::move(tx_id);
  return event;
}

// Here reward_order comes before offer_id. Both are plain 32-bit numbers, so swapped arguments
// would compile and report the wrong offer.
EventSpecialOfferTreasuryNewReward GameAnalytics::MakeSpecialOfferTreasuryNewRewardEvent(std::uint32_t reward_order,
                                                                                         std::uint32_t offer_id) {
  auto event = MakeOfferEvent<EventSpecialOfferTreasuryNewReward>(offer_id);
  event.reward_order = reward_order;
  event.country = StatsUtil::GetCountryCode();
  event.currency = StatsUtil::GetCurrencyCode();
  return event;
}

// Takes its arguments in the same order as the treasury builder, but leaves out country and
// currency.
EventSpecialOfferClaimReward GameAnalytics::MakeSpecialOfferClaimRewardEvent(std::uint32_t reward_order,
                                                                             std::uint32_t offer_id) {
  auto event = MakeOfferEvent<EventSpecialOfferClaimReward>(offer_id);
  event.reward_order = reward_order;
  return event;
}

}  // namespace game
