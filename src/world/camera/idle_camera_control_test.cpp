/*
 * Drives an idle camera control with pointer, wheel and touch input and with its focus calls, then
 * reads back where the camera stands and how large its view is. The fixture gives every test one
 * camera, one control and bounds of 20 by 20 for the Intro stage, and its helpers follow each
 * input with a step of the game. Places are measured in the plane that the camera sees, where the
 * world direction (1, 0, -1) points right.
 */
#include "world/camera/idle_camera_control.h"

#include <gtest/gtest.h>

#include "engine/content/layout.h"
#include "engine/drawing/camera.h"
#include "testing/test_windows.h"
#include "ui/place.h"
#include "world/camera/idle_camera_bounds.h"
#include "world/camera/spatial.h"
#include "world/scene/register_scene.h"

namespace game {
namespace {

// The stage is static and outlives a test, so the fixture keeps the one it finds and puts it back
// at the end. Members are made in the order of their declaration: the old stage is read before the
// constructor's body sets Intro, and the game exists before the control's object is created.
class IdleCamera : public testing::Test {
 protected:
  IdleCamera() {
    RegisterWorldScene();
    camera = MakeLayout("main/orthographic_camera").Get<Camera>();
    AddBounds(EnumCameraBoundsStage::Intro, {20, 20});
    control.cam = camera;
    control.SetEnabled(false);
    IdleCameraControl::current_stage(EnumCameraBoundsStage::Intro);
    control.SetEnabled(true);
    game.Step();
  }
  ~IdleCamera() override { IdleCameraControl::current_stage(stage_before); }

  // The view's edge comes to rest at half the soft size, and the hard edge lies 1 further out on
  // each side: 20 gives 10 and 11.
  void AddBounds(EnumCameraBoundsStage stage, Vec2 soft) {
    auto& bounds = SceneObject::Create("bounds").Add<IdleCameraBounds>();
    bounds.stage = stage;
    bounds.BoundsSizeSoft = soft;
    bounds.BoundsSizeHard = soft + Vec2{2, 2};
  }
  Vec2 Place() const { return SharedCameraSpace().ToLocal(camera->Placement().Position()); }
  float RightEdge() const { return Place().x + camera->HalfExtents().x; }
  void MoveTo(Vec2 pointer) {
    input.MovePointer(pointer);
    game.Step();
  }
  // The pointer arrives a step before the press, so the way to it is no part of the drag.
  void Grab(Vec2 pointer) {
    MoveTo(pointer);
    input.PressButton();
    game.Step();
  }
  void Release(float then_wait) {
    input.ReleaseButton();
    game.Step(then_wait);
  }

