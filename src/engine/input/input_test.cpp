#include "engine/input/input.h"

#include <gtest/gtest.h>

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

// Two notches at once: how far they have turned after a tenth of a second doesn't depend on the frames.
TEST(Input, NotchesOfAWheelArriveGentlyAndWhole) {
  for (const int frames_a_second : {20, 30, 60, 144}) {
    Input input;
    input.TurnWheel({0, 1});
    input.TurnWheel({0, 1});
    float turned = 0, after_a_tenth = 0;
    for (int frame = 1; frame <= frames_a_second; ++frame) {
      input.NextFrame(1.f / float(frames_a_second));
      turned += input.Wheel().y;
      if (frame == frames_a_second / 10) after_a_tenth = turned;
    }
    EXPECT_NEAR(after_a_tenth, 1.64f, 0.03f) << frames_a_second;
    EXPECT_NEAR(turned, 2, 1e-4) << frames_a_second;
    EXPECT_EQ(input.Wheel().y, 0);
  }
}

}  // namespace
}  // namespace engine
