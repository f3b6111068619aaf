#include "analytics/lines/nstats_reporter.h"

#include "analytics/analytics_extensions.h"
#include "analytics/event_paths.h"
#include "analytics/game_analytics.h"
#include "analytics/lines/line_paths.h"
#include "analytics/stats_util.h"
#include "core/log.h"
#include "core/text/text.h"
#include "progression/record_names.h"
#include "records/analytics/progress_events.h"
#include "records/shop/ads_enums.h"

namespace game {
namespace {

AnalyticsResource MainRewardOf(const EventBillingPayment& event) {
  if (!event.res_received.empty()) return event.res_received.front();
  const std::string table = StatsUtil::GetResourceName(event.billing_table);
  Log::ErrorRemote(Format("Suspicious payment - empty rewards: {0} (tx id: {1}, currency: {2}, geo: {3}, table: {4})",
                          {event.sku, event.tx_id, event.currency, event.country, table}))
      .Forget();
  return AnalyticsExtensions::MakeResource(std::uint32_t(EnumStock::MONEY), 0);
}

std::string MesaEventShort(const EventMesaProgressFunnel& event) {
  if (event.funnel_type == EnumMesaFunnelEvent::Started) return "/mesa/starts/" + ShortAlias(event.mesa_id);
  if (event.funnel_type == EnumMesaFunnelEvent::FinishedWon)
    return "/mesa/success_completed/" + ShortAlias(event.mesa_id);
  return {};
}

bool SpeedsUpAPlant(const EventRewardedAdImpression& event) {
  return AnalyticsExtensions::IsSuccess(event) &&
         EnumAdPlacement(event.placement_id) == EnumAdPlacement::GvntFlowerFestBoostPot;
}

}  // namespace

NStatsAnalyticsReporter::NStatsAnalyticsReporter(IEventWriter& writer, const ConfNStatsAnalyticsReporter& conf)
    : writer(writer), untracked_types(StatsUtil::TypeNameListToTypeCheck(conf.untracked_resources_types)) {}

void NStatsAnalyticsReporter::ReportEvent(AnalyticsEvent& event) {
  const auto is_untracked = [this](const AnalyticsResource& resource) {
    return AnalyticsExtensions::IsOfTypes(resource.id, untracked_types);
  };
  for (Resources* list : {&event.res_received, &event.res_spent, &event.temp_res_received})
    std::erase_if(*list, is_untracked);

  const LinePath line = LinePath::Of(event);
  if (line.path.empty()) return;
  if (!line.with_resources)
    CustomEvent(line.path);
  else if (EventAs<EventRewardedAdImpression>(event))
    CustomEvent(line.path, event.res_received, event.res_spent, 1, event.temp_res_received);
  else
    CustomEvent(line.path, event.res_received, event.res_spent);
  WriteFollowUps(event);
}

// Some events are counted under more than one path.
void NStatsAnalyticsReporter::WriteFollowUps(const AnalyticsEvent& event) {
  if (const auto* const payment = EventAs<EventBillingPayment>(event)) {
    Payment(*payment);
  } else if (const auto* const ad = EventAs<EventRewardedAdImpression>(event)) {
    if (SpeedsUpAPlant(*ad)) CustomEvent("/gvnt/flower_fest/speedup_plant_ad");
  } else if (const auto* const funnel = EventAs<EventMesaProgressFunnel>(event)) {
    if (const std::string path = MesaEventShort(*funnel); !path.empty())
      CustomEvent(path, event.res_received, event.res_spent);
  } else if (const std::string path = EventPaths::OfferInPlan(event); !path.empty()) {
    CustomEvent(path);
  }
}

void NStatsAnalyticsReporter::SetCustomUserProperty(std::string_view key, const PropertyValue& value) {
  CustomUserProperties[key] = PropertyText(value);
}

void NStatsAnalyticsReporter::CustomEvent(const std::string& path, const Resources& received, const Resources& spent,
                                          std::int64_t count, const Resources& temp_resources_in) {
  writer.Write(path, received, spent, count, CustomUserProperties);
  if (received.empty() && spent.empty() && temp_resources_in.empty()) return;
  if (!StatsUtil::MetricsAreReady() && !G::InGame()) return;
  untold.push_back({EventPaths::WithoutLeadingSlashes(path), received, spent, temp_resources_in});
  if (tracking.IsDone()) tracking = TrackWhenMetricsAreReady();
}

void NStatsAnalyticsReporter::Payment(const EventBillingPayment& event) {
  WritePayment(event);
  if (event.payments_count == 1) {
    const std::string path = EventPaths::BillingPrefix() + "/first_payment/" + event.sku;
    CustomEvent("/" + path);
    GameAnalytics::Event(GameAnalytics::MakeGameEvent(path, 1));
  }
  const std::string table = StatsUtil::GetBillingTableName(event.billing_table);
  CountPayment("count_by_currency", event.currency, 1);
  CountPayment("sum_by_currency", event.currency, event.revenue);
  CountPayment("count_by_item", event.sku, 1);
  CountPayment("sum_by_item", event.sku, event.revenue);
  CountPayment("count_by_table", table, 1);
  CountPayment("sum_by_table", table, event.revenue);
}

void NStatsAnalyticsReporter::WritePayment(const EventBillingPayment& event) {
  const AnalyticsResource reward = MainRewardOf(event);
  oakstats::Payment payment;
  payment.id = event.tx_id;
  payment.player_id = StatsUtil::GetUserId();
  payment.currency = "USD";
  payment.money = StatsUtil::IsQAUser() ? 0 : event.revenue;
  payment.game_currency = StatsUtil::GetResourceName(reward.id);
  payment.game_amount = double(reward.amount);
  payment.time = StatsUtil::GetTimeStamp();
  writer.Write(payment);
}

void NStatsAnalyticsReporter::CountPayment(const std::string& what, const std::string& arg, std::int64_t count) {
  const std::string path = EventPaths::BillingPrefix() + "/" + what + "/" + arg;
  CustomEvent(path, {}, {}, count);
  GameAnalytics::Event(GameAnalytics::MakeGameEvent(path, count));
}

Task<void> NStatsAnalyticsReporter::TrackWhenMetricsAreReady() {
  while (!StatsUtil::MetricsAreReady()) co_await NextFrame{};
  for (const Exchange& exchange : std::exchange(untold, {})) {
    TrackResourcesByLevel(exchange);
    TrackTempResourcesByLevel(exchange);
  }
}

void NStatsAnalyticsReporter::TrackResourcesByLevel(const Exchange& exchange) {
  for (const AnalyticsResource& resource : exchange.received) Track("resources/received/", resource, exchange.path);
  for (const AnalyticsResource& resource : exchange.spent) {
    const bool buys = !exchange.received.empty() && AnalyticsExtensions::IsMoney(resource);
    const std::string goods = buys ? StatsUtil::GetResourceName(exchange.received.front().id) + "/" : "";
    Track("resources/spent/", resource, goods + exchange.path);
  }
}

void NStatsAnalyticsReporter::TrackTempResourcesByLevel(const Exchange& exchange) {
  for (const AnalyticsResource& resource : exchange.temporary)
    Track("temp_resources_received/", resource, ReplaceFirst(exchange.path, "rewarded_ad/success", "rewarded_ad"));
}

void NStatsAnalyticsReporter::Track(const char* kind, const AnalyticsResource& resource, const std::string& path) {
  const std::string cohort = StatsUtil::GetCohortLabel(EnumAnalyticsUserMetric::M3LevelsComplete_Resources);
  const std::string line = kind + cohort + "/" + StatsUtil::GetResourceName(resource.id) + "/" + path;
  writer.Write(line, {}, {}, resource.amount, CustomUserProperties);
}

}  // namespace game
