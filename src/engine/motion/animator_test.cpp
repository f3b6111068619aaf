/*
 * Drives an Animator through whole frames and checks what shows of it outside: the current state,
 * the transform of a child object and the events heard. A test usually starts with Make, which
 * builds the object from a record written in the test. It then plays states or sets triggers and
 * parameters, and calls scenes.Step to run one frame of the given seconds; Advance is called where
 * time should pass without a frame.
 */
#include "engine/motion/animator.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>

#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace engine {
namespace {

class Listener : public Component, public AnimationListener {
 public:
  std::string heard;
  std::function<void()> then;
  void OnAnimationEvent(const std::string& name) override {
    heard += name + " ";
    // The callback runs once: it is emptied before the call, so events that come while it runs are
    // noted in heard but don't call it again.
    if (then) std::exchange(then, nullptr)();
  }
};

class AnimatorTest : public testing::Test {
 protected:
  Animator& Make(const char* states) {
    object = &SceneObject::Create("animated");
    // The child is there before the states are set, as their tracks name it.
    SceneObject::Create("child", object);
    animator = &object->Add<Animator>();
    animator->SetSource(Data::Parse(states));
    listener = &object->Add<Listener>();
    return *animator;
  }
  Vec3 ChildScale() const { return object->Find("child")->transform.LocalScale(); }
  Vec3 ChildPosition() const { return object->Find("child")->transform.LocalPosition(); }

  Scenes scenes;
  SceneObject* object = nullptr;
  Animator* animator = nullptr;
  Listener* listener = nullptr;
};

constexpr const char* WINDOW = R"({
  "start": "closed",
  "states": {
    "closed": {},
    "open": {"tracks": {"child": {"scale": [[0, 0], [0.2, 1]]}}, "events": [[0.1, "half"], [0.2, "full"]], "then": "opened"},
    "opened": {},
    "close": {"tracks": {"child": {"scale": [[0, 1], [0.2, 0]]}}, "then": "closed"}
  },
  "on": {"cancel": "opened"}
})";

// Window code plays a state, polls until it is current, then until it is not.
TEST_F(AnimatorTest, AStateThatWasPlayedShowsForAFrameAndIsLeftByItself) {
  Make(WINDOW);
  animator->Play("open");
  EXPECT_TRUE(animator->IsIn("closed"));
  scenes.Step(5);  // however long the frame
  EXPECT_TRUE(animator->IsIn("open"));
  // The 5 seconds would play the 0.2 of "open" many times over, but the frame that enters it shows
  // its time 0, where the scale is 0.
  EXPECT_EQ(ChildScale(), Vec3());
  scenes.Step(0.1f);
  EXPECT_NEAR(ChildScale().x, 0.5f, 1e-5);
  scenes.Step(0.15f);
  EXPECT_TRUE(animator->IsIn("opened"));
  EXPECT_EQ(ChildScale(), Vec3::One());
  EXPECT_EQ(listener->heard, "half full ");
  animator->Play("no such state");
  animator->Play(NameHash());
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("opened"));
}

TEST_F(AnimatorTest, TimeRunsOnPastOneWhereNothingFollows) {
  // No length is given, so the last key at 0.5 makes it: 0.25 seconds are 0.5 of it, and 1.25 are
  // 2.5. Nothing loops, so the child stays at the last key.
  Make(R"({"states": {"idle": {"tracks": {"child": {"position": [[0, [0, 0]], [0.5, [3, 0]]]}}}}})");
  EXPECT_EQ(animator->NormalizedTime(), 0);
  scenes.Step(0.25f);
  EXPECT_NEAR(animator->NormalizedTime(), 0.5f, 1e-5);
  scenes.Step(1);
  EXPECT_NEAR(animator->NormalizedTime(), 2.5f, 1e-5);
  EXPECT_EQ(ChildPosition(), Vec3(3, 0));
}

// life and flower are declared; run, cancel, increment and react are not, and become triggers
// because they stand alone. The "on" beside "states" applies whatever state the layer is in.
constexpr const char* COUNTER = R"({
  "parameters": {"life": 3, "flower": false},
  "states": {
    "idle": {"on": {"increment": "increment", "react": "react"}},
    "increment": {"length": 1, "then": "idle"},
    "react": {"length": 1, "then": "idle", "on": {"increment": "increment"}},
    "running": {"length": 9, "on": {"cancel": "idle"}},
    "hurt": {}, "bloom": {}
  },
  "on": {"life == 2 && !flower": "hurt", "flower": "bloom", "run": "running"}
})";

