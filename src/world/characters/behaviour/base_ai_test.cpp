/*
 * Counts the runs of a script that BaseAI ticks, and checks how long an animation event lasts. The
 * first test uses a leaf that never finishes, so the count depends on the ticks alone.
 */
#include "world/characters/behaviour/base_ai.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "testing/harness.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

struct EndlessAct final : BehaviorTreeTerminalNode {
  explicit EndlessAct(std::function<void()> act) : act(std::move(act)) {}
  BHS execute() override {
    act();
    return BHS::RUNNING;
  }
  std::function<void()> act;
};

TEST(BaseAI, RunsItsScriptOnceATickAndFallsSilentAfterAFailure) {
  Harness scene;
  auto& ai = SceneObject::Create("actor").Add<BaseAI>();
  ai.Init({});
  int runs = 0;
  ai.StartScript(std::make_unique<EndlessAct>([&] {
    if (++runs == 4) throw Error("stumbled");
    // Ticks from within a run: the first outer tick must still leave the count at 1.
    ai.Tick();
  }));
  ai.Tick();
  EXPECT_EQ(runs, 1);
  ai.schedule_rethink = true;
  ai.Tick();
  EXPECT_EQ(runs, 3);
  // The Error from the fourth run is expected to come out of Tick as a ScriptError.
  EXPECT_THROW(ai.Tick(), ScriptError);
  ai.Tick();
  EXPECT_EQ(runs, 4);
}

TEST(BaseAI, KeepsAnAnimationEventForOneTick) {
  Harness scene;
  auto& ai = SceneObject::Create("actor").Add<BaseAI>();
  ai.NewEventAnim("step");
  ai.Tick();
  ai.NewEventAnim("jump");
  ai.Tick();
  EXPECT_THAT(ai.anim_events, testing::ElementsAre("jump"));
}

}  // namespace
}  // namespace game
