// Time that a frame of a full house takes without drawing: 2,000 objects, and six characters who walk through them.
#include <cmath>
#include <memory>

#include "engine/content/layout.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "tools/bench/bench.h"
#include "world/characters/animation_player.h"
#include "world/characters/register_characters.h"
#include "world/rendering/iso.h"
#include "world/scene/register_scene.h"

namespace game {
namespace {

// Walks a circle of radius 5 around its parent's origin. The instance id shifts the angle, so that
// strollers don't all stand in one spot.
class Stroller final : public Component {
 public:
  void Update() override {
    const float angle = float(Scenes::Get().clock.time) + float(InstanceId());
    Placement().SetLocalPosition({5 * std::sin(angle), 0, 5 * std::cos(angle)});
    // 57.3 turns radians into degrees; the further 90 make the figure face along the circle
    // instead of outwards.
    Placement().SetLocalEuler({0, angle * 57.3f + 90, 0});
  }
};

struct FullHouse {
  FullHouse() {
    RegisterWorldScene();
    RegisterCharactersAndDecor();
    for (int i = 0; i < 2000; ++i) {
      SceneObject& thing = SceneObject::Create("thing");
      // Fills rows of 45: thing 100 stands at x = 10, z = 2.
      thing.transform.SetLocalPosition({float(i % 45), 0, float(i / 45)});
      thing.Add<SpriteRenderer>();
      thing.Add<IsoDepth>();
    }
    for (int i = 0; i < 6; ++i) {
      SceneObject& walker = MakeLayout("characters/veraz");
      walker.Add<Stroller>();
      auto& player = walker.Add<AnimationPlayer>();
      player.AddIdle("people/walk");
      player.Restart();
    }
  }

  // As a member it is built before the constructor's body runs, so the objects made there have a
  // scene to go to.
  Scenes scenes;
};

Bench walking("a frame of 2,000 objects and six walking characters", [](Bench& bench) {
  auto house = std::make_shared<FullHouse>();
  bench.ours([house] { house->scenes.Step(0.016f); });
  bench.against("a millisecond", 0.001);
});

}  // namespace
}  // namespace game
