#include "app/root.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <thread>

#include "app/bot/ext_bot.h"
#include "app/failures/tech_support_metadata.h"
#include "app/title/splash_screen_picker.h"
#include "common/survive_failure.h"
#include "core/device/main_thread_dispatcher.h"
#include "engine/device/preferences.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/session/game_session.h"
#include "match3/view/ui_m3.h"
#include "records/match3/levels.h"
#include "records/net/account_calls.h"
#include "records/net/save_calls.h"
#include "save/user_settings.h"
#include "script/nodes/flow_nodes.h"
#include "services/crash_reporter.h"
#include "testing/game/played_game.h"
#include "testing/game/running_game.h"
#include "testing/game/story_progress.h"
#include "testing/servers/loopback_server.h"
#include "testing/servers/scripted_gateway.h"
#include "ui/dialogs/ui_message.h"
#include "ui/ui.h"
#include "world/hud/ui_idle_hud.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

TEST(Root, LeadsFromTheStartOverTheTitleScreenIntoTheStory) {
  RunningGame game;
  EXPECT_EQ(game.game_mode(), GameMode::Connecting);
  ASSERT_TRUE(game.ReachTitleScreen());
  EXPECT_EQ(game.modes, "null -> Connecting; Connecting -> Loading; Loading -> TitleScreen; ");
  EXPECT_EQ(game.Text(RunningGame::PLAY), "Play");
  EXPECT_FALSE(game.IsShown("splash_screen(Clone)"));
  EXPECT_EQ(game.root().server_api->billing_currency(), "USD") << "for the player's account";

  game.Tap(RunningGame::PLAY);
  game.Tap(RunningGame::PLAY);
  EXPECT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::StoryManaged; }));
  EXPECT_FALSE(game.IsShown("entrance_screen(Clone)"));
  game.Step(0.5f);
  game.scenes.Quit();
  game.Step();  // the one in which the window was closed
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(Root, DoesNotBeginTheStoryOnItsWayOut) {
  for (const bool restarts : {true, false}) {
    RunningGame game;
    ASSERT_TRUE(game.ReachTitleScreen());
    game.Tap(RunningGame::PLAY);
    game.Step(0.7f);  // the book opens
    restarts ? game.root().RestartGame() : game.scenes.Quit();
    game.Step();
    EXPECT_EQ(game.modes.find("StoryManaged"), game.modes.npos) << game.modes;
  }
}

TEST(Root, CanBeLeftWhileItWaitsForTheServers) {
  LoopbackServer server([](const auto&) { return LoopbackServer::Reply{}; });
  Settings::RPC_GATEWAY = server.Url();
  RunningGame game(true);
  EXPECT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::Loading; }));
  game.Step();
}

TEST(Root, LetsThePlayerInWhenTheirLevelIsBroken) {
  RunningGame game;
  ASSERT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::Loading; }));
  const_cast<M3ConfLevel*>(game.root().m3_levels->GetMainSequence()->GetCurrentLevel())->fields.clear();
  EXPECT_TRUE(game.ReachTitleScreen());
  EXPECT_FALSE(game.log.empty());
}

TEST(Root, ABrokenLevelLeavesThePlayerInTheHouse) {
  PlayedGame game({.level = 12, .knows_everything = true});
  game.ComeHome();
  const_cast<M3ConfLevel*>(game.root().m3_levels->GetMainSequence()->GetCurrentLevel())->fields.clear();
  game.ExpectError("has no field");
  game.Press("play_btn");
  game.Step(3);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
}

TEST(Root, GivesUpARewindToAPlaceOfNoStory) {
  RunningGame game;
  StoryRewindUtil::selected_rewind_option(StoryNodeFragment{});
  ASSERT_TRUE(game.ReachTitleScreen());
  EXPECT_NE(game.modes.find("Loading -> RewindStory_TuneState; "), game.modes.npos);
  EXPECT_FALSE(StoryRewindUtil::selected_rewind_option()) << "or every later start would try it again";
}

