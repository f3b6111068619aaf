/*
 * Plays the idle mode from outside: a test brings a simulated player home, provokes one situation,
 * lets game time pass with Step, StepUntil or Await, and looks at the windows and flags that
 * remain. The Idle fixture owns the running game, while test doubles record what they were asked
 * to show. Several tests add reminders or activities of their own, so that the order of turns and
 * the single showing can be read from strings and counters.
 */
#include <gtest/gtest.h>

#include "account/settings/ui_settings.h"
#include "clubs/clubs_hub.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "minievents/mesa_manager.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/lives/ui_add_lives.h"
#include "progression/mail/ui_mail.h"
#include "records/events/base.h"
#include "save/configs.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_game.h"
#include "testing/game/test_features.h"
#include "tutorials/tutorial.h"
#include "world/idle/activities/script_game_activity.h"
#include "world/idle/tasks/hud_reminders.h"
#include "world/idle/tasks/hud_tasks.h"

namespace game {
namespace {

// GoogleTest builds a new Idle for each TEST_F, so each gets a game of its own. The member game is
// ready before the constructor body calls ComeHome.
struct Idle : testing::Test {
  Idle() { game.ComeHome(); }
  GameModeIdle& idle() const { return *game.root().idle_mode; }
  LevelSequence& levels() const { return *game.root().m3_levels->GetMainSequence(); }

