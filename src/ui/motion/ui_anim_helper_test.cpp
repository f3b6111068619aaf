#include "ui/motion/ui_anim_helper.h"

#include <gtest/gtest.h>

#include "script/nodes/flow_nodes.h"
#include "testing/test_windows.h"
#include "ui/motion/ui_appear_animations.h"

namespace game {
namespace {

// Each state lasts 0.2 s; "long" lasts three.
constexpr const char* STATES = R"({"start": "rest", "states": {"rest": {},
  "a": {"length": 0.2, "events": [[0.1, "now"]], "then": "rest"}, "b": {"length": 0.2, "then": "rest"},
  "long": {"length": 3, "then": "rest"}, "stays": {"length": 0.1}}})";

struct Playing : TestUi {
  Playing() : helper(Make()) {}
  static UIAnimHelper& Make() {
    SceneObject& object = SceneObject::Create("animated");
    object.Add<Animator>().SetSource(Data::Parse(STATES));
    return object.Add<UIAnimHelper>();
  }
  // `Play` answers after how many seconds the playback has ended.
  float Play(const UIAnimHelper::Playback& playback) {
    bool done = false;
    helper.PlayThenDo(playback, [&] { done = true; });
    const float start = scenes.clock.time;
    StepUntil([&] { return done; });
    return scenes.clock.time - start;
  }
  UIAnimHelper& helper;
};

UIAnimHelper::Clip ClipOf(const char* state) {
  return UIAnimHelper::Clip(NameHash(state));
}

TEST(UiAnimHelper, PlaysClipsOneAfterTheOther) {
  Playing game;
  std::string seen;
  auto second = ClipOf("b");
  second.prepare_action = [&] { seen = game.helper.animator->IsIn("rest") ? "a was left" : "a still plays"; };
  EXPECT_NEAR(game.Play(UIAnimHelper::Playback::Seq({ClipOf("a"), second})), 0.4f, 0.1f);
  EXPECT_EQ(seen, "a was left");
  EXPECT_TRUE(UI::input_enabled());
}

TEST(UiAnimHelper, EndsAClipAsItIsTold) {
  Playing game;
  auto by_event = ClipOf("a");
  by_event.ends_with_event = "now";
  EXPECT_NEAR(game.Play(by_event), 0.1f, 0.05f);
  auto forgotten = ClipOf("long");
  forgotten.fire_and_forget = true;
  EXPECT_LT(game.Play(forgotten), 0.05f);
  UIAnimHelper::Clip waits;
  waits.routine = []() -> Task<void> { co_await Seconds{0.3f}; };
  EXPECT_NEAR(game.Play(waits), 0.3f, 0.05f);
  int steps = 0;
  EXPECT_LT(game.Play(RunnableNode(MakeNode<SysScript::DelegateExec>([&] { ++steps; }))), 0.05f);
  EXPECT_EQ(steps, 1);
}

TEST(UiAnimHelper, WaitsUntilAStateIsLeftHoweverShortItIs) {
  Playing game;
  bool done = false;
  game.helper.PlayThenDo(NameHash("stays"), [&] { done = true; });
  game.Step(1);
  EXPECT_FALSE(done);
  game.helper.animator->Play("rest");
  game.Step(0.1f);
  EXPECT_TRUE(done);
}

TEST(UiAnimHelper, GoesOnAtOnceWithoutTheState) {
  Playing game;
  game.helper.Play(NameHash("long"));
  game.Step(0.1f);
  bool done = false;
  game.helper.PlayThenDo(NameHash("missing"), [&] { done = true; });
  EXPECT_TRUE(done);
  EXPECT_TRUE(game.helper.IsPlaying(NameHash("long")));  // what plays is left alone

  bool is_paid = false;
  const RunnableNode payment(MakeNode<SysScript::DelegateExecOnce>([&] { is_paid = true; }));
  game.helper.Play(UIAnimHelper::Playback::Seq({ClipOf("missing"), payment}));
  EXPECT_TRUE(is_paid);
}

TEST(UiAnimHelper, CallsBackOnceHoweverThePlaybackEnds) {
  Playing game;
  int replaced = 0, destroyed = 0;
  game.helper.PlayThenDo(NameHash("long"), [&] { ++replaced; });
  game.Step(0.1f);
  EXPECT_FALSE(UI::input_enabled());
  game.helper.PlayThenDo(NameHash("long"), [&] { ++destroyed; });
  EXPECT_EQ(replaced, 1);
  game.Step(0.1f);
  EXPECT_FALSE(UI::input_enabled());
  game.helper.Owner().Destroy();
  game.Step(0.1f);
  EXPECT_EQ(replaced, 1);
  EXPECT_EQ(destroyed, 1);
  EXPECT_TRUE(UI::input_enabled());
}

// A bubble that closes may be closed once more in the frame in which it has vanished.
TEST(UiAnimHelper, TakesNoInputWhileItIsHidden) {
  Playing game;
  const auto hide = [&] { game.helper.Owner().SetActive(false); };
  game.helper.PlayThenDo(NameHash("a"), hide);
  game.Step(0.1f);
  game.helper.PlayThenDo(NameHash("a"), hide);
  game.Step(0.1f);
  EXPECT_TRUE(UI::input_enabled());
}

// Windows that come back, or close, when something of their own has ended do the same.
TEST(UiAnimHelper, PlaysInFullWhatBeginsAtTheEndOfAPlayback) {
  for (const bool by_step : {false, true}) {
    Playing game;
    int first = 0, second = 0;
    const auto go_on = [&] { game.helper.PlayThenDo(NameHash("b"), [&] { ++second; }); };
    auto last_step = ClipOf("a");
    if (by_step) last_step = RunnableNode(MakeNode<SysScript::DelegateExecOnce>(go_on));
    game.helper.PlayThenDo(UIAnimHelper::Playback::Seq({ClipOf("a"), last_step}), [&] {
      ++first;
      if (!by_step) go_on();
    });
    game.StepUntil([&] { return first > 0; });
    game.Step(0.1f);
    EXPECT_TRUE(game.helper.animator->IsIn("b"));
    EXPECT_FALSE(UI::input_enabled());
    EXPECT_EQ(second, 0);
    game.Step(0.3f);
    EXPECT_EQ(first, 1);
    EXPECT_EQ(second, 1);
    EXPECT_EQ(UI::input_disabled_stack(), 0);
    EXPECT_FALSE(game.helper.IsBusy());
  }
}

TEST(UiAnimHelper, GivesInputBackBeforeAClipThatLastsTooLong) {
  Playing game;
  bool done = false;
  game.helper.PlayThenDo(NameHash("long"), [&] { done = true; });
  game.Step(1.9f);
  EXPECT_FALSE(UI::input_enabled());
  game.Step(0.2f);
  EXPECT_TRUE(UI::input_enabled());
  EXPECT_FALSE(done);
  game.Step(1);
  EXPECT_TRUE(done);
  EXPECT_EQ(UI::input_disabled_stack(), 0);

  game.helper.Play(NameHash("long"));
  game.Step(0.1f);
  game.helper.Owner().SetActive(false);
  EXPECT_TRUE(UI::input_enabled());
  game.helper.Owner().SetActive(true);

  game.helper.block_input = false;
  game.helper.Play(NameHash("long"));
  game.Step(0.1f);
  EXPECT_TRUE(UI::input_enabled());
}

}  // namespace
}  // namespace game