TEST(Root, AsksBeforeItLeaves) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  game.PressBack();
  game.Step(1);
  const std::string buttons = "yes_no_dialog(Clone)/plate_anchor/plate_anim/green_and_red_btn_anchor/";
  EXPECT_EQ(game.Text(buttons + "green_btn"), "Stay");
  game.Tap(buttons + "green_btn");
  game.Step(1);
  EXPECT_FALSE(game.scenes.HasQuit());
  game.PressBack();
  game.Step(1);
  game.Tap(buttons + "red_btn");
  EXPECT_TRUE(game.scenes.HasQuit());
  EXPECT_TRUE(std::filesystem::exists(game.folder / "game.dat"));
}

TEST(Root, KeepsWindowsAndTheClockGoingWhenTheGameIsStopped) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  int script_ticks = 0, posted = 0;
  game.root().script_tasks->Add(
      Script::Seq(MakeNode<SysScript::DelegateWaitUntil>([&] { return ++script_ticks < 0; })));
  game.Step();
  EXPECT_EQ(script_ticks, 1);

  game.root().FatalStop();
  game.root().main_thread_dispatcher->Enqueue([&] { ++posted; });
  game.Step(0.5f);
  EXPECT_EQ(script_ticks, 1);
  EXPECT_EQ(posted, 1);
  game.PressBack();
  EXPECT_TRUE(game.StepUntil([&] { return game.IsShown("yes_no_dialog(Clone)"); }));
}

TEST(Root, SavesWhenItIsPausedAndKeepsThePlayersGameOverARestart) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  game.root().user_settings->Enable(EnumUserSetting::EnableMusic, false);
  game.scenes.Pause(true);
  EXPECT_TRUE(game.root().application_pause);
  EXPECT_EQ(game.root().game_stop_time->value, G::GetTimeStamp());
  EXPECT_TRUE(std::filesystem::exists(game.folder / "game.dat"));
  game.scenes.Pause(false);

  bool can_ask = false;
  const auto undo = [&] { can_ask = game.root().gvnt_hub && game.root().collections; };
  game.root().script_tasks->Add(
      Script::Seq(MakeNode<SysScript::DelegateGuard>(nullptr, undo), MakeNode<builtin::suspend>()));
  game.Step(0.1f);
  UI::EnableInput(false);  // as scripts do
  game.modes.clear();
  game.root().RestartGame();
  EXPECT_TRUE(can_ask) << "a script undoes what it has left in place";
  EXPECT_FALSE(game.root().meta_gameplay_entities_inited);
  ASSERT_TRUE(game.ReachTitleScreen());
  EXPECT_EQ(game.modes, "TitleScreen -> Connecting; Connecting -> Loading; Loading -> TitleScreen; ");
  EXPECT_TRUE(UI::input_enabled());
  EXPECT_FALSE(game.root().user_settings->IsEnabled(EnumUserSetting::EnableMusic, true));
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;

  game.root().ResetProgressAndRestart(false);
  EXPECT_EQ(ReadFile(game.folder / "preferences.json"), "{\n \"ANALYTICS_EVENT_APP_INSTALL_FLAG\": 1\n}")
      << "the game may be killed right now, and is not installed anew";
  game.scenes.Pause(true);
  EXPECT_FALSE(Preferences::Get().Has("gvnt_hub")) << "the new game would take it for its own";
  game.scenes.Pause(false);
  ASSERT_TRUE(game.ReachTitleScreen());
  EXPECT_TRUE(game.root().user_settings->IsEnabled(EnumUserSetting::EnableMusic, true));
}

