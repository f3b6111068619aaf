/*
 * Drives the queue through a test UI with two small windows. The tests check the order of steps,
 * that a window which fails or is closed early does not stall the queue, and that callbacks may
 * close their own window.
 */
#include "ui/windows/ui_queue.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "testing/test_windows.h"

namespace game {
namespace {

class First final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "First";
  static inline UIMeta Meta{.prefab = "ui/test_first"};
};
class Second final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Second";
  static inline UIMeta Meta{.prefab = "ui/test_second"};
};

TEST(UiQueue, BeginsEachStepWhenTheWindowBeforeHasClosed) {
  TestUi game;
  std::string order;
  {
    UIQueue queue;
    queue.Add([&] { order += "1"; });
    queue.Add(WindowClass::Of<First>(), [&](UIWindowBase& window) {
      order += "2";
      window.AddCloseCb([&] { order += "3"; });
    });
    queue.Add([&] { order += "5"; });
    queue.Run();
    EXPECT_EQ(order, "1");
    // The first action ran inside Run and the step for First has left the list, so one of the
    // three still waits.
    EXPECT_EQ(queue.Count(), 1);
    game.Step(1);
    // Second goes in front of the waiting last action, which is why 4 comes before 5.
    queue.Unshift(WindowClass::Of<Second>(), [&](UIWindowBase&) { order += "4"; });
  }  // the steps go on without it
  EXPECT_EQ(order, "12");
  UI::Close<First>();
  game.Step(1);
  EXPECT_EQ(order, "1234");
  UI::Close<Second>();
  game.Step(1);
  EXPECT_EQ(order, "12345");
}

TEST(UiQueue, PassesOverWindowsThatDoNotOpen) {
  TestUi game;
  int ended = 0;
  UIQueue queue;
  ConfUI not_built;
  not_built.ui_class = "UITornGlove";
  queue.Add(not_built, {});
  // The throw comes before next is added to the window. The queue goes on while First is open, and
  // closing First later must not advance it again.
  queue.Add(WindowClass::Of<First>(), [](UIWindowBase&) { throw Error("broken"); });
  queue.Add(WindowClass::Of<Second>(), {});
  queue.Add([&] { ++ended; });
  queue.Run();
  game.StepUntil([] { return UI::Exists<First>(); });
  game.StepUntil([] { return UI::ExistsUI<First>(UI::Open); });
  game.Step(0.1f);
  UI::Close<First>({.immediately = true});  // it had opened, though its callback failed
  game.StepUntil([] { return UI::Exists<Second>(); });
  UI::Close<Second>({.immediately = true});  // while it loads
  game.Step(0.5f);
  EXPECT_EQ(ended, 1);
}

TEST(UiQueue, GoesOnWhenTheCallbackClosesItsWindow) {
  TestUi game;
  int ended = 0;
  UIQueue queue;
  // One callback closes its window the ordinary way, the other immediately; in both cases the last
  // step must run exactly once.
  queue.Add(WindowClass::Of<First>(), [](UIWindowBase& window) { window.CloseSelf(); });
  queue.Add(WindowClass::Of<Second>(), [](UIWindowBase& window) { window.CloseSelfImmediately(); });
  queue.Add([&] { ++ended; });
  queue.Run();
  game.Step(3);
  EXPECT_EQ(ended, 1);
}

}  // namespace
}  // namespace game
