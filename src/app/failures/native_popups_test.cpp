/*
 * Drives a two-button popup through taps and the back key, and writes every callback into one log
 * that is compared at the end. The first button brings the popup back after its action, the second
 * ends it without on_dismiss.
 */
#include "app/failures/native_popups.h"

#include <gtest/gtest.h>

#include "testing/harness.h"

namespace game {
namespace {

TEST(NativePopups, ComeBackUntilTheyAreClosed) {
  Harness game;
  const std::string popup = "popup(Clone)";
  std::string log;
  // The popup must be gone while the action runs, and return only afterwards.
  const auto contact = [&] { log += game.IsShown(popup) ? "shown too early, " : "contact, "; };
  const auto write = [&log](const char* text) { return [&log, text] { log += text; }; };
  const auto show = [&](std::function<void()> on_dismiss) {
    NativePopups::ShowChoice("Oh", "?", {"Help", contact, false}, {"Leave", write("leave, "), true},
                             std::move(on_dismiss));
    game.Step(0.1f);
  };
  show(write("dismissed"));
  for (const char* button : {"/panel/first", "/panel/first", "/panel/second"}) {
    ASSERT_TRUE(game.IsShown(popup)) << log;
    game.Tap(popup + button);
    game.Step(0.1f);
  }
  EXPECT_FALSE(game.IsShown(popup));
  // An empty on_dismiss must close the popup too, adding nothing to the log.
  for (const auto& on_dismiss : {std::function<void()>(), std::function<void()>(write("dismissed"))}) {
    show(on_dismiss);
    game.PressBack();
    game.Step(0.1f);
    EXPECT_FALSE(game.IsShown(popup));
  }
  EXPECT_EQ(log, "contact, contact, leave, dismissed");
}

}  // namespace
}  // namespace game
