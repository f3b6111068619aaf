/*
 * Checks the life of objects and components, the order of the frame, scenes, time, placement and
 * the rotation math. Recorder and Stepper append a word to the shared string heard from each hook
 * they override; a test plays frames with Step and compares the string with the expected order.
 * Hear also empties the string, so each comparison covers only what happened since the one before.
 * The fixture owns a Scenes, which SceneObject::Create finds through Scenes::Get().
 */
#include "engine/scene/scene.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/base/task.h"
#include "engine/motion/animation.h"
#include "engine/motion/tween.h"

namespace engine {
namespace {

std::string heard;  // what the recorders did, in order

class Recorder : public Component {
 public:
  // The hooks read the name when they run. Add already fires OnCreated and OnEnabled on an active
  // object, before a test can set a name, so those entries say "r".
  std::string name = "r";
  std::function<void()> in_start, in_update;

  void OnCreated() override { heard += name + ":created "; }
  void OnEnabled() override { heard += name + ":on "; }
  void OnDisabled() override { heard += name + ":off "; }
  void OnDestroyed() override { heard += name + ":destroyed "; }
  void Start() override {
    heard += name + ":start ";
    if (in_start) in_start();
  }
  void Update() override {
    heard += name + ":update ";
    if (in_update) in_update();
  }
};
class SpecialRecorder : public Recorder {};

// The test framework builds a new fixture for each test, so no objects carry over; heard is global
// and has to be cleared by hand.
class SceneTest : public testing::Test {
 protected:
  SceneTest() { heard.clear(); }
  std::string Hear() { return std::exchange(heard, {}); }
  Scenes scenes;
};

TEST_F(SceneTest, StartWaitsForTheFrameAndKeepsTheOrderOfAttaching) {
  auto& window = SceneObject::Create("window");
  auto& first = window.Add<Recorder>();
  auto& second = window.Add<Recorder>();
  first.name = "a";
  second.name = "b";
  // The second component is renamed by the first one's start. "B:start" in the log shows that the
  // starts run one after the other, in attach order.
  first.in_start = [&] { second.name = "B"; };
  EXPECT_EQ(Hear(), "r:created r:on r:created r:on ");
  // Scaling set-up switches a window off and on in one call: hooks fire, the queued starts survive.
  window.SetActive(false);
  window.SetActive(true);
  // The flag already has this value, so SetActive returns at once and the log gains nothing.
  window.SetActive(true);
  EXPECT_EQ(Hear(), "a:off b:off a:on b:on ");
  scenes.Step(0.1f);
  EXPECT_EQ(Hear(), "a:start B:start a:update B:update ");
  // The component is back in its place after it was switched off for a while.
  first.SetEnabled(false);
  scenes.Step(0.1f);
  first.SetEnabled(true);
  first.SetEnabled(true);
  scenes.Step(0.1f);
  EXPECT_EQ(Hear(), "a:off B:update a:on a:update B:update ");
}

TEST_F(SceneTest, WhatIsMadeDuringUpdatesStartsInTheNextFrame) {
  auto& maker = SceneObject::Create("maker").Add<Recorder>();
  maker.name = "m";
  maker.in_update = [&] {
    SceneObject::Create("made").Add<Recorder>();
    maker.in_update = nullptr;
  };
  // The new component is created and enabled on the spot, but the starts of this frame are over by
  // the time updates run, so its start and first update come with the next Step.
  scenes.Step(0.1f);
  EXPECT_EQ(Hear(), "r:created r:on m:start m:update r:created r:on ");
  scenes.Step(0.1f);
  EXPECT_EQ(Hear(), "r:start m:update r:update ");
}

TEST_F(SceneTest, CopiesOfInactiveObjectsWaitForTheirFirstActivation) {
  auto& parked = SceneObject::Create("parked");
  parked.SetActive(false);
  parked.Add<Recorder>().name = "p";
  // The disabled flag is copied too: on activation the child's recorder is created but not
  // enabled, so the log has "r:created" and no "r:on".
  SceneObject::Create("child", &parked).Add<SpecialRecorder>().SetEnabled(false);
  auto& copy = parked.Clone();
  scenes.Step(0.1f);
  EXPECT_EQ(Hear(), "");
  EXPECT_EQ(copy.Name(), "parked(Clone)");
  EXPECT_FALSE(copy.IsActiveSelf());
  copy.SetActive(true);
  EXPECT_EQ(Hear(), "p:created p:on r:created ");
  EXPECT_EQ(copy.GetInChildren<SpecialRecorder>()->Owner().Path(), "parked(Clone)/child");
  // A SpecialRecorder is a Recorder, so GetOrAdd finds it and adds no second one.
  EXPECT_EQ(&copy.Child(0).GetOrAdd<Recorder>(), copy.GetInChildren<SpecialRecorder>());
  EXPECT_EQ(parked.GetInChildren<Recorder>(), nullptr);
  EXPECT_NE(parked.GetInChildren<Recorder>(Search::AlsoInactive), nullptr);
}

TEST_F(SceneTest, ReferencesToTheDestroyedAreGoneAtOnceAndMemoryStaysForTheFrame) {
  auto& parent = SceneObject::Create("parent");
  Ref<Recorder> recorder = &SceneObject::Create("child", &parent).Add<Recorder>();
  Recorder& raw = *recorder;
  Ref<Component> never;
  // The component removes itself while its Update runs. Switching it off and on afterwards must
  // leave no trace in the log.
  raw.in_update = [&] {
    raw.Owner().Remove(raw);
    raw.SetEnabled(false);
    raw.SetEnabled(true);
  };
  scenes.Step(0.1f);
  EXPECT_EQ(Hear(), "r:created r:on r:start r:update r:off r:destroyed ");
  EXPECT_TRUE(recorder.IsGone());
  EXPECT_TRUE(Ref<Component>(recorder).IsGone());
  // A reference that was never set is empty but not gone; gone is kept for what did exist.
  EXPECT_FALSE(never.IsGone());
  EXPECT_EQ(recorder, nullptr);
  EXPECT_THROW(recorder->SetEnabled(true), Error);

  for (int i = 0; i < 3; ++i) SceneObject::Create("more", &parent);
  // Destroyed children still count until the frame ends, so the indices hold still and the loop
  // reaches all four: "child" and three times "more".
  for (int i = 0; i < parent.ChildCount(); ++i) parent.Child(i).Destroy();
  EXPECT_EQ(parent.Find("more"), nullptr);
  // An object that joins a destroyed parent goes with it.
  Ref<SceneObject> late = &SceneObject::Create("late");
  parent.Destroy();
  late->SetParent(&parent);
  scenes.Step(0.1f);
  EXPECT_EQ(late, nullptr);
}

TEST_F(SceneTest, AHookThatThrowsIsReportedAndTheOthersGoOn) {
  std::string log;
  auto listening = ListenToLog([&](const LogEvent& event) { log += event.text + " in " + event.stack; });
  auto& bad = SceneObject::Create("bad").Add<Recorder>();
  bad.in_update = [] { throw Error("broken"); };
  SceneObject::Create("good").Add<Recorder>().name = "g";
  scenes.Step(0.1f);
  // "r:update" is there because Recorder writes its entry before it calls in_update, which throws;
  // "g:update" shows that the pass went on.
  EXPECT_EQ(Hear(), "r:created r:on r:created r:on r:start g:start r:update g:update ");
  EXPECT_THAT(log, testing::StartsWith("broken in "));
  EXPECT_THAT(log, testing::EndsWith("Recorder.Update of bad"));
}

class FixedCounter : public Component {
 public:
  int steps = 0;
  void FixedUpdate() override { ++steps; }
};

class Stepper : public Component, public AnimationListener {
 public:
  void FixedUpdate() override { heard += "fixed "; }
  void Start() override { heard += "start "; }
  void Update() override { heard += "update "; }
  void Animate() override {
    heard += "animate ";
    static const std::string name = "event";
    QueueAnimationEvent(Owner(), nullptr, name);
  }
  void OnAnimationEvent(const std::string& name) override { heard += name + " "; }
  void LateUpdate() override { heard += "late "; }
  void BeforeDraw() override { heard += "before "; }
  void EndOfFrame() override { heard += "end "; }
  void OnDestroyed() override { heard += "destroyed "; }
};

Task<void> HearNextFrame() {
  co_await NextFrame{};
  heard += "task ";
}

TEST_F(SceneTest, TheFrameHasOneOrder) {
  auto& object = SceneObject::Create("object");
  object.Add<Stepper>();
  scenes.draw = [] { heard += "draw "; };
  // This frame has no "fixed": fixed steps come before starts, and the component has not started
  // yet.
  scenes.Step(0.02f);
  EXPECT_EQ(Hear(), "start update animate event late before draw end ");
  HearNextFrame().Forget();
  Tweens::Get().Run(object, 0.02f, [](SceneObject& o, float) {
    heard += "tween ";
    o.Destroy();
  });
  // The tween destroys the object in step 5, so its later hooks are silent. The task belongs to no
  // object and still runs, drawing goes on, and "destroyed" is heard only in the last step of the
  // frame.
  scenes.Step(0.02f);
  EXPECT_EQ(Hear(), "fixed update tween task draw destroyed ");
}

TEST_F(SceneTest, ScenesComeAndGoAndSomeObjectsStay) {
  Scene& first = scenes.Active();
  Ref<SceneObject> goes = &SceneObject::Create("goes");
  Ref<SceneObject> stays = &SceneObject::Create("stays");
  Ref<SceneObject> moves = &SceneObject::Create("moves");
  scenes.SurviveSceneLoads(*stays);
  Scene& pool = scenes.Create("Assets Pool");
  scenes.Move(*moves, pool);
  scenes.Unload(first);
  scenes.Step(0.1f);
  EXPECT_EQ(goes, nullptr);
  EXPECT_TRUE(stays && moves);
  EXPECT_EQ(scenes.FindScene("Assets Pool"), &moves->InScene());
  // The active scene was unloaded, and the remaining scene made by Create takes its place, not the
  // one that holds the lasting objects.
  EXPECT_EQ(&scenes.Active(), &pool);
  EXPECT_EQ(scenes.Find("stays"), stays.Get());
}

TEST_F(SceneTest, TimeScaleZeroStopsGameTimeAndFixedStepsOnly) {
  auto& counter = SceneObject::Create("fixed").Add<FixedCounter>();
  scenes.Step(0.01f);
  scenes.Step(0.095f);
  // The 0.01 s of the first frame carry over: 0.01 + 0.095 = 0.105 s hold five steps of 0.02 s,
  // while 0.095 s alone would hold four.
  EXPECT_EQ(counter.steps, 5);
  scenes.SetTimeScale(0);
  const Clock before = scenes.clock;
  scenes.Step(0);
  EXPECT_EQ(counter.steps, 5);
  EXPECT_EQ(scenes.clock.time, before.time);
  EXPECT_EQ(scenes.clock.frame, before.frame + 1);
  EXPECT_GT(scenes.clock.real_time, before.real_time);  // no frame lasts 0
}

TEST_F(SceneTest, ASlowFrameLastsNoLongerThanAllowedAndNoneLastsNothing) {
  scenes.clock.longest_frame = 0.05f;
  scenes.Step(3);
  // The limit cuts game time only: the frame of 3 s counts as 0.05 s for the game, and real_time
  // still moves on by 3.
  EXPECT_EQ(scenes.clock.delta, 0.05f);
  EXPECT_EQ(scenes.clock.time, 0.05f);
  EXPECT_EQ(scenes.clock.real_time, 3);
  scenes.Step(0);
  EXPECT_GT(scenes.clock.delta, 0);
}

// Pools take a piece out of the board in the very call that destroys the board.
TEST_F(SceneTest, WhatIsParkedOutlivesItsParentAndIsNotMadeAnew) {
  auto& board = SceneObject::Create("board");
  auto& chip = SceneObject::Create("chip", &board);
  chip.Add<Recorder>().name = "c";
  scenes.Step(0.1f);
  Hear();
  chip.SetActive(false);
  // The chip leaves before Destroy walks the board's children, so it is neither marked gone nor
  // freed with them.
  chip.SetParent(nullptr, Keep::Local);
  board.Destroy();
  scenes.Step(0.1f);
  EXPECT_EQ(Hear(), "c:off ");
  chip.SetActive(true);
  scenes.Step(0.1f);
  // No "c:created" and no "c:start": both happen once in a component's life, however often it is
  // switched off or moved.
  EXPECT_EQ(Hear(), "c:on c:update ");
}

TEST_F(SceneTest, ParentsKeepWhatTheCallerAsksFor) {
  auto& canvas = SceneObject::Create("canvas");
  canvas.transform.SetLocal({3, 4, 0}, Quat::FromEuler({0, 0, 90}), Vec3::One() / 76);
  auto& icon = SceneObject::Create("icon");
  icon.transform.SetLocal({1, 2, 3}, {}, {2, -2, 2});
  canvas.SetLayer(5);
  icon.SetParent(&canvas, Keep::World);
  EXPECT_EQ(icon.Layer(), 0);  // covered pieces are told from others by their layer
  EXPECT_EQ(icon.transform.Position(), Vec3(1, 2, 3));
  EXPECT_NEAR(icon.transform.Scale().y, -2, 1e-5);
  // Under a parent scaled by 1/76, a world scale of 2 takes a local one of 2 x 76 = 152. Likewise
  // the local angle undoes the parent's turn: 0 - 90 = -90, read back as 270.
  EXPECT_NEAR(icon.transform.LocalScale().x, 152, 1e-3);
  EXPECT_NEAR(icon.transform.LocalEuler().z, 270, 1e-3);
  // A position set in world terms reads back the same: hints stop when a piece has moved by 1e-5.
  icon.transform.SetPosition({-3.7f, 12.9f, -50});
  EXPECT_EQ(icon.transform.Position(), Vec3(-3.7f, 12.9f, -50));
  icon.transform.SetLocal({76, 0, 0}, {}, Vec3::One());
  icon.SetParent(nullptr, Keep::Local);
  // With Keep::Local the numbers stay and the place changes. Under the canvas the icon stood at
  // (3, 5, 0), since 76 / 76 = 1 along an x axis that points up; as a root it stands at (76, 0,
  // 0).
  EXPECT_EQ(icon.transform.Position(), Vec3(76, 0, 0));
  EXPECT_THROW(canvas.SetParent(&canvas), Error);
}

// Springs push a chip away in world terms after it was placed, frame after frame.
TEST_F(SceneTest, PiecesDoNotDriftWhileTheirBoardMoves) {
  auto& board = SceneObject::Create("board");
  auto& chip = SceneObject::Create("chip", &board);
  auto& picture = SceneObject::Create("picture", &chip);
  const Vec3 push{0.013f, -0.07f, 0};
  for (int frame = 0; frame < 100; ++frame) {
    const Vec3 place{15.0f + static_cast<float>(frame % 7), 3, 0};
    board.transform.SetPosition(place);
    chip.transform.SetLocalPosition({4.5f, 2.5f, 0});
    chip.transform.SetPosition(chip.transform.Position() + push);
    // The picture has no offset of its own, so it must stand where the chip stands. In frame 0
    // that is (15 + 4.5 + 0.013, 3 + 2.5 - 0.07, 0) = (19.513, 5.43, 0).
    ASSERT_EQ(picture.transform.Position(), place + Vec3(4.5f, 2.5f, 0) + push) << frame;
    chip.transform.SetPosition(chip.transform.Position() - push);
    ASSERT_EQ(chip.transform.LocalPosition(), Vec3(4.5f, 2.5f, 0)) << frame;
  }
}

TEST_F(SceneTest, PlacesAreFoundByExactPathHiddenOnesToo) {
  auto& hidden = SceneObject::Create("root");
  hidden.SetActive(false);
  auto& root = SceneObject::Create("root");
  auto& mark = SceneObject::Create("mark", &SceneObject::Create("a", &root));
  SceneObject::Create("a", &root);
  mark.SetActive(false);
  EXPECT_EQ(root.Find("a/mark"), &mark);
  EXPECT_EQ(scenes.Find("root/a/mark"), &mark);
  EXPECT_EQ(scenes.Find("root"), &root);
  // A bare name finds active objects only and the mark is hidden, although the full path above
  // does reach it.
  EXPECT_EQ(scenes.Find("mark"), nullptr);
  EXPECT_EQ(scenes.Find(""), nullptr);
}

TEST(Math, AnglesAndAxes) {
  const Quat view = Quat::FromEuler({30, 45, 0});
  // Forward is (cos 30 x sin 45, -sin 30, cos 30 x cos 45): a positive x angle tips the view down,
  // a positive y angle turns it towards +x.
  EXPECT_NEAR((view * Vec3{0, 0, 1} - Vec3{0.612372f, -0.5f, 0.612372f}).Length(), 0, 1e-5);
  EXPECT_NEAR((view * Vec3{1, 0, 0} - Vec3{0.707107f, 0, -0.707107f}).Length(), 0, 1e-5);
  // At x angles of 90 and 270 several sets of angles describe the same rotation, so the test
  // compares what the rotations do to a vector and not the angles themselves.
  for (Vec3 angles : {Vec3{10, 20, 30}, Vec3{300, 200, 100}, Vec3{90, 40, 0}, Vec3{270, 40, 0}, Vec3{0, 0, 270}}) {
    const Vec3 back = Quat::FromEuler(angles).Euler();
    const Quat again = Quat::FromEuler(back);
    EXPECT_NEAR((again * Vec3{1, 2, 3} - Quat::FromEuler(angles) * Vec3{1, 2, 3}).Length(), 0, 1e-4) << angles.x;
    for (float angle : {back.x, back.y, back.z}) EXPECT_TRUE(angle >= 0 && angle < 360) << angle;
  }
  EXPECT_NEAR(Quat::FromEuler({0, 0, -90}).Euler().z, 270, 1e-3);
  const Quat about_z = Quat::AngleAxis(90, {0, 0, 1}), about_x = Quat::AngleAxis(90, {1, 0, 0});
  // The x turn takes (0, 1, 0) to (0, 0, 1), which the z turn leaves alone. In the other order the
  // result would be (-1, 0, 0).
  EXPECT_TRUE(about_z * about_x * Vec3(0, 1, 0) == Vec3(0, 0, 1));  // the right one first
  EXPECT_TRUE(Quat::AngleAxis(90, {0, 0, -1}) * Vec3(0, 1, 0) == Vec3(1, 0, 0));
  EXPECT_NEAR(Quat::Slerp({}, about_z, 0.5f).Euler().z, 45, 1e-3);
  // Slerp holds its factor at 1, so 1.5 gives the end rotation of 90 degrees and not 135.
  EXPECT_NEAR(Quat::Slerp({}, about_z, 1.5f).Euler().z, 90, 1e-3);
  EXPECT_TRUE(Vec3(0.000009f, 0, 0).Normalized() == Vec3());
  // Looking along -z is a half turn about y, so +x ends up at -x; the direction need not have
  // length 1.
  EXPECT_NEAR((Quat::LookRotation({0, 0, -2}) * Vec3{1, 0, 0} - Vec3{-1, 0, 0}).Length(), 0, 1e-6);
}

}  // namespace
}  // namespace engine