TEST_F(AnimatorTest, TriggersStaySetUntilTheyAreTakenAndShowInTheNextFrame) {
  Make(COUNTER);
  animator->SetTrigger("run");
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("running"));
  // Both come in one call: the animator must leave the running state first and then play the other.
  animator->SetTrigger("cancel");
  // "running" itself leaves only by "cancel", which leads to "idle"; "increment" was set later, so
  // it is taken from there in the same frame.
  animator->SetTrigger("increment");
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("increment"));

  // A trigger that fits nothing now waits; the state that was asked for meanwhile still shows for its frame.
  animator->SetTrigger("run");
  scenes.Step(0.1f);
  animator->SetTrigger("increment");
  animator->SetTrigger("react");
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("running"));
  animator->ResetTrigger("increment");
  animator->SetTrigger("increment");
  animator->ResetTrigger("increment");
  animator->SetTrigger("cancel");
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("idle"));  // "react" was set before "cancel"
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("react"));
}

TEST_F(AnimatorTest, ParametersLeadAndAreForgottenWhenTheObjectLeaves) {
  Make(COUNTER);
  animator->SetInteger("life", 2);
  animator->SetInteger("no such", 2);
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("hurt"));
  animator->SetBool("flower", true);
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("bloom"));
  object->SetActive(false);
  EXPECT_TRUE(animator->IsIn("idle"));
  EXPECT_EQ(animator->GetInteger("life"), 3);
  animator->SetInteger("life", 2);  // a pooled piece is set up before it is shown
  // Switching on must not reset anything: the values were forgotten on the way out, and what was
  // set since then has to count.
  object->SetActive(true);
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("hurt"));
  object->SetActive(false);
  animator->SetTrigger("run");
  object->SetActive(true);
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("running"));
}

TEST_F(AnimatorTest, AdvancingRunsThroughWholeChainsAndSendsTheirEvents) {
  Make(R"({
    "states": {
      "spawn": {"tracks": {"child": {"scale": [[0, 0], [1, 1]]}}, "events": [[0.5, "a"]], "then": "swap"},
      "swap": {"length": 1, "events": [[0, "swap_char"], [1, "b"]], "then": "rest"},
      "rest": {"length": 1, "loop": true, "events": [[0.5, "round"]]}
    }
  })");
  // The first event, "a", calls back into Advance while Advance is still sending. Each event must
  // still be heard once and in order.
  listener->then = [&] { animator->Advance(0); };
  animator->Advance(1000);
  EXPECT_TRUE(animator->IsIn("rest"));
  // The chain uses 2 of the 1000 seconds and "rest" loops through the other 998, yet "round" is
  // heard once, not 998 times.
  EXPECT_EQ(listener->heard, "a swap_char b round ");
  EXPECT_EQ(ChildScale(), Vec3::One());
  listener->heard.clear();
  scenes.Step(0.4f);
  scenes.Step(0.4f);
  scenes.Step(0.4f);
  // The loop stood at a whole round, so the steps end at 0.4, 0.8 and 1.2 of it; only the second
  // passes 0.5.
  EXPECT_EQ(listener->heard, "round ");

  auto& copy = object->Clone();
  auto& copied = *copy.Get<Animator>();
  EXPECT_TRUE(copied.IsIn("spawn"));
  copied.Advance(0.5f);
  EXPECT_NEAR(copy.Find("child")->transform.LocalScale().x, 0.5f, 1e-5);
  EXPECT_EQ(ChildScale(), Vec3::One());
}

TEST_F(AnimatorTest, EveryListenerHearsAndMayDestroyTheObject) {
  Make(R"({"states": {"a": {"length": 1, "events": [[0.1, "now"]]}}})");
  scenes.Step(0.05f);
  // Added after the animator has already run, so a list of listeners kept from the first frame
  // would miss it.
  auto& late = object->Add<Listener>();
  listener->then = [&] { throw std::runtime_error("listener"); };
  std::string log;
  auto listening = ListenToLog([&](const LogEvent& event) { log = event.text; });
  late.then = [&] {
    EXPECT_EQ(listener->heard, "now ");
    object->Destroy();
  };
  // Time goes from 0.05 to 0.15 and passes the event at 0.1. The first listener's exception is
  // logged and must not cost the second its turn, which destroys the object in the middle of the
  // frame.
  scenes.Step(0.1f);
  EXPECT_EQ(log, "listener");
  EXPECT_TRUE(scenes.Active().Roots().empty());
}