TEST(Root, CanBePausedAndRestartedInTheMiddleOfALevel) {
  RunningGame game;
  const auto open_level = [&] {
    ASSERT_TRUE(game.ReachTitleScreen());
    StoryProgress::Skip(0, 0);
    game.Tap(RunningGame::PLAY);
    ASSERT_TRUE(game.StepUntil([] { return UI::Find<UIIdleHud>() != nullptr; }));
    game.Step(2);
    game.Tap("play_btn");
    ASSERT_TRUE(game.StepUntil([&] { return game.IsShown("green_btn"); }));
    game.Step(2);
    game.Tap("green_btn");
    ASSERT_TRUE(game.StepUntil([] { return UIM3::active && UI::input_enabled(); }, 30));
  };
  open_level();
  LevelSequence& levels = *Root::GetActiveM3Session()->GetLevelSequence();
  levels.IncLossStreak();
  game.scenes.Pause(true);
  EXPECT_EQ(levels.GetLossStreak(), 1u);
  game.scenes.Pause(false);
  EXPECT_EQ(levels.GetLossStreak(), 0u);

  game.root().RestartGame();
  EXPECT_FALSE(Root::GetActiveM3Session());
  open_level();
  EXPECT_EQ(game.game_mode(), GameMode::M3);
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

Task<void> FailLater() {
  co_await NextFrame{};
  throw Error("the cat ran away");
}

TEST(ExceptionHandling, TellsThePlayerOnceWhenAnErrorReachesNobody) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  SurviveFailure(FailLater()).Forget();
  game.Step(0.2f);
  EXPECT_FALSE(game.root().fatal_stop);
  FailLater().Forget();
  FailLater().Forget();
  game.Step(0.2f);
  EXPECT_TRUE(game.root().fatal_stop);
  EXPECT_EQ(game.Text("popup(Clone)/panel/title"), "Something went wrong");
  const std::string report = game.root().tech_support_metadata->GetCrashReport();
  EXPECT_NE(report.find("the cat ran away"), report.npos) << report;
  game.Tap("popup(Clone)/panel/first");  // the support
  game.Step(0.2f);
  EXPECT_EQ(game.Text("popup(Clone)/panel/title"), "Support") << "there is none, and the player is told so";
  game.Tap("popup(Clone)/panel/first");  // the question comes back
  game.Step(0.2f);
  game.Tap("popup(Clone)/panel/second");
  EXPECT_TRUE(game.scenes.HasQuit());
}

struct CrashLog final : ICrashReporter {
  void SetUserId(const std::string&) override {}
  void SetValue(const std::string& key, const std::string& value) override { values[key] = value; }
  void Log(const std::string& text) override { lines.push_back(text); }
  std::map<std::string, std::string> values;
  std::vector<std::string> lines;
};

TEST(ExceptionHandling, TellsTheCrashReporterEverythingUpToTheFirstFailure) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  auto reporter = std::make_unique<CrashLog>();
  CrashLog& log = *reporter;
  CrashReporters::mobile_backend = std::move(reporter);
  Report(LogKind::Info, "a");
  Report(LogKind::Warning, "b", "here");
  Report(LogKind::Exception, "c");
  Report(LogKind::Error, "d");
  ASSERT_GE(log.lines.size(), 3u);
  EXPECT_EQ(log.lines[0], "a");
  EXPECT_EQ(log.lines[1], "[Warning] b\n, stack:\nhere");
  EXPECT_EQ(log.lines[2], "[Exception] c");
  EXPECT_EQ(std::ranges::count(log.lines, "[Error] d"), 0);
  EXPECT_TRUE(log.values.contains("Current M3 Level"));
  CrashReporters::mobile_backend = nullptr;
}

