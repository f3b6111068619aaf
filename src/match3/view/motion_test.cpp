/*
 * Drives steps, springs, interpolation and shakes through frames of chosen lengths, and checks
 * which events are heard and where the object stands. StepRecord notes the events as letters, so
 * that one string shows their order, and its on_tick can play the part of the logic that moves
 * things in a step.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <string>

#include "engine/harness.h"
#include "match3/sim/creator.h"
#include "match3/view/spring_list.h"
#include "match3/view/time_step.h"
#include "match3/view/transform_interpolator.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_shake.h"

namespace game {
namespace {

struct StepRecord : ITimestepListener {
  void OnTimeStepEvent(TimeStep& step, TimeStepEvent event) override {
    // The letters follow the order of the enum's values: before, tick, after, update.
    heard += "btau"[static_cast<int>(event)];
    if (event == TimeStepEvent::ON_UPDATE) frame = step.DT;
    if (on_tick && event == TimeStepEvent::ON_TICK) on_tick();
  }
  std::string heard;
  float frame = 0;
  std::function<void()> on_tick;
};

TEST(TimeStep, CatchesUpInWholeSteps) {
  TimeStep step(M3Creator::DT);
  StepRecord listener;
  step.Subscribe(listener);
  // Subscribing twice must not double the events, which the strings below would show.
  step.Subscribe(listener);
  step.Update(0.02f);
  EXPECT_EQ(listener.heard, "u");
  // The rest of the frame before is dropped, so that the 0.12 s alone decide: two whole steps and
  // about 0.41 of a third.
  step.frame_time_accumulator = 0;
  step.Update(0.12f);
  EXPECT_EQ(listener.heard, "ubtabtau");
  EXPECT_NEAR(step.t, 0.41f, 0.01f);
  EXPECT_FLOAT_EQ(listener.frame, 0.12f);
  // The frame's length stood in DT only during ON_UPDATE.
  EXPECT_FLOAT_EQ(step.DT, M3Creator::DT);
  step.frame_time_accumulator = 0;
  step.Update(1);
  EXPECT_EQ(step.TICKS, 2 + 20);
}

TEST(SpringList, DipsAndComesToRestAtAnyFrameRate) {
  Harness game;
  // The last frame length is far longer than a smooth motion would allow; the dip must still be
  // seen and stay within bounds.
  for (float dt : {1 / 120.0f, 1 / 30.0f, 0.5f}) {
    SceneObject& chip = SceneObject::Create("chip");
    SpringList springs;
    const SpringInfo first = springs.AddUniqueOffsetY(chip, UIM3::spring_on_landed_chip_down__y);
    EXPECT_EQ(springs.AddUniqueOffsetY(chip, UIM3::spring_on_landed_chip_down__y).id, first.id);
    EXPECT_EQ(springs.list.size(), 1u);
    float lowest = 0, y = 0;
    for (float time = 0; springs.Has(chip); time += dt) {
      // Ends the test, which would otherwise loop forever, if the spring never comes to rest.
      ASSERT_LT(time, 2);
      chip.transform.SetLocalPosition({});  // as each frame does
      springs.Tick(dt);
      y = chip.transform.LocalPosition().y;
      lowest = std::min(lowest, y);
    }
    EXPECT_LT(lowest, -0.05f);
    EXPECT_GT(lowest, -0.5f);
    EXPECT_NEAR(y, 0, 0.05f);
  }
  SceneObject& gone = SceneObject::Create("gone");
  SpringList springs;
  springs.AddUniqueOffsetScale(gone, UIM3::spring_show_vfx_select_chip__scale);
  gone.Destroy();
  // The step lets the destruction take effect; the spring, whose object is gone, must then leave
  // the list at the next Tick.
  game.Step();
  springs.Tick(0.01f);
  EXPECT_TRUE(springs.list.empty());
}

// Moves by one unit in each step; on the screen it never jumps.
TEST(TransformInterpolator, GlidesBetweenSteps) {
  Harness game;
  SceneObject& chip = SceneObject::Create("chip");
  auto step = std::make_shared<TimeStep>(0.05f);
  StepRecord mover;
  Vec3 true_position;
  mover.on_tick = [&] {
    // The frame before has left the chip at a blended place, so this holds only if BEFORE_TICK has
    // restored the true one.
    EXPECT_EQ(chip.transform.LocalPosition(), true_position);
    chip.transform.SetLocalPosition(true_position += Vec3(1, 0));
  };
  step->Subscribe(mover);
  auto& interpolator = chip.Add<TransformInterpolator>();
  interpolator.Init(step);
  step->Update(0.051f);
  EXPECT_EQ(chip.transform.LocalPosition(), Vec3(1, 0));  // no blending from a pose of before
  float last = 1;
  for (int frame = 0; frame < 50; ++frame) {
    step->Update(0.016f);
    const float x = chip.transform.LocalPosition().x;
    EXPECT_GE(x, last);
    // A frame of 0.016 s is 0.32 of a 0.05 s step, so the chip should move about 0.32 units; a
    // jump would exceed 0.4.
    EXPECT_LE(x - last, 0.4f);
    last = x;
  }
  chip.Destroy();
  game.Step();
  // Only mover is left: the interpolator has unsubscribed when its object was destroyed.
  EXPECT_EQ(step->listeners.size(), 1u);
}

TEST(UIShake, ShakesOnceOrUntilStoppedAndKeepsTheLongerTime) {
  Harness game;
  auto& shake = SceneObject::Create("board").Add<UIShake>();
  game.Step();
  ConfM3UIShake args;
  args.duration = 0.5f;
  args.displace_x = 10;
  shake.RequestShake(args);
  shake.RequestShake(args);  // lost
  float farthest = 0;
  for (int i = 0; i < 25; ++i) {
    game.Step();
    farthest = std::max(farthest, std::abs(shake.Placement().LocalPosition().x));
  }
  EXPECT_GT(farthest, 5);
  EXPECT_TRUE(shake.IsShaking());
  game.Step(0.2f);
  EXPECT_FALSE(shake.IsShaking());

  shake.RequestContinuousShake(args, 5);
  shake.RequestContinuousShake(args, 3);
  EXPECT_FLOAT_EQ(shake.continuous_shake_countdown, 5);
  shake.RequestContinuousShake(args, 8);
  EXPECT_FLOAT_EQ(shake.continuous_shake_countdown, 8);
  shake.StopContinuousShake();
  EXPECT_TRUE(shake.IsShaking());
  // After the stop the shake still lasts its duration of 0.5 s, which this step exceeds.
  game.Step(0.6f);
  EXPECT_FALSE(shake.IsShaking());
}

}  // namespace
}  // namespace game
