// Bench of one frame of a busy scene: 2,000 active objects, 250 animators and 250 tweens at work, without drawing.
#include <cmath>
#include <memory>

#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"
#include "tools/bench/bench.h"

namespace {

using namespace engine;

constexpr const char* STATES = R"({
  "states": {"idle": {"loop": true, "tracks": {
    "a": {"position": [[0, [0, 0]], [0.5, [0, 1], "sine_in_out"], [1, [0, 0], "sine_in_out"]], "rotation": [[0, 0], [1, 360]]},
    "b": {"scale": [[0, 1], [0.5, 1.1], [1, 1]]}}}}
})";

class Mover : public Component {
 public:
  void Update() override { Placement().SetLocalPosition({std::sin(Scenes::Get().clock.time), 0}); }
};

struct BusyScene {
  // SceneObject::Create asks Scenes::Get() for the active scene, so this member has to exist
  // before the constructor body runs.
  Scenes scenes;

  BusyScene() {
    const Data states = Data::Parse(STATES);
    // Four objects a pass make 500 x 4 = 2,000; odd passes get an animator and even ones a tween,
    // 250 of each.
    for (int i = 0; i < 500; ++i) {
      SceneObject& root = SceneObject::Create("piece");
      SceneObject::Create("a", &root);
      SceneObject::Create("b", &root);
      SceneObject::Create("c", &root).Add<Mover>();
      if (i % 2)
        root.Add<Animator>().SetSource(states);
      else
        Tweens::Get().ScaleTo(root, {2, 2, 2}, 1, {.round_trips = 1000000});
    }
    // The first of these frames runs the starts that the set-up queued, so they stay out of the
    // measured frame.
    for (int i = 0; i < 10; ++i) scenes.Step(0.016f);
  }
};

Bench frame("a frame of 2,000 objects", [](Bench& bench) {
  auto busy = std::make_shared<BusyScene>();
  bench.ours([busy] { busy->scenes.Step(0.016f); });
});

}  // namespace
