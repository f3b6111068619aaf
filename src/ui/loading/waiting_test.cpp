/*
 * Checks the three waiting windows, spinner, long-loading indicator and blackout, by the same
 * yardstick: once the wait is over, however it ended, the count of input locks is back where it
 * was. Each test opens windows through their static calls, moves time on with Step, then reads the
 * lock count and the window count of UI.
 */
#include <gtest/gtest.h>

#include "testing/test_windows.h"
#include "ui/loading/loading_tasks.h"
#include "ui/loading/ui_loading_blackout.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/loading/ui_spinner.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

TEST(Spinner, LocksInputAtOnceAndShowsLateAtTheLastRequest) {
  TestUi game;
  game.Build(R"({"a": {"rect": {"position": [-200, 0]}}, "b": {"rect": {"position": [200, 0]}}})");
  UISpinner::Push(&game.Get("a"));
  UISpinner::Push(&game.Get("b"));
  game.Step(0.3f);
  // Two requests hold one lock, because only the Push that finds the stack empty calls Open.
  EXPECT_EQ(UI::input_disabled_stack(), 1);
  EXPECT_FALSE(game.IsShown("club_loading_indicator_pivot"));
  UISpinner::Pop();
  // 0.3 s and 0.2 s together pass the SHOW_DELAY of 0.4 s, and Pop has moved the pivot back to the
  // place of a.
  game.Step(0.2f);
  EXPECT_NEAR(game.ScreenPoint("club_loading_indicator_pivot").x, game.ScreenPoint("a").x, 0.1f);
  UISpinner::Pop();
  EXPECT_TRUE(UI::input_enabled());
  EXPECT_EQ(UI::windows_count(), 0);
}

TEST(Spinner, GivesBackItsOwnLockAloneHoweverItEnds) {
  TestUi game;
  // This lock lasts for the whole test, so the count must come back to 1; a 0 would mean that the
  // spinner undid a lock not its own.
  const InputLock of_another;
  const auto wait_in_vain = [&] { game.Step(UISpinner::PATIENCE + 1); };
  for (const std::function<void()>& end :
       {std::function(UISpinner::ForceClose), {UI::CloseAllImmediately}, {wait_in_vain}}) {
    UISpinner::Push();
    UISpinner::Push();
    end();
    EXPECT_EQ(UI::input_disabled_stack(), 1);
    // The stack is empty by now, so Pop ends in ForceClose, which returns before Release can
    // enable input a second time.
    UISpinner::Pop();  // an answer that comes late
    EXPECT_EQ(UI::input_disabled_stack(), 1);
  }
}

TEST(LongLoadingIndicator, ShowsOnceForWaitsThatLast) {
  for (const float wait : {0.05f, 0.12f, 2.0f}) {  // too short, while it loads, long
    TestUi game;
    UILongLoadingIndicator::Show(true).Forget();
    UILongLoadingIndicator::Show(false).Forget();
    game.Step(wait);
    if (wait > 1) {
      game.Tap(Vec2{20, 20});
      // The back button is taken care of, yet the indicator stays.
      EXPECT_TRUE(UI::HandleAndroidBackButton());
      EXPECT_EQ(UI::FindAll<UILongLoadingIndicator>().size(), 1u);
    }
    UILongLoadingIndicator::Close();
    game.Step(1);
    EXPECT_EQ(UI::windows_count(), 0) << wait;
    EXPECT_TRUE(UI::input_enabled());
  }
}

TEST(LoadingTask, GivesInputBackWhenTheGameRestarts) {
  TestUi game;
  GameScriptTaskManager scripts(SceneObject::Create("scripts").Add<Component>(), true);
  LoadingTasksManager(scripts).Submit(std::make_shared<LoadingTaskWithUIAsync>(
      WindowClass::Of<UILoadingBlackout>(), [] {}, [] { return true; }));
  scripts.Tick();
  game.Step(0.5f);
  EXPECT_FALSE(UI::input_enabled());
  UI::CloseAllImmediately();
  scripts.Stop();
  EXPECT_TRUE(UI::input_enabled());
}

}  // namespace
}  // namespace game
