/*
 * Runs a script that waits for an animation event on a scene object, and checks that the wait ends
 * at once without a listener and otherwise only on the exact name.
 */
#include "world/quests/natives.h"

#include <gtest/gtest.h>

#include "script/natives/core_natives.h"
#include "script/nodes/animation_event_listener.h"
#include "testing/test_scripts.h"
#include "testing/test_windows.h"
#include "ui/natives/scene_natives.h"

namespace game {
namespace {

TEST(QuestNatives, WaitForTheAnimationsEventOfJustThatName) {
  TestUi game;
  TestScripts scripts{&DiagnosticNatives(), &VectorNatives(), &SceneNatives(), &QuestNatives()};
  const vexa::Expr target = vexa::Member(vexa::Call("SceneObjectFind", "door"), "SceneObject.transform");
  scripts.Add({vexa::Module("door").Function("wait", {}, {vexa::Call("AnimWaitEvent", target, "shut")})});
  SceneObject& door = SceneObject::Create("door");
  ScriptTaskManager tasks;
  // Ticks once before asking, so the script has run since the last event.
  const auto is_waiting = [&] {
    tasks.Tick();
    return tasks.IsBusy();
  };

  tasks.Add(vexa::Reference("door", "wait"));
  EXPECT_FALSE(is_waiting()) << "nothing there could raise it";

  auto& listener = door.Add<AnimationEventListner>();
  // Raised before the wait begins, so it must not end it.
  listener.Event("shut");
  tasks.Add(vexa::Reference("door", "wait"));
  EXPECT_TRUE(is_waiting());
  listener.Event("Shut");
  EXPECT_TRUE(is_waiting());
  listener.Event("shut");
  EXPECT_FALSE(is_waiting());
  // A finished wait has to take its handler off the listener.
  EXPECT_FALSE(listener.on_event.HasListeners());
}

}  // namespace
}  // namespace game
