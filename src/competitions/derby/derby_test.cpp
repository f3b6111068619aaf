// Derbies from their welcome to the reward, and what the player is shown of the others.
#include <gtest/gtest.h>

#include "common/platform.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/derby/derby_schedule_local.h"
#include "competitions/derby/race_displaying_info.h"
#include "competitions/derby/windows/ui_race_intro_screen.h"
#include "competitions/derby/windows/ui_race_main_screen.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "progression/inventory/limits.h"
#include "records/json.h"
#include "records/save/state.h"
#include "save/game_data.h"
#include "testing/game/played_game.h"
#include "testing/gateway/derby_service.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_tutorial_bubble.h"

namespace game {
namespace {

constexpr std::uint32_t TARGET = 2, FIRST_PRIZE = 1000;

// The derby is begun before the game starts, so it is there to be found from the first moment. The
// first opponent needs 20 hours for a level, thus 40 for the two of TARGET, and cannot be through
// within a derby of one day.
GameState WithDerby() {
  return {.level = 26, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
            auto& servers = game.gateway.Get<DerbyService>();
            servers.opponents.front().seconds_per_level = 20 * game.HOUR;
            for (std::size_t i = 1; i < servers.opponents.size(); ++i) servers.opponents[i].seconds_per_level = 0;
            servers.Begin(game.DAY, TARGET);
          }};
}

// JoinRace needs a player who has not been welcomed yet, since it waits for the intro to come up.
// The guide lies over the main window and must be closed before the panel. The player is left at
// home, in a race with 0 points.
void JoinRace(PlayedGame& game) {
  game.Await<UIRaceIntroScreenWinter22>();
  game.Press("start_btn");
  game.Await<UIRaceMainScreenWinter22>();
  game.Press("continue_btn");  // of the guide
  game.Press("panel/close_btn");
  game.ComeHome();
}

// The answer is whether the way home was interrupted by the race window. After true that window is
// open and can be pressed; after false the player is at home.
bool RaceOpensByItself(PlayedGame& game) {
  return !game.ComeHomeUnless([] { return UI::Exists<UIRaceMainScreenWinter22>(); });
}

struct Course {
  const char* name;
  void (*win_last_level)(PlayedGame&);
  std::uint32_t known_score;  // by the servers, in the end
};

const Course COURSES[] = {
    {"nothing happens", [](PlayedGame& game) { game.WinLevel(); }, 2},
    {"the servers are away",
     [](PlayedGame& game) {
       // The win has to be counted by the game alone, through the level's end and the way home.
       // The 60 seconds after the servers are back leave time to report it, hence 2 in the end.
       game.gateway.is_away = true;
       game.WinLevel();
       game.ComeHome();
       game.gateway.is_away = false;
       game.Step(60);
     },
     2},
    {"an answer names nobody in the race",
     [](PlayedGame& game) {
       // This handler answers instead of the service, whose own score therefore stays at 1. The
       // summary has no table: Race::Update must then keep the last one, or the winner's place
       // could not be found.
       game.gateway.On<RPC_RACE_UPDATE>([](RPC_RACE_UPDATE& call) {
         call.rsp.race_summary.race_id = call.req.race_id;
         call.rsp.race_summary.status = call.req.score < TARGET ? EnumRaceStatus::Active : EnumRaceStatus::Finished;
       });
       game.WinLevel();
     },
     1},
    {"the game is killed before the payout",
     [](PlayedGame& game) {
       game.WinLevel();
       EXPECT_TRUE(RaceOpensByItself(game));
       game.Kill();
     },
     2},
    {"the derby ends during the level",
     [](PlayedGame& game) {
       // The level is begun in time and won a day later, when the derby is over. The servers still
       // know 1 point, yet the player's own count of 2 reaches the target and is paid.
       game.OpenLevel();
       game.MoveCalendar(game.DAY);
       game.WinOpenLevel();
     },
     1},
};

class DerbyCourse : public testing::TestWithParam<Course> {};

TEST_P(DerbyCourse, PaysTheWinnerOnce) {
  PlayedGame game(WithDerby());
  JoinRace(game);
  game.WinLevel();
  GetParam().win_last_level(game);
  ASSERT_TRUE(RaceOpensByItself(game)) << GetParam().name;
  game.Step(6);
  // Coins are read right before the claim, so that nothing the levels paid is taken for the prize.
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.Press("claim");
  game.Step(1);
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + FIRST_PRIZE);
  // Visit 0 checks the same session, visit 1 the one after a kill. The last restart is followed by
  // no visit, just by the comparison of the servers' score.
  for (int visit = 0; visit < 2; ++visit) {
    EXPECT_FALSE(RaceOpensByItself(game));
    EXPECT_EQ(game.Has(EnumStock::MONEY), coins + FIRST_PRIZE);
    visit == 0 ? game.Kill() : game.Restart(game.HOUR);
  }
  EXPECT_EQ(game.gateway.Get<DerbyService>().PlayerScore(), GetParam().known_score);
}

