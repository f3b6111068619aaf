#include "world/world_natives.h"

#include <gtest/gtest.h>

#include "engine/drawing/camera.h"
#include "engine/input/collider_2d.h"
#include "engine/input/event_system.h"
#include "testing/harness.h"

namespace game {
namespace {

TEST(WorldNatives, LetOneObjectAloneTakeTaps) {
  Harness game;
  SceneObject& eye = game.AddInterface();
  SceneObject* door = &SceneObject::Create("door");
  SceneObject* window = &SceneObject::Create("window");
  for (SceneObject* object : {door, window}) object->Add<BoxCollider2D>().size = {2, 2};
  game.Step();
  const auto takes_taps = [&](const SceneObject* object) {
    std::vector<PointerHit> hits;
    EventSystem::Current()->Raycast(eye.Get<Camera>()->WorldToScreen({}).XY(), hits);
    return std::ranges::any_of(hits, [&](const PointerHit& hit) { return hit.object == object; });
  };
  EXPECT_TRUE(takes_taps(door) && takes_taps(window));
  Undo guided = TapThroughTo(*door, *eye.Get<ColliderRaycaster>());
  EXPECT_TRUE(takes_taps(door) && !takes_taps(window));
  guided.Now();
  EXPECT_TRUE(takes_taps(door) && takes_taps(window));
}

}  // namespace
}  // namespace game
