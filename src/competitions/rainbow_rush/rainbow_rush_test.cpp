// Rainbow rushes from their welcome to the prize.
#include <gtest/gtest.h>

#include "competitions/rainbow_rush/rainbow_rush_helper.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_start_event.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_welcome.h"
#include "match3/sim/setup/hook_binder.h"
#include "match3/view/ui_m3.h"
#include "records/competitions/tournaments.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"
#include "testing/game/played_game.h"
#include "testing/game/played_tmnt.h"
#include "testing/gateway/rainbow_rush_service.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

constexpr std::uint32_t RACE_TIME = 3600, PRIZE = 1000, PAUSE = 1800;

GameState WithRush() {
  return {.level = 26, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
            auto& servers = game.gateway.Get<RainbowRushService>();
            servers.opponents = {{"Clara", EnumPlayerAvatar::CharacterMother, 3000, 10}};
            servers.Begin(std::uint32_t(2 * game.DAY));
          }};
}

void JoinRace(PlayedGame& game) {
  game.Await<UIRainbowRushWelcome>();
  game.Press("green_btn");
  game.Await<UIRainbowRushStartEvent>();
  game.Press("continue_btn");
  game.Await<UIRainbowRush>();
  game.Press("close_btn");
  game.ComeHome();
}

void Pass(PlayedGame& game, std::int64_t seconds) {
  game.MoveCalendar(seconds);
  game.Step();
}

RainbowRush& TheRush() {
  return *G::self->rainbow_rush_hub->available.at(0);
}

struct Course {
  const char* name;
  void (*win_level)(PlayedGame&);
  bool counts = true;
};

const Course COURSES[] = {
    {"nothing happens", [](PlayedGame& game) { game.WinLevel(); }},
    {"the servers are away",
     [](PlayedGame& game) {
       game.gateway.is_away = true;
       game.WinLevel();
       game.ComeHome();
       game.gateway.is_away = false;
     }},
    {"the game is killed before the victory shows",
     [](PlayedGame& game) {
       game.OpenLevel();
       game.WinOnBoard();
       game.Kill();
     }},
    {"an update keeps newcomers out",
     [](PlayedGame& game) {
       game.WinLevel();
       game.update = [](Configs& content) { content.Get<ConfRainbowRush>("@rainbow_rush").ab_test = 4711; };
     }},
    {"the race ends during the level",
     [](PlayedGame& game) {
       game.OpenLevel();
       game.MoveCalendar(RACE_TIME);
       game.WinOpenLevel();
     },
     false},
};

class RainbowRushCourse : public testing::TestWithParam<Course> {};

TEST_P(RainbowRushCourse, PaysTheWinnerOnce) {
  PlayedGame game(WithRush());
  JoinRace(game);
  GetParam().win_level(game);
  game.ComeHome();
  EXPECT_EQ(TheRush().GetScore() != 0, GetParam().counts) << GetParam().name;

  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.MoveCalendar(RACE_TIME);
  game.Step(5);
  game.Kill();  // while the result shows
  for (int i = 0; i < 3 && TheRush().WasStarted(); ++i) {
    game.Step(3);
    game.ComeHome();
  }
  EXPECT_FALSE(TheRush().WasStarted());
  game.Kill();
  game.ComeHome();
  EXPECT_EQ((game.Has(EnumStock::MONEY) - coins) / PRIZE, GetParam().counts ? 1 : 0);
  EXPECT_EQ(TheRush().data.win_amount, GetParam().counts ? 1u : 0u);
}

INSTANTIATE_TEST_SUITE_P(Courses, RainbowRushCourse, testing::ValuesIn(COURSES),
                         [](const auto& info) { return std::to_string(info.index); });

