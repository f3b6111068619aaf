#include <gtest/gtest.h>

#include <cmath>
#include <string>

#include "match3/sim/setup/creator.h"
#include "match3/view/motion/chip_springs.h"
#include "match3/view/motion/flight_trajectory.h"
#include "match3/view/motion/spring_list.h"
#include "match3/view/motion/time_step.h"
#include "match3/view/motion/transform_interpolator.h"
#include "match3/view/motion/ui_shake.h"
#include "match3/view/ui_m3.h"
#include "testing/harness.h"

namespace game {
namespace {

struct StepRecord : ITimestepListener {
  void OnTimeStepEvent(TimeStep& step, TimeStepEvent event) override {
    heard += "btau"[int(event)];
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
  step.Subscribe(listener);
  step.Update(0.02f);
  EXPECT_EQ(listener.heard, "u");
  step.frame_time_accumulator = 0;
  step.Update(0.12f);
  EXPECT_EQ(listener.heard, "ubtabtau");
  EXPECT_NEAR(step.t, 0.41f, 0.01f);
  EXPECT_FLOAT_EQ(listener.frame, 0.12f);
  EXPECT_FLOAT_EQ(step.DT, M3Creator::DT);
  step.frame_time_accumulator = 0;
  step.Update(1);
  EXPECT_EQ(step.TICKS, 2 + 20);
}

TEST(SpringList, DipsAndComesToRestAtAnyFrameRate) {
  Harness game;
  for (float dt : {1 / 120.0f, 1 / 30.0f, 0.5f}) {
    SceneObject& chip = SceneObject::Create("chip");
    SpringList springs;
    const SpringInfo first = springs.AddUniqueOffsetY(chip, ChipSprings::spring_on_landed_chip_down__y);
    EXPECT_EQ(springs.AddUniqueOffsetY(chip, ChipSprings::spring_on_landed_chip_down__y).id, first.id);
    EXPECT_EQ(springs.list.size(), 1u);
    float lowest = 0, y = 0;
    for (float time = 0; springs.Has(chip); time += dt) {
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
  SceneObject& held = SceneObject::Create("held");  // nobody places it anew
  SpringList springs;
  springs.AddUniqueOffsetY(held, ChipSprings::spring_on_landed_chip_down__y);
  while (springs.Has(held)) {
    springs.Tick(1 / 60.0f);
    ASSERT_NEAR(held.transform.LocalPosition().y, 0, 0.5f);
  }
  SceneObject& gone = SceneObject::Create("gone");
  springs.AddUniqueOffsetScale(gone, ChipSprings::spring_show_vfx_select_chip__scale);
  gone.Destroy();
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
    EXPECT_LE(x - last, 0.4f);
    last = x;
  }
  chip.Destroy();
  game.Step();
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
  EXPECT_EQ(shake.Placement().LocalPosition(), Vec3());

  shake.RequestContinuousShake(args, 5);
  shake.RequestContinuousShake(args, 3);
  EXPECT_FLOAT_EQ(shake.continuous_shake_countdown, 5);
  shake.RequestContinuousShake(args, 8);
  EXPECT_FLOAT_EQ(shake.continuous_shake_countdown, 8);
  shake.StopContinuousShake();
  EXPECT_TRUE(shake.IsShaking());
  game.Step(0.6f);
  EXPECT_FALSE(shake.IsShaking());

  args.duration = 0;  // a script that names the seconds alone
  shake.RequestContinuousShake(args, 1);
  game.Step(0.5f);
  EXPECT_NE(shake.Placement().LocalPosition(), Vec3());
  game.Step(1.2f);
  EXPECT_FALSE(shake.IsShaking() || shake.IsContinuousShake());
  EXPECT_EQ(shake.Placement().LocalPosition(), Vec3());
}

// A flyer arrives and never jumps.
void FlyAlong(M3ChipFlightTrajectory& way, Vec3 to) {
  SceneObject& flyer = SceneObject::Create("flyer");
  flyer.transform.SetPosition(way.path.front().coord);
  for (; way.travelled_time <= way.total_duration + 0.01f; way.Update(0.01f)) {
    const Vec3 before = flyer.transform.Position();
    way.ApplyTo(flyer);
    const Vec3 now = flyer.transform.Position();
    EXPECT_LT((now - before).XY().Length(), way.total_len * 0.025f);
  }
  EXPECT_LT((flyer.transform.Position() - to).XY().Length(), 0.001f);
  M3ChipFlightTrajectory::Release(way);
}

TEST(FlightTrajectory, LeadsRocketsRoundACircleToTheirTargets) {
  Harness scene;
  const Vec3 from{3, 3};
  for (const Vec3 to : {Vec3{8, 3}, Vec3{3, 8}, Vec3{0, 0}, Vec3{4, 4}, Vec3{3.5f, 2.5f}, Vec3{9, 1}})
    for (float start_angle : {0.0f, 90.0f, 200.0f, 315.0f})
      FlyAlong(M3ChipFlightTrajectory::ForRocket(1, from, to, start_angle), to);
}

TEST(FlightTrajectory, LetsAFeatherSinkFromAbove) {
  Harness scene;
  const Vec3 to{2, 2};
  auto& way = M3ChipFlightTrajectory::ForFeather(2, {-3, 4}, to);
  way.travelled_time = way.total_duration * 0.55f;
  SceneObject& feather = SceneObject::Create("feather");
  way.ApplyTo(feather);
  EXPECT_LT((feather.transform.Position() - Vec3{2, 3}).XY().Length(), 0.05f);
  way.travelled_time = way.total_duration * 0.7f;
  way.ApplyTo(feather);
  EXPECT_NEAR(feather.transform.Position().x, 1.8f, 0.02f) << "it came from the left and sways there first";
  EXPECT_NEAR(feather.transform.Euler().z, 345, 1);
  M3ChipFlightTrajectory::Release(way);
  FlyAlong(M3ChipFlightTrajectory::ForFeather(2, {-3, 4}, to), to);
}

}  // namespace
}  // namespace game
