/*
 * Tests the core natives by running small scripts, and the flow nodes by running them tick by
 * tick. Script results are compared as text, a value followed by its type, or as the message of
 * the Error that ended the script. Node results are compared as a string with one letter for each
 * tick. Both kinds of test need a live Scenes, because the waits read its clock, and time moves
 * only when a test calls Step.
 */
#include "core/text/tr.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"
#include "script/natives/core_natives.h"
#include "script/natives/host_types.h"
#include "script/nodes/flow_nodes.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

using namespace vexa;

class CoreNatives : public testing::Test {
 protected:
  // A thrown Error becomes its message, so one table can hold rows that expect a value and rows
  // that expect a failure.
  std::string ResultOf(const Expr& expr) {
    try {
      return scripts.Run({Return(expr)})->ToString();
    } catch (const Error& error) {
      return error.what();
    }
  }
  // Declared before the scripts, so it is there when they are set up and is destroyed after them.
  Scenes scenes;
  TestScripts scripts{&DiagnosticNatives(), &ReflectionNatives(), &VectorNatives()};
};

TEST_F(CoreNatives, ConvertNumbersAndTexts) {
  // Floor rounds down and not toward zero, and 2147483648 is one more than an int can hold. The
  // NextId row gives -1 because the left call runs first and ids rise by one. The last two rows
  // differ: Succeeds turns the Fail of Check into False, but lets the Error of Throw through. The
  // number 2 doesn't pass Check as a true condition.
  const std::pair<Expr, const char*> cases[] = {
      {Call("Floor", -0.5), "-1:<NUMBER>"},
      {Call("Atoi", " 42 "), "42:<NUMBER>"},
      {Call("Atoi", "+7"), "7:<NUMBER>"},
      {Call("Atoi", "4.2"), "No whole number: \"4.2\""},
      {Call("Atoi", ""), "No whole number: \"\""},
      {Call("Atoi", "2147483648"), "No whole number: \"2147483648\""},
      {Call("CRC32", "abc"), "891568578:<NUMBER>"},
      {Call("CRC32", "123456789"), "3421780262:<NUMBER>"},
      {Call("NextId") - Call("NextId"), "-1:<NUMBER>"},
      {Succeeds({Call("Check", 2)}), "False:<BOOL>"},
      {Succeeds({Call("Throw", "my words")}), "my words"},
  };
  for (const auto& [expr, result] : cases) EXPECT_EQ(ResultOf(expr), result);
}

TEST_F(CoreNatives, WaitThroughTheTickThatUsesTheTimeUp) {
  // A script that needn't wait still takes the one tick that runs it. The half second takes two
  // ticks of 0.25 and a third that finds the time used up; these fractions are exact in binary, so
  // the rest is exactly zero.
  const std::pair<double, int> cases[] = {{0, 1}, {-1, 1}, {0.5, 3}};
  for (const auto& [seconds, ticks] : cases) {
    // The seconds are part of the module name, so each case adds a module of its own.
    scripts.Add({Module("wait" + std::to_string(seconds)).Function("main", {}, {Call("Wait", seconds)})});
    ScriptTaskManager tasks;
    tasks.Add(Reference("wait" + std::to_string(seconds), "main"));
    int count = 0;
    for (; tasks.IsBusy(); ++count) {
      // The scene steps before the tasks tick, so that the first tick already has a delta of 0.25
      // to take off.
      scenes.Step(0.25f);
      tasks.Tick();
    }
    EXPECT_EQ(count, ticks) << seconds;
  }
}

