// River rumbles from their welcome to the prize, and the rules between.
#include <gtest/gtest.h>

#include "battlepass/season_scenes.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/river_rumble/river_rumble_icon_controller.h"
#include "competitions/river_rumble/river_rumble_reminders.h"
#include "competitions/river_rumble/windows/ui_river_rumble_choose_opponent.h"
#include "competitions/river_rumble/windows/ui_river_rumble_main_screen.h"
#include "competitions/river_rumble/windows/ui_river_rumble_win.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "minievents/mesa_manager.h"
#include "minievents/serial/ui_mesa_serial.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "testing/gateway/river_rumble_service.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using enum EnumRiverRumbleStatus;

// The last step of this contest leaves three others beside the player, so four divide the prize
// and each gets 2500.
constexpr std::int64_t SHARE = 2500;  // of the prize, for four who finish

// The servers offer one contest of three steps with 9, 6 and 3 opponents, so two won levels lead
// from the first step to the last. It is listed for two days, while a player who has joined has
// one day to finish, and several tests rely on that difference.
GameState WithContest() {
  return {.level = 26, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
            auto& servers = game.gateway.Get<RiverRumbleService>();
            servers.opponents = {9, 6, 3};
            servers.Begin(2 * game.DAY);
          }};
}

// Joins by way of the windows a player would see and ends at home, with the contest's own screen
// closed again. It has to return void because ASSERT_TRUE leaves the function with a plain return;
// the calling test runs on after such a failure.
void JoinContest(PlayedGame& game) {
  game.ComeHome();
  game.Press("river_rumble_btn");
  ASSERT_TRUE(game.WaitFor("UIRiverRumbleWelcome"));
  game.Press("green_btn");
  game.Await<UIRiverRumbleChooseOpponent>();
  game.Press("green_btn");
  game.Await<UIRiverRumbleMainScreen>();
  game.Press("close_btn");
  game.ComeHome();
}

// Looks the contest up at each call, so it can still be used after the game was killed and started
// again. There must be a joined contest, or at(0) throws.
RiverRumble& Joined() {
  return *G::self->river_rumble_hub->joined.at(0);
}

// Another window has closed the screen that stands in the HUD's place.
TEST(RiverRumbleScreen, LeavesTheHouseItsHud) {
  PlayedGame game(WithContest());
  JoinContest(game);
  game.Press("river_rumble_btn");
  game.Await<UIRiverRumbleMainScreen>();
  // The screen is closed from outside instead of by its own button, and ComeHome then has to find
  // the way back to the house.
  UI::Close<UIRiverRumbleMainScreen>({.immediately = true});
  game.ComeHome();
}

// One way in which the level that completes the contest can be won. The function gets a game with
// one win already counted, and need not bring it home, since the test does that.
struct Course {
  const char* name;
  void (*win_last_level)(PlayedGame&);
};

// The position in this list becomes the name of the test case, so a new course belongs at the end
// if the names of the others are to stay.
const Course COURSES[] = {
    {"nothing happens", [](PlayedGame& game) { game.WinLevel(); }},
    {"the servers are away",
     [](PlayedGame& game) {
       // The servers stay away until the game is home again, so both the win and the return happen
       // without them.
       game.gateway.is_away = true;
       game.WinLevel();
       game.ComeHome();
       game.gateway.is_away = false;
     }},
    {"the game is killed before the payout",
     [](PlayedGame& game) {
       game.OpenLevel();
       game.WinOnBoard();
       // The board is won, but the game stops before the level is left, so the win has to be found
       // again at the next start.
       game.Kill();
     }},
    {"it comes back when the contest is long over",
     [](PlayedGame& game) {
       game.OpenLevel();
       game.WinOnBoard();
       // With an empty timetable and three days gone, neither the servers' list nor the time that
       // is left can speak for the contest; only what was saved can.
       game.gateway.Get<RiverRumbleService>().timetable.clear();
       game.Kill(3 * game.DAY);
     }},
    {"it ends during the level, and the servers no longer list it",
     [](PlayedGame& game) {
       game.OpenLevel();
       // Two days use up the day the player had and also the two days for which the contest was
       // listed.
       game.MoveCalendar(2 * game.DAY);
       auto& timetable = game.gateway.Get<RiverRumbleService>().timetable;
       // The exchange empties the timetable and keeps the old one aside, so the Sync below gets an
       // answer without this contest while the level is still open.
       const auto listed = std::exchange(timetable, {});
       G::self->river_rumble_hub->Sync().Forget();
       game.Step(2);
       timetable = listed;  // or else it goes as soon as it is paid
       game.WinOpenLevel();
     }},
    {"an answer leaves it out after the payout",
     [](PlayedGame& game) {
       game.WinLevel();
       game.ComeHome();
       auto& timetable = game.gateway.Get<RiverRumbleService>().timetable;
       const auto listed = std::exchange(timetable, {});
       // Nothing waits for the task itself; the two steps that follow give the answer time to
       // arrive before the list is put back.
       G::self->river_rumble_hub->Sync().Forget();
       game.Step(2);
       timetable = listed;
     }},
    {"its time runs out during the level",
     [](PlayedGame& game) {
       game.OpenLevel();
       // One day ends the player's own time, yet the servers still list the contest for another
       // day.
       game.MoveCalendar(game.DAY);
       game.WinOpenLevel();
     }},
};

