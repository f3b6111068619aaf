/*
 * Checks what GameAnalytics passes to its reporter, how bracketed actions turn inventory changes
 * into received and spent resources, and where the metrics, cohort labels and test groups in
 * events come from. GameAnalytics and StatsUtil are used through static calls, so the tests that
 * touch them first set up a StatsSurroundings, directly or as the base of Economy, and expect
 * event ids to count from 1. Diary shows the exact order in which a reporter is told things, while
 * HeardEvents gives access to the fields of the events themselves.
 */
#include "analytics/game_analytics.h"

#include <gmock/gmock.h>

#include "analytics/combined_analytics.h"
#include "analytics/exchange_log.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/inventory_hooks.h"
#include "records/save/state.h"
#include "testing/board/test_levels.h"
#include "testing/heard_events.h"
#include "testing/no_payments.h"
#include "testing/stats_surroundings.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;

// Diary writes down all that it is told, in the order in which it came.
struct Diary final : AnalyticsReporter {
  void ReportEvent(AnalyticsEvent& event) override {
    lines.push_back(std::string(event.getTable().name) + " " + std::to_string(event.id));
  }
  void SetCustomUserProperty(std::string_view key, const PropertyValue& value) override {
    lines.push_back(std::string(key) + "=" + PropertyText(value));
  }
  std::vector<std::string> lines;
};

// No reporter is set at first, so events and properties have to wait. The ids 1 and 2 follow the
// order of the calls, yet the property comes out ahead of both events, and only with its last
// value.
TEST(GameAnalytics, HoldsEverythingForTheNextReporterWithThePropertiesFirst) {
  StatsSurroundings world;
  GameAnalytics::Event<EventQuestReward>();
  GameAnalytics::SetCustomUserProperty("table", "poor");
  GameAnalytics::SetCustomUserProperty("table", "rich");
  GameAnalytics::Event<EventJoinClub>();
  Diary diary;
  GameAnalytics::SetReporter(&diary);
  // Setting the same reporter a second time must not replay what was held: the list still has
  // three lines.
  GameAnalytics::SetReporter(&diary);
  EXPECT_THAT(diary.lines, ElementsAre("table=rich", "EventQuestReward 1", "EventJoinClub 2"));
}

// The player starts with 130 coins, of which 30 are paid. That is why spending 50 shows as 30 paid
// and 20 others, and why a new total of 200 shows as 70 received.
struct Economy : StatsSurroundings {
  Economy() {
    tracked.tracked_resources_types = {"M3ConfBooster", "NoSuchClass"};
    inventory.AddHook(coins);
    inventory.Add(MONEY, 100);
    inventory.Add(PAID, 30);
    GameAnalytics::SetupEconomics(
        std::make_unique<AnalyticsExchangeLog>(inventory, tracked, std::vector<const InventoryPaidStockPair*>{&coins}));
  }
  // The exchange log was built from the inventory and the settings of this object, so it is taken
  // away before those members are destroyed.
  ~Economy() { GameAnalytics::SetupEconomics(nullptr); }

  ConfAnalyticsExchangeLog tracked;
  InventoryPaidStockPair coins;
  Inventory inventory;
  HeardEvents heard;
};

