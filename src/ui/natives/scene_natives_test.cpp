/*
 * Runs small scripts against one lamp that carries an animator, and checks what they did to it.
 * The tests add modules to the fixture's scripts, start them through a ScriptTaskManager and step
 * the game, or run a few calls directly. Most scripts reach the lamp by its transform, so finding
 * the object from its transform is tested along the way. Whether a wait succeeded is read from its
 * effects: the state, the position, the clock, or whether a later call was reached.
 */
#include "ui/natives/scene_natives.h"

#include "engine/base/data.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "script/natives/core_natives.h"
#include "script/nodes/animation_event_listener.h"
#include "testing/harness.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

using namespace vexa;

class MotionScripts : public testing::Test {
 protected:
  MotionScripts() {
    lamp.Add<Animator>().SetSource(Data::Parse(R"({"states": {"dark": {}, "bright": {}}, "on": {"light": "bright"}})"));
  }
  Harness game;
  SceneObject& lamp = SceneObject::Create("lamp");
  // Members are built in the order they are declared, so the game exists before the lamp is
  // created in it and outlives the scripts.
  TestScripts scripts{&DiagnosticNatives(), &VectorNatives(), &SceneNatives(), &MotionNatives()};
};

TEST_F(MotionScripts, MoveAndAnimateWhatIsKnownByItsTransform) {
  const Var place("place");
  scripts.Add({Module("room").Function(
      "main", {},
      {Set(place, Member(Call("SceneObjectFind", "lamp"), "SceneObject.transform")),
       Call("AnimSetTrigger", place, "light"), Call("TweenMove", place, Call("NewVector3", 3, 0, 0), 0.5)})});
  ScriptTaskManager tasks;
  tasks.Add(Reference("room", "main"));
  // The comma ticks the tasks first and then asks, so the last tick counts.
  ASSERT_TRUE(game.StepUntil([&] { return tasks.Tick(), !tasks.IsBusy(); }, 2));
  EXPECT_EQ(lamp.transform.Position(), Vec3(3, 0, 0));
  EXPECT_TRUE(lamp.Get<Animator>()->IsIn("bright"));
}

// Scripts go on when the awaited state has played once, or fail when it does not come.
TEST_F(MotionScripts, WaitForAnAnimation) {
  lamp.Get<Animator>()->SetSource(Data::Parse(
      R"({"states": {"dark": {}, "flash": {"length": 0.5, "then": "dark"}}, "on": {"flash": "flash", "cancel": "dark"}})"));
  const Var place("place");
  // Each case holds the module's name, the call that plays, the time it should take and whether
  // the script goes on. With the tolerance of 0.15, "played" may take from 0.45 to 0.75 for a
  // state of length 0.5.
  const std::tuple<const char*, Expr, float, bool> cases[] = {
      {"played", Call("AnimPlay", place, "flash"), 0.6f, true},
      {"fired", Call("AnimPlay", place, "flash", "Base Layer", "", 0), 0, true},
      {"unknown", Call("AnimPlay", place, "shine"), 0, true},
      {"another", Call("AnimPlay", place, "cancel"), 3.1f, false},
  };
  for (const auto& [name, play, seconds, succeeds] : cases) {
    scripts.Add({Module(name).Function("main", {},
                                       {Set(place, Member(Call("SceneObjectFind", "lamp"), "SceneObject.transform")),
                                        play, Call("SetActive", place, false)})});
    ScriptTaskManager tasks;
    tasks.Add(Reference(name, "main"));
    const float begin = Scenes::Get().clock.time;
    game.StepUntil([&] { return tasks.Tick(), !tasks.IsBusy(); }, 5);
    EXPECT_NEAR(Scenes::Get().clock.time - begin, seconds, 0.15f) << name;
    // Hiding the lamp is the script's last call, so a lamp that is still active shows that the
    // script failed before it.
    EXPECT_EQ(!lamp.IsActiveSelf(), succeeds) << name;
    lamp.SetActive(true);
    // The cases share the lamp. One second is enough for a flash of 0.5 to fall back to "dark"
    // before the next case.
    game.Step(1);
  }
}

TEST_F(MotionScripts, WaitForTheAnimationsEventOfJustThatName) {
  const Expr place = Member(Call("SceneObjectFind", "lamp"), "SceneObject.transform");
  scripts.Add({Module("lamp").Function("wait", {}, {Call("AnimWaitEvent", place, "lit")})});
  ScriptTaskManager tasks;
  const auto is_waiting = [&] {
    tasks.Tick();
    return tasks.IsBusy();
  };
  tasks.Add(Reference("lamp", "wait"));
  EXPECT_FALSE(is_waiting()) << "nothing there could raise it";

  auto& listener = lamp.Add<AnimationEventListner>();
  listener.Event("lit");
  // The first wait has already ended for want of a listener, so it has to be started anew.
  tasks.Add(Reference("lamp", "wait"));
  EXPECT_TRUE(is_waiting());
  listener.Event("Lit");
  EXPECT_TRUE(is_waiting());
  listener.Event("lit");
  EXPECT_FALSE(is_waiting());
  // A wait that is over must take its handler off the listener, or handlers would pile up there.
  EXPECT_FALSE(listener.on_event.HasListeners());
}

TEST_F(MotionScripts, MissWhoShouldBeAnimated) {
  EXPECT_THROW(scripts.Run({Call("AnimCancel", Nil), Return(1)}), Error);
  EXPECT_NO_THROW(scripts.Run({Call("AnimSetTrigger", Nil, "light"), Return(1)}));
}

}  // namespace
}  // namespace game