class RiverRumbleCourse : public testing::TestWithParam<Course> {};

// Each course begins at one win of two. After it the prize must be there once, and a further start
// of the game must not add to it.
TEST_P(RiverRumbleCourse, PaysItsShareOnce) {
  PlayedGame game(WithContest());
  JoinContest(game);
  game.WinLevel();
  game.ComeHome();
  EXPECT_EQ(Joined().progress, 1u);
  GetParam().win_last_level(game);
  game.ComeHome();
  game.Step(5);
  game.ComeHome();
  EXPECT_TRUE(Joined().awarded) << GetParam().name;
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  // Whole division leaves room for coins earned by the levels themselves: 2600 coins give 1, while
  // a share paid twice gives at least 2.
  EXPECT_EQ(coins / SHARE, 1);
  game.Kill();
  game.ComeHome();
  game.Step(5);
  // No level is won after the kill, so here the sum has to be exactly the same.
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
}

// Names of GoogleTest cases may not hold spaces, so the index is used here and the readable name
// is printed when the check for the award fails.
INSTANTIATE_TEST_SUITE_P(Courses, RiverRumbleCourse, testing::ValuesIn(COURSES),
                         [](const auto& info) { return std::to_string(info.index); });

// A level that was begun with a move and then cut off counts as a defeat. The button then leads to
// the restart window, and the contest can be joined again only after the pause.
TEST(RiverRumble, LosesWithTheLevelAndCanBeJoinedAgainLater) {
  PlayedGame game(WithContest());
  JoinContest(game);
  game.OpenLevel();
  game.MakeMove();
  game.Step(2);
  game.Kill();  // what is left in the middle is lost
  game.ComeHome();
  EXPECT_EQ(Joined().status, LoseFinished);
  EXPECT_FALSE(G::self->river_rumble_hub->icon_controller->IsActiveMark());

  game.Press("river_rumble_btn");
  ASSERT_TRUE(game.WaitFor("UIRiverRumbleRestart"));
  // One second more than the 900 of the pause, so that joining is open again.
  game.MoveCalendar(901);
  JoinContest(game);
  EXPECT_EQ(Joined().status, Active);
  EXPECT_EQ(Joined().replay_count, 1u);
  EXPECT_EQ(Joined().offset_progress, 1);
}

// The defeat is stamped by a clock that runs twelve hours ahead. Once the clock is right again,
// the end of the pause must not stay twelve hours away, but lie within 900 seconds of the present.
TEST(RiverRumble, HasAShortPauseThoughTheClockWasAheadAtTheDefeat) {
  PlayedGame game(WithContest());
  JoinContest(game);
  game.MoveCalendar(12 * game.HOUR);
  game.LoseLevel();
  game.ComeHome();
  game.MoveCalendar(-12 * game.HOUR);
  game.Step(35);
  EXPECT_LE(Joined().CooldownEnd(), G::time_stamp() + 900);
}

