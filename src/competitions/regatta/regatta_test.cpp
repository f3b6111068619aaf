#include <gmock/gmock.h>

#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/regatta/regatta_helper.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/round_notification.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_start_round.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "records/progression/conditional_rewards.h"
#include "save/configs.h"
#include "services/notifications/notifications_utility.h"
#include "testing/game/played_game.h"
#include "testing/gateway/regatta_service.h"
#include "ui/dialogs/ui_tutorial_bubble.h"

namespace game {
namespace {

using testing::ElementsAre;
constexpr std::uint32_t TWO_DAYS = 2 * 86'400;

Regatta& TheRegatta() {
  return *G::self->regatta_hub->FindAvailable(1);
}
const DataRegatta& Player() {
  return TheRegatta().Data();
}

struct RegattaGame : PlayedGame {
  RegattaGame()
      : PlayedGame({.level = 24, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                      game.gateway.Get<RegattaService>().Hold(TWO_DAYS);
                    }}) {}

  RegattaService& servers() { return gateway.Get<RegattaService>(); }
  std::int64_t Rockets() const { return inventory().GetTotalAmount(Configs::ID("@m3/boosters/rocket")); }

  void JoinRound() {
    Await<UIRegattaStartRound>();
    Press("green_btn");
    Await<UIRegatta>();
    ComeHome();
  }
  // The race may have come by itself, and ended on the way home.
  void EndRound() {
    ComeHome();
    if (!TheRegatta().IsJoinedRound()) return;
    Press("royal_regatta_btn");
    Await<UIRegatta>();
    Step(8);
    Press("play_btn");
  }
};

TEST(Regatta, CountsLevelsWonInARow) {
  RegattaGame game;
  game.JoinRound();
  game.WinLevel();
  game.LoseLevel();
  EXPECT_EQ(Player().last_score, 0u);
  game.WinLevel();
  game.OpenLevel();
  game.MakeMove();
  game.Step(1);
  game.Restart();  // what is left in the middle is lost
  game.ComeHome();
  EXPECT_EQ(Player().last_score, 0u);
  game.WinLevel();
  game.gateway.is_away = true;
  game.WinLevel();
  game.gateway.is_away = false;
  game.Step(25);
  std::vector<std::uint32_t> sent;
  for (const RegattaScoreRecord& record : game.servers().my_scores) sent.push_back(record.score);
  EXPECT_THAT(sent, ElementsAre(0, 1, 0, 1, 0, 1, 2));
}

TEST(Regatta, CountsNoLevelInWhichItEnds) {
  RegattaGame game;
  game.JoinRound();
  game.WinLevel();
  game.OpenLevel();
  game.MakeMove();
  game.Step(1);
  game.MoveCalendar(TWO_DAYS);
  game.Set(UIRegattaHelper::hold_check_fullscreen_dialog, true);
  game.WinOpenLevel();
  game.Restart();
  EXPECT_EQ(Player().last_score, 1u);
}

TEST(Regatta, RemembersTheOthersWhileTheServersDoNot) {
  RegattaGame game;
  game.servers().opponents[0].scores = {{0, 2}};
  game.JoinRound();
  game.Step(25);
  game.gateway.Next<RPC_REGATTA_SYNC_SCORES>(Mishap::LostRequest());
  game.Step(25);
  EXPECT_EQ(TheRegatta().my_place, 2);
  game.servers().group.reset();
  game.Step(25);
  EXPECT_EQ(TheRegatta().my_place, 2);
}

TEST(Regatta, ShowsTheWinnerOfMoreBoatsThanThereAreLanes) {
  RegattaGame game;
  game.servers().opponents.resize(7);
  game.servers().opponents[6] = {"Victor", {{60, 3}}};
  game.JoinRound();
  game.MoveCalendar(game.HOUR);
  game.Step(25);
  game.ComeHome();
  game.Press("royal_regatta_btn");
  SceneObject& window = game.Await<UIRegatta>().Owner();
  game.Step(8);
  std::vector<std::string> names;
  for (const auto* lane : GetComponentsRecursive<UIRegattaPlayerWidget>(window)) names.push_back(lane->item.name);
  EXPECT_THAT(names, testing::Contains("Victor"));
}

// Each ending begins with two levels won, and ends at home.
struct Ending {
  const char* name;
  void (*play)(RegattaGame&);
  std::uint32_t stage;
  int rockets;  // of the first stage's reward
};

const Ending ENDINGS[] = {
    {"a third win", [](RegattaGame& game) { game.WinLevel(); }, 2, 2},
    {"a third win without the servers",
     [](RegattaGame& game) {
       game.gateway.is_away = true;
       game.WinLevel();
       game.ComeHome();
       game.gateway.is_away = false;
     },
     2, 2},
    {"a kill before the reward",
     [](RegattaGame& game) {
       game.OpenLevel();
       game.WinOnBoard();
       game.Press("continue_btn");
       game.Await<UIRegatta>();
       G::self->SaveStateLocal();
       game.Kill();
     },
     2, 2},
    {"a kill before the reward, and a release that lets in nobody of this level",
     [](RegattaGame& game) {
       game.OpenLevel();
       game.WinOnBoard();
       game.Press("continue_btn");
       game.Await<UIRegatta>();
       G::self->SaveStateLocal();
       game.update = [](Configs& configs) { configs.Get<ConfRoyalRegatta>("@royal_regatta").min_player_level = 90; };
       game.Kill();
     },
     2, 2},
    {"a kill after the round was left",
     [](RegattaGame& game) {
       game.OpenLevel();
       game.WinOnBoard();
       game.Press("continue_btn");
       game.Await<UIRegatta>();
       DataRegatta left = Player();
       left.status = EnumRegattaRoundStatus::Finished;
       G::self->regatta_hub->ChangePersonal(left);
       G::self->SaveStateLocal();
       game.servers().group.reset();
       game.Kill();
     },
     2, 2},
    {"a later regatta",
     [](RegattaGame& game) {
       game.gateway.is_away = true;
       game.WinLevel();
       game.gateway.is_away = false;
       game.MoveCalendar(TWO_DAYS);
       game.servers().Hold(TWO_DAYS);
       game.Step(25);
     },
     2, 2},
    {"a third win while the servers leave it out of an answer",
     [](RegattaGame& game) {
       const auto known = std::exchange(game.servers().regattas, {});
       G::self->regatta_hub->Sync(false).Forget();
       game.Step(1);
       game.WinLevel();
       game.servers().regattas = known;
       game.Step(25);
     },
     2, 2},
    {"a lost answer",
     [](RegattaGame& game) {
       game.gateway.Next<RPC_REGATTA_LEAVE_ROUND>(Mishap::LostReply());
       game.WinLevel();
     },
     2, 2},
    {"an end during the level",
     [](RegattaGame& game) {
       game.OpenLevel();
       game.MoveCalendar(TWO_DAYS);
       game.WinOpenLevel();
     },
     1, 0},
    {"somebody faster, of whom the servers tell when the player has won",
     [](RegattaGame& game) {
       game.OpenLevel();
       game.WinOnBoard();
       game.Press("continue_btn");
       game.Await<UIRegatta>();
       game.Step(8);
       game.servers().opponents[0].scores = {{1, 3}};
       G::self->regatta_hub->Sync(false).Forget();
       game.Step(3);
     },
     2, 2},
    {"somebody faster",
     [](RegattaGame& game) {
       game.servers().opponents[0].scores = {{1, 3}};
       game.WinLevel();
     },
     1, 0},
};

TEST(Regatta, EndsOnceWhateverComesBetween) {
  for (const Ending& ending : ENDINGS) {
    SCOPED_TRACE(ending.name);
    RegattaGame game;
    game.JoinRound();
    for (int i = 0; i < 2; ++i) game.WinLevel();
    const std::int64_t before = game.Rockets();
    ending.play(game);
    game.EndRound();
    game.ComeHome();
    EXPECT_EQ(TheRegatta().GetCurrentStage().id, ending.stage);
    EXPECT_EQ(game.Rockets() - before, ending.rockets);
    EXPECT_TRUE(TheRegatta().IsRewardClaimed());
    EXPECT_FALSE(game.servers().group);
    game.Kill();
    game.ComeHome();
    EXPECT_EQ(game.Rockets() - before, ending.rockets);
  }
}

TEST(Regatta, PaysARoundThatTheServersHaveForgotten) {
  RegattaGame game;
  game.JoinRound();
  for (int i = 0; i < 2; ++i) game.WinLevel();
  const std::int64_t before = game.Rockets();
  game.OpenLevel();
  game.WinOnBoard();
  game.Step(2);
  game.servers().regattas.clear();
  game.servers().group.reset();
  game.Kill(TWO_DAYS);
  game.EndRound();
  game.ComeHome();
  EXPECT_EQ(game.Rockets() - before, 2);
  game.Step(25);
  EXPECT_TRUE(G::self->regatta_hub->available.empty());
}

TEST(Regatta, LeadsFromStageToStageAndEndsAfterThreeFinals) {
  RegattaGame game;
  for (auto& stage : G::self->conf->Get<ConfRoyalRegatta>("@royal_regatta").stages) stage.required_score = 1;
  game.ComeHome();
  for (const std::uint32_t next_stage : {2, 3, 3, 3, 3}) {
    game.Press("royal_regatta_btn");
    game.JoinRound();
    game.WinLevel();
    game.EndRound();
    game.ComeHome();
    EXPECT_EQ(TheRegatta().GetCurrentStage().id, next_stage);
  }
  EXPECT_EQ(Player().stage_wins, 3u);
  game.Step(2);
  EXPECT_FALSE(game.IsShown("royal_regatta_btn"));
}

// The maker adds a stage, for which nothing was drawn yet, and has given the first no reward but the campaign's.
TEST(Regatta, SailsOnWithOtherStages) {
  RegattaGame game;
  const ItemAmount glove = IInventory::MakeItem(Configs::ID("@m3/boosters/glove"), 1);
  auto& stages = G::self->conf->Get<ConfRoyalRegatta>("@royal_regatta").stages;
  stages = {stages[0], stages[1]};
  stages[0].required_score = 1;
  stages[0].reward.clear();
  stages[1].id = 7;
  ConfConditionalRewardContestPlaceNode first;
  first.place_rewards.emplace_back().reward = {glove};
  auto& campaign = G::self->conf->Get<ConfConditionalRewards>("@rewards/campaign").activities_nodes.emplace_back();
  campaign.activity_type = EnumActivityType::Regatta;
  campaign.reward_nodes = {first};

  const std::int64_t gloves = game.inventory().GetTotalAmount(glove.proto_id);
  game.JoinRound();
  game.WinLevel();
  game.EndRound();
  game.ComeHome();
  EXPECT_EQ(game.inventory().GetTotalAmount(glove.proto_id), gloves + 1);
  EXPECT_TRUE(game.windows_seen.contains("UIConditionalReward"));

  game.Press("royal_regatta_btn");
  game.JoinRound();
  game.Press("royal_regatta_btn");
  game.Await<UIRegatta>();
  EXPECT_TRUE(game.IsShown("body/stage_03")) << "the last that was drawn";
}

TEST(Regatta, GoesOnWithTheNextStageWhenAReleaseHasRemovedOne) {
  RegattaGame game;
  game.JoinRound();
  game.update = [](Configs& configs) {
    auto& stages = configs.Get<ConfRoyalRegatta>("@royal_regatta").stages;
    stages.erase(stages.begin());
  };
  game.Restart();
  EXPECT_EQ(TheRegatta().GetCurrentStage().id, 2u);
}

TEST(Regatta, CallsBackForTheNextStage) {
  RegattaGame game;
  game.JoinRound();
  for (int i = 0; i < 3; ++i) game.WinLevel();
  game.ComeHome();
  const auto reminds = [](std::uint32_t stage) {
    const NotificationSchedulerRegattaRoundStart scheduler(NotificationsUtility::LocalTime, *G::self->regatta_hub, 60,
                                                           stage);
    return scheduler.SuggestNotificationTime({}) != DateTime();
  };
  EXPECT_FALSE(reminds(2));  // it has only just ended
  game.MoveCalendar(2 * game.HOUR);
  game.Step(1);
  EXPECT_TRUE(reminds(2));
  EXPECT_FALSE(reminds(3));
}

TEST(Regatta, IsJoinedBeforeALevel) {
  RegattaGame game;
  game.ComeHome();
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  game.Press("card_royal_regatta_start/card_anim/card/start_btn");
  game.Await<UIRegatta>();
  game.Step(8);
  game.Press("play_btn");  // back to the level
  game.Step(2);
  game.EnterLevel();
  game.WinOpenLevel();
  EXPECT_EQ(Player().last_score, 1u);
}

TEST(Regatta, LeadsFromLevelToLevelWithoutANetwork) {
  RegattaGame game;
  game.JoinRound();
  for (int i = 0; i < 2; ++i) game.WinLevel();
  game.Set(Platform::reachability, [] { return Platform::Reachability::NotReachable; });
  game.OpenLevel();
  game.WinOnBoard();
  game.Press("continue_btn");
  game.Await<UIRegatta>();
  game.Tap(game.ScreenPoint(game.Await<UITutorialBubble>().tap_to_continue_btn()));
  game.Press("play_btn");
  game.EnterLevel();
  game.Set(Platform::reachability, [] { return Platform::Reachability::ViaLocalNetwork; });
  game.WinOpenLevel();
  EXPECT_EQ(game.level(), 28);
}

TEST(Regatta, CanBeLostThoughTheClockWasAheadWhenTheRoundBegan) {
  RegattaGame game;
  game.servers().opponents[0].scores = {{60, 2}};
  game.JoinRound();
  game.MoveCalendar(-game.DAY);
  game.Step(25);
  game.MoveCalendar(60);
  game.Step(1);
  TheRegatta().UpdateRating();
  EXPECT_EQ(TheRegatta().my_place, 2);
}

TEST(Regatta, WaitsForTheEndOfTheLastOnesRound) {
  RegattaGame game;
  game.JoinRound();
  game.Set(UIRegattaHelper::hold_check_fullscreen_dialog, true);
  game.MoveCalendar(TWO_DAYS);
  game.servers().Hold(TWO_DAYS);
  game.Step(25);
  game.ComeHome();
  game.Press("play_btn");
  EXPECT_FALSE(game.Await<UIM3LevelDescription>().Part("card_left/card_royal_regatta_start")->IsActive());
}

TEST(Regatta, IsOfferedThoughOneThatIsOverIsListedAfterIt) {
  RegattaGame game;
  game.servers().Hold(0);
  game.Step(25);
  game.ComeHome();
  EXPECT_TRUE(game.IsShown("royal_regatta_btn"));
}

TEST(Regatta, HasNoUseForARatingThatComesAsTheWindowGoes) {
  RegattaGame game;
  game.JoinRound();
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  UI::Close<UIM3LevelDescription>({.immediately = true});
  EXPECT_NO_THROW(TheRegatta().OnRatingUpdated(TheRegatta().rating, true));
}

TEST(Regatta, DoesNotSailForeverToAScoreThatCanNotBe) {
  RegattaGame game;
  game.JoinRound();
  game.servers().opponents.at(0).scores = {{0, 4'000'000'000}};
  game.Press("royal_regatta_btn");
  game.Await<UIRegatta>();
  game.Step(15);
  EXPECT_TRUE(UI::input_enabled());
}

TEST(Regatta, LetsThePlayerGoOnWhenTheServersForgetIt) {
  RegattaGame game;
  game.JoinRound();
  for (int i = 0; i < 2; ++i) game.WinLevel();
  const std::int64_t before = game.Rockets();
  game.OpenLevel();
  game.servers().regattas.clear();
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_TRUE(G::self->regatta_hub->available.empty());
  EXPECT_EQ(game.Rockets() - before, 2);
}

TEST(Regatta, FindsTheGroupOfWhoWasInTheRoundAlready) {
  RegattaGame game;
  game.gateway.Next<RPC_REGATTA_JOIN_ROUND>(Mishap::LostReply());
  game.Await<UIRegattaStartRound>();
  game.Press("green_btn");
  game.Step(4);
  game.gateway.On<RPC_REGATTA_JOIN_ROUND>(
      [](RPC_REGATTA_JOIN_ROUND& call) { call.rsp.status = EnumRegattaJoinRoundStatus::AlreadyJoined; });
  game.Press("green_btn");
  game.Await<UIRegatta>();
  EXPECT_EQ(TheRegatta().rating.size(), 5u);
}

TEST(Regatta, RefusesWhoComesTooLate) {
  RegattaGame game;
  game.Await<UIRegattaStartRound>();
  game.servers().regattas[0].ftime = 0;  // it was called off, and the game does not know yet
  game.Press("green_btn");
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UIRegattaStartRound>());
  EXPECT_FALSE(UI::Exists<UIRegatta>());
  EXPECT_FALSE(TheRegatta().IsJoinedRound());
}

TEST(Regatta, WarnsNobodyWhoseRivalHasWonDuringTheLevel) {
  RegattaGame game;
  game.servers().opponents[0].scores = {{game.HOUR, 3}};
  game.JoinRound();
  game.WinLevel();
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  game.MoveCalendar(game.HOUR);
  UIM3::active->UserGiveUp();
  game.Await<UIM3Quit>();
  game.Press("btn2");
  game.Await<UIRegatta>();  // without another question
}

TEST(Regatta, EndsADrawnRoundBeforeTheNextRegatta) {
  RegattaGame game;
  game.JoinRound();
  game.MoveCalendar(TWO_DAYS);
  game.servers().Hold(TWO_DAYS);
  game.Await<UIRegatta>();
  game.ComeHome();
  EXPECT_EQ(G::self->regatta_hub->FindAllowed()->Info().id, 2u);
}

TEST(Regatta, CanBeClosedWhenTheServersForgetItUnderItsWindow) {
  RegattaGame game;
  game.JoinRound();
  game.Press("royal_regatta_btn");
  game.Await<UIRegatta>();
  game.Step(8);
  game.servers().regattas.clear();
  game.gateway.On<RPC_REGATTA_LEAVE_ROUND>([](RPC_REGATTA_LEAVE_ROUND&) { throw Gateway::Refusal(); });
  game.MoveCalendar(TWO_DAYS);
  game.Step(5);
  game.Press("play_btn");
  game.Step(2);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
}

}  // namespace
}  // namespace game
