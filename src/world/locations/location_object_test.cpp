#include "world/locations/location_object.h"

#include <gtest/gtest.h>

#include "common/object_tree.h"
#include "engine/content/layout.h"
#include "engine/drawing/particle_system.h"
#include "engine/motion/clip_player.h"
#include "records/progression/story_extras.h"
#include "records/save/state.h"
#include "testing/test_windows.h"
#include "world/locations/ambient_area.h"
#include "world/locations/animated_location_object.h"
#include "world/locations/location_object_manager.h"
#include "world/locations/locked_rooms_atlas_filter.h"
#include "world/locations/visual_path.h"
#include "world/scene/register_scene.h"

namespace game {
namespace {

class LocationThings : public testing::Test {
 protected:
  LocationThings() { RegisterWorldScene(); }
  ~LocationThings() override { EXPECT_TRUE(game.log.empty()) << game.log.front().text; }

  SceneObject& Make(const char* layout) {
    SceneObject& object = SceneObject::Create("thing");
    ApplyLayout(object, Data::Parse(layout), "test");
    return object;
  }
  AnimatedLocationObject& MakeRepair() {
    return *Make(R"({"layout": "locations/kinds/repair", "location_object": {"state": 0}, "iso_depth": {},
                     "children": {"old": {"sprite": {}}, "new": {"active": false, "sprite": {}}}})")
                .Get<AnimatedLocationObject>();
  }
  AnimatedLocationObject& MakePiece() {
    return *Make(R"({"layout": "locations/kinds/piece", "children": {"pic": {"sprite": {}}}})")
                .Get<AnimatedLocationObject>();
  }
  static ParticleSystem* EffectOn(const Component& thing) { return GetFirstComponent<ParticleSystem>(thing.Owner()); }