TEST(RiverRumble, GoesOnAfterAClockThatWasSetBackButNotWhenItIsPutOff) {
  PlayedGame game(WithContest());
  JoinContest(game);
  game.WinLevel();
  game.ComeHome();
  // The first round sets the clock a day back and the second returns it to where it was, so the
  // contest is looked at under a wrong clock and again under the right one.
  for (const std::int64_t days : {-1, 1}) {
    game.MoveCalendar(days * game.DAY);
    game.Step(40);
    // This has to be an ASSERT, because Joined() below would throw on an empty list.
    ASSERT_EQ(G::self->river_rumble_hub->joined.size(), 1u);
    EXPECT_EQ(Joined().progress, 1u);
    EXPECT_GT(Joined().SecondsLeft(), game.DAY / 2);
  }
  // Now the servers themselves move the start a day ahead, and this, unlike the player's clock,
  // does remove the joined contest.
  game.gateway.Get<RiverRumbleService>().timetable.at(0).start_stamp += game.DAY;
  game.Step(40);
  EXPECT_TRUE(G::self->river_rumble_hub->joined.empty());
}

TEST(RiverRumble, WelcomesThePlayerByItselfOnceItIsKnown) {
  PlayedGame game(WithContest());
  game.ComeHome();
  // The first restart brings the welcome unasked, the second must not, so the second round waits
  // through its whole limit for a window that stays away.
  for (const bool comes : {true, false}) {
    game.Restart();
    EXPECT_EQ(game.WaitFor("UIRiverRumbleWelcome", 20), comes);
    game.ComeHome();
  }
}

TEST(RiverRumble, TellsOfTheLastContestBeforeItInvitesToTheNext) {
  PlayedGame game(WithContest());
  JoinContest(game);
  game.Quit();
  game.MoveCalendar(3 * game.DAY);
  // The old contest is over and a new one is listed before the game starts, so both windows have a
  // reason to open at once. The end has to come first, and the welcome only after its button was
  // pressed.
  game.gateway.Get<RiverRumbleService>().Begin(2 * game.DAY);
  game.Restart();
  ASSERT_TRUE(game.WaitFor("UIRiverRumbleEnd"));
  EXPECT_EQ(game.OpenWindows().find("UIRiverRumbleWelcome"), std::string::npos) << game.OpenWindows();
  game.Press("green_btn");
  EXPECT_TRUE(game.WaitFor("UIRiverRumbleWelcome", 20));
}

TEST(RiverRumble, IsNoLongerOfferedAfterItsEndThoughTheServersAreAway) {
  PlayedGame game(WithContest());
  game.ComeHome();
  game.Press("river_rumble_btn");
  ASSERT_TRUE(game.WaitFor("UIRiverRumbleWelcome"));
  // From here no answer can take the contest away; the game has to see the end by its own clock,
  // close the welcome and hide the button.
  game.gateway.is_away = true;
  game.MoveCalendar(2 * game.DAY);
  game.Step(5);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
  EXPECT_FALSE(game.IsShown("river_rumble_btn"));
}

TEST(RiverRumble, IsNotJoinedWhenTheGameBeginsAnew) {
  PlayedGame game(WithContest());
  game.ComeHome();
  game.Press("river_rumble_btn");
  ASSERT_TRUE(game.WaitFor("UIRiverRumbleWelcome"));
  // The restart takes down the open welcome window, and that must not be taken for consent: no
  // request to join may reach the servers.
  game.root().RestartGame();
  game.Step(3);
  EXPECT_TRUE(game.gateway.Received<RPC_RIVER_RUMBLE_JOIN>().empty());
}

// The level is started from the river's own screen. That screen must not be left open behind the
// level, and opens anew with the win counted.
TEST(RiverRumble, LeadsToItsLevelsFromTheRiver) {
  PlayedGame game(WithContest());
  JoinContest(game);
  game.Press("river_rumble_btn");
  game.Await<UIRiverRumbleMainScreen>();
  game.Press("play_btn");
  game.EnterLevel();
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_FALSE(UI::Exists<UIRiverRumbleMainScreen>()) << game.OpenWindows();
  game.Press("river_rumble_btn");
  game.Await<UIRiverRumbleMainScreen>();
  EXPECT_EQ(Joined().progress, 1u);
}

