#include "ui/natives/scene_natives.h"

#include "engine/base/data.h"
#include "engine/motion/animator.h"
#include "script/natives/core_natives.h"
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
  ASSERT_TRUE(game.StepUntil([&] { return tasks.Tick(), !tasks.IsBusy(); }, 2));
  EXPECT_EQ(lamp.transform.Position(), Vec3(3, 0, 0));
  EXPECT_TRUE(lamp.Get<Animator>()->IsIn("bright"));
}

TEST_F(MotionScripts, MissWhoShouldBeAnimated) {
  EXPECT_THROW(scripts.Run({Call("AnimCancel", Nil), Return(1)}), Error);
  EXPECT_NO_THROW(scripts.Run({Call("AnimSetTrigger", Nil, "light"), Return(1)}));
}

}  // namespace
}  // namespace game
