// The statistics of the real game, as they reach the servers.
#include <gmock/gmock.h>

#include "analytics/ab_testing.h"
#include "analytics/analytics_extensions.h"
#include "analytics/stats_util.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "progression/record_names.h"
#include "records/net/service_calls.h"
#include "records/save/state.h"
#include "save/game_data.h"
#include "testing/game/played_game.h"
#include "testing/game/story_player.h"
#include "testing/gateway/account_service.h"
#include "testing/gateway/statistics_service.h"
#include "testing/heard_events.h"
#include "ui/dialogs/ui_tutorial_bubble.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::MatchesRegex;

// A game at level 21 with a server that takes its reports. The stock of 0 double rockets matters:
// it forces a purchase when a test taps the booster slot. The constructor ends at home, where
// play_btn can be pressed.
struct ReportedGame : PlayedGame {
  ReportedGame()
      : PlayedGame({.level = 21,
                    .stock = {{EnumStock::MONEY, 3000}, {EnumStock::M3_BOOSTER_DOUBLE_ROCKET, 0}},
                    .knows_everything = true,
                    .with_server = true,
                    .before_start = StatisticsService::AskForReports}) {
    ComeHome();
  }

  // Deliver lets waiting reports leave, a minute later: first the full ones, then the rest.
  void Deliver() {
    for (int round = 0; round < 2; ++round) {
      MoveCalendar(MINUTE);
      Step(2);
    }
  }

  // "EventPurchaseBooster 5 -money 1350 +rocket 3", for the events of levels.
  std::vector<std::string> LevelStory() {
    // One line per level event, in the order in which the service lists them. Comparing the whole
    // list therefore also catches events that are missing, doubled or out of order.
    std::vector<std::string> story;
    for (const EventM3* event : servers.Events<EventM3>()) {
      std::string line = std::string(event->getTable().name) + " " + std::to_string(event->level_num);
      // Losses are written before gains, whatever the event. The pairs hold pointers, so the lists
      // themselves aren't copied.
      for (const auto& [sign, list] : {std::pair{" -", &event->res_spent}, {" +", &event->res_received}})
        for (const AnalyticsResource& each : *list)
          line += sign + ShortAlias(each.id) + " " + std::to_string(each.amount);
      story.push_back(line);
    }
    return story;
  }

  // The base class with its gateway is built before this reference is bound, and the reference is
  // bound before the constructor's body runs.
  StatisticsService& servers = gateway.Get<StatisticsService>();
};

// Plays one level with every kind of spending in it: buys three rockets for 1350 and uses one,
// makes a move, loses, buys extra moves for 900 and wins. Reports are read after Deliver, since
// they wait on the device until then.
TEST(PlayedStatistics, TellOfALevelFromItsBoostersToItsCoins) {
  ReportedGame game;
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  game.Press("slot_base_01/booster_slot/slot");
  ASSERT_TRUE(game.WaitFor("UIBuyingBoosters"));
  game.Press("pivot_anim/green_btn_anchor/green_btn");
  game.Step(1.5f);
  game.Press("green_btn_anchor/green_btn");
  ASSERT_TRUE(game.StepUntil([] { return UIM3::active && UI::input_enabled(); }, 30));
  game.Step(5);
  game.MakeMove();
  game.Step(4);
  // The loss is forced rather than played. The dialog awaited next is the one that sells moves, so
  // the ending has to allow buying them.
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  game.Await<UIM3LossBuyMoves>();
  game.Press("btn_container/btn/image");
  game.Step(4);
  game.WinOnBoard();
  game.Press("continue_btn");
  game.ComeHome();
  game.Deliver();

  // The coins for the win aren't fixed, so they are worked out from the purse: 3000 - 1350 - 900
  // leaves 750, and a final balance of 800 would make this 50. The story below must then name the
  // same sum.
  const std::int64_t won = game.Has(EnumStock::MONEY) - (3000 - 1350 - 900);
  // A level counts as started with its first move, and the celebration pays before the result is told.
  EXPECT_THAT(game.LevelStory(),
              ElementsAre("EventPurchaseBooster 21 -money 1350 +rocket 3", "EventSpendBooster 21 -rocket 1",
                          "EventM3LevelStarted 21", "EventM3BuyMoves 21 -money 900 +extra_moves 1",
                          "EventSpendBooster 21 -extra_moves 1",
                          "EventM3CorrectReward 21 +money " + std::to_string(won), "EventM3LevelFinished 21 +star 1"));
  const EventM3LevelFinished& result = *game.servers.Events<EventM3LevelFinished>().at(0);
  EXPECT_EQ(std::tie(result.won, result.attempt, result.turns_taken, result.used_boosters_rocket, result.plr),
            std::make_tuple(1, 1u, 2u, 1u, AccountService::PLAYER_ID));
  // The event tells of winning level 21 but still counts the 20 levels completed before it.
  EXPECT_EQ(result.m3_levels_complete, 20u);
  EXPECT_GT(result.goal_1_required, 0u);

  std::vector<std::string> coins;
  for (const EventResourceFlow* flow : game.servers.Events<EventResourceFlow>())
    if (EnumStock(flow->resource_id) == EnumStock::MONEY)
      coins.push_back(std::to_string(flow->balance) + " " + flow->path);
  // Each entry starts with the balance after the change: 3000 - 1350 = 1650, then 1650 - 900 =
  // 750. The last balance depends on the reward, so a pattern accepts any digits there.
  EXPECT_THAT(coins, ElementsAre("1650 resources/spent/11_30/item_stock_money/booster/purchase",
                                 "750 resources/spent/11_30/item_stock_money/buy_moves/ab_testing/A/step_1",
                                 MatchesRegex("[0-9]+ resources/received/.*/level/correct_reward/lvl_21/attempt_1")));

  // Properties may be sent more than once; the latest request is the one examined.
  const auto& properties = game.gateway.Received<RPC_ANALYTICS_SET_USER_PROPS>().back()->req.props;
  const auto group = std::ranges::find(properties, "AB_TEST_m3_buy_moves_steps", &DataAnalyticsProp::name);
  // Must stop the test here, because the next line reads through the iterator.
  ASSERT_NE(group, properties.end());
  EXPECT_EQ(group->string_value, "group_A");
  EXPECT_EQ(game.servers.Events().back()->ad_traffic_source, int(EnumUserAcquisitionCohort::Organic));
}