TEST(RiverRumble, CanBeJoinedBeforeALevelThatThenCounts) {
  GameState state = WithContest();
  // A player who doesn't know everything yet is still shown tutorials, which the check for the
  // bubble below depends on.
  state.knows_everything = false;
  PlayedGame game(state);
  game.ComeHome();
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  // The whole way to join runs through the card in the window before the level, and ends in the
  // level instead of at home.
  game.Press("card_river_rumble/card_anim/card/start_btn");
  ASSERT_TRUE(game.WaitFor("UIRiverRumbleWelcome"));
  game.Press("object_anim/green_btn");
  game.Await<UIRiverRumbleChooseOpponent>();
  game.Press("object_anim/green_btn");
  game.EnterLevel();
  game.WinOnBoard();
  game.TapAnything();
  game.Await<UIRiverRumbleMainProgress>();
  EXPECT_TRUE(UI::Exists<UITutorialBubble>()) << "the river is explained where it is first seen";
  game.ComeHome();
  EXPECT_EQ(Joined().progress, 1u);
}

// Who follows a level warns before it is given up, and forbids a second try.
TEST(RiverRumble, FollowsNoLevelThatDoesNotCount) {
  GameState state = WithContest();
  // This level is a bonus level, which the contest doesn't follow; winning it leads on to one that
  // it does.
  state.level = 31;
  PlayedGame game(state);
  JoinContest(game);
  const auto follows = [&game] {
    game.OpenLevel();
    return game.mode().current_game->FindLastAttachedRiverRumble() != nullptr;
  };
  EXPECT_FALSE(follows()) << "a bonus level";
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_TRUE(follows());
  // The contest is set to complete by hand, and attaching once more must then find nothing to
  // follow, as it is no longer undecided.
  Joined().progress = Joined().target_progress;
  game.mode().current_game->AttachToM3(nullptr);
  EXPECT_EQ(game.mode().current_game->FindLastAttachedRiverRumble(), nullptr) << "the river is crossed";
}

TEST(RiverRumble, RemindsWhoLeavesAfterADefeatOfTheNextRoundOnly) {
  using Reminder = NotificationSchedulerRiverRumble;
  PlayedGame game(WithContest());
  JoinContest(game);
  const RiverRumbleHub& hub = *G::self->river_rumble_hub;
  // A running contest has a stamp for its last hour and 0, which means never, for the next round.
  // The defeat below turns this round.
  EXPECT_GT(Reminder::BeforeFinish(hub), G::time_stamp());
  EXPECT_EQ(Reminder::AfterDefeat(hub), 0u);
  Joined().M3Lose();
  EXPECT_EQ(Reminder::BeforeFinish(hub), 0u);
  EXPECT_EQ(Reminder::AfterDefeat(hub), Joined().CooldownEnd());
}

// Works on a contest that is built by hand and never joined, so its rules can be asked one after
// the other without windows, levels or servers.
TEST(RiverRumble, AsksEveryStepOfItsRules) {
  PlayedGame game(WithContest());
  game.ComeHome();
  RiverRumbleHub& hub = *G::self->river_rumble_hub;
  RiverRumbleJoinInfo info;
  info.item = hub.timetable.at(0);
  // Five steps need four wins, since the player already stands on the first.
  info.steps.resize(5);
  info.steps.back().count_players = 3;
  RiverRumble rumble(hub, info, EnumRiverRumbleSequence::MainSequence);
  EXPECT_EQ(rumble.GetRewardShare(), SHARE);
  EXPECT_EQ(rumble.SecondsLeft(), game.DAY);

  // Two wins, a defeat and one more win leave the progress at 2: after a defeat nothing counts
  // until the contest is joined again.
  for (int i = 0; i < 2; ++i) rumble.M3Won();
  rumble.M3Lose();
  rumble.M3Won();  // too late
  EXPECT_EQ(rumble.progress, 2u);
  EXPECT_FALSE(rumble.CanRetryM3());
  EXPECT_GT(rumble.SecondsLeft(), 0u);
  rumble.ftime = G::time_stamp() + 900;  // no time for another round
  EXPECT_EQ(rumble.SecondsLeft(), 0u);

  rumble.ReJoint(info, EnumRiverRumbleSequence::MainSequence);
  EXPECT_EQ(rumble.offset_progress, 1);
  // Six wins are more than the four that are needed, and the progress stops at 4.
  for (int i = 0; i < 6; ++i) rumble.M3Won();
  EXPECT_EQ(rumble.progress, 4u);
  EXPECT_TRUE(rumble.IsRewardOwed());

  // Without steps there is nothing left to cross, so the contest is complete, but no prize may
  // come of it.
  info.steps.clear();
  rumble.ReJoint(info, EnumRiverRumbleSequence::MainSequence);
  EXPECT_TRUE(rumble.IsProgressComplete());
  EXPECT_FALSE(rumble.IsRewardOwed());
}

