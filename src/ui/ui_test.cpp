#include "ui/ui.h"

#include <gtest/gtest.h>

#include "ui/test_windows.h"

namespace game {
namespace {

class Plain : public TestWindow {
 public:
  static constexpr const char* kName = "Plain";
  static inline UIMeta Meta{.prefab = "ui/test_plain"};
  int starts = 0;
  void Start() override { ++starts; }
};

TEST(Ui, OpensAWindowFromItsLayoutAndClosesIt) {
  TestUi game;
  bool closed = false;
  Plain* window = nullptr;
  UI::OpenAsync<Plain>([&](Plain& opened) {
    window = &opened;
    opened.AddCloseCb([&] { closed = true; });
    opened.MakeButton("close_btn", [&opened] { opened.CloseSelf(); });
  }).Forget();
  EXPECT_FALSE(UI::Find<Plain>());
  ASSERT_TRUE(game.StepUntil([&] { return UI::Find<Plain>() != nullptr; }));
  game.Step(0.5f);
  EXPECT_EQ(window->starts, 1);
  game.SavePicture("/tmp/win/plain.png");
  game.Tap("close_btn");
  EXPECT_TRUE(closed);
  ASSERT_TRUE(game.StepUntil([&] { return UI::windows_count() == 0; }));
}

}  // namespace
}  // namespace game