// However the game ends while the servers refuse reports, the events must survive and come in
// exactly once when the servers answer again.
TEST(PlayedStatistics, ArriveOnceAfterTheServersWereAwayAndTheGameEnded) {
  // Each row has a name for failure messages, the status the servers answer with, and the way the
  // game ends.
  const std::tuple<const char*, int, void (*)(ReportedGame&)> endings[] = {
      {"killed in the background", 503, [](ReportedGame& game) { game.root().OnPause(), game.Kill(); }},
      {"closed", 302, [](ReportedGame& game) { game.Restart(); }},
      {"restarted within the run", 503,
       [](ReportedGame& game) {
         game.root().RestartGame();
         game.ReachTitleScreen();
       }},
  };
  for (const auto& [name, answer, end] : endings) {
    SCOPED_TRACE(name);
    ReportedGame game;
    // Set before the level is lost, so that its reports meet the refusal from the start.
    game.servers.status = answer;
    game.LoseLevel();
    game.Deliver();
    end(game);
    // Shows that nothing got through early; otherwise an early delivery would look the same as a
    // late one below.
    EXPECT_TRUE(game.LevelStory().empty());
    game.servers.status = 200;
    game.Deliver();
    // Exactly two lines: a lost event or one sent twice fails the test.
    EXPECT_THAT(game.LevelStory(), ElementsAre("EventM3LevelStarted 21", "EventM3LevelFinished 21 -life 1"));
  }
}

TEST(PlayedStatistics, FollowANewcomerThroughTheFirstMinutes) {
  PlayedGame game({.is_new_game = true});
  // Starts listening before the story is watched, so the first tutorial step and the first screens
  // are heard too.
  const HeardEvents heard;
  StoryPlayer(game).WatchUntil([] { return UI::Exists<UITutorialBubble>(); });
  game.WinLevel();
  std::vector<std::string> steps;
  for (const EventTutorial& step : heard.Of<EventTutorial>()) steps.push_back(step.step_name);
  EXPECT_THAT(steps, ElementsAre("shown", "done"));
  std::vector<EnumScreenFunnel> screens;
  for (const EventScreenChanged& change : heard.Of<EventScreenChanged>())
    screens.emplace_back(EnumScreenFunnel(change.screen));
  using enum EnumScreenFunnel;
  // Other screens may appear and the order is open here. The list of reached screens below is
  // strict: each of them once, in this order.
  EXPECT_THAT(screens, testing::IsSupersetOf({M3LoadingEnterLevel, M3Level, M3Victory, M3LoadingExitLevel}));

  std::vector<EnumScreenFunnel> reached;
  for (const auto& one : heard.Of<EventScreenReached>()) reached.emplace_back(EnumScreenFunnel(one.screen));
  EXPECT_THAT(reached, ElementsAre(IntroCutscene, Idle, IdleTutorialQuest, M3LoadingEnterLevel, M3Level,
                                   M3LevelTutorial, M3Victory, M3LoadingExitLevel));
  std::vector<double> milestones;
  for (const auto& one : heard.Of<EventLifetimeReached>()) milestones.push_back(one.lifetime_milestone);
  // Also makes sure that front and back exist for the next line.
  ASSERT_GT(milestones.size(), 3u);
  // Milestones lie 5 apart, so the span is 5 for each gap: 5, 10, 15, 20 give 20 - 5 = 15 = 5 * 3.
  // One skipped or doubled in the middle breaks the equation.
  EXPECT_EQ(milestones.back() - milestones.front(), 5. * double(milestones.size() - 1));
}

// Without a server no statistics files may pile up in the game's folder, yet the save still keeps
// its own resource log and lifetime statistics.
TEST(PlayedStatistics, StayOnTheDeviceWithoutAnAddress) {
  PlayedGame game({.level = 5, .knows_everything = true});
  game.LoseLevel();
  game.Restart();
  // Looks at the folder's top level alone; directory_iterator doesn't go into subfolders.
  for (const auto& file : std::filesystem::directory_iterator(game.folder))
    EXPECT_THAT(file.path().filename().string(), Not(testing::HasSubstr("stat")));

  DataGame save;
  // Fills a fresh record from the restarted game, so what is checked below has come through the
  // restart.
  game.root().game_data->FillState(save);
  ASSERT_FALSE(save.resource_log.empty());
  EXPECT_EQ(save.resource_log.back().action, EnumResourceGameAction::LevelLost);
  EXPECT_EQ(save.lifetime_stats.at(0).count_sessions, 3);
  EXPECT_EQ(game.root().ab_testing->GetGroupFromConf("@ab_tests/m3_buy_moves_steps"), 0);
  EXPECT_EQ(game.root().ab_testing->GetGroupFromConf("@ab_tests/ad_monetization"), -1);
}

}  // namespace
}  // namespace game