// The contest and the journey open from their own maps, and from cards in the window before a level.
TEST(RiverRumble, TakesTurnsWithTheJourneyByTrain) {
  GameState state = WithContest();
  state.has_mini_events = true;
  state.prepare = [](PlayedGame& game) {
    const MesaManager& events = *game.root().mesa_manager;
    // Finishes the events that come before the first MesaSerial, so that this one has its turn.
    // The loop has no other end, so the list must hold such an event.
    for (int i = 0; !dynamic_cast<MesaSerial*>(events.GetAt(i)); ++i) {
      events.GetAt(i)->state = EnumMesaState::FinishedComplete;
      events.GetAt(i)->finish_stamp = std::uint32_t(G::GetTimeStamp() - PlayedGame::HOUR);
    }
  };
  PlayedGame game(state);
  JoinContest(game);
  game.Press("river_rumble_btn");
  game.Await<UIRiverRumbleMainScreen>();
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  // The card leads from one contest's level window to the other's map. The screen that was open
  // before has to go, and the same is checked on the way back.
  game.Press("card_event_anchor/card_anim/card02");
  game.Await<UIMesaSerial>();
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UIRiverRumbleMainScreen>()) << game.OpenWindows();

  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  game.Press("card_river_rumble/card_anim/card");
  game.Await<UIRiverRumbleMainScreen>();
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UIMesaSerial>()) << game.OpenWindows();
  game.ComeHome();
}

TEST(RiverRumble, WithoutStagesLeadsHome) {
  PlayedGame game(WithContest());
  JoinContest(game);
  // Steps are emptied after joining, so the screen has nothing to draw and must give way to the
  // house.
  Joined().steps.clear();
  game.Press("river_rumble_btn");
  game.Step(3);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
}

TEST(RiverRumble, WithoutItsWarningLetsTheLevelBegin) {
  PlayedGame game(WithContest());
  JoinContest(game);
  // WarnBeforeLevel warns for this sequence alone, so without this line no warning would be tried.
  Joined().sequence = EnumRiverRumbleSequence::HighSociety;
  // The error has to be announced before the button is pressed, as the failed window reports it on
  // the way to the level.
  game.ExpectError("UIRiverRumbleWarning");
  G::self->conf->Get<ProtoRiverRumble>("@river_rumble/lilies").warning_ui.prefab = "kit/heading";
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
}

TEST(RiverRumble, AWarningThatIsClosedBeforeItShowsBeginsNoLevel) {
  PlayedGame game(WithContest());
  JoinContest(game);
  Joined().sequence = EnumRiverRumbleSequence::HighSociety;
  game.Press("play_btn");
  const WindowClass& warning = WindowClass::Named("UIRiverRumbleWarning");
  // Stops as soon as the warning is found at all, so that it can be closed before it has shown
  // itself. Neither of its answers was given, so no level may begin.
  ASSERT_TRUE(game.StepUntil([&] { return UI::FindActiveWindow(warning, UI::Any) != nullptr; }, 3));
  UI::Close(warning, {.immediately = true});
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UIM3LevelDescription>());
}

TEST(RiverRumble, ASceneOverItsScreenLeadsHome) {
  PlayedGame game(WithContest());
  JoinContest(game);
  game.Press("river_rumble_btn");
  game.Await<UIRiverRumbleMainScreen>();
  bool is_over = false;
  // The scene is laid over the open screen, and its callback opens the HUD itself; ComeHome can
  // succeed only when the screen leaves room for it.
  LoadBattlePassCutscene(Configs::ID("@cutscenes/seasons/post_roads/intro"), [&] {
    is_over = true;
    G::self->idle_mode->OpenIdleHud();
  });
  game.ComeHome();
  EXPECT_TRUE(is_over);
}

}  // namespace
}  // namespace game