TEST_F(CoreNatives, ComputeVectorsAndRotations) {
  const auto vector = [](double x, double y, double z) { return Call("NewVector3", x, y, z); };
  // The rows pin down the edges: a vector of length 0.000001 normalizes to zero, and Equals
  // accepts a difference of 0.000009 but not 0.00002. An angle with a zero vector is 0, and an
  // angle of -90 reads back as 270. The look_rot row turns the z axis onto the x axis, whatever
  // the length of the vector it came from.
  const std::pair<Expr, const char*> cases[] = {
      {Member(vector(1, 2, 3), "Vector3.len2"), "14:<NUMBER>"},
      {Member(Member(vector(0.000001, 0, 0), "Vector3.normalized"), "Vector3.x"), "0:<NUMBER>"},
      {CallOn(vector(0, 0, 0), "Vector3.Equals", vector(0.000009, 0, 0)), "True:<BOOL>"},
      {CallOn(vector(0, 0, 0), "Vector3.Equals", vector(0.00002, 0, 0)), "False:<BOOL>"},
      {CallOn(vector(1, 0, 0), "Vector3.Angle", vector(0, 1, 0)), "90:<NUMBER>"},
      {CallOn(vector(1, 0, 0), "Vector3.Angle", vector(0, 0, 0)), "0:<NUMBER>"},
      {Member(Member(Call("NewQuaternion", -90, 0, 0), "Quaternion.angles"), "Vector3.x"), "270:<NUMBER>"},
      {Member(CallOn(New("Quaternion"), "Quaternion.Mult", vector(1, 2, 3)), "Vector3.y"), "2:<NUMBER>"},
      {CallOn(CallOn(Member(vector(2, 0, 0), "Vector3.look_rot"), "Quaternion.Mult", vector(0, 0, 1)), "Vector3.Equals",
              vector(1, 0, 0)),
       "True:<BOOL>"},
  };
  for (const auto& [expr, result] : cases) EXPECT_EQ(ResultOf(expr), result);

  EXPECT_EQ(ResultOf(Member(Member(Call("NewTR", vector(1, 2, 3)), "TR.t"), "Vector3.z")), "3:<NUMBER>");

  const Var tr("tr"), v("v");
  // The 5 shows that the changed y reached tr, and that setting TR.r afterwards left TR.t alone.
  // The 3 shows that setting y left z as it was.
  EXPECT_EQ(scripts
                .Run({Set(v, vector(1, 2, 3)), SetMember(v, "Vector3.y", 5), Set(tr, New("TR")),
                      SetMember(tr, "TR.t", v), SetMember(tr, "TR.r", Call("NewQuaternion", 0, 0, 0)),
                      Return(ToText(Member(Member(tr, "TR.t"), "Vector3.y")) + ToText(Member(v, "Vector3.z")))})
                ->str(),
            "53");
}

struct Shop {
  int price = 3;
};
// Takes doubles, the type in which script numbers arrive, but hands items out as boxed
// std::int32_t, so a script needs ToInt to read one.
class Prices final : public IList {
 public:
  int Count() const override { return int(items.size()); }
  int IndexOf(const ObjectRef& v) const override {
    for (std::size_t i = 0; i < items.size(); ++i)
      if (items[i] == v.Unbox<double>()) return int(i);
    return -1;
  }
  // A negative index becomes a huge std::size_t, so at() throws for it just as for one past the
  // end.
  ObjectRef At(int i) const override { return ObjectRef::Box(std::int32_t(items.at(std::size_t(i)))); }
  void Add(const ObjectRef& v) override { items.push_back(v.Unbox<double>()); }
  std::vector<double> items;
};

