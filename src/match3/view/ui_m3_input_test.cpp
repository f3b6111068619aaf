#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "match3/view/ui_m3_hint.h"
#include "testing/board/shown_level.h"
#include "ui/dialogs/ui_tutorial_bubble.h"

namespace game {
namespace {

constexpr const char* INPUT_BOARD = R"(
    r+ g+ b+ y+ c+ p+
    g  r  y  b  p  c
    r  b  r  g  yw g
    b  r  g  H  c  y)";

class BoardInput : public testing::Test {
 protected:
  BoardInput() : ui(game.Open()) {
    game.StepUntilIdle();
    game.Step(0.5f);
    game.calls.clear();
  }
  void ExpectTurn(int turns) {
    EXPECT_EQ(game.calls["swap"], turns);
    EXPECT_EQ(ui.m3->turns_num(), turns);
  }

  ShownLevel game{INPUT_BOARD};
  UIM3& ui;
};

TEST_F(BoardInput, SwapsByDragByFlickAndByTwoTaps) {
  game.Swap({1, 2}, {1, 3});
  ExpectTurn(1);
}

TEST_F(BoardInput, AFlickActsWhenTheDelayEnds) {
  game.Press({1, 2});
  game.MoveTo(game.ScreenPoint({1, 3}));
  EXPECT_EQ(game.calls["swap"], 0);
  game.Step(0.1f);
  ExpectTurn(1);
}

// The cells of this board are half as large again as those of a full one.
TEST_F(BoardInput, AFlickIsAsShortAsOnAFullBoard) {
  const Vec2 middle = game.ScreenPoint({1, 2});
  const auto flick = [&](Vec2 from, Vec2 by) {
    game.MoveTo(middle + from);
    Input::Get().PressButton();
    game.Step();
    game.MoveTo(middle + from + by);
    game.Release();
    game.Step(1.1f);
  };
  flick({}, {0, -34});
  flick({-34, 0}, {0, 34});
  EXPECT_EQ(game.calls["swap"], 0);
  flick({0, 20}, {0, -40});
  ExpectTurn(1);
}

TEST_F(BoardInput, TwoTapsOnNeighboursSwap) {
  game.Tap(M3Pos(1, 2));
  EXPECT_EQ(game.calls["select"], 1);
  game.Step(0.3f);
  game.Tap(M3Pos(1, 3));
  ExpectTurn(1);
  EXPECT_FALSE(ui.selected_chip());
}

TEST_F(BoardInput, ASelectedChipThatBurstsIsSelectedNoLonger) {
  game.Tap(M3Pos(1, 2));
  game.Step(0.2f);
  ASSERT_TRUE(ui.selected_chip());
  const int deselected = game.calls["deselect"];
  ui.m3->DamageAt({1, 2}, M3DamageType::BOMB_DIRECT);
  game.Step();
  EXPECT_FALSE(ui.selected_chip());
  EXPECT_GT(game.calls["deselect"], deselected);
}

TEST_F(BoardInput, ATapWithinOneFrameCounts) {
  Input::Get().MovePointer(game.ScreenPoint({1, 2}));
  Input::Get().PressButton();
  Input::Get().ReleaseButton();
  game.Step(0.2f);
  EXPECT_EQ(game.calls["select"], 1);
  EXPECT_TRUE(ui.selected_chip());
}

TEST_F(BoardInput, FingersSwapAsTheMouseDoes) {
  Input::Get().BeginTouch(4, game.ScreenPoint({1, 2}));
  game.Step(0.2f);
  Input::Get().MoveTouch(4, game.ScreenPoint({1, 3}));
  game.Step();
  Input::Get().EndTouch(4, game.ScreenPoint({1, 3}));
  game.Step();
  ExpectTurn(1);
}

TEST_F(BoardInput, ATouchThatTheSystemTakesAwayLetsTheChipGo) {
  Input::Get().BeginTouch(4, game.ScreenPoint({1, 2}));
  game.Step(0.2f);
  ASSERT_TRUE(ui.held_chip());
  const M3Chip* chip = ui.held_chip()->m3_chip;
  EXPECT_EQ(chip->external_control, 1);
  Input::Get().EndTouch(4, game.ScreenPoint({1, 2}), true);
  game.Step();
  game.Step();
  EXPECT_FALSE(ui.held_chip());
  EXPECT_EQ(chip->external_control, 0);
}

TEST_F(BoardInput, TwoTapsOnABombWithinASecondSetItOff) {
  game.Tap(M3Pos(3, 3));
  game.Step(1.1f);
  game.Tap(M3Pos(3, 3));
  EXPECT_EQ(ui.m3->turns_num(), 0);
  EXPECT_EQ(game.calls["select"], 2);
  game.Step(0.5f);
  game.Tap(M3Pos(3, 3));
  game.StepUntilIdle();
  EXPECT_EQ(ui.m3->turns_num(), 1);
}

TEST_F(BoardInput, TwoTapsOnABombCountWhileALessonCloses) {
  UITutorialBubble::ShowText("");
  game.Step(1);
  UI::Close<UITutorialBubble>();
  game.Step();
  EXPECT_FALSE(UI::input_enabled());
  game.Tap(M3Pos(3, 3));
  game.Tap(M3Pos(3, 3));
  EXPECT_EQ(ui.m3->turns_num(), 1);
}

TEST(BoardInputOfRainbows, TwoTapsOnOneShowItsMove) {
  std::string board = INPUT_BOARD;
  std::ranges::replace(board, 'H', 'O');
  ShownLevel game(board);
  const UIM3& ui = game.Open();
  game.StepUntilIdle();
  game.Step(0.5f);
  game.Tap(M3Pos(3, 3));
  game.Tap(M3Pos(3, 3));
  EXPECT_TRUE(ui.ui_hint->IsShown() && ui.ui_hint->CanMatch());
  EXPECT_EQ(ui.m3->turns_num(), 0);
}

TEST(BoardInputInZones, ABombInAnotherZoneCostsNoMove) {
  ShownLevel game(INPUT_BOARD);
  auto& zones = game.level.fields[0].zones;
  zones.push_back(zones[0]);
  zones[0].goals = game.level.fields[0].goals;
  zones[0].height = 3;
  zones[1].pos.y = 3;
  zones[1].height = 1;
  const UIM3& ui = game.Open();
  game.StepUntilIdle();
  game.Step(0.5f);
  game.Tap(M3Pos(3, 3));
  game.Tap(M3Pos(3, 3));
  EXPECT_EQ(game.calls["select"], 2);
  EXPECT_EQ(ui.m3->turns_num(), 0);
}

TEST_F(BoardInput, RefusedMovesReachTheirScriptAndNoOther) {
  game.Swap({5, 1}, {6, 1});  // off the board
  EXPECT_EQ(game.calls["forbidden"], 1);
  game.Swap({3, 2}, {4, 2});  // into a web
  EXPECT_EQ(game.calls["forbidden"], 2);
  EXPECT_EQ(game.calls["swap"], 0);
  game.Swap({0, 0}, {1, 0});  // no match: the script shows it
  EXPECT_EQ(game.calls["swap"], 1);
  EXPECT_EQ(ui.m3->turns_num(), 0);
}

TEST_F(BoardInput, TutorialsAllowOneMove) {
  ui.RestrictInput({1, 2}, {1, 3});
  game.Swap({0, 0}, {1, 0});
  game.Tap(M3Pos(3, 3));
  game.Tap(M3Pos(3, 3));
  EXPECT_EQ(game.calls["select"], 0);
  game.Swap({1, 2}, {2, 2});
  EXPECT_EQ(game.calls["swap"], 0);
  game.Step(1.1f);
  game.Tap(M3Pos(1, 3));
  game.Swap({1, 3}, {1, 2});
  ExpectTurn(1);
}

TEST(BoardInputBesideAHole, TutorialsAllowNoOtherMoveThere) {
  ShownLevel game("g r .\n b g r\n y b g");
  UIM3& ui = game.Open();
  game.StepUntilIdle();
  ui.RestrictInput({1, 0}, {1, 1});
  game.Swap({1, 0}, {2, 0});
  EXPECT_EQ(game.calls["swap"], 0);
  ui.RestrictInput({1, 0}, {2, 0});
  game.Step(1.1f);
  game.Swap({1, 0}, {2, 0});
  EXPECT_EQ(game.calls["swap"], 1);
}

TEST_F(BoardInput, ForcedTapsTakeThatChipAlone) {
  ui.RestrictInput({3, 3}, {3, 3});
  game.Swap({3, 3}, {2, 3});
  EXPECT_EQ(game.calls["swap"], 0);
  game.Step(1.1f);
  game.Tap(M3Pos(3, 3));
  game.Tap(M3Pos(3, 3));
  game.StepUntilIdle();
  EXPECT_EQ(ui.m3->turns_num(), 1);
}

TEST_F(BoardInput, RestsWhileABoosterIsAimedAndWhilePaused) {
  game.Press({1, 2});
  game.Step(0.2f);
  ASSERT_TRUE(ui.held_chip());
  ui.SetBoosterMode(true);
  EXPECT_FALSE(ui.held_chip());
  game.Release();
  game.Swap({1, 2}, {1, 3});
  ui.SetBoosterMode(false);
  ui.Pause();
  game.Swap({1, 2}, {1, 3});
  EXPECT_EQ(game.calls["swap"], 0);
  ui.Resume();
  game.Swap({1, 2}, {1, 3});
  ExpectTurn(1);
}

TEST_F(BoardInput, AFlickThatABoosterCutsShortIsForgotten) {
  game.Press({1, 2});
  game.MoveTo(game.ScreenPoint({1, 3}));
  ui.SetBoosterMode(true);
  game.Release();
  ui.SetBoosterMode(false);
  game.Step(0.2f);
  ExpectTurn(0);
}

TEST_F(BoardInput, APressThatUsesABoosterSelectsNoChip) {
  ui.SetBoosterMode(true);
  game.MoveTo(game.ScreenPoint({1, 2}));
  Input::Get().PressButton();
  ui.SetBoosterMode(false);
  game.Step(0.2f);
  EXPECT_FALSE(ui.held_chip());
  game.Release();
  game.Swap({1, 2}, {1, 3});
  ExpectTurn(1);
}

TEST_F(BoardInput, ADiagonalDragTakesTheFirstOfTheClosestDirections) {
  const UIChip& chip = *ui.FindChip(M3Pos(2, 2));
  struct Case {
    Vec2 drag, direction;
    M3Pos dest;
  };
  for (const Case& c :
       {Case{{0.7f, -0.7f}, {0, -1}, {2, 3}}, Case{{0.9f, 0.4f}, {1, 0}, {3, 2}}, Case{{}, {}, {2, 2}}}) {
    Vec2 direction;
    EXPECT_EQ(ui.GetClosestPosForDirection(chip, c.drag, direction), c.dest);
    EXPECT_EQ(direction, c.direction);
  }
}

}  // namespace
}  // namespace game