// Names of tests cannot hold spaces, which the courses' names have, so the index is used.
INSTANTIATE_TEST_SUITE_P(Courses, DerbyCourse, testing::ValuesIn(COURSES),
                         [](const auto& info) { return std::to_string(info.index); });

// A failed ASSERT ends just this function and not the test that called it, hence
// ASSERT_NO_FATAL_FAILURE around the calls.
void WinARace(PlayedGame& game) {
  JoinRace(game);
  game.WinLevel();
  game.WinLevel();
  ASSERT_TRUE(RaceOpensByItself(game));
  game.Step(6);
  game.Press("claim");
  game.ComeHome();
}

// The servers go on listing it.
TEST(Derby, PaysARaceOnceThoughTheNextDerbyHasBegun) {
  PlayedGame game(WithDerby());
  ASSERT_NO_FATAL_FAILURE(WinARace(game));
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.MoveCalendar(game.DAY);  // it is over
  // The new derby joins the list while the paid one is still in it, so the game has to know by
  // itself that the old race is settled.
  game.gateway.Get<DerbyService>().Begin(2 * game.DAY, TARGET);
  for (int visit = 0; visit < 3; ++visit) {
    game.Restart(game.HOUR);
    EXPECT_FALSE(RaceOpensByItself(game)) << visit;
  }
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
}

TEST(Derby, PaysARaceOnceThoughTheServersListItAgain) {
  PlayedGame game(WithDerby());
  ASSERT_NO_FATAL_FAILURE(WinARace(game));
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  auto& servers = game.gateway.Get<DerbyService>();
  // The list loses the paid derby for one session, in which the game might drop what it knows of
  // it. Then the old list returns in place of the new one, and the record of the payment must
  // still be there.
  const std::vector<DerbyInfo> paid = std::exchange(servers.derbies, {});
  servers.Begin(2 * game.DAY, TARGET);
  game.Restart(game.HOUR);
  game.ComeHome();
  servers.derbies = paid;
  for (int visit = 0; visit < 2; ++visit) {
    game.Restart(game.HOUR);
    EXPECT_FALSE(RaceOpensByItself(game)) << visit;
  }
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
}

struct Oblivion {
  const char* about;
  void (*forget)(PlayedGame&, std::vector<DerbyInfo>& derbies);
};

const Oblivion OBLIVIONS[] = {
    {"the derby is no longer listed", [](PlayedGame&, std::vector<DerbyInfo>& derbies) { derbies.clear(); }},
    {"the derby is listed without the race",
     [](PlayedGame&, std::vector<DerbyInfo>& derbies) { derbies.front().races.clear(); }},
    {"the next derby is listed before it",
     [](PlayedGame& game, std::vector<DerbyInfo>& derbies) {
       // Begin adds to the same list that derbies refers to. The swap brings the new derby to the
       // front, where a game that simply took the first one would find it.
       game.gateway.Get<DerbyService>().Begin(4 * game.DAY, TARGET);
       std::swap(derbies.front(), derbies.back());
     }},
};