TEST(GameAnalytics, TellsWhatABracketedActionSpentAndReceived) {
  using E = Economy;
  // An event carries the net change of each item over the whole action: 50 added and 20 spent give
  // 30 received, while 2 added and 2 spent leave both lists empty.
  const struct {
    void (*act)(Inventory&);
    const char *received, *spent;
  } cases[] = {
      {[](Inventory& has) { has.Add(E::HAMMER, 50), has.Spend(E::HAMMER, 20); }, "m3_boosters_hammer 30", ""},
      {[](Inventory& has) { has.Add(E::HAMMER, 2), has.Spend(E::HAMMER, 2); }, "", ""},
      {[](Inventory& has) { has.Add(E::HAMMER, 1), has.Add(E::PAID, 500); },
       "item_stock_money_paid 500, m3_boosters_hammer 1", ""},
      {[](Inventory& has) { has.Spend(E::MONEY, 50); }, "", "item_stock_money_paid 30, item_stock_money 20"},
      {[](Inventory& has) { has.SetTotalAmount(E::MONEY, 200), has.SetTotalAmount(E::HAMMER, 3); },
       "item_stock_money 70, m3_boosters_hammer 3", ""},
      {[](Inventory& has) { has.Add(E::STAR, 1), has.Add(12345, 1); }, "", ""},  // not tracked; without a record
  };
  for (const auto& each : cases) {
    // A new Economy for each case keeps the stock and the heard events of one case out of the
    // next.
    Economy game;
    GameAnalytics::EventBegin<EventQuestReward>();
    each.act(game.inventory);
    GameAnalytics::EventCommit();
    ASSERT_EQ(game.heard.events.size(), 1u);
    EXPECT_EQ(game.Describe(game.heard.events[0]->res_received), each.received);
    EXPECT_EQ(game.Describe(game.heard.events[0]->res_spent), each.spent);
  }
}

// Only two events come out of this sequence. Each has one hammer, and the ten that were added
// under the first bracket appear in neither.
TEST(GameAnalytics, BracketsDoNotNestButASafeguardJoinsTheOpenOne) {
  Economy game;
  const auto regenerate = [&] {
    GameAnalytics::SafeguardTracking(GameAnalytics::MakeEvent<EventBoostersRegenPeriodic>(),
                                     [&] { game.inventory.Add(game.HAMMER, 1); });
  };
  GameAnalytics::EventBegin<EventJoinClub>();
  game.inventory.Add(game.HAMMER, 10);
  // This begin takes the place of the open bracket, so EventJoinClub is never reported.
  GameAnalytics::EventBegin<EventQuestReward>();
  // A bracket is open here, so the hammer counts towards EventQuestReward and no regeneration
  // event is made. The second call, after the commit, finds none open and reports an event of its
  // own.
  regenerate();
  GameAnalytics::EventCommit();
  regenerate();
  EXPECT_TRUE(game.log.empty());
  // Nothing is open any more, so this commit reports no event and only adds a line to the log.
  GameAnalytics::EventCommit();
  EXPECT_EQ(game.log.size(), 1u);

  ASSERT_EQ(game.heard.events.size(), 2u);
  EXPECT_EQ(game.Describe(game.heard.Of<EventQuestReward>().at(0).res_received), "m3_boosters_hammer 1");
  EXPECT_EQ(game.Describe(game.heard.Of<EventBoostersRegenPeriodic>().at(0).res_received), "m3_boosters_hammer 1");
}

struct Payer final : NoPayments {
  std::int32_t GetTimeSinceMostRecentPayment() const override { return seconds; }
  std::uint32_t GetGrossPaymentsSum() const override { return 15; }
  std::int32_t seconds = NO_RECENT_PAYMENTS;
};

TEST(StatsUtil, AnswersWithTheLastKnownWhileTheManagersAreAway) {
  StatsSurroundings world;
  // Before any metrics are provided, the answers are the defaults: -1 for no payment and level
  // number 1.
  EXPECT_EQ(GameAnalytics::MakeEvent<EventJoinClub>().day_since_payment, -1);
  EXPECT_EQ(StatsUtil::GetMainPlaythroughM3LevelNumber(), 1u);

  TestLevels levels;
  Payer payer;
  const ConfAnalyticsUserSegmentation segments;
  StatsUtil::ProvideMetrics({levels.manager, payer}, UserSegmentation(segments));
  // Days are rounded up: 86400 seconds are one day, and one second more makes two. The last value
  // stays in the payer and is the source of the 2 expected after the withdrawal.
  for (const auto& [seconds, days] : {std::pair{UserRFM::NO_RECENT_PAYMENTS, -1}, {0, 0}, {86400, 1}, {86401, 2}}) {
    payer.seconds = seconds;
    EXPECT_EQ(StatsUtil::GetMetric(EnumAnalyticsUserMetric::DaySincePayment), days);
  }
  levels.main().SetLevel(2);
  // The results of these two calls are dropped on purpose. Asking while the managers are still
  // there is what leaves fresh values to fall back on.
  GameAnalytics::MakeEvent<EventJoinClub>();
  StatsUtil::GetMainPlaythroughM3LevelNumber();
  StatsUtil::WithdrawMetrics();

  const auto event = GameAnalytics::MakeEventM3<EventM3BuyMoves>();
  EXPECT_EQ(event.ltv_usd, 15u);
  EXPECT_EQ(event.day_since_payment, 2);
  EXPECT_EQ(event.m3_levels_complete, 2u);
  EXPECT_EQ(event.level_num, 3u);
}