TEST_F(CoreNatives, ReachRegisteredHostTypes) {
  Prices prices;
  HostType type{"game.Shop", "Shop"};
  // The getter boxes a std::int32_t while the setter unboxes a double, since a number written in a
  // script arrives as one.
  type.fields.push_back(
      {"price", [](const ObjectRef& obj) { return ObjectRef::Box(std::int32_t{obj.Get<Shop>()->price}); },
       [](const ObjectRef& obj, const ObjectRef& val) { obj.Get<Shop>()->price = int(val.Unbox<double>()); }});
  // Two methods share the name Times, and their order in the list is the index that GetMethodByIdx
  // takes: index 1 has factor 10, so 4 gives 40, and index 2 finds nothing.
  for (const int factor : {1, 10})
    type.methods.push_back({"Times", [factor](const ObjectRef&, const std::vector<ObjectRef>& args) {
                              return ObjectRef::Box(std::int32_t(args.at(0).Unbox<double>()) * factor);
                            }});
  // Without arguments it makes a new Shop; with any argument it gives a bare pointer to prices,
  // which stays owned by the test.
  type.create = [&](const std::vector<ObjectRef>& args) {
    return args.empty() ? ObjectRef(std::make_shared<Shop>()) : ObjectRef(static_cast<IList*>(&prices));
  };
  HostTypes::Add(type);

  const Var shop("shop"), t("t"), all("all");
  // A missing type gives nil, or an error when the second argument is true. The text "105" joins
  // three answers: a count of 1, index 0 and the item 5. ToIList gives nil for a text, but throws
  // for a host object that isn't a list.
  const std::pair<Body, const char*> cases[] = {
      {{Return(Call("TypeOf", "game.Inn") == nullptr)}, "True:<BOOL>"},
      {{Return(Call("TypeOf", "game.Inn", true))}, "No type game.Inn"},
      {{Set(t, Call("TypeOf", "game.Shop")), Set(shop, Call("New", t, List({}))),
        CallOn(CallOn(t, "Type.GetField", "price"), "FieldInfo.SetValue", shop, 8),
        Return(Call("ToInt", CallOn(CallOn(t, "Type.GetField", "price"), "FieldInfo.GetValue", shop)))},
       "8:<NUMBER>"},
      {{Set(t, Call("TypeOf", "game.Shop")), Return(Call("ToInt", CallOn(CallOn(t, "Type.GetMethodByIdx", "Times", 1),
                                                                         "MethodInfo.Invoke", nullptr, List({4}))))},
       "40:<NUMBER>"},
      {{Return(CallOn(Call("TypeOf", "game.Shop"), "Type.GetMethodByIdx", "Times", 2) == nullptr)}, "True:<BOOL>"},
      {{Set(all, Call("ToIList", Call("New", Call("TypeOf", "game.Shop"), List({1})))), CallOn(all, "IList.Add", 5),
        Return(ToText(Member(all, "IList.Count")) + ToText(CallOn(all, "IList.IndexOf", 5)) +
               ToText(Call("ToInt", CallOn(all, "IList.At", 0))))},
       "105:<STRING>"},
      {{Return(Call("ToIList", "text") == nullptr)}, "True:<BOOL>"},
      {{Return(Call("ToIList", Call("New", Call("TypeOf", "game.Shop"), List({}))))}, "Invalid cast: "},
      {{Return(Member(Call("GetType", 1), "Type.Name"))}, "double:<STRING>"},
  };
  for (const auto& [body, result] : cases) {
    std::string text;
    try {
      text = scripts.Run(body)->ToString();
    } catch (const Error& error) {
      text = error.what();
    }
    // Only the start is compared, because the "Invalid cast: " row leaves the rest of the message
    // open.
    EXPECT_EQ(text.substr(0, std::string(result).size()), result);
  }
}

using namespace SysScript;

// Steps the scene before each run, so a node sees a fresh delta even on its first one. The status
// value is the index into "NSFR", so the letters must keep the order of those values.
std::string Statuses(BehaviorTreeNode& node, int ticks, float seconds = 0.2f) {
  std::string text;
  while (ticks-- > 0) {
    Scenes::Get().Step(seconds);
    text += "NSFR"[int(node.run())];
  }
  return text;
}

TEST(FlowNodes, WaitForTimeTicksAndConditions) {
  Scenes scenes;
  int left = 2;
  const auto asked = [&] { return left-- > 0; };
  // With steps of 0.2 seconds, 0.4 have gone by the second run and 0.6 by the third, which is past
  // 0.5. The fourth run shows that a finished wait stays finished.
  EXPECT_EQ(Statuses(*MakeNode<WaitForSec>(0.5f), 4), "RRSS");
  EXPECT_EQ(Statuses(*MakeNode<WaitForTicks>(2), 3), "RRS");
  EXPECT_EQ(Statuses(*MakeNode<WaitForTicks>(0), 1), "S");
  // With left at 2 the condition holds twice and then fails, which ends the wait with success.
  EXPECT_EQ(Statuses(*MakeNode<DelegateWaitWhile>(asked), 3), "RRS");
  // Now the condition holds only once. If the node asked again on its second run, it would get
  // false and turn to the failing branch.
  left = 1;
  EXPECT_EQ(Statuses(*MakeNode<SysScript::If>(asked, MakeNode<WaitForTicks>(1), MakeNode<builtin::fail>()), 3), "RSS")
      << "asks only once";
}

TEST(FlowNodes, UndoOnceWhenTheBlockEnds) {
  int begun = 0, undone = 0;
  auto guard = MakeNode<DelegateGuard>([&] { ++begun; }, [&] { ++undone; });
  const auto tree = Script::Seq(std::move(guard), MakeNode<builtin::fail>());
  EXPECT_EQ(tree->run(), BHS::FAILURE);
  // Running the finished tree again must neither begin nor undo the guard a second time.
  tree->run();
  EXPECT_EQ(begun, 1);
  EXPECT_EQ(undone, 1);
}