// They may also have let the player leave, though the answer was lost.
TEST(RainbowRush, PaysARaceThatTheServersHaveForgotten) {
  struct Case {
    bool is_rush_over, is_for_higher_levels;  // since an update
  };
  for (const auto& [is_rush_over, is_for_higher_levels] : {Case{false, false}, {true, false}, {true, true}}) {
    SCOPED_TRACE(testing::Message() << is_rush_over << is_for_higher_levels);
    PlayedGame game(WithRush());
    JoinRace(game);
    game.WinLevel();
    game.ComeHome();
    auto& servers = game.gateway.Get<RainbowRushService>();
    servers.Forget();
    if (is_rush_over) servers.rushes.clear();
    if (is_for_higher_levels)
      game.update = [](Configs& content) { content.Get<ConfRainbowRush>("@rainbow_rush").min_player_level = 90; };
    const std::int64_t coins = game.Has(EnumStock::MONEY);
    game.Restart(game.DAY);
    for (int i = 0; i < 4 && TheRush().IsInRace(); ++i) {
      game.Step(5);
      game.ComeHome();
    }
    EXPECT_EQ(game.Has(EnumStock::MONEY), coins + PRIZE);
  }
}

TEST(RainbowRush, WaitsForTheServersThatWentAwayAfterTheStart) {
  PlayedGame game(WithRush());
  game.Await<UIRainbowRushWelcome>();
  game.Press("green_btn");
  game.Await<UIRainbowRushStartEvent>();
  game.Press("continue_btn");
  ASSERT_TRUE(game.StepUntil([] { return TheRush().IsStarted(); }, 20));
  game.gateway.is_away = true;
  game.ComeHome();
  game.WinLevel();
  game.ComeHome();
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.MoveCalendar(RACE_TIME);
  game.Step(3);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
  EXPECT_TRUE(TheRush().IsInRace());
}

TEST(RainbowRush, CountsTheWinAtOnceAndTheFinaleWithTheVictory) {
  PlayedGame game(WithRush());
  JoinRace(game);
  game.OpenLevel();
  std::uint32_t at_the_win = 0;
  M3Sim& board = *UIM3::active->m3;
  const auto rainbow = [&board] {
    board.OnRainbowActivation({3, 3}, 100, EnumRainbowActivationType::SimpleRainbowDestruction, 0);
  };
  board.OnEvent.Add([&](M3Event event) {
    if (event != M3Event::Win) return;
    at_the_win = TheRush().GetScore();
    rainbow();
    board.AddTask(Script::Seq(MakeNode<SysScript::WaitForTicks>(500),  // a tap skips the celebration before
                              MakeNode<SysScript::DelegateExecOnce>(rainbow)));
  });
  game.WinOnBoard();
  EXPECT_GT(at_the_win, 0u);
  EXPECT_GE(TheRush().GetScore(), at_the_win + 200 * TheRush().config().score_for_rainbow_target);
  EXPECT_EQ(TheRush().GetScore(), TheRush().last_score());
}

TEST(RainbowRush, OffersTheNextRaceAfterAPauseUntilNoneFits) {
  PlayedGame game(WithRush());
  G::self->conf->Get<ConfRainbowRush>("@rainbow_rush").tutorial = 4711;  // an update has removed it
  JoinRace(game);
  RainbowRush& rush = TheRush();
  EXPECT_FALSE(rush.IsFirstRace());
  EXPECT_EQ(rush.RainbowRushSecondsLeft(), RACE_TIME - rush.GetTimeAfterStart());
  Pass(game, RACE_TIME);
  rush.Finish();
  EXPECT_TRUE(rush.IsActive());
  rush.Close();
  EXPECT_TRUE(rush.IsRaceCooldown());
  EXPECT_EQ(rush.RainbowRushSecondsLeft(), PAUSE);
  EXPECT_EQ(rush.data.win_amount, 0u);  // nobody wins without points
  Pass(game, PAUSE);
  EXPECT_FALSE(rush.IsRaceCooldown());
  EXPECT_TRUE(rush.IsActive());

  RushRace race;
  race.race_id = 9;
  rush.Start(race);
  Pass(game, 2 * game.DAY - 3 * RACE_TIME);
  rush.Finish();
  rush.Close();
  EXPECT_TRUE(rush.IsClosed());
  G::self->conf->Get<ConfRainbowRush>("@rainbow_rush").duration = 3 * game.DAY;
  EXPECT_FALSE(rush.IsActive());
}

TEST(RainbowRush, TellsAfterARaceWhenTheNextBegins) {
  PlayedGame game(WithRush());
  JoinRace(game);
  game.Restart(game.DAY / 2);
  game.Await<UIRainbowRush>();
  game.Press("green_btn");
  game.Await<UIRainbowRushWelcome>();
  EXPECT_EQ(game.Text("bottom_message_container/text_enter"), "Следующий раунд конкурса начнется после перерыва.");
  Pass(game, PAUSE);
  game.Step(1);
  EXPECT_EQ(game.Text("green_btn/image/text"), "Начать");
}

