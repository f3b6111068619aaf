/*
 * Pins down the weights that M3MatchHinter gives on small drawn boards. Each test draws a picture,
 * adds goals, shapes or cover settings, starts the board and asks for the hint at one cell.
 * Configuration has to come before Start, and HintAt needs the running sim. The expected numbers
 * follow from the hinter's weight constants, so changing one of those means changing these tables.
 */
#include "match3/sim/rules/match_hinter.h"

#include <gtest/gtest.h>

#include "testing/board/drawn_board.h"

namespace game {
namespace {

// Makes a new hinter for each call, so no result can depend on an earlier search.
M3Hint HintAt(DrawnBoard& board, M3Pos pos) {
  M3Hint hint;
  M3MatchHinter().MatchHint(*board.m3, pos, hint);
  return hint;
}

void AddGoal(DrawnBoard& board, M3GoalType type, std::uint32_t id) {
  M3ConfLevelGoal& goal = board.Field().goals.emplace_back();
  goal.type = type;
  goal.id = id;
  // Nine is more than the red chips, boxes or keys in any picture here, so such a goal stays open.
  goal.amount = 9;
}

TEST(MatchHinter, WeighsPlainSpecialAndGoalMoves) {
  constexpr std::string_view picture = R"(
      b g r g
      r r b r
      y c y c)";
  struct Case {
    const char* what;
    std::function<void(DrawnBoard&)> change;
    int weight;
  };
  for (const Case& c : {
           Case{"three plain chips", [](DrawnBoard&) {}, 4},
           Case{"a special chip",
                [](DrawnBoard& b) {
                  // Same shape as the plain line of four, but declared after it. The matcher tries
                  // later shapes first, so the match now makes a special chip, worth 2 * 100.
                  b.matcher->DeclareMatch(KindOf(M3Chips::vbomb), {{0, 0}, {1, 0}, {2, 0}, {3, 0}});
                  b.conf.Chip(M3Chips::vbomb).match_hint_weight = 2;
                },
                200},
           Case{"a special chip with few turns left",
                [](DrawnBoard& b) {
                  b.matcher->DeclareMatch(KindOf(M3Chips::vbomb), {{0, 0}, {1, 0}, {2, 0}, {3, 0}});
                  b.level.turns_limit = 3;
                },
                4},
           Case{"a wanted colour", [](DrawnBoard& b) { AddGoal(b, M3GoalType::REMOVE, KindOf(M3Chips::red)); }, 40},
       }) {
    DrawnBoard board(picture);
    board.matcher->DeclareMatch(0, {{0, 0}, {1, 0}, {2, 0}, {3, 0}});
    c.change(board);
    board.Start();
    const M3Hint hint = HintAt(board, {2, 0});
    EXPECT_EQ(hint.weight, c.weight) << c.what;
    EXPECT_EQ(hint.dest_pos(), M3Pos(2, 1)) << c.what;
    // Trying swaps must leave the board as it was drawn.
    EXPECT_EQ(board.Picture(), Drawn(picture)) << c.what;
  }
}

TEST(MatchHinter, LooksBesideUnderAndAboveTheMove) {
  struct Case {
    const char* picture;
    M3GoalType type;
    std::uint32_t id;
    int weight;
  };
  // The box stands beside the red chip that is to move, one contact worth 50. In the carpet case
  // the red line has one carpeted cell and two bare ones, 2 * 25.
  for (const Case& c : {
           Case{"b g r X\n r r b c\n y c y c", M3GoalType::REMOVE, KindOf(M3Chips::box), 50},
           Case{"b g r g\n r r~ b y\n y c y c", M3GoalType::FILL_MAT, KindOf(M3Mats::carpet), 50},
       }) {
    DrawnBoard board(c.picture);
    AddGoal(board, c.type, c.id);
    board.Start();
    EXPECT_EQ(HintAt(board, {2, 0}).weight, c.weight) << c.picture;
  }
}

TEST(MatchHinter, WeighsAKeyAboveTheMatchByItsRow) {
  // The swap completes the red line in row 3. A key above it in row 2 gives 2 * 90 and in row 1
  // gives 90. In row 0 it gives 0, and below the line it isn't counted, so both fall back to the 3
  // matched chips.
  for (const auto& [picture, weight] : {std::pair{"y g y g\n g y g y\n K c b c\n r r y r", 180},
                                        {"y g y g\n K y g y\n b c b c\n r r y r", 90},
                                        {"K g y g\n g y g y\n b c b c\n r r y r", 3},
                                        {"y g y g\n g y g y\n b c b c\n r r y r\n K b c b", 3}}) {
    DrawnBoard board(picture);
    AddGoal(board, M3GoalType::REMOVE, KindOf(M3Chips::key));
    board.Start();
    EXPECT_EQ(HintAt(board, {3, 3}).weight, weight) << picture;
  }
}

TEST(MatchHinter, HintsABombInPlaceUnlessASwapIsBetterOrItLiesHidden) {
  DrawnBoard board("B b\nc y");
  board.Start().DeclareBomb(KindOf(M3Chips::bbomb), [](const M3Action&) {});
  EXPECT_EQ(HintAt(board, {0, 0}).direction, M3HintDirection::SELF);
  EXPECT_EQ(HintAt(board, {0, 0}).weight, 100);

  DrawnBoard beside_boxes("B r b\nr X y\nr X c");
  AddGoal(beside_boxes, M3GoalType::REMOVE, KindOf(M3Chips::box));
  AddGoal(beside_boxes, M3GoalType::REMOVE, KindOf(M3Chips::red));
  beside_boxes.Start().DeclareBomb(KindOf(M3Chips::bbomb), [](const M3Action&) {});
  // Moving the bomb right completes a red column at the left edge. Two of its chips touch a box,
  // which alone equals the bomb's 100, and the wanted red lifts the swap above it.
  EXPECT_EQ(HintAt(beside_boxes, {0, 0}).direction, M3HintDirection::RIGHT);
  EXPECT_GT(HintAt(beside_boxes, {0, 0}).weight, 100);

  // A web over the bomb rules out setting it off in place, and no swap matches either, so the hint
  // stays empty.
  DrawnBoard hidden("Bw b\nc y");
  hidden.Start().DeclareBomb(KindOf(M3Chips::bbomb), [](const M3Action&) {});
  EXPECT_FALSE(HintAt(hidden, {0, 0}).IsValid());
}

TEST(MatchHinter, KeepsQuietAboutChipsUnderAHidingCover) {
  // The web covers one of the three chips of the match. A threshold of 0 never hides, 2 is above
  // the web's life, and 1 is reached.
  for (const std::int32_t hide_at : {0, 2, 1}) {
    DrawnBoard board("b g r\nr rw y\ny c r");
    dynamic_cast<M3ConfCover&>(board.conf.FindAs<M3ConfCover>(M3Covers::web)).hide_hint_at_life = hide_at;
    board.Start();
    board.m3->field->cells.At({2, 1})->chip->conf = &board.conf.Chip(M3Chips::yellow);
    EXPECT_EQ(HintAt(board, {2, 0}).IsValid(), hide_at != 1) << hide_at;
  }
}

}  // namespace
}  // namespace game
