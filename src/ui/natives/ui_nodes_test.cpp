/*
 * Runs open, mark and wait as one sequence, once for each way of waiting for a window to close.
 * The flag set by the middle node tells when the opening has ended, and the busy state of the
 * tasks tells whether the wait still holds.
 */
#include "ui/natives/ui_nodes.h"

#include <gtest/gtest.h>

#include "script/nodes/flow_nodes.h"
#include "testing/test_windows.h"
#include "ui/windows/active_window.h"

namespace game {
namespace {

class Awaited final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Awaited";
  static inline UIMeta Meta{.prefab = "ui/test_awaited"};
  int value = 0;
};

TEST(UiNodes, OpenAWindowAndWaitUntilItIsClosed) {
  for (const bool wait_close_animation : {false, true}) {
    TestUi game;
    ScriptTaskManager tasks;
    bool opened = false;
    tasks.Add(Script::Seq(MakeNode<SysScript::UIOpen<Awaited>>([](Awaited& window) { window.value = 7; }),
                          MakeNode<SysScript::DelegateExec>([&] { opened = true; }),
                          MakeNode<SysScript::UIWaitClose<Awaited>>(wait_close_animation)));
    tasks.Tick();
    EXPECT_FALSE(opened);
    ASSERT_TRUE(game.StepUntil([&] {
      tasks.Tick();
      return opened;
    }));
    ASSERT_TRUE(UI::Find<Awaited>());
    EXPECT_EQ(UI::Find<Awaited>()->value, 7);
    game.Step(0.5f);
    tasks.Tick();
    EXPECT_TRUE(tasks.IsBusy());

    UI::Close<Awaited>();
    ASSERT_TRUE(UI::ExistsUI<Awaited>(UI::Closing));
    tasks.Tick();
    // The window is now closing. A wait for the open state alone no longer finds it and ends,
    // while one that includes the closing animation goes on until the window is gone.
    EXPECT_EQ(tasks.IsBusy(), wait_close_animation);
    ASSERT_TRUE(game.StepUntil([] { return UI::windows_count() == 0; }));
    tasks.Tick();
    EXPECT_FALSE(tasks.IsBusy());
  }
}

}  // namespace
}  // namespace game
