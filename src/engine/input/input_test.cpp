#include "engine/input/input.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace engine {
namespace {

// The board looks at "down" first and ignores "up" in that frame.
TEST(Input, APressAndItsReleaseReachTheGameInTwoFramesEachWhereItHappened) {
  Input input;
  input.MovePointer({10, 10});
  input.PressButton();
  input.MovePointer({50, 10});
  input.ReleaseButton();
  input.MovePointer({90, 10});

  input.NextFrame();
  EXPECT_TRUE(input.ButtonWentDown() && input.ButtonIsDown() && !input.ButtonWentUp());
  EXPECT_EQ(input.PointerPosition().x, 10);
  input.NextFrame();
  EXPECT_TRUE(!input.ButtonWentDown() && !input.ButtonIsDown() && input.ButtonWentUp());
  EXPECT_EQ(input.PointerPosition().x, 50);
  input.NextFrame();
  EXPECT_FALSE(input.ButtonWentUp());
  EXPECT_EQ(input.PointerPosition().x, 90);
}

TEST(Input, TheFirstFingerIsThePointerAndFurtherOnesAreNot) {
  Input input;
  input.BeginTouch(0, {10, 20});
  input.BeginTouch(1, {300, 300});
  input.NextFrame();
  EXPECT_TRUE(input.ButtonWentDown());
  ASSERT_EQ(input.Touches().size(), 1u);
  input.NextFrame();
  ASSERT_EQ(input.Touches().size(), 2u);
  EXPECT_EQ(input.PointerPosition().x, 10);
  EXPECT_EQ(input.Touches()[0].phase, TouchPhase::Stationary);
  input.MoveTouch(0, {15, 20});
  input.EndTouch(0, {15, 20});
  input.NextFrame();
  EXPECT_EQ(input.Touches()[0].phase, TouchPhase::Ended);
  EXPECT_TRUE(input.ButtonWentUp());
  input.NextFrame();
  EXPECT_EQ(input.Touches().size(), 1u);
}

TEST(Input, KeysAndTextLastOneFrame) {
  Input input;
  input.PressKey(Key::Back);
  input.TypeText("é");
  input.NextFrame();
  EXPECT_TRUE(input.BackWentDown());
  EXPECT_EQ(input.TypedText(), "é");
  input.NextFrame();
  EXPECT_TRUE(!input.BackWentDown() && input.TypedText().empty());
}

TEST(Input, NotchesOfAWheelArriveInPartsAndWhole) {
  Input input;
  input.TurnWheel({0, 1});
  input.TurnWheel({0, 1});
  float turned = 0, largest = 0;
  for (int frame = 0; frame < 30; ++frame) {
    input.NextFrame();
    turned += input.Wheel().y;
    largest = std::max(largest, input.Wheel().y);
  }
  EXPECT_NEAR(turned, 2, 1e-4);
  EXPECT_LT(largest, 1);
  EXPECT_EQ(input.Wheel().y, 0);
}

}  // namespace
}  // namespace engine