TEST(Derby, PaysARaceThatTheServersHaveForgotten) {
  for (const Oblivion& one : OBLIVIONS) {
    SCOPED_TRACE(one.about);
    PlayedGame game(WithDerby());
    JoinRace(game);
    game.WinLevel();
    game.WinLevel();
    one.forget(game, game.gateway.Get<DerbyService>().derbies);
    game.Restart(2 * game.DAY);
    const std::int64_t coins = game.Has(EnumStock::MONEY);
    ASSERT_TRUE(RaceOpensByItself(game));
    game.Step(6);
    game.Press("claim");
    game.Step(1);
    EXPECT_EQ(game.Has(EnumStock::MONEY), coins + FIRST_PRIZE);
    EXPECT_FALSE(G::self->derby_hub->HasActive());
  }
}

TEST(Derby, GoesOnThoughTheServersListAnotherBeforeIt) {
  // Without a race the other derby is Incoming, and the running one must be told by its status.
  // With a race both are Active and the race decides, even though the player's level 26 is below
  // the 90 that the running derby now asks for.
  for (const bool has_race : {false, true}) {
    SCOPED_TRACE(has_race);
    PlayedGame game(WithDerby());
    if (has_race) JoinRace(game);
    auto& derbies = game.gateway.Get<DerbyService>().derbies;
    const std::uint32_t running = derbies.front().derby_id;
    if (has_race) derbies.front().min_player_level = 90;  // whoever races has come in before
    const auto status = has_race ? EnumDerbyStatus::Active : EnumDerbyStatus::Incoming;
    game.gateway.Get<DerbyService>().Begin(4 * game.DAY, TARGET).status = status;
    std::swap(derbies.front(), derbies.back());
    game.Restart(60);
    const Derby* const derby = G::self->derby_hub->FindActive();
    ASSERT_TRUE(derby);
    EXPECT_EQ(derby->Info.derby_id, running);
  }
}

TEST(Derby, IsOfferedWhateverTheClockOfTheDeviceSays) {
  GameState state = WithDerby();
  // The capture copies the old hook before the assignment replaces it. The servers' clock is set
  // back before the derby begins: one day counted from two days ago, which by the device's clock
  // ended yesterday.
  state.before_start = [begin = state.before_start](PlayedGame& game) {
    game.gateway.now = [] { return std::uint32_t(PlayedGame::now() - 2 * PlayedGame::DAY); };
    begin(game);
  };
  PlayedGame game(state);
  game.Await<UIRaceIntroScreenWinter22>();
}

TEST(Race, CountsALevelThatIsWonWhileOneAnswerLeavesItOut) {
  PlayedGame game(WithDerby());
  JoinRace(game);
  std::vector<DerbyInfo>& listed = game.gateway.Get<DerbyService>().derbies;
  const std::vector<DerbyInfo> known = std::exchange(listed, {});
  // This sync is answered with an empty list just before the level is won. The win must be kept
  // all the same and show as 1 point once the list is back and the 61 seconds have brought another
  // sync.
  G::self->derby_hub->SyncDerby().Forget();
  game.Step(1);
  game.WinLevel();
  listed = known;
  game.Step(61);
  ASSERT_TRUE(G::self->derby_hub->FindActiveRace());
  EXPECT_EQ(G::self->derby_hub->FindActiveRace()->GetCurrentScore(), 1u);
}

TEST(Race, IsNotSettledWithoutANetwork) {
  PlayedGame game(WithDerby());
  JoinRace(game);
  game.Set(Platform::reachability, [] { return Platform::Reachability::NotReachable; });
  for (std::uint32_t i = 0; i < TARGET; ++i) G::self->derby_hub->FindActive()->OnM3Finish();
  EXPECT_FALSE(RaceOpensByItself(game));
  game.Press("race_btn");
  game.Tap(game.ScreenPoint(game.Await<UITutorialBubble>().tap_to_continue_btn()));
  game.Step(5);
  game.Press("panel/close_btn");
  game.Step(1);
  // Looking at the table offline must not settle the race: it stays active though its 2 points
  // have been shown. That is why it can still open by itself once the network is back.
  EXPECT_TRUE(G::self->derby_hub->FindActiveRace());
  EXPECT_EQ(G::self->derby_hub->FindSavedScore(G::self->derby_hub->FindActiveRace()->Info.race_id, 7).shown_score,
            TARGET);
  game.Set(Platform::reachability, [] { return Platform::Reachability::ViaLocalNetwork; });
  EXPECT_TRUE(RaceOpensByItself(game));
}

