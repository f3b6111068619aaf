/*
 * Breaks a window at one chosen step of its life and checks that the game goes on without it.
 * Broken::broken names the step; the window's methods and the tests' initializers each hand their
 * own step to Check, which throws when the two match. Each test runs once for every step listed at
 * the end.
 */
#include "ui/windows/failures.h"

#include <gtest/gtest.h>

#include "common/fence.h"
#include "engine/base/error.h"
#include "testing/test_windows.h"
#include "ui/dialogs/ui_message.h"
#include "ui/windows/input_lock.h"
#include "ui/windows/notices.h"
#include "ui/windows/ui_metadata_bundle.h"

namespace game {
namespace {

// Broken is a window of a feature that is broken in one place.
class Broken final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Broken";

  void OnCreated() override { Check("creation"); }
  void Start() override {
    // The lock comes before the check, so a failure at the start leaves input off until this field
    // is destroyed.
    input_lock.emplace();
    Check("start");
  }
  void Update() override { Check("frame"); }
  void OnClose() override {
    UIWindowBase::OnClose();
    Check("end");
  }

  static void Check(const std::string& step) {
    if (step == broken) throw Error("broken at its " + step);
  }
  inline static std::string broken;
  std::optional<InputLock> input_lock;
};

class WindowBesideTheStory : public testing::TestWithParam<const char*> {
 protected:
  static void SetUpTestSuite() {
    const WindowClass::BesideTheStory here;
    WindowClass::Register<Broken>({.prefab = "ui/test_broken"});
  }
  // The name is static and would go on breaking windows in later tests.
  ~WindowBesideTheStory() override { Broken::broken.clear(); }
};

TEST_P(WindowBesideTheStory, CostsItselfWhenItFails) {
  TestUi game;
  Fence::ForgetReports();
  Broken::broken = GetParam();
  int went_on = 0, told = 0, told_early = 0, failures = 0;
  const Subscription failed = UI::on_window_failed.Subscribe([&] { ++failures; });
  const auto pre_init = [&](Broken& window) {
    // The callback is added before the check, so somebody already waits when the initializer
    // fails.
    window.AddCloseCb([&] { ++told_early; });
    Broken::Check("loading");
  };
  const auto init = [&](Broken& window) {
    window.AddCloseCb([&] { ++told; });
    Broken::Check("initializer");
  };
  UI::OpenAsync<Broken>({.init = init, .pre_init = pre_init, .and_then = [&] { ++went_on; }}).Forget();
  game.Step(1);
  // A window broken at its end runs well until it is closed, so this case has to close it.
  if (Broken::broken == "end") UI::CloseAllImmediately();
  game.Step(1);
  EXPECT_EQ(went_on, 1);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(told_early, 1);
  EXPECT_EQ(UI::windows_count(), 0);
  EXPECT_TRUE(UI::input_enabled());
  // The comparison counts as 1 or 0: a failure at the end is logged, too, but raises no
  // on_window_failed.
  EXPECT_EQ(failures, Broken::broken != "end");
  EXPECT_FALSE(UI::Exists<UIMessage>());  // it came by itself
  ASSERT_EQ(game.log.size(), 1u);
  EXPECT_NE(game.log[0].text.find("Left out: Broken"), std::string::npos) << game.log[0].text;

  EXPECT_EQ(HasFailed(WindowClass::Of<Broken>()), Broken::broken != "end");
  Broken::broken.clear();
  UI::OpenSync<Broken>();
  EXPECT_FALSE(HasFailed(WindowClass::Of<Broken>())) << "this one is there";
}

TEST_P(WindowBesideTheStory, TellsWhoKnowsItOnlyWhileItLoads) {
  TestUi game;
  Broken::broken = GetParam();
  int told = 0;
  const auto pre_init = [&](Broken& window) {
    window.AddCloseCb([&] { ++told; });
    Broken::Check("loading");
  };
  // There is no init here, so the step "initializer" breaks nothing, and the callback is called by
  // the ordinary close below.
  UI::OpenAsync<Broken>({.pre_init = pre_init}).Forget();
  game.Step(1);
  UI::CloseAllImmediately();
  EXPECT_EQ(told, 1);
}

TEST_P(WindowBesideTheStory, LetsWhatFollowsANoticeCome) {
  TestUi game;
  Broken::broken = GetParam();
  int told = 0;
  OpenNotice<Broken>().AddCloseCb([&] { ++told; });
  game.Step(1);
  UI::CloseAllImmediately();
  EXPECT_EQ(told, 1);
}

Task<void> OpenOne() {
  co_await NextFrame{};
  UI::OpenSync<Broken>();
}

TEST_P(WindowBesideTheStory, CostsATaskThatNobodyAwaitsNoMore) {
  TestUi game;
  Fence::ForgetReports();
  Broken::broken = GetParam();
  OpenOne().Forget();
  game.Step(1);
  // The log may be empty, as for steps that this task never reaches. If the window did fail, its
  // own report is all that may appear, with no second one for the forgotten task.
  for (const LogEvent& event : game.log)
    EXPECT_NE(event.text.find("Left out: Broken"), std::string::npos) << event.text;
}

INSTANTIATE_TEST_SUITE_P(At, WindowBesideTheStory,
                         testing::Values("creation", "loading", "initializer", "start", "frame", "end"),
                         [](const auto& each) { return std::string(each.param); });

}  // namespace
}  // namespace game
