/*
 * Checks which rows and entries the reporter makes of an event, and how long the rows stay. The
 * ResourceLog fixture holds 700 coins, and its Report sends an event that claims a gain of 500
 * without touching the inventory, so the balance is the same for each report. Tests read the
 * stored rows through Saved, which goes through the reporter's own Save, and the listeners' view
 * through entries.
 */
#include "analytics/resource_log/resources_log_reporter.h"

#include <gmock/gmock.h>

#include "analytics/analytics_extensions.h"
#include "analytics/exchange_log.h"
#include "competitions/tournaments/tmnt_events.h"
#include "progression/inventory/inventory_hooks.h"
#include "records/save/state.h"
#include "testing/board/test_levels.h"
#include "testing/no_payments.h"
#include "testing/stats_surroundings.h"

namespace game {
namespace {

using enum EnumResourceGameAction;

// Members are built in the order of their declaration, so conf exists before the reporter that
// keeps a reference to it. The constructor's body fills the tracked ids later, which works because
// they are read at each report.
struct ResourceLog : StatsSurroundings {
  static constexpr std::uint32_t WEEK = 604800;

  ResourceLog() {
    conf.tracked_resources_ids = {MONEY, PAID};
    inventory.Add(MONEY, 700);
    // The reporter asks GameAnalytics for balances and for the id of paid coins, so both have to
    // be set up before the first report.
    GameAnalytics::SetupEconomics(
        std::make_unique<AnalyticsExchangeLog>(inventory, tracked, std::vector<const InventoryPaidStockPair*>{&coins}));
    // Without metrics the reporter would leave the paths empty. The segmentation has no segments,
    // hence the "default" in the expected paths.
    StatsUtil::ProvideMetrics({levels.manager, payments}, UserSegmentation(segments));
    reporter.OnNewEntry.Add([this](const ResourceLogEntry& entry) { entries.push_back(entry); });
  }

  void Report(std::string_view type, const std::string& fields, std::uint32_t item = MONEY) {
    // The fields are the inside of a JSON object, and an empty text gives "{}". The resources are
    // set afterwards, in code.
    const auto event = EventFrom(type, "{" + fields + "}");
    event->res_received = {AnalyticsExtensions::MakeResource(item, 500)};
    reporter.ReportEvent(*event);
  }
  std::vector<DataResourceLogItem> Saved() {
    DataGame state;
    reporter.Save(state);
    return state.resource_log;
  }

  TestLevels levels;
  NoPayments payments;
  ConfAnalyticsUserSegmentation segments;
  ConfAnalyticsExchangeLog tracked;
  InventoryPaidStockPair coins;
  Inventory inventory;
  ConfResourceLogReporter conf;
  ResourcesLogReporter reporter{WEEK, G::GetTimeStamp, conf};
  std::vector<ResourceLogEntry> entries;
};

TEST(ResourceLog, FilesAPurchaseAsCoinsWithItsOrder) {
  ResourceLog log;
  log.Report("EventBillingPayment", R"("tx_id": "T1", "sku": "pack")", log.PAID);
  const DataResourceLogItem row = log.Saved().at(0);
  // The old amount is 700 - 500 = 200. The row names the common coins, whereas the entry and its
  // path below keep the paid ones.
  EXPECT_EQ(std::tie(row.action, row.proto_id, row.old_amount, row.new_amount, row.iap_order_id),
            std::make_tuple(BuyCoins, log.MONEY, 200, 700, "T1"));
  EXPECT_EQ(log.entries.at(0).item_id, log.PAID);
  EXPECT_EQ(log.entries.at(0).path, "resources/received/default/item_stock_money_paid/billing/payment/pack");
}

TEST(ResourceLog, NamesTheActionAndThePath) {
  // The two EventSpendBooster cases differ just in proto_id: with a booster named it is a use
  // within a level, without one it belongs to the level's start. Place 15 falls into the group 11
  // to 20. An empty path here means that the whole path is empty, without the "resources/" prefix.
  const std::tuple<const char*, const char*, EnumResourceGameAction, std::string> cases[] = {
      {"EventGoldenTreeReward", R"("day_id": 2)", LoginDailyBonus, "golden_tree_daily/day_2"},
      {"EventTmntChestReward", R"("place": 15)", TmntChestReward, "tmnt/4/place_11_20"},
      {"EventSpendBooster", R"("proto_id": "@m3/boosters/hammer")", LevelUseBooster, "booster/spent"},
      {"EventSpendBooster", "", LevelStart, "booster/spent"},
      {"EventRewardedAdImpression", R"("placement_id": 3, "status": 203)", AdChest, ""},
      {"EventCollectionReplaceCards", "", CollectionReplaceCards, "misc/EventCollectionReplaceCards"},
      {"EventLivesRegenPeriodic", "", RegenLives, "lives/regen"},
  };
  // The tournament's events belong to their feature, so they are registered before the table
  // reports one.
  RegisterTournamentEvents();
  ResourceLog log;
  for (const auto& [type, fields, action, path] : cases) {
    log.Report(type, fields);
    EXPECT_EQ(log.entries.back().action, action) << type;
    EXPECT_EQ(log.entries.back().path, path.empty() ? "" : "resources/received/default/item_stock_money/" + path);
  }
  // Two reports follow but one entry is expected: the regained boosters are not logged, and the
  // lives, now in login mode, are filed as Login.
  log.entries.clear();
  log.Report("EventBoostersRegenPeriodic", "");
  log.reporter.login_mode = true;
  log.Report("EventLivesRegenPeriodic", "", log.STAR);
  ASSERT_EQ(log.entries.size(), 1u);
  EXPECT_EQ(log.entries[0].action, Login);
  EXPECT_EQ(log.entries[0].path, "") << "stars are not followed";
}

TEST(ResourceLog, KeepsAWeekAndAlwaysItsNewestEntry) {
  ResourceLog log;
  const auto ids = [&] {
    std::vector<std::uint32_t> kept;
    for (const DataResourceLogItem& row : log.Saved()) kept.push_back(row.id);
    return kept;
  };
  // The rows are made at 0, 1 and WEEK + 1 seconds. At the end the first is WEEK + 1 old and goes,
  // while the second is exactly WEEK old and stays.
  for (const std::uint32_t wait : {0u, 1u, log.WEEK}) {
    G::time_stamp_cached += wait;
    log.Report("EventQuestReward", "");
  }
  EXPECT_THAT(ids(), testing::ElementsAre(2, 3));

  DataGame state;
  log.reporter.Save(state);
  // After five more weeks both loaded rows are too old, yet the newest is kept. The next report
  // then gets id 4, so the numbering goes on from the loaded row, and row 3 can go.
  G::time_stamp_cached += 5 * log.WEEK;
  log.reporter.Load(state);
  EXPECT_THAT(ids(), testing::ElementsAre(3));
  log.Report("EventQuestReward", "");
  EXPECT_THAT(ids(), testing::ElementsAre(4));

  for (const int weeks : {50, -50, 2}) {  // the player tries another date
    // The cast makes -50 wrap around, and so does the product, so that adding it takes 50 weeks
    // off in 32-bit arithmetic. At the end row 5 is stamped 48 weeks ahead and rows 4 and 6 lie
    // two weeks back; row 7 alone remains.
    G::time_stamp_cached += std::uint32_t(weeks) * log.WEEK;
    log.Report("EventQuestReward", "");
  }
  EXPECT_THAT(ids(), testing::ElementsAre(7));
}

}  // namespace
}  // namespace game
