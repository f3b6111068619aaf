/*
 * Plays small drawn boards to check when the shuffler acts, what it leaves behind and when the
 * level is lost instead. Each test draws a board, installs a shuffler with one mask through
 * UseShuffler, starts the board and attaches a Heard that counts shuffles and losses. The factory
 * has to be set before Start, and Heard hears only what happens after it.
 */
#include "match3/sim/rules/shuffler.h"

#include <gtest/gtest.h>

#include "testing/board/drawn_board.h"

namespace game {
namespace {

// The mask is captured by value, so the factory may run after the caller's mask is gone.
void UseShuffler(DrawnBoard& board, const M3PosList& mask) {
  board.make_shuffler = [mask](M3IMatcher& matcher, M3IRandom& rand) {
    auto shuffler = std::make_unique<M3Shuffler>(matcher, rand, 30);
    shuffler->DeclareMatchMask(mask);
    return shuffler;
  };
}

// Three in a row but for the last, whose partner stands above its place.
const M3PosList MASK = {{0, 0}, {1, 0}, {2, -1}, {2, 0}};

// Its handlers hold this, so a Heard must stay in place for as long as the board ticks.
struct Heard {
  explicit Heard(M3Sim& m3) {
    m3.OnShuffle.Add([this](const M3ChipList& list) {
      ++shuffles;
      chips = list.size();
    });
    m3.OnEvent.Add([this](M3Event event) { losses += event == M3Event::LoseByShuffle; });
  }
  int shuffles = 0, losses = 0;
  std::size_t chips = 0;
};

TEST(M3Shuffler, BringsAMoveAndNoMatch) {
  DrawnBoard board(R"(
    r g b y
    c p r g
    b y c p
    r g X y)");
  UseShuffler(board, MASK);
  M3Sim& m3 = board.Start();
  Heard heard(m3);
  board.Tick(2);
  EXPECT_EQ(heard.shuffles, 1);
  // Sixteen cells less the box: the list counts the collected chips, not just those that moved.
  EXPECT_EQ(heard.chips, 15u);
  EXPECT_EQ(m3.combo_counter(), 0u);
  EXPECT_EQ(board.At({2, 3})->type(), KindOf(M3Chips::box));
  for (const M3Chip* chip : m3.field->chips)
    EXPECT_EQ(chip->shuffle_sequence_ticks, chip->conf->can_be_shuffled ? 59 : 0) << chip->ToString();
  board.TickUntilIdle();
  EXPECT_FALSE(m3.shuffler->NeedShuffle(m3));
  board.Tick(5);
  EXPECT_EQ(heard.shuffles, 1);
  EXPECT_EQ(heard.losses, 0);
}

TEST(M3Shuffler, LosesTheLevelWhenNothingHelps) {
  // The first board fails because fewer than two chips can be collected. The second has at most
  // two of each kind, so no mask is tried and the scattering cannot bring a move either.
  const struct {
    const char* why;
    const char* picture;
    M3PosList mask;
  } cases[] = {
      {"one chip", "r X X\n X X X", MASK},
      {"no kind with three chips", "r g b\n c p r\n b y c", MASK},
  };
  for (const auto& [why, picture, mask] : cases) {
    DrawnBoard board(picture);
    UseShuffler(board, mask);
    Heard heard(board.Start());
    board.Tick(9);
    EXPECT_EQ(heard.losses, 1) << why;
    EXPECT_EQ(heard.shuffles, 0) << why;
  }
}

TEST(M3Shuffler, LeavesToChanceWhatCantBePlanted) {
  // In the first board two red chips and a pink one share a colour, which the search by kind does
  // not see. In the second the three red chips are found, but offsets of 9 leave a board of 4 by
  // 3.
  const struct {
    const char* why;
    const char* picture;
    M3PosList mask;
  } cases[] = {{"three of a colour, but not of a kind", "r g b y\n c b r g\n y p c X", MASK},
               {"no room for the mask", "r g b y\n c b r g\n y r c X", {{0, 0}, {9, 0}, {0, 9}, {9, 9}}}};
  for (const auto& [why, picture, mask] : cases) {
    DrawnBoard board(picture);
    board.conf.Chip(M3Chips::pink).color = M3Chips::red;
    UseShuffler(board, mask);
    Heard heard(board.Start());
    board.Tick(9);
    EXPECT_EQ(heard.losses, 0) << why;
    EXPECT_EQ(heard.shuffles, 1) << why;
  }
}

TEST(M3Shuffler, LooksAgainAfterASwapThatNeedsNoMatch) {
  DrawnBoard board(R"(
    r r g y
    c p r g
    b y c p)");
  UseShuffler(board, MASK);
  M3Sim& m3 = board.Start();
  Heard heard(m3);
  board.Tick(5);
  EXPECT_EQ(heard.shuffles, 0);
  // Until now the red chip at {2, 1} could move up beside the two in the top row; this swap takes
  // it away and leaves no move.
  m3.SwapNoMatch({2, 1}, {3, 1});
  board.Tick();
  EXPECT_EQ(heard.shuffles, 1);
}

TEST(M3Shuffler, WaitsWhileScriptsBlockIt) {
  DrawnBoard board("r X X");
  UseShuffler(board, MASK);
  M3Sim& m3 = board.Start();
  Heard heard(m3);
  m3.PushBlockShuffles();
  board.Tick(5);
  EXPECT_EQ(heard.losses, 0);
  m3.PopBlockShuffles();
  // A blocked tick returns before it records the turn, so the look is still due and comes with the
  // first free tick.
  board.Tick(1);
  EXPECT_EQ(heard.losses, 1);
}

TEST(M3Shuffler, LeavesAFieldAloneThatIsDone) {
  DrawnBoard board("r X X");
  UseShuffler(board, MASK);
  // Copied before the goal is set to zero, so only one of the two fields counts as done.
  board.level.fields.push_back(board.Field());
  board.Field().goals[0].amount = 0;
  M3Sim& m3 = board.Start();
  Heard heard(m3);
  EXPECT_EQ(m3.TryStartSwitchToNextZoneOrField(), 2);
  board.Tick(9);
  EXPECT_EQ(heard.losses, 0);
  m3.TryFinishSwitchToNextZoneOrField();
  board.Tick(60);
  EXPECT_EQ(heard.losses, 1);  // the next one counts again
}

}  // namespace
}  // namespace game