  const EnumCameraBoundsStage stage_before = IdleCameraControl::current_stage();
  TestUi game;
  Input& input = Input::Get();
  Camera* camera;
  IdleCameraControl& control = SceneObject::Create("root").Add<IdleCameraControl>();
};

// The last move goes left, so the view must coast to the right. The final comparison is exact:
// after 3 seconds the coasting has to be over, not merely slow.
TEST_F(IdleCamera, WhatIsGrabbedStaysUnderThePointerAndTheViewCoastsOn) {
  Grab(camera->WorldToScreen({1, 0, 0}).XY());
  MoveTo({700, 420});
  MoveTo({690, 420});
  EXPECT_LT((camera->WorldToScreen({1, 0, 0}).XY() - Vec2{690, 420}).Length(), 0.1f);
  const float released_at = Place().x;
  Release(3);
  const float rests_at = Place().x;
  EXPECT_GT(rests_at, released_at + 0.2f);
  game.Step(1);
  EXPECT_EQ(Place().x, rests_at);
}

// The pull of 1300 pixels asks for more than the bounds give: the edge stops at 22 / 2 = 11 while
// held and returns to 20 / 2 = 10 once released.
TEST_F(IdleCamera, ADragEndsAtTheHardEdgeAndSpringsBackToTheSoftOne) {
  Grab({1300, 375});
  MoveTo({0, 375});
  game.Step(0.2f);
  EXPECT_NEAR(RightEdge(), 11, 0.001f);
  Release(3);
  EXPECT_NEAR(RightEdge(), 10, 0.001f);
}

TEST_F(IdleCamera, APressOrTheWheelOnAWindowMovesNothing) {
  ApplyLayout(
      SceneObject::Create("hud"),
      Data::Parse(R"({"canvas": {}, "raycaster": {}, "children": {"btn": {"rect": {"size": 200}, "image": {}}}})"),
      "hud");
  game.Step();
  Grab({667, 375});
  MoveTo({100, 100});
  Release(1);
  EXPECT_LT(Place().Length(), 0.001f);

  // The drag ended off the button, so the pointer goes back onto it before the wheel turns.
  MoveTo({667, 375});
  input.TurnWheel({0, -5});
  game.Step();
  EXPECT_EQ(camera->Size(), 2.5f);
}

TEST_F(IdleCamera, WheelAndPinchOvershootByATenthAndSettleWithinTheRange) {
  input.TurnWheel({0, -100});
  game.Step();
  EXPECT_GT(camera->Size(), 4.3f);
  EXPECT_LE(camera->Size(), 4.4f);
  game.Step(3);
  EXPECT_NEAR(camera->Size(), 4, 0.001f);

  // The fingers spread from 100 to 300 pixels apart, which takes the size from 4 down to 3.
  input.BeginTouch(0, {600, 375});
  input.BeginTouch(1, {700, 375});
  game.Step(0.1f);
  input.MoveTouch(1, {900, 375});
  game.Step(0.1f);
  EXPECT_NEAR(camera->Size(), 3, 0.001f);
  input.Reset();
}

TEST_F(IdleCamera, AFlightIsSeenOnItsWayAndStaysWhereItLands) {
  // A target this close, at nearly the present size, starts no flight, and the duration is 0.
  EXPECT_EQ(control.FocusCameraOn({0.1f, 0, 0.1f}, 2.55f), 0);
  // The target is sqrt(8) = 2.83 away, which takes 0.94 seconds at 3 units a second. The size of 1
  // asked for here ends as 1.875.
  const float duration = control.FocusCameraOn({2, 0, -2}, 1);
  EXPECT_NEAR(duration, std::sqrt(8.0f) / 3, 0.001f);
  game.Step(duration / 2);
  EXPECT_NEAR(Place().x, std::sqrt(8.0f) / 2, 0.15f);
  game.Step(duration);
  EXPECT_LT((camera->WorldToViewport({2, 0, -2}).XY() - Vec2{0.5f, 0.5f}).Length(), 0.001f);
  EXPECT_FLOAT_EQ(camera->Size(), 1.875f);

  // This target lies far outside the bounds, so the view stops with its edge at the soft limit.
  // The extra 0.1 carries the step past the landing.
  game.Step(control.FocusCameraOn({50, 0, -50}, 0) + 0.1f);
  EXPECT_NEAR(RightEdge(), 10, 0.001f);
}

TEST_F(IdleCamera, AShortFlightEndsALongOneThatWasUnderWay) {
  control.FocusCameraOn({3, 0, -3}, 4);
  game.Step(0.3f);
  control.FocusCameraOn({-0.4f, 0, 0.4f}, 2.5f);
  game.Step(2);
  EXPECT_LT((camera->WorldToViewport({-0.4f, 0, 0.4f}).XY() - Vec2{0.5f, 0.5f}).Length(), 0.001f);
  EXPECT_FLOAT_EQ(camera->Size(), 2.5f);
}

TEST_F(IdleCamera, AFingerThatComesDownDuringAFlightLeavesTheViewWhereItLands) {
  const float duration = control.FocusCameraOn({3, 0, -3}, 3);
  game.Step(duration / 2);
  Grab({667, 375});
  game.Step(duration);
  EXPECT_LT((camera->WorldToViewport({3, 0, -3}).XY() - Vec2{0.5f, 0.5f}).Length(), 0.001f);
}

TEST_F(IdleCamera, NothingIsLeftOfADragThatAWindowOrAFlightHasCutShort) {
  Grab({900, 375});
  MoveTo({700, 375});
  control.SetEnabled(false);
  Release(1);
  const float left_at = Place().x;
  control.SetEnabled(true);
  game.Step(1);
  EXPECT_NEAR(Place().x, left_at, 0.001f);

  Grab({900, 375});
  MoveTo({700, 375});
  // The offset points along the view's right axis, so the target is about 0.71 to the right of
  // where the drag has brought the view.
  const Vec3 target = control.GetCameraGroundPosition(camera->Placement().Position()) + Vec3{0.5f, 0, -0.5f};
  control.FocusCameraOn(target, 0);
  Release(2);
  EXPECT_LT((camera->WorldToViewport(target).XY() - Vec2{0.5f, 0.5f}).Length(), 0.001f);
}

// The duration does not simply grow with distance: 4 units take 1.33 seconds, 6 take 1. Very short
// and very long ways give 0.4 and 1.5, and in the last case the zoom, not the single unit of
// distance, accounts for the second.
TEST_F(IdleCamera, FlightsLastByDistanceAndZoom) {
  const struct {
    float distance, to_size, seconds;
  } cases[] = {{0.1f, 2, 0.4f}, {4, 2, 4 / 3.0f}, {6, 2, 1}, {30, 2, 1.5f}, {1, 3.5f, 1}};
  for (const auto& c : cases)
    EXPECT_FLOAT_EQ(IdleCameraControl::CalcFocusDuration(c.distance, 2, c.to_size), c.seconds);
}

TEST_F(IdleCamera, FindsAViewOfSeveralPointsWithoutMoving) {
  EXPECT_TRUE(control.IsInViewport({}));
  EXPECT_FALSE(control.IsInViewport({{-2, 0, -2}}));  // behind the lower part of the HUD
  Vec3 position;
  float size = 0;
  const std::vector<Vec3> apart{{4, 0, -4}, {-3, 0, 3}};
  // A failed search still writes the size: it goes from 0 to 2.5, the camera's own.
  EXPECT_FALSE(control.TryFindFocusOnManyOjects(apart, 3, position, size));
  EXPECT_EQ(size, 2.5f);
  ASSERT_TRUE(control.TryFindFocusOnManyOjects(apart, 4, position, size));
  EXPECT_NEAR(size, 3.1f, 0.001f);
  // Across the view the points lie at 4 * sqrt(2) and -3 * sqrt(2); their middle is sqrt(2) / 2,
  // which is sqrt(0.5).
  EXPECT_NEAR(SharedCameraSpace().ToLocal(position).x, std::sqrt(0.5f), 0.001f);
  EXPECT_EQ(camera->Size(), 2.5f);
  EXPECT_LT(Place().Length(), 0.001f);
}

TEST_F(IdleCamera, TheStageChoosesTheBoundsAndASavedViewServesOnce) {
  AddBounds(EnumCameraBoundsStage::Default, {40, 40});
  control.SetStage(EnumCameraBoundsStage::Default);
  game.Step(control.FocusCameraOn({50, 0, -50}, 3) + 0.1f);
  EXPECT_NEAR(RightEdge(), 20, 0.001f);

  control.SavePosition();
  // The first round returns to the saved view at the edge, 20. In the second nothing is saved any
  // more, so the view stays centred on the origin and its edge is half its width, the size 2 times
  // the aspect.
  for (const float edge : {20.0f, 2 * camera->Aspect()}) {
    game.Step(control.FocusCameraOn({}, 2) + 0.1f);
    control.ApplySavedPosition();
    game.Step();
    EXPECT_NEAR(RightEdge(), edge, 0.001f);
  }
}

}  // namespace
}  // namespace game