  PlayedGame game{{.level = 5, .knows_everything = true}};
};

// The letters are posted as c, b, a and read as abc, so the last one posted opens first. The
// second is closed with the back button and the others with the green one, since both ways must
// lead to the next letter.
TEST_F(Idle, LettersComeOneByOneBeforeTheHud) {
  TestLetters& letters = ReplaceAtHome<TestLetters>(game.root().letters_manager);
  for (const char* title : {"c", "b", "a"}) letters.Post(title);
  for (int i = 0; i < 3; ++i) {
    game.Await<UIMail>();
    EXPECT_EQ(UI::FindAll<UIMail>(UI::Any).size(), 1u);
    EXPECT_FALSE(GameModeIdle::IdleHUDExists());
    i == 1 ? game.PressBack() : game.Press("green_btn");
  }
  game.Await<UIIdleHud>();
  EXPECT_EQ(letters.read, "abc");
}

TEST_F(Idle, ARestartDoesNotReadTheLettersBehindTheOpenOne) {
  TestLetters& letters = ReplaceAtHome<TestLetters>(game.root().letters_manager);
  for (const char* title : {"b", "a"}) letters.Post(title);
  game.Await<UIMail>();
  // Leaving must cut the chain from one letter to the next before the open window is closed, or b
  // would be read too.
  idle().Leave();
  UI::CloseAllImmediately();
  game.Step(1);
  EXPECT_EQ(letters.read, "a");
  EXPECT_FALSE(UI::Exists<UIMail>());
}

TEST_F(Idle, TheHudComesBackIfItIsForgotten) {
  for (const bool is_closed : {false, true}) {
    is_closed ? UI::Close<UIIdleHud>({.immediately = true}) : UIIdleHudBase::Hide();
    // 1.5 seconds are too short for the HUD to return and 3 more are enough, so it comes back
    // between 1.5 and 4.5 seconds after it went.
    game.Step(1.5f);
    EXPECT_FALSE(game.IsAtHome());
    EXPECT_TRUE(game.StepUntil([&] { return game.IsAtHome(); }, 3));
  }
}

TEST_F(Idle, TheHudSpeaksALanguageThatThePlayerHasJustChosen) {
  UIIdleHud::ShowUISettings();
  game.Await<UISettings>();
  for (const EnumLanguage language : {EnumLanguage::de, EnumLanguage::en}) {
    L::TrySwitchLanguage(language);
    UI::HandleLanguageChange();
  }
  game.PressBack();
  game.ComeHome();
  const SceneObject* const text = FindChildRecursive(UI::Find<UIIdleHud>()->Owner(), "text_bonus_level");
  EXPECT_EQ(text->Get<Label>()->text, "Bonus");
}

TEST_F(Idle, TheNoLivesReminderShowsOnceAndLetsTheStepsBehindItRun) {
  game.OpenLevel();
  // Adding the negative of the current stock leaves no lives, whatever the player started with.
  game.root().player_lives->Add(-game.Has(EnumStock::M3_LIFE));
  game.mode().ContinueMode(levels());
  EXPECT_FALSE(UI::RequiresUserInteraction()) << "not over the level";
  game.Await<UIAddLives>();
  EXPECT_EQ(game.game_mode(), GameMode::StoryManaged);
  // The script lasts as long as its window: it still runs here, and has ended once the HUD is
  // back.
  EXPECT_TRUE(idle().UIScriptIsRunning());
  game.Press("close_btn");
  game.Await<UIIdleHud>();
  EXPECT_FALSE(idle().UIScriptIsRunning());
  EXPECT_FALSE(UI::Exists<UIAddLives>());
}

TEST_F(Idle, TheNoLivesReminderStaysAwayFromWhoHasAllLivesAgain) {
  RemindNoLives::Arm();
  idle().OpenHud();
  game.ComeHome();
  EXPECT_FALSE(game.windows_seen.contains("UIAddLives"));
}

TEST_F(Idle, TheNoLivesReminderEndsEvenIfNothingOpensTheHudAnew) {
  bool went_on = false;
  game.root().player_lives->Add(-1);
  RemindNoLives::Arm();
  idle().ScheduleUIScript(
      Script::Seq(MakeNode<RemindNoLives>(), MakeNode<SysScript::DelegateExec>([&] { went_on = true; })));
  UIAddLives& window = game.Await<UIAddLives>();
  // A request for the HUD must not end the reminder while its window is open; closing the window
  // must, though no HUD opens after that.
  idle().OpenIdleHud();
  game.Step(1);
  EXPECT_FALSE(went_on);
  window.CloseSelf();
  game.Step(1);
  EXPECT_TRUE(went_on);
}

TEST_F(Idle, RemindersShareOneShowingBetweenTwoLevels) {
  std::string shown;
  // Each reminder writes its name and proceeds at once, so the string tells who had a turn and in
  // which order.
  const auto reminder = [&shown](char name, bool is_earned) {
    const auto show = [&shown, name](const EnterIdleTask::Action& proceed) {
      shown += name;
      proceed();
    };
    return MakeReminder({.is_due = [] { return true; }, .show = show, .is_earned = is_earned});
  };
  idle().game_activities.Add<ScriptIdleOnceActivity>(
      "test", MakeNode<IdleReadyForActivity>(),
      Script::SeqSkipFailures(reminder('a', false), reminder('b', false), reminder('E', true)));
  game.Step(2);
  // a takes the single showing, b fails at the limit and is skipped, and E is earned and ignores
  // the limit. The lost level frees the showing again, which makes aEaE.
  EXPECT_EQ(shown, "aE");
  game.LoseLevel();
  game.ComeHome();
  EXPECT_EQ(shown, "aEaE");
  EXPECT_EQ(idle().cycle, 1);
}

TEST_F(Idle, AReminderWhoseWindowFailsLeavesTheTurnToTheNext) {
  int shown = 0;
  // The throw leaves Remind before the showing is charged, and init turns it into a success, so
  // the second reminder finds the limit still free.
  const auto fail = [](const EnterIdleTask::Action&) { throw CostItself("its window"); };
  const auto show = [&shown](const EnterIdleTask::Action& proceed) {
    ++shown;
    proceed();
  };
  const auto is_due = [] { return true; };
  idle().game_activities.Add<ScriptIdleOnceActivity>("test", MakeReminder({.is_due = is_due, .show = fail}),
                                                     MakeReminder({.is_due = is_due, .show = show}));
  game.Step(2);
  EXPECT_EQ(shown, 1);
}

TEST_F(Idle, AReminderThatNeverCallsBackHoldsUpTheHouseForSecondsOnly) {
  bool went_on = false;
  const auto forget = [](const EnterIdleTask::Action&) {};
  idle().ScheduleUIScript(Script::Seq(MakeReminder({.is_due = [] { return true; }, .show = forget, .is_earned = true}),
                                      MakeNode<SysScript::DelegateExecOnce>([&went_on] { went_on = true; })));
  // The step gives up after more than 10 seconds at rest: 5 are too few, 5 + 10 = 15 are enough.
  game.Step(5);
  EXPECT_FALSE(went_on);
  game.Step(10);
  EXPECT_TRUE(went_on);
}

TEST_F(Idle, NobodyElseTakesTheScreenInTheFrameInWhichALessonBegins) {
  int shown = 0;
  const auto teach = [] {
    G::self->tutorial->RunTutorial(Configs::ID("@tutorials/royal_regatta"), {.force_run = true});
  };
  idle().game_activities.Add<ScriptActivity>("lesson", MakeNode<SysScript::DelegateExec>(teach));
  // This activity stands behind the lesson, and IdleReadyForActivity has to refuse it as soon as
  // the tutorial has been started.
  idle().game_activities.Add<ScriptActivity>("window", MakeNode<IdleReadyForActivity>(),
                                             MakeNode<SysScript::DelegateExec>([&shown] { ++shown; }));
  game.Step(1);
  EXPECT_EQ(shown, 0);
}

TEST_F(Idle, OfBothClubSuggestionsOnlyJoiningIsMadeAndNothingStaysHeld) {
  ClubsHub& clubs = *game.root().clubs_hub;
  clubs.force_join_available = clubs.force_change_available = true;
  idle().game_activities.ResetIdleLimit();
  game.ComeHome();
  // One run of the club reminder clears one flag, and joining goes first, so the change stays due
  // for a later turn.
  EXPECT_FALSE(clubs.force_join_available);
  EXPECT_TRUE(clubs.force_change_available);
  EXPECT_FALSE(UITmntHelper::hold_check_fullscreen_dialog);
  EXPECT_TRUE(idle().MesaUITicksAllowed());
}

TEST(IdleReminders, AnEventWithoutAWindowForItLeavesTheTurnToOthers) {
  PlayedGame game(WithEvent(EnumGvntType::SlaggersBirthday));
  MeetEvent(game, EnumGvntType::SlaggersBirthday);
  game.Restart(game.DAY / 2);
  game.ComeHome();
  // The flag is a probe: it is cleared when the club reminder shows, which could not happen if the
  // event had used up the showing.
  game.root().clubs_hub->force_join_available = true;
  game.LoseLevel();
  game.ComeHome();
  EXPECT_FALSE(game.root().clubs_hub->force_join_available);
}

TEST_F(Idle, AMiniEventThatOwnsTheScreenGetsItBackAfterALevel) {
  struct Windows final : MesaUIBase {
    using MesaUIBase::MesaUIBase;
    bool ShowMainUI() override { return ++shown > 0; }
    void ShowMilestoneUI(std::int32_t, std::optional<Vec3>, Action) override {}
    void ShowFinishConfirmation(bool, Action) override {}
    const WindowClass* GetMainUIType() const override { return nullptr; }
    int shown = 0;
  };
  MesaBase& mesa = *game.root().mesa_manager->GetAt(0);
  auto owned = std::make_unique<Windows>(mesa);
  // The reference outlives the move below, since moving a unique_ptr hands over the pointer and
  // leaves the object in place.
  const Windows& windows = *owned;
  mesa.ui = std::move(owned);
  mesa.state = EnumMesaState::Active;
  idle().SetUIModeMesa(mesa);

  idle().PlayM3(levels());
  game.Await<UIM3LevelDescription>();
  game.Press("close_btn");
  game.Step(2);
  EXPECT_FALSE(GameModeIdle::IdleHUDExists());

  // In the first round the mini-event is active, so its main window opens and the HUD does not. In
  // the second it has finished: shown stays at 1 and the HUD comes instead.
  for (const EnumMesaState state : {EnumMesaState::Active, EnumMesaState::FinishedIgnored}) {
    mesa.state = state;
    idle().ForcePlayM3(levels());
    ASSERT_TRUE(game.StepUntil([] { return UIM3::active && UI::input_enabled(); }, 30));
    game.mode().M3LevelLeaveRegular();
    const bool goes_on = state == EnumMesaState::Active;
    EXPECT_TRUE(game.StepUntil([&] { return goes_on ? windows.shown == 1 : GameModeIdle::IdleHUDExists(); }, 6));
    EXPECT_EQ(windows.shown, 1);
    EXPECT_EQ(GameModeIdle::IdleHUDExists(), !goes_on);
  }
  EXPECT_TRUE(idle().IsUIModeDefault());
}

TEST_F(Idle, TwoRequestsForTheHudOpenOne) {
  idle().CloseHud();
  int opened = 0;
  idle().OpenIdleHud([&] { ++opened; });
  idle().OpenIdleHud([&] { ++opened; });
  game.Step(3);
  // Both callers get their callback, although they share one window.
  EXPECT_EQ(opened, 2);
  EXPECT_EQ(UI::FindAll<UIIdleHud>(UI::Any).size(), 1u);
  EXPECT_FALSE(UI::RequiresUserInteraction());
}

}  // namespace

}  // namespace game