TEST(ExtBot, WritesDownWhatItWasToldAndHowTheGameFailed) {
  Settings::EXT_BOT_CMD = "@nobody";
  RunningGame game;
  game.Set(Settings::EXT_BOT_CMD_ARGS, "a,,b");
  game.Set(Settings::EXT_BOT_ERROR_PAUSE, true);
  game.StepUntil([&] { return game.root().fatal_stop; });
  Settings::EXT_BOT_CMD.clear();
  const std::string status = ReadFile(ExtBot::StatusFile()).value_or("");
  EXPECT_NE(status.find(R"(,"error":0,"message":"=== RUN @nobody;args(3);)"), status.npos) << status;
  EXPECT_NE(status.find("Invalid config: @nobody"), status.npos) << status;
  EXPECT_FALSE(game.IsShown("popup(Clone)")) << "nobody is there to answer it";
  ExtBot::Stop();
}

// Conflict answers as a gateway whose save belongs to another account, about which it then knows nothing.
LoopbackServer::Reply Conflict(const LoopbackServer::Request& request) {
  const std::int32_t code = CodeOf(request.body);
  if (code == RPC_CREATE_PLAYER::CODE) {
    RPC_RSP_CREATE_PLAYER created;
    created.player_id = 7;
    created.ext_id = "me";
    return {.body = ReplyBytes(code, created)};
  }
  if (code == RPC_LOGIN::CODE) {
    RPC_RSP_LOGIN session;
    session.ticket = "ticket";
    return {.body = ReplyBytes(code, session)};
  }
  if (code == RPC_CHECK_SAVE_CONFLICT::CODE) {
    RPC_RSP_CHECK_SAVE_CONFLICT conflict;
    conflict.conflict_ext_id = "somebody else";
    return {.body = ReplyBytes(code, conflict)};
  }
  return {.body = ErrorBytes(-1, "?")};
}

TEST(Loading, OffersToStartAnewWhenAConflictCantBeSolved) {
  LoopbackServer server(Conflict);
  Settings::RPC_GATEWAY = server.Url();
  RunningGame game(true);
  const auto waits_for = [&](const auto& test) {
    for (int i = 0; i < 3000 && !test(); ++i) {
      game.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return test();
  };
  ASSERT_TRUE(waits_for([] { return UI::Find<UIMessage>() != nullptr; }));
  EXPECT_EQ(game.game_mode(), GameMode::Loading);
  game.Step(1);
  game.modes.clear();
  game.Tap("message_screen(Clone)/plate_anchor/plate_anim/green_btn_anchor/green_btn");
  EXPECT_TRUE(waits_for([&] { return game.modes.starts_with("Loading -> Connecting; "); }));
}

TEST(Loading, StartsAnewWhenThePlayerComesBackFromTheStore) {
  PlayedGame game({.with_server = true});
  game.Quit();
  game.gateway.Next<RPC_CHECK_CLIENT_VERSION>(Mishap::Refused(EnumServerError::UPDATE_CLIENT));
  game.Launch();
  ASSERT_TRUE(game.WaitFor("UIAppUpdate"));
  game.scenes.Pause(true);
  game.scenes.Pause(false);
  EXPECT_TRUE(game.ReachTitleScreen()) << game.OpenWindows();
}

TEST(SplashScreenPicker, ShowsBeginnersTheirOwnPicture) {
  ConfSplashScreenSelector conf;
  conf.themed_screen_since = 100;
  conf.themed_screen_until = 200;
  conf.to_certain_level = 3;
  std::uint32_t now = 0;
  SplashScreenPicker picker(conf, [&] { return now; });
  const struct {
    std::int32_t level;
    std::uint32_t now;
    EnumSplashScreenType type;
  } cases[] = {{-1, 99, EnumSplashScreenType::Default},   {0, 100, EnumSplashScreenType::Beginning},
               {3, 150, EnumSplashScreenType::Beginning}, {4, 100, EnumSplashScreenType::Themed},
               {4, 200, EnumSplashScreenType::Themed},    {4, 201, EnumSplashScreenType::Default}};
  for (const auto& each : cases) {
    picker.SetCurrentLevel(each.level);
    now = each.now;
    EXPECT_EQ(picker.GetScreenType(), each.type) << each.level << " at " << each.now;
  }
}

}  // namespace
}  // namespace game
