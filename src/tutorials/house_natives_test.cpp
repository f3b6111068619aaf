/*
 * Runs the script functions for the house in a whole game and looks at what the player would see:
 * where things stand on the screen and which windows are open. Each script is given time to play
 * before its result is checked.
 */
#include <gtest/gtest.h>

#include "testing/game/live_script.h"
#include "testing/game/played_game.h"

namespace game {
namespace {

TEST(HouseLessons, MoveTheCameraOpenTheWardrobeAndBeginALevel) {
  using namespace vexa;
  PlayedGame game({.level = 12, .knows_everything = true});
  game.ComeHome();
  const Expr mapmaker = Call("TutorialGetChild", "characters_rire");

  RunLiveScript({Call("TutorialFocusOn", mapmaker, 3)});
  game.Step(3);
  const Vec2 seen = game.ScreenPoint(game.Get("characters_rire"));
  // 667 is the middle of a window 1334 wide.
  EXPECT_NEAR(seen.x, 667, 60);

  const SceneObject& marker = game.Get("quest_mark_anim");
  const auto from_middle = [&] { return (game.ScreenPoint(marker) - Vec2{667, 375}).Length(); };
  const float before = from_middle();
  RunLiveScript({Call("TutorialFocusOnMarker", Call("UIAwait", "UIQuestMarker"))});
  game.Step(3);
  // Being nearer than before proves that the camera moved, and the limit of 150 that it came close
  // enough.
  EXPECT_LT(from_middle(), std::min(before, 150.0f));

  RunLiveScript({Call("OpenUIShop", mapmaker)});
  EXPECT_TRUE(game.WaitFor("UIShop", 10)) << game.OpenWindows();
  game.ComeHome();

  RunLiveScript({Call("TutorialPlayM3")});
  EXPECT_TRUE(game.WaitFor("UIM3")) << game.OpenWindows();
}

}  // namespace
}  // namespace game