TEST(Race, InvitesToNoLevelOnceItsTimeIsUp) {
  for (const bool is_away : {false, true}) {
    PlayedGame game(WithDerby());
    JoinRace(game);
    // The window opens 20 seconds before the end and the step of 25 goes 5 seconds past it, so the
    // button must vanish from an open window. The closing text differs by whether the servers can
    // be reached.
    game.MoveCalendar(G::self->derby_hub->FindActive()->SecondsLeft() - 20);
    game.Press("race_btn");
    game.Await<UIRaceMainScreenWinter22>();
    EXPECT_TRUE(game.IsShown("panel/play_btn"));
    game.gateway.is_away = is_away;
    game.Step(25);
    EXPECT_FALSE(game.IsShown("panel/play_btn"));
    EXPECT_EQ(game.Text("panel/description"),
              is_away ? "Конкурс завершен" : "Скачки завершены! Удачи в следующий раз!");
  }
}

TEST(Race, IsExplainedOnceAlsoWhenThePlayerAsksAtOnce) {
  PlayedGame game(WithDerby());
  game.Await<UIRaceIntroScreenWinter22>();
  game.Press("start_btn");
  // The guide is asked for before it has come up by itself. Closing it once must do for both, so 8
  // seconds later no second one may be open.
  game.Press("panel/info_btn", 30);
  game.Press("continue_btn");
  game.Step(8);
  EXPECT_FALSE(game.IsShown("continue_btn")) << game.OpenWindows();
}

TEST(RaceCards, LeadFromALevelIntoARaceAndBack) {
  PlayedGame game(WithDerby());
  game.Await<UIRaceIntroScreenWinter22>();
  G::self->derby_hub->UpdateParticipantScore({.race_id = 1, .participant_id = 1});  // not the player's first race
  game.Press("close_btn");
  game.ComeHome();
  game.Press("play_btn");
  auto& start = game.Await<UIM3LevelDescription>();
  // The first press fails while the servers are away. The card hides itself on a click, so the
  // second press needs it to be set up again after the failure.
  game.gateway.is_away = true;
  game.Press("card_race_start/card_anim/card/start_btn");
  game.Await<UIMaintenance>();
  game.gateway.is_away = false;
  game.Press("plate_anim/close_btn");
  game.Press("card_race_start/card_anim/card/start_btn");
  game.Await<UIRaceMainScreenWinter22>();
  game.Press("continue_btn");  // of the guide
  game.Press("panel/play_btn");
  game.Step(1);
  EXPECT_FALSE(start.Part("card_left/card_race_start")->IsActive());
  EXPECT_TRUE(start.Part("card_left/card_race_top")->IsActive());
  game.EnterLevel();
  game.WinOpenLevel();
  game.ComeHome();
  EXPECT_EQ(game.gateway.Get<DerbyService>().PlayerScore(), 1u);
}

TEST(RaceCards, LeadFromAPrizeIntoTheNextRace) {
  PlayedGame game(WithDerby());
  JoinRace(game);
  game.WinLevel();
  game.OpenLevel();
  game.WinOnBoard();
  game.Press("play_btn_anim");
  auto& start = game.Await<UIM3LevelDescription>();
  // The race has its 2 points, so this click leads to its end. After the window closes the race is
  // over for the player, and the same start window must offer the next one.
  game.Press("card_race_top/card_anim/card");
  game.Await<UIRaceMainScreenWinter22>();
  game.Press("panel/close_btn");
  game.Step(2);
  EXPECT_FALSE(start.Part("card_left/card_race_top")->IsActive());
  EXPECT_TRUE(start.Part("card_left/card_race_start")->IsActive());
}

