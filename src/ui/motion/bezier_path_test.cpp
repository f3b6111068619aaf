/*
 * Checks the curve first in C++ and then through the script natives, on one path from (0, 0) to
 * (8, 0) with both tails 4 above their ends. The second half holds a script value on the path
 * while its object is destroyed.
 */
#include "ui/motion/bezier_path.h"

#include "engine/scene/scene.h"
#include "script/natives/core_natives.h"
#include "testing/test_scripts.h"
#include "ui/natives/scene_natives.h"
#include "ui/natives/ui_natives.h"

namespace game {
namespace {

// The native is a plain function that captures nothing, so the test passes it the path through
// this variable.
BezierPath* current;
BezierPath* Path() {
  return current;
}

TEST(BezierPath, LeadsScriptsAlongItsCurve) {
  Scenes scenes;
  auto& path = SceneObject::Create("path").Add<BezierPath>();
  const auto point = [](Vec3 at, Vec3 tail) {
    auto& object = SceneObject::Create("point");
    object.transform.SetPosition(at);
    auto& end = SceneObject::Create("tail", &object);
    end.transform.SetPosition(tail);
    object.Add<BezierPathPoint>().tail = &end;
    return object.Get<BezierPathPoint>();
  };
  path.src = point({0, 0}, {0, 4});
  path.dst = point({8, 0}, {8, 4});
  // At one half the weights are 1/8, 3/8, 3/8 and 1/8, so x is 3 + 1 = 4 and y is 1.5 + 1.5 = 3.
  EXPECT_EQ(path.PointAlongPath(0.5f), Vec3(4, 3));
  EXPECT_EQ(path.Item(4), Vec3());

  current = &path;
  const NativeList paths{Fn("Path", Path)};
  TestScripts scripts({&VectorNatives(), &SceneNatives(), &UINatives(), &paths});
  using namespace vexa;
  const auto x_of = [](const char* point) { return Member(Member(Call("Path"), point), "Vector3.x"); };
  // Start and end have x 0 and 8, so the sum is 8; with the two swapped it would be 80.
  EXPECT_EQ(scripts.Run({Return(x_of("BezierPath.p0") * 10 + x_of("BezierPath.p3"))})->num(), 8);

  // Objects of the scene that scripts hold may go: the script then has nil, and nothing can be read of it.
  const Var p("p");
  scripts.Add({Module("m")
                   .Function("main", {p}, {Return(p == Nil)})
                   .Function("read", {p}, {Return(Member(p, "BezierPath.p0"))})});
  DynVal* held = DynVal::NewObj(&path);
  // The value must outlive several calls, so the test keeps its own reference until the Release
  // below.
  held->Retain();
  EXPECT_FALSE(scripts.Call("m", "main", {held})->bval());
  path.Owner().Destroy();
  EXPECT_TRUE(scripts.Call("m", "main", {held})->bval());
  EXPECT_THROW(scripts.Call("m", "read", {held}), Error);
  held->Release();
}

}  // namespace
}  // namespace game
