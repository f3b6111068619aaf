/*
 * The tests let a cutscene's clock drive clips and read the outcome from the actor's x, which
 * shows a clip's time as well as its weight. Node makes a timeline node and registers its clip,
 * and Tick prepares, plays and samples in that order. Nodes count in frames, 30 to the second, but
 * Tick takes seconds.
 */
#include "world/characters/animation_player.h"

#include <gtest/gtest.h>

#include "core/text/format.h"
#include "testing/harness.h"
#include "world/cutscenes/model/cutscene_nodes.h"

namespace game {
namespace {

// Slide makes a clip that leads its object along x, from one place to another in two seconds.
AnimationPlayer::Clip Slide(const std::string& name, int from, int to, bool loops = false) {
  const std::string keys = Format("[[0, [{0}, 0]], [2, [{1}, 0]]]", {from, to});
  const std::string text = R"({"tracks": {"": {"position": )" + keys + R"(}}, "loop": )" + (loops ? "true}" : "false}");
  return AnimationClip::Read(Data::Parse(text), name);
}

class DrivenClips : public testing::Test {
 protected:
  DrivenClips() {
    player.AddClip(Slide("idle", 100, 100, true), "idle");
    player.AddIdle("idle");
  }

  CutsceneTimelineAnimation Node(AnimationPlayer::Clip clip, float start, float finish) {
    player.AddClip(clip, clip->name);
    CutsceneTimelineAnimation node;
    node.clip = clip;
    node.clip_name = clip->name;
    node.start = start;
    node.finish = finish;
    return node;
  }
  void Tick(std::initializer_list<CutsceneTimelineAnimation> due, float time) {
    player.PrepareForSample(due.size() > 0);
    for (const CutsceneTimelineAnimation& node : due) player.Play(node, time);
    player.Sample();
  }
  float x() const { return player.Placement().LocalPosition().x; }

  Harness scene;
  AnimationPlayer& player = SceneObject::Create("actor").Add<AnimationPlayer>();
};

TEST_F(DrivenClips, StandWhereTheCutscenesClockSays) {
  using enum CutsceneWrapMode;
  const struct {
    CutsceneWrapMode mode;
    float speed, cut, time, in_clip;
  } cases[] = {{ONCE, 1, 0, 1.5f, 0.5f},  {ONCE, 1, 0, 4.5f, 2},     {ONCE, 1, 15, 1.5f, 1}, {LOOP, 1, 0, 3.5f, 0.5f},
               {LOOP, -1, 0, 2.5f, 0.5f}, {LOOP, 2, 0, 1.25f, 0.5f}, {PINGPONG, 1, 0, 4, 1}, {PINGPONG, 1, 0, 5, 0},
               {SCALE, 1, 0, 2, 0.5f},    {SCALE, -2, 0, 2, 1.5f}};
  // The node begins at frame 30, or 1 s, and lasts 4 s, while the clip has 2 s. PINGPONG at 4 s is
  // 3 s in and thus 1 s into the way back, so x is 1. SCALE at 2 s is a quarter through, at 0.5,
  // and from the end with a negative speed, at 1.5.
  for (const auto& c : cases) {
    CutsceneTimelineAnimation node = Node(Slide("clock", 0, 2), 30, 150);
    node.mode = c.mode;
    node.speed = c.speed;
    node.offset_from_begin = c.cut;
    Tick({node}, c.time);
    scene.Step(0.1f);
    EXPECT_NEAR(x(), c.in_clip, 1e-4) << "case " << &c - cases;
  }
}

TEST_F(DrivenClips, FadeIntoEachOtherWhileTheyOverlap) {
  const auto first = Node(Slide("a", 0, 0), 0, 60), second = Node(Slide("b", 10, 10), 30, 90);
  // They overlap from 1 s to 2 s, so at 1.25 s the second weighs a quarter: 10 * 0.25 = 2.5.
  Tick({first, second}, 1.25f);
  EXPECT_NEAR(x(), 2.5f, 1e-4);

  const auto walk = Node(Slide("walk", 0, 2), 0, 60), again = Node(walk.clip, 30, 90);
  // Both nodes use one clip at different times, 1.5 s and 0.5 s, so it needs a state under a
  // second name.
  player.AddClip(walk.clip, "walk(Blend)");
  Tick({walk, again}, 1.5f);
  EXPECT_NEAR(x(), (1.5f + 0.5f) / 2, 1e-4);
}

TEST_F(DrivenClips, FadeIntoTheIdleOneAfterTheLastUnlessThatLoops) {
  Tick({Node(Slide("bow", 0, 0), 300, 360)}, 12);
  Tick({}, 12.1f);
  scene.Step(AnimationPlayer::TO_IDLE_BLEND_TIME / 2);
  EXPECT_NEAR(x(), 50, 8);
  scene.Step(AnimationPlayer::TO_IDLE_BLEND_TIME);
  EXPECT_EQ(x(), 100);

  Tick({Node(Slide("sleep", 0, 2, true), 0, 30)}, 1);
  Tick({}, 1.1f);
  // The loop goes on from 1 s by itself: 1 + 1.5 = 2.5, which wraps to 0.5.
  scene.Step(1.5f);
  EXPECT_NEAR(x(), 0.5f, 0.03f);
}

TEST_F(DrivenClips, StayInTheLastPoseOfAThingWithoutAnIdleOne) {
  AnimationPlayer& thing = SceneObject::Create("thing").Add<AnimationPlayer>();
  CutsceneTimelineAnimation fall = Node(Slide("fall", 0, 2), 0, 60);
  // Node gave the clip to `player`, so `thing` has to take it from the node.
  thing.StandAfter(fall);
  for (int i = 0; i < 3; ++i) {
    scene.Step(0.7f);
    EXPECT_EQ(thing.Placement().LocalPosition().x, 2);
  }
}

}  // namespace
}  // namespace game