TEST(Race, IsNearlyThroughOnlyInItsSecondHalf) {
  PlayedGame game(WithDerby());
  JoinRace(game);
  game.Restart();
  // With a target of 2, 0 points are short of the half and 1 point reaches it.
  const auto is_urged_on = [&] { return game.IsShown("assembly_results_deadline"); };
  EXPECT_FALSE(game.StepUntil(is_urged_on, 10));
  game.WinLevel();
  EXPECT_TRUE(game.StepUntil(is_urged_on, 10));
}

TEST(Race, IsHeardOfSoonThoughTheFirstAnswerWasLost) {
  PlayedGame game(WithDerby());
  game.Await<UIRaceIntroScreenWinter22>();
  game.gateway.Next<RPC_RACE_SYNC>(Mishap::LostReply());
  game.Press("start_btn");
  game.Step(25);
  EXPECT_TRUE(G::self->derby_hub->FindActiveRace());
}

TEST(Race, IsNotBegunInTheGameAfterARestart) {
  PlayedGame game(WithDerby());
  game.Await<UIRaceIntroScreenWinter22>();
  // The answer takes 3 seconds and the restart comes after 1, so it would arrive on the title
  // screen. The step of 15 goes well past it: whatever waited for the answer must not open a
  // window there.
  game.gateway.Next<RPC_RACE_JOIN>(Mishap::Late(3));
  game.Press("start_btn");
  game.Step(1);
  game.root().RestartGame();
  game.Step(15);
  EXPECT_EQ(game.game_mode(), GameMode::TitleScreen);
  EXPECT_FALSE(UI::Exists<UIMaintenance>() || UI::Exists<UIRaceMainScreenWinter22>()) << game.OpenWindows();
}

TEST(LocalDerbySchedule, HoldsARaceWithoutServers) {
  PlayedGame game({.level = 26, .knows_everything = true});
  game.ComeHome();
  DerbyInfo derby;
  derby.derby_id = 1;
  derby.status = EnumDerbyStatus::Active;
  derby.ftime = G::GetTimeStamp() + 3600;
  derby.target_score = 1;
  Preferences::Get().SetString(LocalDerbySchedule::CURRENT_DERBY_KEY, ToJson({DerbyInfo::TABLE, &derby}));
  DerbyHub hub(
      G::GetTimeStamp, *G::self->limits, nullptr, [] { return G::self->game_data->PLAYER_ID(); }, nullptr,
      EnumDerbyScheduleMode::local);
  // The task is stepped for up to a second, and its result is taken only after IsDone has held.
  const auto run = [&](Task<bool> task) { return game.StepUntil([&] { return task.IsDone(); }, 1) && task.Take(); };
  ASSERT_TRUE(run(hub.Sync()));
  EXPECT_FALSE(hub.FindActiveRace());
  ASSERT_TRUE(run(hub.Join(*hub.FindActive())) && run(hub.SyncDerby()));
  hub.FindActive()->OnM3Finish();
  game.Step(1);
  ASSERT_TRUE(hub.FindActiveRace());
  EXPECT_TRUE(hub.FindActiveRace()->IsFinish());
  EXPECT_EQ(hub.FindActiveRace()->GetParticipantPlace(hub.player_id()), 1u);
}

// The table

constexpr std::uint32_t ME = 7, NOW = 10'000, DEVICE_NOW = 2'800;  // its clock is two hours behind the servers'

// NoServers fails each call, so a TestHub knows just what Know or Load has given it.
struct NoServers final : ISimpleServerAPI {
  engine::Task<bool> Call(IRpc&) override { co_return false; }
  engine::Event<IRpc&>& OnError() override { return error; }
  engine::Event<IRpc&> error;
};

struct TestHub {
  void Know(RaceInfo race, std::uint32_t seconds_left = 3600);

