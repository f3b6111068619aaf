// Once things have settled, a frame allocates nothing.
#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
#include "engine/base/task.h"
#include "engine/drawing/particle_system.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"

// The sanitizer's run-time library calls these hooks at every allocation.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, std::size_t),
                                                         void (*freed)(const volatile void*));

namespace engine {
namespace {

int allocations = 0;

class Walker : public Component, public AnimationListener {
 public:
  int heard = 0;
  void Update() override { Placement().SetPosition({Scenes::Get().clock.time, 0}); }
  void OnAnimationEvent(const std::string&) override { ++heard; }
};

// Goes through one wait of each kind in every round, so that all of them fall within the counted
// frames.
Task<void> Wander() {
  while (true) {
    co_await NextFrame{};
    co_await Seconds{0.05f};
    co_await Until{[] { return Scenes::Get().clock.frame % 3 == 0; }};
    co_await EndOfFrame{};
  }
}

TEST(Allocation, ASettledFrameAllocatesNothing) {
  Scenes scenes;
  auto& object = SceneObject::Create("object");
  SceneObject::Create("child", &object);
  auto& walker = object.Add<Walker>();
  // The two states lead to each other after about 0.1 seconds each, so blends and the event "x"
  // keep recurring.
  object.Add<Animator>().SetSource(Data::Parse(R"({"states": {
    "a": {"tracks": {"child": {"scale": [[0, 1], [0.1, 2]], "rotation": [[0, 0], [0.1, 90]]}}, "events": [[0.1, "x"]], "then": {"to": "b", "blend": 0.05}},
    "b": {"length": 0.1, "then": "a"}}})"));
  auto& particles = object.Add<ParticleSystem>();
  particles.loops = true;
  particles.rate = 30;
  // A thousand round trips outlast the 6.4 seconds that the test simulates.
  Tweens::Get().ScaleTo(object, {2, 2, 2}, 0.1f, {.round_trips = 1000});
  walker.StartRoutine(Wander());
  // 4.8 simulated seconds let every repeating part come round many times, so that its buffers
  // reach their final size.
  for (int i = 0; i < 300; ++i) scenes.Step(0.016f);

  __sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { ++allocations; },
                                            [](const volatile void*) {});
  allocations = 0;
  // The count of events has to grow as well, or a scene that stands still would pass.
  const int heard = walker.heard;
  for (int i = 0; i < 100; ++i) scenes.Step(0.016f);
  // Taken before the checks, whose own allocations would be counted too.
  const int counted = allocations;
  EXPECT_EQ(counted, 0);
  EXPECT_GT(walker.heard, heard);
}

}  // namespace
}  // namespace engine
#endif
