/*
 * Builds small scenes from layout text, steps the game and checks the resulting orders, positions,
 * materials, animator states and pixels. The fixture registers the world's components and offers
 * helpers for objects and cameras, so each test states its scene and the expected numbers.
 */
#include <gtest/gtest.h>

#include "common/object_tree.h"
#include "engine/content/layout.h"
#include "engine/device/program.h"
#include "engine/drawing/camera.h"
#include "engine/motion/animator.h"
#include "testing/harness.h"
#include "world/rendering/iso.h"
#include "world/rendering/material_helpers.h"
#include "world/scene/register_scene.h"

namespace game {
namespace {

class WorldRendering : public testing::Test {
 protected:
  WorldRendering() { RegisterWorldScene(); }
  // Fails a test that leaves anything in the log. The message is evaluated on failure alone, so
  // front() is not called on an empty log.
  ~WorldRendering() override { EXPECT_TRUE(game.log.empty()) << game.log.front().text; }

  SceneObject& Make(const char* layout) {
    SceneObject& object = SceneObject::Create("made");
    ApplyLayout(object, Data::Parse(layout), "test");
    return object;
  }
  SceneObject& MakeCamera() {
    SceneObject& camera = MakeLayout("main/orthographic_camera");
    // FadingObjectOnOffscreen looks its camera up by this name and throws if there is none.
    camera.SetName("default_camera");
    return camera;
  }
  static Renderer& RendererAt(SceneObject& object, const char* path) { return *object.Find(path)->Get<Renderer>(); }

  Harness game;
};

// The sums of x and z are 0.5, 1.5 and 1.4, which round to 0, 2 and 1. The height of 7 must not
// count.
TEST_F(WorldRendering, OrderFallsWithDistanceAndHalvesGoToTheEvenNumber) {
  EXPECT_EQ(Iso::CalcOrder({0.5f, 0, 0}), 16000);
  EXPECT_EQ(Iso::CalcOrder({1.5f, 0, 0}), 15998);
  EXPECT_EQ(Iso::CalcOrder({2.4f, 7, -1}), 15999);
}

// The sofa is sorted when it appears at (1, 0, 1): 16000 - 2 + 5 = 16003. Moving the room changes
// the cat's order but not the sofa's, until UpdateOrder(0) takes its new sum of 5. The inactive
// tail must be sorted as well.
TEST_F(WorldRendering, WhatWalksIsSortedAllTheTimeAndWhatStandsWhenItIsTold) {
  SceneObject& room = Make(R"({"children": {
    "cat": {"iso": {}, "children": {"tail": {"active": false, "sprite": {}}}},
    "sofa": {"position": [1, 0, 1], "iso_depth": {"offset": 5}, "sprite": {}}}})");
  room.transform.SetPosition({3, 0, 0});
  game.Step();
  EXPECT_EQ(RendererAt(room, "cat/tail").order, 15997);
  EXPECT_EQ(RendererAt(room, "sofa").order, 16003);
  GetChild<IsoDepth>(room, "sofa").UpdateOrder(0);
  EXPECT_EQ(RendererAt(room, "sofa").order, 15995);
}

// The bird moves after the layout is applied, so the letter has already recorded its distance of
// (0, -1, 0) and ends at (2, 4, 3). The shadow takes its height from its offset and ignores the
// bird's 5.
TEST_F(WorldRendering, ConstraintsFollowTheirTargetInTheSameFrame) {
  SceneObject& all = Make(R"({"children": {"bird": {},
    "shadow": {"ground_constraint": {"target": "bird", "offset": [1, 0.1, 0]}},
    "letter": {"position": [0, -1, 0], "point_constraint": {"target": "bird"}}}})");
  all.Find("bird")->transform.SetPosition({2, 5, 3});
  game.Step();
  EXPECT_EQ(all.Find("shadow")->transform.Position(), Vec3(3, 0.1f, 3));
  EXPECT_EQ(all.Find("letter")->transform.Position(), Vec3(2, 4, 3));
}

// The target's layer "UIGame" selects sorting by queue: 3000 - 1 = 2999, and the order of 7 is
// reset to 0. The last two checks show that the other sprite's material kept its own values.
TEST_F(WorldRendering, ATintOrAQueueNeverReachesTheMaterialOfOthers) {
  SceneObject& all = Make(R"({"children": {"other": {"layer": "UIGame", "sprite": {}},
    "ghost": {"color_for_material": {"color": "#ff0000"}, "sprite": {}},
    "glow": {"sprite": {"order": 7}, "object_render_queue": {"target": "other"}}}})");
  game.Step();
  EXPECT_EQ(RendererAt(all, "ghost").SharedMaterial().Tint(), (Color{1, 0, 0, 1}));
  EXPECT_EQ(RendererAt(all, "glow").SharedMaterial().render_queue, 2999);
  EXPECT_EQ(RendererAt(all, "glow").order, 0);
  EXPECT_EQ(RendererAt(all, "other").SharedMaterial().Tint(), Color{});
  EXPECT_EQ(RendererAt(all, "other").SharedMaterial().render_queue, 3000);
}

// The spot starts in view, so the roof must fade out at once; moved 20 units along x, the spot
// leaves the view and the roof returns.
TEST_F(WorldRendering, ARoofIsSeenOnlyWhileItsSpotIsNot) {
  MakeCamera();
  SceneObject& roof = Make(R"({"fading_on_offscreen": {}, "children": {"pivot/sprite/fading_spot": {}},
    "animator": {"states": {"shown": {}, "hidden": {}}, "on": {"fadein": "shown", "fadeout": "hidden"}}})");
  game.Step(0.1f);
  EXPECT_TRUE(roof.Get<Animator>()->IsIn("hidden"));
  roof.transform.SetPosition({20, 0, 0});
  game.Step(0.1f);
  EXPECT_TRUE(roof.Get<Animator>()->IsIn("shown"));
}

TEST_F(WorldRendering, TheLightDarkensTheEdgesOfTheViewAtAnyZoom) {
  SceneObject& camera = MakeCamera();
  camera.Find("camera_light_buffer/light")->SetActive(true);
  // Two sizes show that the quad grows with the view: the centre keeps the same green, and two
  // opposite corners stay darker.
  for (const float size : {2.0f, 4.0f}) {
    camera.Get<Camera>()->SetSize(size);
    game.Step();
    const Picture view = DrawPicture();
    const auto green = [&](int x, int y) { return int(view.At(x, y) >> 8 & 255); };
    EXPECT_EQ(green(view.width / 2, view.height / 2), 0xc9);
    EXPECT_LT(green(2, 2), 0xa0);
    EXPECT_LT(green(view.width - 3, view.height - 3), 0xa0);
  }
}

}  // namespace
}  // namespace game