TEST(RainbowRush, FollowsAClockThatIsSetBack) {
  GameState state = WithRush();
  state.date = 10 * PlayedGame::DAY;
  PlayedGame game(state);
  EXPECT_TRUE(UIRainbowRushHelper::HasEndlessLives(TheRush().GetWelcomeReward()));  // as the invitation promises
  JoinRace(game);
  game.Restart(-3 * game.DAY);
  EXPECT_TRUE(game.StepUntil([] { return TheRush().RainbowRushSecondsLeft() <= RACE_TIME; }, 20));
  TheRush().Finish();
  TheRush().Close();
  game.Restart(-3 * game.DAY);
  EXPECT_TRUE(game.StepUntil([] { return TheRush().RainbowRushSecondsLeft() <= PAUSE; }, 20));
}

struct Newcomer {
  const char* about;
  void (*begin)(PlayedGame&);
};

TEST(RainbowRush, GoesOnThoughAnotherContestBegins) {
  const Newcomer newcomers[] = {
      {"a rush that is listed before it",
       [](PlayedGame& game) {
         auto& rushes = game.gateway.Get<RainbowRushService>().rushes;
         game.gateway.Get<RainbowRushService>().Begin(std::uint32_t(3 * game.DAY));
         std::swap(rushes.front(), rushes.back());
         game.Restart();
       }},
      {"a tournament of rainbows",
       [](PlayedGame& game) { game.gateway.Get<TournamentsService>().Announce(EnumTmntType::RainbowRush); }},
  };
  for (const Newcomer& one : newcomers) {
    SCOPED_TRACE(one.about);
    GameState state = WithRush();
    state.level = 40;
    PlayedGame game(state);
    game.ComeHome();
    G::self->rainbow_rush_hub->JoinRace(TheRush()).Forget();
    ASSERT_TRUE(game.StepUntil([] { return TheRush().IsInRace(); }, 5));
    one.begin(game);
    game.Step(45);
    const RainbowRush* const rush = G::self->rainbow_rush_hub->FindAllowed();
    EXPECT_TRUE(rush && rush->IsInRace());
  }
}

TEST(RainbowRush, InvitesNobodyWhenItIsOver) {
  PlayedGame game(WithRush());
  game.Await<UIRainbowRushWelcome>();
  Pass(game, 2 * game.DAY);
  EXPECT_EQ(game.Text("green_btn/image/text"), "Закрыть");
  game.Set(Platform::reachability, [] { return Platform::Reachability::NotReachable; });
  game.Press("green_btn");
  game.Step(1);
  EXPECT_FALSE(UI::Exists<UIRainbowRushWelcome>());
}

// The window before a level knows of a race that begins in the invitation, which the player has kept open that long.
TEST(RainbowRush, ShowsTheRaceThatBeganOverALevelsStartWindow) {
  PlayedGame game(WithRush());
  JoinRace(game);
  Pass(game, RACE_TIME);
  TheRush().Finish();
  TheRush().Close();
  game.ComeHome();
  game.Press("play_btn");
  game.Press("card_rainbow_rush_start/card_anim/card/start_btn");
  game.Await<UIRainbowRushWelcome>();
  Pass(game, PAUSE);
  game.Press("green_btn");
  game.Await<UIRainbowRush>();
  game.Press("close_btn");
  game.Step(1);
  EXPECT_TRUE(game.IsShown("card_rainbow_rush_top"));
  EXPECT_FALSE(game.IsShown("card_rainbow_rush_start"));
}

TEST(RainbowRush, OffersNoRaceThatWasPaidOverALevelsStartWindow) {
  PlayedGame game(WithRush());
  JoinRace(game);
  game.WinLevel();
  game.ComeHome();
  game.Press("play_btn");
  Pass(game, RACE_TIME);
  game.Press("card_rainbow_rush_top/card_anim/card");
  game.Await<UIRainbowRush>();
  game.gateway.Next<RPC_RUSH_LEAVE_RACE>(Mishap::Late(2));
  game.Press("green_btn");
  game.Step(4);
  EXPECT_EQ(TheRush().data.win_amount, 1u);
  EXPECT_FALSE(game.IsShown("card_rainbow_rush_top"));
}

