/*
 * Checks tweens, timelines, easings and curves against numbers worked out by hand. The tween tests
 * move time with scenes.Step and chosen deltas, and their callbacks append words to a string, so
 * one comparison shows which calls came, in which order and how often. The timeline is ticked
 * directly, and easings and curves are plain calls.
 */
#include "engine/motion/tween.h"

#include <gtest/gtest.h>

#include <cmath>
#include <string>

#include "engine/base/curve.h"
#include "engine/scene/scene.h"

namespace engine {
namespace {

// Members are set up in this order, and scenes has to come first: Tweens::Get throws while no
// Tweens exists.
class TweenTest : public testing::Test {
 protected:
  Scenes scenes;
  Tweens& tweens = Tweens::Get();
  SceneObject& object = SceneObject::Create("object");
  std::string heard;
};

TEST_F(TweenTest, WritesNothingBeforeTheDelayAndTheEndExactly) {
  object.transform.SetLocalPosition({9, 9, 9});
  const int id = tweens.MoveTo(object, {1, 2, 3}, 0.4f, {.delay = 0.2f, .then = [&](auto) { heard += "done "; }});
  object.transform.SetLocalPosition({5, 5, 5});
  // The time goes from -0.2 to 0, where nothing is written yet, so the position set during the
  // delay stays.
  scenes.Step(0.2f);
  EXPECT_EQ(object.transform.Position(), Vec3(5, 5, 5));
  // Half of the 0.4 s has passed: 0.5 to the fourth is 0.0625, and 9 - 8 * 0.0625 is 8.5. The 5
  // set meanwhile plays no part.
  scenes.Step(0.2f);
  // Unless told otherwise the way begins slowly, as a fourth power, from where the object stood when the tween was
  // started.
  EXPECT_NEAR(object.transform.Position().x, 9 - 8 * std::pow(0.5f, 4), 1e-4);
  EXPECT_TRUE(tweens.IsActive(id) && tweens.IsAnyOn(object));
  scenes.Step(5);
  EXPECT_EQ(object.transform.Position().y, 2);
  // One more frame shows that `then` isn't called again.
  scenes.Step(0.1f);
  EXPECT_EQ(heard, "done ");
  EXPECT_FALSE(tweens.IsActive(id) || tweens.IsAnyOn(object));
}

TEST_F(TweenTest, ATargetThatGoesCompletesTheTweenAndStoppingIsSilent) {
  const auto hear = [&](Ref<SceneObject> o) { heard += o ? "alive " : o.IsGone() ? "gone " : "none "; };
  auto& doomed = SceneObject::Create("doomed");
  tweens.ScaleTo(doomed, {2, 2, 2}, 1, {.delay = 5, .then = hear});
  doomed.Destroy();
  // A single short step is enough despite the delay of 5, because a gone object ends its tween at
  // once.
  scenes.Step(0.1f);
  EXPECT_EQ(heard, "gone ");

  heard.clear();
  const int silent = tweens.ScaleTo(object, {2, 2, 2}, 1, {.then = hear});
  tweens.Stop(silent, TweenEnd::AtTarget);
  EXPECT_EQ(object.transform.LocalScale(), Vec3(2, 2, 2));
  EXPECT_EQ(heard, "");
  tweens.Stop(tweens.ScaleTo(object, {3, 3, 3}, 1, {.then = hear}), TweenEnd::AtTargetWithCall);
  EXPECT_EQ(heard, "alive ");
  tweens.ScaleTo(object, {9, 9, 9}, 1, {.then = hear});
  tweens.StopAllOn(object);
  // The scale stays at 3 and nothing more is heard, although the time would have sufficed to reach
  // 9.
  scenes.Step(2);
  EXPECT_EQ(object.transform.LocalScale(), Vec3(3, 3, 3));
  EXPECT_EQ(heard, "alive ");
}

TEST_F(TweenTest, SeveralRunOnOneObjectAndCallbacksMayStartMore) {
  tweens.ScaleTo(object, {1.2f, 1.2f, 1.2f}, 0.25f, {.round_trips = 1});
  tweens.RotateTo(object, {0, 0, 350}, 0.25f, {.easing = Easing::Linear});
  // Without duration the first step has progress 1 and `then` follows in the same frame. The move
  // it starts waits for the next frame, where 0.125 s covers its 0.1 s.
  tweens.Run(object, 0, [&](SceneObject&, float e) { heard += e == 1 ? "end " : "bad "; }, {.then = [&](auto o) {
               Tweens::Get().MoveLocalTo(*o, {7, 0, 0}, 0.1f);
             }});
  scenes.Step(0.125f);
  EXPECT_EQ(heard, "end ");
  EXPECT_EQ(object.transform.LocalPosition(), Vec3());
  // The shorter way to 350 is -10, so halfway stands at -5, which reads as 355.
  EXPECT_NEAR(object.transform.Euler().z, 355, 1e-3);
  scenes.Step(0.125f);
  // This is the turning point of the round trip; another 0.25 s leads back to the start.
  EXPECT_NEAR(object.transform.LocalScale().x, 1.2f, 1e-5);
  EXPECT_EQ(object.transform.LocalPosition(), Vec3(7, 0, 0));
  scenes.Step(0.25f);
  EXPECT_EQ(object.transform.LocalScale(), Vec3::One());
}

TEST(Timeline, RunsItsPartsInTurnAndEndsOnce) {
  std::string heard;
  TweenTimeline flow;
  flow.Add(0, 0.15f, Easing::QuadraticEaseOut, [&](float e) { heard += "a" + std::to_string(int(e * 100)) + " "; });
  flow.Add(0.45f, 0.5f, Easing::QuadraticEaseIn, [&](float e) { heard += "b" + std::to_string(int(e * 100)) + " "; });
  flow.then = [&] { heard += "end "; };
  flow.Tick(0);
  flow.Tick(0.2f);
  // The clock stands at 0.7, so b is 0.25 into its 0.5: half the way, squared, is 25 percent.
  flow.Tick(0.5f);
  flow.Tick(1);
  flow.Tick(1);
  EXPECT_EQ(heard, "a0 a100 b25 b100 end ");
}

TEST(Easing, CurvesHaveTheNumbersOfTheData) {
  const struct {
    int number;
    float at_quarter;
  } cases[] = {{0, 0.25f},      {1, 0.25f},      {2, 0.005524f},  {3, 0.823223f},  {4, 0.0625f},
               {5, 0.4375f},    {6, 0.125f},     {7, 0.011969f},  {8, 0.031754f},  {9, -0.064137f},
               {10, 0.817410f}, {11, 0.683594f}, {12, 0.003906f}, {13, 0.076120f}, {14, 0.382683f},
               {15, 0.015625f}, {16, 0.578125f}, {17, 0.25f},     {100, 0.25f},    {-3, 0.25f}};
  for (const auto& [number, expected] : cases) {
    const Easing easing = EasingOf(number);
    EXPECT_NEAR(Ease(easing, 0.25f), expected, 1e-5) << number;
    EXPECT_NEAR(Ease(easing, 0), 0, 1e-6) << number;
    // A length of 0 counts as done, whatever time has passed.
    EXPECT_EQ(Ease(easing, 5, 0), 1) << number;
  }
  EXPECT_NEAR(Ease(Easing::BounceEaseOut, 0.5f), 0.765625f, 1e-6);
}

TEST(Curve, PassesItsKeysAndIsFlatOutside) {
  const Curve curve = Curve::EaseInOut();
  EXPECT_EQ(curve.At(-1), 0);
  // 3 t^2 - 2 t^3 at a quarter is 0.1875 - 0.03125.
  EXPECT_NEAR(curve.At(0.25f), 0.15625f, 1e-6);
  EXPECT_EQ(curve.At(2), 1);
  EXPECT_NEAR(Curve::Linear(0, 1, 2, 0).At(0.5f), 0.75f, 1e-6);
  // Here x is 2 * 0.25 / 0.5 = 1, so 20 / 2.715, about 7.37, is left.
  float velocity = 0;
  // An object without speed has d (1 + x) / (1 + x + 0.48 x^2 + 0.235 x^3) left to go, where x = 2 dt / time.
  EXPECT_NEAR(SmoothDamp(10, 0, velocity, 0.5f, 0.25f), 10 * 2 / 2.715f, 1e-4);
}

}  // namespace
}  // namespace engine