  TestUi game;
  LocationObjectManager table;
};

TEST_F(LocationThings, TheSaveKnowsAnObjectByItsPathAndKeepsRowsThatNameNothing) {
  SceneObject& room = Make(
      R"({"children": {"door": {"location_object": {"state": 0}}, "new": {"location_object": {"is_enabled": false}}}})");
  DataGame saved;
  for (const auto& [path, state] : {std::pair("thing/door", 1), {"thing/long_gone", 1}, {"thing/door", 2}}) {
    DataLocationObject& row = saved.location_objects.emplace_back();
    row.uuid = LocationObject::GetUUID(path);
    row.state = state;
  }
  table.Load(saved);
  auto& door = GetChild<LocationObject>(room, "door");
  auto& added = GetChild<LocationObject>(room, "new");
  table.SetupLocationObject(door);
  table.SetupLocationObject(added);
  EXPECT_EQ(door.state, 2);
  EXPECT_FALSE(door.Owner().IsActive());
  EXPECT_FALSE(added.Owner().IsActive());
  EXPECT_THROW(table.StateByUUID(added.GetUUID()), std::exception);

  added.SetState(3, true);
  table.SaveLocationObjectState(added);
  table.Save(saved);
  ASSERT_EQ(saved.location_objects.size(), 4u);
  EXPECT_EQ(saved.location_objects[3].state, 3);
  EXPECT_EQ(saved.location_objects[3].is_enabled, 1);
}

TEST_F(LocationThings, ALockedRoomsLaterPicturesWait) {
  using enum AssetLoading::AssetFilterStatus;
  ConfLockPartUUIDs conf;
  conf.mapping.emplace_back().name = "kitchen";
  conf.mapping.back().uuid = 7;
  SpriteAtlasLateBindingFilterBasedOnLockedRooms filter([this] { return &table; }, conf);
  EXPECT_EQ(filter.CheckStatusForAtlas("kitchen"), ShouldLoad);
  EXPECT_EQ(filter.CheckStatusForAtlas("hall_progress"), ShouldLoad);
  EXPECT_EQ(filter.CheckStatusForAtlas("house_kitchen_progress"), ShouldDeferLoading);
  table.SaveLocationObjectState(7, true, 0);
  EXPECT_EQ(filter.CheckStatusForAtlas("kitchen_progress"), ShouldDeferLoading);
  table.SaveLocationObjectState(7, true, 1);
  EXPECT_EQ(filter.CheckStatusForAtlas("kitchen_progress"), ShouldLoad);
}

TEST_F(LocationThings, ARepairPlaysAlsoInItsFirstFrameSparklesAndThenCostsNothing) {
  AnimatedLocationObject& repair = MakeRepair();
  SwitchAnimatedState(*repair.Owner().Get<LocationObject>(), 1);
  game.Step(0.3f);
  EXPECT_TRUE(game.IsShown("thing/old"));
  ASSERT_TRUE(EffectOn(repair));
  EXPECT_EQ(EffectOn(repair)->order, 16000);
  game.Step(3);
  EXPECT_FALSE(game.IsShown("thing/old"));
  EXPECT_TRUE(game.IsShown("thing/new"));
  EXPECT_FALSE(EffectOn(repair));
  EXPECT_FALSE(repair.Owner().Get<ClipPlayer>()->IsEnabled());
}

TEST_F(LocationThings, ASkipShowsTheEndAtOnceAndSwallowsOnlyTheEffectOfThatFrame) {
  AnimatedLocationObject& repair = MakeRepair();
  repair.Owner().Get<LocationObject>()->SetState(1, true);
  repair.SkipAnimation(1);
  repair.ShowVFX();
  EXPECT_TRUE(game.IsShown("thing/new"));
  EXPECT_FALSE(EffectOn(repair));
  repair.SkipAnimation(1);
  game.Step(0.1f);
  repair.ShowVFX();
  EXPECT_TRUE(EffectOn(repair));
}

TEST_F(LocationThings, WhatWasHiddenLooksWholeWhenItIsShownAgain) {
  AnimatedLocationObject& piece = MakePiece();
  game.Step();
  piece.Hide();
  ASSERT_TRUE(game.StepUntil([&] { return !piece.Owner().IsActive(); }));
  piece.Owner().SetActive(true);
  game.Step(2);
  EXPECT_TRUE(piece.Owner().IsActive());
  EXPECT_EQ(piece.Owner().Find("pic")->transform.LocalScale(), Vec3::One());
}

TEST_F(LocationThings, ALightSpawnHasAnEffectOfItsOwn) {
  auto& thing =
      *Make(
           R"({"animator": {"states": {"rest": {}}}, "animated_location_object": {"vfx": "@dust", "vfx_idle": "@hearts"}})")
           .Get<AnimatedLocationObject>();
  thing.Spawn(true);
  EXPECT_EQ(thing.GetVFX()->path, "effects/locations/hearts");
  thing.Spawn(false);
  EXPECT_EQ(thing.GetVFX()->path, "effects/locations/dust");
}

TEST_F(LocationThings, AnAmbientSoundFadesWithTheDistanceFromItsArea) {
  const auto& area =
      *Make(R"({"rotation": [90, 0, 0], "box_collider": {"size": [4, 2]}, "ambient_area": {}})").Get<AmbientArea>();
  game.Step();
  EXPECT_NEAR(area.VolumeAt({1.9f, 0, 0.9f}), 1, 0.001f);
  EXPECT_NEAR(area.VolumeAt({0, 0, 2.5f}), 0.5f, 0.001f);
  EXPECT_EQ(area.VolumeAt({9, 0, 0}), 0);
}

TEST_F(LocationThings, APathIsFollowedInItsTimeAndNoFarther) {
  auto& path =
      *Make(R"({"visual_path": {"points": [[0, 0], [1, 0], [2, 0], [3, 0]], "time_length": 2}})").Get<VisualPath>();
  EXPECT_NEAR(path.Follow(1).x, 1.5f, 0.01f);
  EXPECT_NEAR(path.Follow(5).x, 3, 0.01f);
}

}  // namespace
}  // namespace game
