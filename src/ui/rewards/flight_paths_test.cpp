/*
 * Checks both kinds of curved flight by stepping a test scene and looking at where the object is.
 * The first test drives the component through its task, the second runs the node in a script
 * manager of its own.
 */
#include <gtest/gtest.h>

#include "script/runtime/task_manager.h"
#include "testing/test_windows.h"
#include "ui/rewards/flight_animation.h"
#include "ui/rewards/flight_cubic_bezier_node.h"

namespace game {
namespace {

TEST(FlightAnimation, FollowsItsCurvesByTheirLengthUpToAMissingPoint) {
  TestUi game;
  game.Build(R"({"box": {"active": false}, "curve": {
    "flight_animation": {"object": "box", "points": ["curve/a", "curve/b", "curve/c", null, "curve/a"], "duration": 1},
    "children": {"a": {"rect": {"position": [0, 0]}, "flight_point": {"in": "curve/a", "out": "curve/a"}},
                 "b": {"rect": {"position": [300, 0]}, "flight_point": {"in": "curve/b", "out": "curve/b"}},
                 "c": {"rect": {"position": [300, 100]}, "flight_point": {"in": "curve/c", "out": "curve/c"}}}}})");
  const Task<void> flight = AsComponent<FlightAnimation>(game.Get("curve")).DoFlight();
  game.Step(0.5f);
  // The handles lie on their own points, so the curves are straight, 300 and 100 long. Half of the
  // time covers half of the 400, which is x = 200 on the first stretch. The null ends the path at
  // c; otherwise the object would go back to a.
  EXPECT_NEAR(game.Get("box").transform.LocalPosition().x, 200, 12);
  EXPECT_FALSE(flight.IsDone());
  game.Step(0.55f);
  EXPECT_LT((game.Get("box").transform.LocalPosition() - Vec3(300, 100)).Length(), 0.1f);
  EXPECT_TRUE(flight.IsDone());
}

TEST(FlightCubicBezier, SwingsAwayOvershootsAndTellsItsTarget) {
  TestUi game;
  const Ref<SceneObject> slot = &SceneObject::Create("slot");
  auto& target = SceneObject::Create("target").Add<RewardsFlightTargetSimple>();
  // With the slot at the origin, the middle points of the curve are (-2, 1) and (2, 3), which
  // gives the dip in x and the rise above y = 2 that are expected below.
  target.Placement().SetPosition({4, 2, 0});
  ScriptTaskManager tasks;
  tasks.Add(MakeNode<FlightCubicBezierNode>(*slot, ItemAmount(), &target, 0.0f, 0.4f));
  float leftmost = 0, highest = 0;
  for (int frame = 0; frame < 30 && slot; ++frame) {
    leftmost = std::min(leftmost, slot->transform.Position().x);
    highest = std::max(highest, slot->transform.Position().y);
    game.Step();
    tasks.Tick();
  }
  EXPECT_LT(leftmost, -0.4f);
  EXPECT_GT(highest, 2.2f);
  EXPECT_TRUE(slot.IsGone());
  // The target swells for a moment after the landing, so its scale is read a little later.
  game.Step(0.24f);
  EXPECT_GT(target.Placement().LocalScale().x, 1.1f);
}

}  // namespace
}  // namespace game