// Waits the given number of frames before it ends or throws, so a failure shows up only after the
// wait.
Task<void> Later(int frames, bool fails) {
  while (frames-- > 0) co_await NextFrame();
  if (fails) throw Error("no luck");
}

class Host : public Component {};

TEST(FlowNodes, AwaitTasksAndRoutines) {
  Scenes scenes;
  std::string reported;
  const Subscription log = ListenToLog([&](const LogEvent& event) { reported += event.text; });
  EXPECT_EQ(Statuses(*MakeNode<AwaitAsyncTask>([] { return Later(2, false); }), 3), "RRS");
  // The exception of the task doesn't leave run(): the node fails and the message goes to the log,
  // where the listener picks it up.
  EXPECT_EQ(Statuses(*MakeNode<AwaitAsyncTask>([] { return Later(1, true); }), 2), "RF");
  EXPECT_NE(reported.find("no luck"), reported.npos);

  auto& host = SceneObject::Create("host").Add<Host>();
  GameScriptTaskManager tasks(host);
  tasks.Add(Script::Seq(MakeNode<PerformCoroutineTask>([] { return Later(1, false); })));
  // The first Tick starts the routine, which still has a frame to wait for. The scene steps carry
  // it past that, and the next Tick finds it done.
  tasks.Tick();
  EXPECT_TRUE(tasks.IsBusy());
  scenes.Step(0.1f);
  scenes.Step(0.1f);
  tasks.Tick();
  EXPECT_FALSE(tasks.IsBusy());
}

// Chains a nested routine, an awaited task and a final status, to show that the node works through
// them in order.
class Steps final : public IEnumeratorNode {
 public:
  explicit Steps(bool ends) : ends(ends) {}

 private:
  NodeSteps Pause() { co_yield BHS::RUNNING; }
  NodeSteps Routine() override {
    co_yield Pause();
    co_yield Await(Later(1, false));
    // Without this status the routine just runs out, and the test expects that to count as
    // failure.
    if (ends) co_yield BHS::SUCCESS;
  }
  bool ends;
};

TEST(FlowNodes, RunNestedSteps) {
  Scenes scenes;
  // The first R comes from Pause and the second from the awaited task; only the last letter
  // depends on ends.
  EXPECT_EQ(Statuses(*MakeNode<Steps>(true), 3), "RRS");
  EXPECT_EQ(Statuses(*MakeNode<Steps>(false), 3), "RRF");
}

TEST(FlowNodes, HearTheAnimationEventTheyWaitFor) {
  Scenes scenes;
  auto& host = SceneObject::Create("host").Add<Host>();
  const auto node = MakeNode<DelegateWaitAnimEvent>(host, "hit");
  EXPECT_EQ(node->run(), BHS::RUNNING);
  // The test adds no listener of its own; it fetches the one found on the object once the node has
  // run.
  auto& listener = *host.Owner().Get<AnimationEventListner>();
  listener.Event("start");
  EXPECT_EQ(node->run(), BHS::RUNNING);
  listener.Event("hit");
  EXPECT_EQ(node->run(), BHS::SUCCESS);
  // The node is still alive here, so it must have let go of the event when it finished and not
  // when destroyed.
  EXPECT_FALSE(listener.on_event.HasListeners());
}

TEST(FlowNodes, SwingUntilSomethingElseMovesTheObject) {
  Scenes scenes;
  auto& object = SceneObject::Create("chip");
  // The condition is always true, so the swing can't end by itself. Each call makes a new node on
  // the same object.
  const auto swing = [&] {
    return MakeNode<ChangeTransformInLoop>(
        object, 0.3f, [] { return true; }, Vec3{1, 0}, Vec3{2, 2, 2});
  };
  EXPECT_EQ(Statuses(*swing(), 40, 0.1f), std::string(40, 'R'));
  // Back to the start, so that the x checked below comes from the second swing and not from the
  // first.
  object.transform.ResetLocal();
  const auto node = swing();
  EXPECT_EQ(Statuses(*node, 2, 0.1f), "RR");
  EXPECT_GT(object.transform.LocalPosition().x, 0);
  // A position the node didn't set itself makes it finish with success, and it must leave the
  // object where it was put.
  object.transform.SetLocalPosition({5, 5});
  EXPECT_EQ(Statuses(*node, 1, 0.1f), "S");
  EXPECT_EQ(object.transform.LocalPosition(), Vec3(5, 5));
}

}  // namespace
}  // namespace game