TEST_F(AnimatorTest, WhatAStateDoesNotLeadIsAsAuthoredUnlessItKeeps) {
  Make(R"({
    "states": {
      "idle": {},
      "grow": {"tracks": {"child": {"scale": [[0, 1], [1, 2]], "rotation": 90, "offset": [5, 0]}}},
      "stay": {"keep": true},
      "slow": {}
    },
    "on": {"slow": {"to": "slow", "blend": 1}}
  })");
  object->Find("child")->transform.SetLocalPosition({1, 1, 7});
  scenes.Step(0.1f);
  animator->Play("grow");
  scenes.Step(0.1f);
  scenes.Step(0.5f);
  animator->Play("stay");
  scenes.Step(0.1f);
  EXPECT_NEAR(ChildScale().x, 1.5f, 1e-5);
  // The offset is added to the authored place: 1 + 5 = 6, with y and z as they were. "stay" keeps
  // this, and the scale of 1.5 from halfway through "grow".
  EXPECT_EQ(ChildPosition(), Vec3(6, 1, 7));
  animator->SetTrigger("slow");
  scenes.Step(0.1f);
  EXPECT_TRUE(animator->IsIn("slow"));  // the new state counts at once, however long the blend
  scenes.Step(0.4f);
  // The blend lasts 1 second and the entering frame counts: 0.1 + 0.4 is half, so the scale is
  // midway from 1.5 to 1 and the angle midway from 90 to 0.
  EXPECT_NEAR(ChildScale().x, 1.25f, 1e-5);
  EXPECT_NEAR(object->Find("child")->transform.LocalEuler().z, 45, 1e-3);
  scenes.Step(1);
  EXPECT_EQ(ChildScale(), Vec3::One());

  animator->Play("grow");
  animator->Advance(1);
  animator->Rebind();
  EXPECT_TRUE(animator->IsIn("idle"));
  EXPECT_EQ(ChildPosition(), Vec3(1, 1, 7));
}

TEST_F(AnimatorTest, LayersLieOverTheFirstByTheirWeight) {
  Make(R"({
    "states": {"a": {"tracks": {"child": {"position": [0, 0]}}}},
    "layers": {"left": {"weight": 0, "states": {"a": {"time": "TilesX", "tracks": {"child": {"position": [[0, [0, 0]], [1, [8, 0]]]}}}}}}
  })");
  const int left = animator->LayerIndex("left");
  ASSERT_EQ(left, 1);
  EXPECT_EQ(animator->LayerIndex("Base Layer"), 0);
  animator->SetFloat("TilesX", 0.5f);
  scenes.Step(0.1f);
  // "time" makes TilesX the normalised time: 0.5 puts the layer at x = 4, but weight 0 lets
  // nothing of it through. Weight 0.5 then gives 2.
  EXPECT_EQ(ChildPosition(), Vec3());
  animator->SetLayerWeight(left, 0.5f);
  scenes.Step(0.1f);
  EXPECT_EQ(ChildPosition(), Vec3(2, 0));
  animator->SetLayerWeight(left, 1);
  animator->SetFloat("TilesX", 0.25f);
  scenes.Step(0.1f);
  // At full weight the layer replaces the first: 0.25 of 8 is 2.
  EXPECT_EQ(ChildPosition(), Vec3(2, 0));
}

TEST_F(AnimatorTest, WithoutStatesEverythingIsQuietAndBrokenOnesAreStoodInFor) {
  auto& empty = SceneObject::Create("empty").Add<Animator>();
  empty.SetInteger("life", 3);
  empty.SetTrigger("open");
  empty.Play("open");
  empty.Advance(1);
  empty.Rebind();
  scenes.Step(0.1f);
  EXPECT_EQ(empty.CurrentState(), NameHash());
  EXPECT_EQ(empty.NormalizedTime(), 0);

  std::vector<std::string> log;
  auto listening = ListenToLog([&](const LogEvent& event) { log.push_back(event.text); });
  // In turn: an unknown target, a layer without states, a key with a time but no value, and a sign
  // that is no comparison.
  for (const char* broken : {R"({"states": {"a": {"then": "nowhere"}}})", R"({"states": {}})",
                             R"({"states": {"a": {"tracks": {"": {"scale": [[0]]}}}}})",
                             R"({"states": {"a": {"on": {"life = 2": "a"}}}})"}) {
    log.clear();
    empty.SetSource(Data::Parse(broken));
    EXPECT_EQ(log.size(), 1u) << broken;
    EXPECT_TRUE(empty.HasState("open") && empty.HasState("close"));
  }
  EXPECT_THAT(log[0], testing::HasSubstr("life = 2"));
}

TEST(NameHash, IsTheCrcOfTheName) {
  // The well-known check value of CRC-32 for these nine digits.
  EXPECT_EQ(NameHash("123456789").value, 0xCBF43926u);
}

}  // namespace
}  // namespace engine
