// The root puts the statistics together here, and takes them apart for a restart.
#include <set>

#include "analytics/ab/audience_tagging.h"
#include "analytics/channels/appsflyer_bridge.h"
#include "analytics/channels/devtodev_analytics.h"
#include "analytics/channels/engine_reporter.h"
#include "analytics/channels/firebase_reporter.h"
#include "analytics/channels/user_acquisition.h"
#include "analytics/combined_analytics.h"
#include "analytics/exchange_log.h"
#include "analytics/game_analytics.h"
#include "analytics/in_house/in_house_reporter.h"
#include "analytics/lines/nstats_reporter.h"
#include "analytics/resource_log/resources_log_reporter.h"
#include "analytics/stats_util.h"
#include "app/root.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/text/text.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/inventory_hooks.h"
#include "save/settings_of.h"
#include "shop/billing/payments_history.h"
#include "shop/billing/user_rfm.h"

namespace game {

// Each reporter is built after what it refers to: nstats keeps company with the writer in
// nstats_lifecycle, af needs limits, and the combined reporter at the end needs them all.
// ConnectAnalytics and CreateAttribution use what is made here, so they have to run later.
void Root::CreateReporters() {
  nstats_lifecycle = std::make_unique<NStatsEventWriterLive>(Settings::NSTATS_URL, Settings::NSTATS_API_KEY);
  nstats = std::make_unique<NStatsAnalyticsReporter>(
      *nstats_lifecycle, SettingsOf<ConfNStatsAnalyticsReporter>(*conf, "@stats/nstats_analytics_reporter"));

  const auto& server = SettingsOf<ConfAnalyticsServer>(*conf, "@dev/analytics_server");
  // Address and token fall back one by one: with STATS_URL set and STATS_TOKEN empty, the reporter
  // gets the address from Settings and the token from the configuration.
  const std::string& url = Settings::STATS_URL.empty() ? server.url : Settings::STATS_URL;
  const std::string& token = Settings::STATS_TOKEN.empty() ? server.token : Settings::STATS_TOKEN;
  in_house_analytics =
      InHouseAnalyticsReporter::CreateDefault(url, token, *http, *server_api, server.allow_expedited_events);

  resource_log = std::make_unique<ResourcesLogReporter>(
      7 * ONE_DAY, GetTimeStamp, SettingsOf<ConfResourceLogReporter>(*conf, "@stats/resource_log_reporter"));
  // The handler uses in_house_analytics when an entry comes, not now, so that reporter has to be
  // there for as long as entries can arrive.
  resource_log->OnNewEntry.Add([this](const ResourceLogEntry& entry) { TrackResourceFlowInHouse(entry); });

  af = std::make_unique<AppsFlyerBridge>();
  af->Init({EnumLimit::af_analytics_event_sent, *limits, GetTimeStamp});
  devtodev = std::make_unique<DevToDevAnalytics>();
  devtodev->Init();

  // These five are handed over as plain pointers and stay with the root, which also uses some of
  // them directly. The reporters given to AddReporter below are moved into the combined one
  // instead. So DestroyReporters has to let go of analytics before it lets go of the reporters in
  // this list.
  analytics = std::make_unique<CombinedAnalytics>(std::vector<AnalyticsReporter*>{
      nstats.Get(), in_house_analytics.Get(), af.Get(), devtodev.Get(), resource_log.Get()});
  const AnalyticsReporterStorage told_to_backend(EnumLimit::fbs_analytics_event_sent, *limits, GetTimeStamp);
  // The lambda looks at firebase whenever it is asked, so firebase may be set after this reporter
  // has been made.
  analytics->AddReporter(
      std::make_unique<FirebaseAnalyticsReporter>(told_to_backend, [this] { return firebase != nullptr; }));
  analytics->AddReporter(std::make_unique<EngineAnalyticsReporter>());
  if (!Platform::IsStandalone()) analytics->AddReporter(std::make_unique<FacebookAnalyticsReporter>());
  analytics->ProvideABTesting(*ab_testing);
}

// The economics come first: events that have waited for the reporter may need the inventory.
void Root::ConnectAnalytics() {
  const auto& tracked = SettingsOf<ConfAnalyticsExchangeLog>(*conf, "@stats/analytics_exchange_log");
  const std::vector<const InventoryPaidStockPair*> paid_stocks{paid_coins.Get()};
  GameAnalytics::SetupEconomics(std::make_unique<AnalyticsExchangeLog>(*player_inventory, tracked, paid_stocks));
  // GameAnalytics gets a plain pointer, which DestroyReporters takes back before it frees the
  // reporter.
  GameAnalytics::SetReporter(analytics.Get());
  GameAnalytics::AddValidation(StatsUtil::ValidateEventSpecialOfferPurchase);
  GameAnalytics::MarkAsInitialized();
}

// The source refers to af, so CreateReporters must have run, and ua_info has to go before af does.
// The server-side source is owned by the AppsFlyer one, and that in turn by ua_info.
void Root::CreateAttribution() {
  auto source = std::make_unique<UAAttributionAppsFlyer>(*af, std::make_unique<UAAttributionServerSide>(*server_api));
  ua_info = std::make_unique<UAInfoProvider>(std::move(source), GetTimeStamp);
}

// Unsent reports go to the disk, and what is reported from now on waits: the next reporters find both.
void Root::DestroyReporters() {
  // From here on the order is that of use: first GameAnalytics forgets the reporter, then the
  // in-house one is suspended while it still exists, then whatever refers to others goes before
  // what it refers to.
  GameAnalytics::SetReporter(nullptr);
  GameAnalytics::SetupEconomics(nullptr);
  in_house_analytics->Suspend();
  // It holds a reference to af through its source, so it can't wait until af is gone.
  ua_info.Reset();
  analytics.Reset();
  af.Reset();
  in_house_analytics.Reset();
  // The reporter was built on a reference to the writer, so the writer goes last.
  nstats.Reset();
  nstats_lifecycle.Reset();
}

// Both m3_levels and billing_user_stats are dereferenced here, so they must have been created
// before.
void Root::ProvideMetrics() {
  StatsUtil::ProvideMetrics(
      UserMetrics(*m3_levels, *billing_user_stats),
      UserSegmentation(SettingsOf<ConfAnalyticsUserSegmentation>(*conf, "@marketing/segmentation")));
}

// Variants of single levels may follow a test of the whole sequence, whose groups are audiences, too.
void Root::SetupM3AudienceTagging() {
  ab_audience_tagging->AddSource(*m3_levels);
  const LevelSequence* const main = m3_levels->GetMainSequence();
  // The loop below reads the levels of this sequence, so the story has to be set up before the
  // tagging.
  if (!main) throw Error("The story has set up no main level sequence");
  // One test may stand behind variants of many levels but is added once: if levels 12 and 15 both
  // name test 5, the first insert succeeds and adds a source, the second returns false. A variant
  // whose test isn't found is passed over before the insert.
  std::set<std::uint32_t> followed;
  for (const ConfM3LevelSequenceEntry& level : main->conf->levels)
    for (const ConfABTestM3Level& variant : level.ab_test)
      if (const auto* test = conf->Find<ConfABTestM3Sequence>(variant.based_on_test);
          test && followed.insert(test->id).second)
        ab_audience_tagging->AddSource(std::make_unique<ABAudienceTagForSequenceTest>(*ab_testing, *test));
}

// BalanceOf counts the coins that were bought apart from the others.
std::int64_t Root::BalanceOf(std::uint32_t item_id) const {
  // MONEY gives the bonus amount and not the whole stock, so a reader of the events who wants all
  // coins has to add up both balances. Other items have no such split.
  if (item_id == std::uint32_t(EnumStock::MONEY_PAID)) return paid_coins->GetPaidAmount();
  if (item_id == std::uint32_t(EnumStock::MONEY)) return paid_coins->GetBonusAmount(*player_inventory);
  return player_inventory->GetTotalAmount(item_id);
}

// The event goes straight to the in-house reporter and not through GameAnalytics, so the other
// reporters, resource_log among them, don't get to see it.
void Root::TrackResourceFlowInHouse(const ResourceLogEntry& entry) {
  auto event = GameAnalytics::MakeEvent<EventResourceFlow>();
  event.action = std::int32_t(entry.action);
  event.resource_id = entry.item_id;
  event.amount_delta = entry.change;
  // The balance is read when the entry is reported, not taken from the entry itself.
  event.balance = BalanceOf(entry.item_id);
  event.rfm = StatsUtil::GetRFMCategory();
  event.country = StatsUtil::GetCountryCode();
  event.currency = StatsUtil::GetCurrencyCode();
  event.path = entry.path;
  // Without an order there is nothing to look up, and sku keeps the value that MakeEvent gave it.
  // A longer one is cut to the limit of 128.
  if (!entry.order_id.empty()) event.sku = Truncate(billing_history->GetSKUByOrderId(entry.order_id), 128);
  in_house_analytics->ReportEvent(event);
}

}  // namespace game