  // The order matters: members are made as they are declared, and hub is given limits.
  Limits limits;
  DerbyHub hub{[] { return DEVICE_NOW; }, limits, std::make_unique<NoServers>(), [] { return ME; }, nullptr};
};

struct Row {
  std::uint32_t id, score, last_update, jtime;
};

RaceInfo MakeRace(const std::vector<Row>& rows, EnumRaceStatus status = EnumRaceStatus::Active,
                  std::uint32_t prizes = 3) {
  RaceInfo race;
  race.race_id = 3;
  race.derby_id = 1;
  race.status = status;
  race.target_score = 10;
  race.score_emul_time_step = 30;
  race.score_emul_time_total = 600;
  for (std::uint32_t place = 1; place <= prizes; ++place) race.rewards.emplace_back().place = place;
  for (const Row& row : rows) {
    RaceTop& entry = race.top.emplace_back();
    entry.player_id = row.id;
    entry.score = row.score;
    entry.last_update = row.last_update;
    entry.jtime = row.jtime;
  }
  return race;
}

// The hub is fed as if from stored data. The two stamps hold the clocks' difference, 10000 - 2800
// = 7200 seconds, against which ftime has to be read. With seconds_left 0 the derby is just over.
void TestHub::Know(RaceInfo race, std::uint32_t seconds_left) {
  DerbyHubLocalData data;
  data.last_server_sync_stamp = NOW;
  data.last_local_sync_stamp = DEVICE_NOW;
  DerbyInfo& derby = data.available.emplace_back();
  derby.derby_id = race.derby_id;
  derby.status = EnumDerbyStatus::Active;
  derby.ftime = NOW + seconds_left;
  derby.races.push_back(std::move(race));
  hub.OnLoad(data);
}