TEST(RainbowRush, ShowsOthersAsTheyWereAfterAsLong) {
  PlayedGame game(WithRush());
  game.gateway.Get<RainbowRushService>().opponents = {{"Clara", EnumPlayerAvatar::CharacterMother, 600, 10},
                                                      {"Peter", EnumPlayerAvatar::CharacterJoe, 1000, 30}};
  JoinRace(game);
  RainbowRush& rush = TheRush();
  const auto order = [&rush] {
    rush.UpdateRating();
    std::vector<std::string> names;
    for (const RainbowRushRatingItem& item : rush.rating) names.push_back(item.name);
    return names;
  };
  using Names = std::vector<std::string>;
  Pass(game, 700);
  EXPECT_EQ(order().front(), "Clara");
  Pass(game, 400);
  EXPECT_EQ(order(), (Names{"Peter", "Clara", ""}));
  EXPECT_EQ(rush.my_place, 3u);
  EXPECT_EQ(rush.GetTinyRating()[1].place, 3);

  game.Restart();
  game.ComeHome();
  EXPECT_TRUE(game.StepUntil([] { return TheRush().my_place == 3; }, 20));  // the icon shows it
}

TEST(RainbowRush, KnowsAtHomeWhoHasOvertakenThePlayer) {
  PlayedGame game(WithRush());
  game.gateway.Get<RainbowRushService>().opponents = {{"Clara", EnumPlayerAvatar::CharacterMother, 1200, 5000}};
  JoinRace(game);
  game.WinLevel();
  game.ComeHome();
  EXPECT_EQ(TheRush().my_place, 1u);
  Pass(game, 1200);
  EXPECT_TRUE(game.StepUntil([] { return TheRush().my_place == 2; }, 25));
}

// The table is not empty until the next answer, nor after the servers have closed the race: nobody wins against nobody.
TEST(RainbowRush, KnowsItsRacersFromTheStartOn) {
  PlayedGame game(WithRush());
  G::self->rainbow_rush_hub->JoinRace(TheRush()).Forget();
  game.StepUntil([] { return TheRush().WasStarted(); }, 5);
  game.gateway.is_away = true;
  Pass(game, 3500);
  TheRush().UpdateRating();
  EXPECT_EQ(TheRush().my_place, 2u);

  game.gateway.is_away = false;
  game.gateway.Get<RainbowRushService>().Forget();
  auto synced = G::self->rainbow_rush_hub->Sync(true);
  ASSERT_TRUE(game.StepUntil([&] { return synced.IsDone(); }, 5));
  TheRush().UpdateRating();
  EXPECT_EQ(TheRush().my_place, 2u);
}

// Servers number both from 1. Icons that took each other's last place for their own would never come to rest.
TEST(RainbowRush, KeepsItsPlaceApartFromATournamentOfTheSameNumber) {
  GameState state = WithRush();
  state.level = 40;
  state.before_start = [begin = state.before_start](PlayedGame& game) {
    begin(game);
    PlayedTmnt::Announce(game, EnumTmntType::Individual);
  };
  PlayedGame game(state);
  game.ComeHome();
  G::self->rainbow_rush_hub->JoinRace(TheRush()).Forget();
  game.StepUntil([] { return TheRush().WasStarted(); }, 5);
  const auto find = [] { return G::self->tmnt_hub->FindAvailable(EnumTmntType::Individual); };
  ASSERT_TRUE(game.StepUntil([&] { return find() != nullptr; }, 20));
  ITmnt& rout = *find();
  ASSERT_EQ(rout.Info().id, TheRush().info.id);
  for (auto& [player, score] : game.gateway.Get<TournamentsService>().tournaments.at(1).scores) score = 100;
  PlayedTmnt::Count(rout, 1, std::uint32_t(EnumTmntMedal::Golden));
  PlayedTmnt::Sync(game);
  game.ComeHome();
  game.Step(10);
  EXPECT_NE(TheRush().my_place, std::uint32_t(G::self->tmnt_hub->FindRatingPlaceIdx(rout) + 1));
  EXPECT_FALSE(UI::Find<UIIdleHudExt>()->IsPlayingActivities());
}

}  // namespace
}  // namespace game
