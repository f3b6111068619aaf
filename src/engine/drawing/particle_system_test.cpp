/*
 * Steps small scenes by hand and checks particle effects and blended clips against the time that
 * has added up. Each expectation builds on the steps before it, so their order matters. The two
 * effects are parent and child, which shows how a call on the parent reaches the child.
 */
#include "engine/drawing/particle_system.h"

#include <gtest/gtest.h>

#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"

namespace engine {
namespace {

// Pooled effects end when the time has reached the duration; a looping one never does.
TEST(ParticleSystem, ItsTimeReachesTheDurationUnlessItLoops) {
  Scenes scenes;
  auto& once = SceneObject::Create("once").Add<ParticleSystem>();
  auto& round = SceneObject::Create("round", &once.Owner()).Add<ParticleSystem>();
  round.loops = true;
  round.burst = 3;
  // Twelve steps make 1.2 seconds: the looping effect has started over and stands at 0.2, while
  // the other rests at its duration.
  for (int i = 0; i < 12; ++i) scenes.Step(0.1f);
  EXPECT_EQ(once.Time(), once.duration);
  EXPECT_NEAR(round.Time(), 0.2f, 1e-3);
  EXPECT_GE(round.Count(), 3);
  EXPECT_TRUE(once.IsAlive());
  // Stopping the parent also ends the child's loop, which is why the child's time rests at its
  // duration further down.
  once.StopEmitting();
  EXPECT_GT(round.Count(), 0);  // they live on
  for (int i = 0; i < 12; ++i) scenes.Step(0.1f);
  EXPECT_FALSE(once.IsAlive());
  EXPECT_EQ(round.Time(), round.duration);
  once.Owner().SetActive(false);
  once.Owner().SetActive(true);
  EXPECT_EQ(once.Time(), 0);  // from the pool it plays anew
  once.Clear();
  EXPECT_EQ(round.Count(), 0);
}

std::shared_ptr<const AnimationClip> Clip(const char* json) {
  return AnimationClip::Read(Data::Parse(json), "clip");
}

TEST(ClipPlayer, FadesQueuesAndObeysWhoDrivesItByHand) {
  Scenes scenes;
  auto& body = SceneObject::Create("body");
  auto& player = body.Add<ClipPlayer>();
  const auto walk = Clip(R"({"length": 1, "tracks": {"": {"position": [0, 0]}}})");
  const auto sit = Clip(R"({"length": 1, "loop": true, "tracks": {"": {"position": [8, 0], "rotation": 90}}})");
  player.AddClip(walk, "walk");
  player.AddClip(sit, "sit");
  EXPECT_EQ(&player.AddClip(walk, "sit"), player.Find("sit"));
  EXPECT_FALSE(player.Play("fly"));
  player.Queue("fly");
  EXPECT_FALSE(player.IsPlaying());

  player.Queue("walk", QueueMode::Now);
  player.Queue("sit");
  scenes.Step(0.5f);
  EXPECT_TRUE(player.IsPlaying("walk") && !player.IsPlaying("sit"));
  // With 1.1 seconds the walk is past its length of 1, so the queued clip takes its turn.
  scenes.Step(0.6f);
  EXPECT_TRUE(player.IsPlaying("sit") && !player.IsPlaying("walk"));
  player.CrossFade("walk", 0.4f);
  scenes.Step(0.1f);
  // A quarter of the fade is over: 0.25 * 0 + 0.75 * 8 = 6.
  EXPECT_NEAR(body.transform.LocalPosition().x, 6, 1e-4);
  scenes.Step(0.4f);
  EXPECT_FALSE(player.IsPlaying("sit"));

  // Cutscenes play it like this: times and weights are written, nothing moves by itself.
  for (auto& state : player.States()) state->speed = 0, state->time = 0.25f;
  player.Play("walk");
  player.Blend("sit", 1, 0);
  player.Find("walk")->weight = 0.75f;
  player.Find("sit")->weight = 0.25f;
  for (int i = 0; i < 3; ++i) scenes.Step(1);
  // The written weights give 0.75 * 0 + 0.25 * 8 = 2.
  EXPECT_NEAR(body.transform.LocalPosition().x, 2, 1e-4);
  EXPECT_EQ(player.Find("walk")->time, 0.25f);
}

}  // namespace
}  // namespace engine