TEST(RaceDisplayingInfo, LetsOpponentsAdvanceSinceThePlayerHasJoined) {
  using enum EnumRaceDisplayingStatus;
  // In the first case 125 / 30 gives 4 points: the opponent with 7 shows 4, the one with 3 shows
  // 3. In the fourth, 90 seconds give 3 points to three opponents with 9, level with the player.
  // The one who joined at 200 leads, id 4 precedes id 2 as both joined at 300, and the player, who
  // joined last, is fourth.
  const struct {
    const char* about;
    std::vector<Row> top;
    std::vector<std::uint32_t> shown, places;  // the player first
    // Reaching the target wins if the place is paid: a second place is won with three prizes and
    // loose with one. When three others are through, the fourth is loose with three prizes but
    // still running with five.
    EnumRaceDisplayingStatus status;
    EnumRaceStatus race = EnumRaceStatus::Active;
    std::uint32_t prizes = 3;
  } cases[] = {
      {"a point in 30 seconds, but no more than they have",
       {{1, 7, 1, 100}, {2, 3, 2, 100}, {ME, 1, 3, NOW - 125}},
       {1, 4, 3},
       {3, 1, 2},
       running},
      {"all of it after 600 seconds", {{1, 7, 1, 100}, {ME, 8, 3, NOW - 601}}, {8, 7}, {1, 2}, running},
      {"who is through is seen at once", {{1, 10, 1, 100}, {ME, 0, 3, NOW - 5}}, {0, 10}, {2, 1}, running},
      {"of equals, first who joined first, then the newer player",
       {{ME, 3, 1, NOW - 90}, {1, 9, 50, 200}, {2, 9, 40, 300}, {4, 9, 30, 300}},
       {3, 3, 3, 3},
       {4, 1, 3, 2},
       running},
      {"later, who had the points first",
       {{ME, 9, 60, NOW - 700}, {1, 9, 50, 200}, {2, 9, 40, 300}},
       {9, 9, 9},
       {3, 2, 1},
       running},
      {"through at the second place",
       {{ME, 10, 60, NOW - 700}, {1, 10, 50, 9}, {2, 9, 1, 9}, {4, 9, 2, 9}},
       {10, 10, 9, 9},
       {2, 1, 3, 4},
       won},
      {"through at the second place, and only the first is paid",
       {{ME, 10, 60, NOW - 700}, {1, 10, 50, 9}},
       {10, 10},
       {2, 1},
       loose,
       EnumRaceStatus::Active,
       1},
      {"three others are through",
       {{ME, 9, 60, NOW - 700}, {1, 10, 5, 9}, {2, 10, 1, 9}, {4, 10, 2, 9}},
       {9, 10, 10, 10},
       {4, 3, 1, 2},
       loose},
      {"three others are through, and five places are paid",
       {{ME, 9, 60, NOW - 700}, {1, 10, 5, 9}, {2, 10, 1, 9}, {4, 10, 2, 9}},
       {9, 10, 10, 10},
       {4, 3, 1, 2},
       running,
       EnumRaceStatus::Active,
       5},
      {"nobody was when it ended",
       {{ME, 9, 60, NOW - 700}, {1, 8, 5, 9}},
       {9, 8},
       {1, 2},
       loose,
       EnumRaceStatus::Finished},
      {"the player is not in the table", {{1, 7, 5, 9}}, {0}, {1}, running},
      {"nobody is in the table", {}, {}, {}, running},
  };
  G::time_stamp_cached = DEVICE_NOW;
  for (const auto& one : cases) {
    SCOPED_TRACE(one.about);
    // A hub keeps the highest score it has known for a race, and the races here share one number.
    // The 8 of the second case would otherwise hide the 0 of the third.
    TestHub test;
    test.Know(MakeRace(one.top, one.race, one.prizes));
    const RaceDisplayingInfo info = RaceDisplayingInfoHelper::GetRaceDisplayingInfo(ME, test.hub.FindActive());
    std::vector<std::uint32_t> shown, places;
    for (const auto& row : info.participants) {
      shown.push_back(row.score.score_to_show);
      places.push_back(row.place);
      if (one.status == loose && row.score.score_to_show < 10) EXPECT_TRUE(row.rewards.empty());
    }
    EXPECT_EQ(shown, one.shown);
    EXPECT_EQ(places, one.places);
    EXPECT_EQ(info.status, one.status);
    EXPECT_EQ(info.GetTinyTinyDisplayingInfo()[0].place, one.places.empty() ? 0u : 1u);
  }
  // The stamp is static and would otherwise outlast this test.
  G::time_stamp_cached = 0;
}

// The servers may leave out a race's fields. Its window would open for ever, with nothing to show.
TEST(DerbyHub, HasNoRaceWithoutANumber) {
  TestHub test;
  RaceInfo race = MakeRace({{ME, 0, 1, 9}}, EnumRaceStatus::Finished);
  race.race_id = race.target_score = 0;
  test.Know(race);
  EXPECT_FALSE(test.hub.FindActiveRace());
}

// Scores outlast the derby object, the derby's end and the save.
TEST(DerbyHub, KeepsTheHigherOfBothScoresAndWhatWasPaid) {
  DataGame state;
  {
    TestHub test;
    test.Know(MakeRace({{ME, 4, 1, 9}}));
    // The player's count goes from 4 to 5, and the older table that follows must not take it back
    // to 4.
    test.hub.FindActive()->OnM3Finish();
    test.Know(MakeRace({{ME, 4, 1, 9}}));  // a sync with an older table
    EXPECT_EQ(test.hub.FindActiveRace()->GetCurrentScore(), 5u);
    test.hub.Reset();
    test.hub.Save(state);
  }
  ASSERT_EQ(state.race_score.size(), 1u);
  EXPECT_EQ(state.race_score[0].score, 5u);
  state.race_score[0].seen_finish = 1;
  TestHub test;
  test.hub.Load(state);
  // The loaded row says that the end was seen, so even a finished table with 10 of 10 points must
  // not bring the race back.
  test.Know(MakeRace({{ME, 10, 1, 9}}, EnumRaceStatus::Finished), 0);
  EXPECT_FALSE(test.hub.HasActive());
}

}  // namespace
}  // namespace game
