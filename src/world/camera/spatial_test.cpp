/*
 * Moves a camera sideways along its own right axis and checks which actors are told of the active
 * area, and in what order. Actors append their name with a plus or a minus to one shared string,
 * which is emptied at each reading, so every expectation covers a single step.
 */
#include <gtest/gtest.h>

#include "engine/drawing/camera.h"
#include "testing/harness.h"
#include "world/camera/location_camera_space_choreographer.h"
#include "world/rendering/iso.h"

namespace game {
namespace {

struct NotingActor final : Component, ISpatialActor2D {
  Rect GetAABB(const ISpace2D&) override { return rect; }
  void OnActiveAreaEnter() override { *notes += "+" + Owner().Name(); }
  void OnActiveAreaExit() override { *notes += "-" + Owner().Name(); }

  Rect rect;
  std::string* notes = nullptr;
};

// The view reaches 5 to either side, the area of a still camera 7.5.
class ActiveArea : public testing::Test {
 protected:
  ActiveArea() {
    camera.SetAspect(1);
    camera.Placement().SetEuler(Iso::VIEW_ANGLES);
  }
  NotingActor& AddActor(const char* name, float left) {
    auto& actor = SceneObject::Create(name).Add<NotingActor>();
    actor.rect = {left, -1, 1, 2};
    actor.notes = &notes;
    choreographer.Register(actor);
    return actor;
  }
  std::string NotesAt(float right) {
    camera.Placement().SetPosition(camera.Placement().Right() * right);
    game.Step();
    return std::exchange(notes, "");
  }

  Harness game;
  std::string notes;
  Camera& camera = SceneObject::Create("camera").Add<Camera>();
  LocationCameraSpaceChoreographer& choreographer = LocationCameraSpaceChoreographer::Setup(camera);
};

TEST_F(ActiveArea, LiesAheadOfAMovingCameraAndTellsOfExitsFirst) {
  AddActor("touching", 7.5f);
  AddActor("behind", -7);
  EXPECT_EQ(NotesAt(0), "+behind");
  EXPECT_EQ(NotesAt(0), "");
  // Moving by 0.1 puts the area at -4.9 to 10.1, which drops the actor at -7 to -6 and takes in
  // the one at 7.5.
  EXPECT_EQ(NotesAt(0.1f), "-behind+touching");
  // Standing still again, the area is -7.4 to 7.6: the first is back, and the second now overlaps
  // by 0.1 and stays.
  EXPECT_EQ(NotesAt(0.1f), "+behind");
}

TEST_F(ActiveArea, ANewcomerWaitsForAChangeAndTheDestroyedHearNothing) {
  NotingActor& leaving = AddActor("leaving", 0);
  NotesAt(0);
  // AddActor has registered it already; the second registration must not lead to a second notice.
  choreographer.Register(AddActor("twice", 0));
  EXPECT_EQ(NotesAt(0), "");
  choreographer.ForceUpdate();
  EXPECT_EQ(NotesAt(0), "+twice");
  leaving.Owner().Destroy();
  EXPECT_EQ(NotesAt(100), "-twice");
}

}  // namespace
}  // namespace game