// The bound up_to is inclusive, so 10 is still "few". A negative value fits no bounded cohort: -3
// falls to the open "rest" where there is one, and otherwise to "default", as does a metric
// without a segment.
TEST(UserSegmentation, GivesTheFirstCohortThatHoldsTheValue) {
  ConfAnalyticsUserSegmentation conf;
  std::string error;
  ASSERT_TRUE(FromJson(conf, R"({"segments": [
      {"criterion": "LTV", "cohorts": [{"label": "few", "up_to": 10}, {"label": "rest"}]},
      {"criterion": "PaymentsCount", "cohorts": [{"label": "few", "up_to": 10}]}]})",
                       error));
  using enum EnumAnalyticsUserMetric;
  const std::tuple<EnumAnalyticsUserMetric, double, const char*> cases[] = {{LTV, 10, "few"},
                                                                            {LTV, 50, "rest"},
                                                                            {LTV, -3, "rest"},
                                                                            {PaymentsCount, -3, "default"},
                                                                            {DaySincePayment, 1, "default"}};
  for (const auto& [metric, value, label] : cases)
    EXPECT_EQ(UserSegmentation(conf).GetCohortLabel(metric, value), label);
}

TEST(CombinedAnalytics, TellsTheChannelsOfThePlayersGroupsBeforeEachEvent) {
  StatsSurroundings world;
  DataGame save;
  std::string error;
  // The last two parts of the path name the property, sofa_red, and group_index 1 is told as
  // group_B.
  ASSERT_TRUE(FromJson(save, R"({"ab_tests": [
      {"id": 1, "strid": "@marketing/ab_tests/offer/switcher/sofa/red", "group_index": 1, "status": 1,
       "cohort_label": "payers"},
      {"id": 2, "strid": "@ab_tests/over", "group_index": 1, "status": 8}]})",
                       error));
  TestGroups groups;
  groups.Load(save);
  Diary diary;
  CombinedAnalytics combined({&diary});
  combined.ProvideABTesting(groups);
  GameAnalytics::SetReporter(&combined);
  GameAnalytics::Event<EventJoinClub>();

  EXPECT_THAT(diary.lines, Contains("DaySincePayment=-1"));
  EXPECT_THAT(diary.lines, Not(Contains(testing::StartsWith("UA_")))) << "nothing is known of that yet";
  // Other properties may come earlier, so only the last three lines are compared, which also
  // proves that the event follows its properties.
  EXPECT_THAT(std::vector(diary.lines.end() - 3, diary.lines.end()),
              ElementsAre("AB_TEST_sofa_red=group_B", "AB_COHORT_sofa_red=payers", "EventJoinClub 1"));

  diary.lines.clear();
  GameAnalytics::Event<EventJoinClub>();
  EXPECT_THAT(diary.lines, testing::Not(Contains("AB_TEST_sofa_red=group_B"))) << "they know";
  // The groups change after they were handed over, and the next event must bring the new value:
  // index 0 is group_A.
  save.ab_tests.front().group_index = 0;
  groups.Load(save);
  GameAnalytics::Event<EventJoinClub>();
  EXPECT_THAT(diary.lines, Contains("AB_TEST_sofa_red=group_A"));
}

}  // namespace
}  // namespace game
