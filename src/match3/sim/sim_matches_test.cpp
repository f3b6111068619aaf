// Matches, swaps, special pieces and the end of a level.
#include <gmock/gmock.h>

#include "testing/board/drawn_board.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr std::uint32_t HBOMB = KindOf(M3Chips::hbomb);

TEST(Matches, DamageSpreadsFromTheTopLeftChip) {
  DrawnBoard board(R"(
    r g b
    g r r)");
  M3Sim& m3 = board.Start();
  // OnMatch hands over a list, a bool and a number; all three go into one vector so that a single
  // ElementsAre can check them. The bool becomes 1 for a match that the player made.
  std::vector<std::size_t> matched;
  m3.OnMatch.Add([&matched](const M3ChipList& chips, bool by_player, std::uint32_t combo) {
    matched = {chips.size(), by_player, combo};
  });
  EXPECT_TRUE(m3.TrySwap({0, 0}, {0, 1}));
  M3Chip* chips[] = {board.At({0, 1}), board.At({1, 1}), board.At({2, 1})};
  board.Tick();
  // The combo passed to the listener is 0 while the counter reads 1 after the tick: the first
  // match is announced before it is counted.
  EXPECT_THAT(matched, ElementsAre(3, 1, 0));
  EXPECT_EQ(m3.combo_counter(), 1u);
  // The swap has made the lower row r r r. Its chips get countdowns of 1, 2 and 3, and since
  // TickChip damages a chip when its countdown runs out, the damage moves right by one chip per
  // tick.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(chips[i]->match_sequence_ticks, i + 1);
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". . .\n g g b"));
}

TEST(Matches, TheLastDeclaredShapeWins) {
  for (const bool four_last : {true, false}) {
    DrawnBoard board(R"(
      # r # #
      r g r r)");
    // A fresh matcher takes the place of the board's own before Start, so that nothing but the two
    // shapes below is declared on it by the test.
    board.matcher = std::make_unique<M3Matcher>();
    const M3PosList three = {{0, 0}, {1, 0}, {2, 0}}, four = {{0, 0}, {1, 0}, {2, 0}, {3, 0}};
    board.matcher->DeclareMatch(0, four_last ? three : four);
    board.matcher->DeclareMatch(0, four_last ? four : three);
    M3Sim& m3 = board.Start();
    std::size_t size = 0;
    m3.OnMatch.Add([&size](const M3ChipList& chips, bool, std::uint32_t) { size = chips.size(); });
    // The red chip from above completes r r r r, which both shapes fit. The size of the reported
    // match therefore tells which declaration was used: 4 when the longer one came second, 3
    // otherwise.
    m3.TrySwap({1, 0}, {1, 1});
    board.Tick();
    EXPECT_EQ(size, four_last ? 4u : 3u);
  }
}

TEST(Matches, OfTheRightShapeBecomeASpecialPieceWhereThePlayerTouched) {
  DrawnBoard board(R"(
    # r # #
    r g r r)");
  board.matcher->DeclareMatch(HBOMB, {{0, 0}, {1, 0}, {2, 0}, {3, 0}});
  M3Sim& m3 = board.Start();
  int matches = 0, replaces = 0;
  m3.OnMatch.Add([&matches](const M3ChipList&, bool, std::uint32_t) { ++matches; });
  m3.OnReplace.Add([&replaces](const M3Sim::Replacement&, bool, std::uint32_t) { ++replaces; });
  m3.TrySwap({1, 0}, {1, 1});
  // The matched chips are still drawn after four ticks. The fifth removes all of them at once and
  // puts the piece at (1, 1), the cell that the swap filled, and not at an end of the row.
  board.Tick(4);
  EXPECT_EQ(board.Picture(), Drawn("# g # #\n r r r r"));
  board.Tick();
  EXPECT_EQ(board.Picture(), Drawn("# g # #\n . H . ."));
  // A match that turns into a piece is announced through OnReplace alone, so a listener that
  // counts every match needs both events.
  EXPECT_EQ(matches, 0);
  EXPECT_EQ(replaces, 1);
}

TEST(Matches, OfACascadeLandTheirPieceOnTheLowestChipOfTheLastColumn) {
  M3ConfChip conf;
  M3Chip a(conf), b(conf), c(conf);
  a.set_pos({0, 2});
  b.set_pos({1, 2});
  c.set_pos({1, 3});
  M3PosCandidateList candidates;
  candidates.Add(5, {0, 2});
  candidates.Add(6, {1, 2});
  M3Pos pos;
  // The function is static and needs no board, just chips with positions. Tick 6 beats tick 5,
  // which picks (1, 2); chip c is lower in the same column, so the result moves on to (1, 3).
  EXPECT_TRUE(M3Sim::FindNiceReplacementPos({&a, &b, &c}, candidates, pos));
  EXPECT_EQ(pos, M3Pos(1, 3));
  // After this no chip finds a candidate with a tick above 0, and the search reports failure
  // instead of a position.
  candidates.ResetTicks();
  EXPECT_FALSE(M3Sim::FindNiceReplacementPos({&a, &b, &c}, candidates, pos));
}

TEST(Matches, TwoOfOneSwapAreFoundInOneTick) {
  DrawnBoard board(R"(
    r r g r
    g g r g)");
  M3Sim& m3 = board.Start();
  // Swapping the third column gives r r r r above g g g g, so one move completes two rows, and
  // both have to count in the same tick.
  m3.TrySwap({2, 0}, {2, 1});
  board.Tick();
  EXPECT_EQ(m3.combo_counter(), 2u);
}

TEST(Matches, BusyChipsLetAMatchWait) {
  DrawnBoard board("r r r");
  M3Sim& m3 = board.Start();
  // One chip under outside control is enough to hold up the whole row.
  board.At({0, 0})->external_control = 1;
  board.Tick();
  // All three positions stay queued. If the tick dropped them, nothing would look at the row again
  // after the release, and the match would be lost.
  EXPECT_EQ(m3.immediate_match_candidates.size(), 3u);
  m3.ReleaseControl(board.At({0, 0}));
  board.Tick();
  EXPECT_EQ(m3.combo_counter(), 1u);
}

TEST(Matches, ChipsInIceMatchByWhatTheyHold) {
  DrawnBoard board("r r'2 r");
  board.Start();
  board.TickUntilIdle();
  // The middle chip takes part for the red it holds but outlives the match: r'2 becomes r', while
  // its plain neighbours are gone.
  EXPECT_EQ(board.Picture(), Drawn(". r' ."));
}

// Turns.

TEST(Swaps, AreRefusedWithoutAnEffect) {
  // In the cases of the cover, the missing cell and the untouchable piece the move would line up r
  // r r, so the obstacle named in the case is what refuses it, not the want of a match.
  const struct {
    const char* why;
    const char* picture;
    M3Pos from, to;
  } cases[] = {
      {"diagonal", "r g r\n g r g", {0, 0}, {1, 1}},
      {"two apart", "r g r\n g r g", {0, 0}, {2, 0}},
      {"no match", "r g b\n y c p", {0, 0}, {1, 0}},
      {"a cover", "r gw r\n g r g", {1, 0}, {1, 1}},
      {"no cell", "r # r\n g r g", {1, 1}, {1, 0}},
      {"not touchable", "r X r\n g r g", {1, 1}, {1, 0}},
      {"the rainbow and what matches nothing", "O K", {0, 0}, {1, 0}},
      {"the same from the other side", "K O", {0, 0}, {1, 0}},
  };
  for (const auto& [why, picture, from, to] : cases) {
    DrawnBoard board(picture);
    M3Sim& m3 = board.Start();
    // The rainbow is made both a bomb and a universal partner, so that the last two cases are
    // refused because of K and not because the rainbow was never declared.
    m3.DeclareBomb(KindOf(M3Chips::rainbow), [](const M3Action&) {});
    m3.DeclareUniversalMatchableType(KindOf(M3Chips::rainbow));
    board.Tick();
    EXPECT_FALSE(m3.TrySwap(from, to)) << why;
    EXPECT_EQ(m3.turns_num(), 0) << why;
    EXPECT_EQ(board.Picture(), Drawn(picture)) << why;
  }
}

TEST(Swaps, TellWhatTheyWouldBringWithoutChangingTheBoard) {
  constexpr const char* picture = R"(
    # r # #
    r g r r)";
  DrawnBoard board(picture);
  board.matcher->DeclareMatch(HBOMB, {{0, 0}, {1, 0}, {2, 0}, {3, 0}});
  M3Sim& m3 = board.Start();
  M3SwapResult result;
  // The result is filled as if the red chip had moved down into the row: four chips and the piece
  // they would become. The picture must be the same afterwards.
  EXPECT_TRUE(m3.CanSwap({1, 0}, {1, 1}, {.result = &result}));
  EXPECT_EQ(result.replacement_type, HBOMB);
  EXPECT_EQ(result.chips.size(), 4u);
  EXPECT_EQ(board.Picture(), Drawn(picture));
  m3.BlockInput(true);
  EXPECT_FALSE(m3.CanSwap({1, 0}, {1, 1}));
  // With this option the question is about the swap itself, so it can be answered while the
  // player's input is blocked.
  EXPECT_TRUE(m3.CanSwap({1, 0}, {1, 1}, {.check_block_input = false}));
}

TEST(Swaps, IntoAnEmptyCellNeedAMatchOrABomb) {
  DrawnBoard board(R"(
    r . r
    X r X
    X X X)");
  M3Sim& m3 = board.Start();
  // Moving the lower r up gives r r r in the top row. Moving the left one aside leaves two in the
  // row and two in the column, which is no match.
  EXPECT_TRUE(m3.CanSwap({1, 1}, {1, 0}));
  EXPECT_FALSE(m3.CanSwap({0, 0}, {1, 0}));
  board.At({0, 0})->landing_sequence_ticks = 5;  // the chip doesn't fall back meanwhile
  EXPECT_TRUE(m3.TrySwap({1, 1}, {1, 0}));
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". . .\n . . .\n X X X"));

  DrawnBoard with_bomb("H .");
  M3Sim& bombs = with_bomb.Start();
  M3Action seen;
  bombs.DeclareBomb(HBOMB, [&seen](const M3Action& action) { seen = action; });
  with_bomb.Tick();
  // A bomb needs no match to enter an empty cell: it goes off there. The action then has the new
  // cell in pos and the one it came from in pos2.
  EXPECT_TRUE(bombs.TrySwap({0, 0}, {1, 0}));
  EXPECT_EQ(seen.type, M3ActionType::ACTIVATE);
  EXPECT_EQ(seen.pos, M3Pos(1, 0));
  EXPECT_EQ(seen.pos2, M3Pos(0, 0));
}

TEST(Bombs, SwappedWithAChipKnowWhoMoved) {
  const struct {
    const char* picture;
    M3ActionType type;
  } cases[] = {{"H r", M3ActionType::SWAP_BOMB2REG}, {"r H", M3ActionType::SWAP_REG2BOMB}};
  // The move goes from (0, 0) to (1, 0) in both cases. Whichever piece was moved, chip is the
  // bomb, chip2 the red one and pos the target cell, so only the type tells the two cases apart.
  for (const auto& [picture, type] : cases) {
    DrawnBoard board(picture);
    M3Sim& m3 = board.Start();
    M3Action seen;
    m3.DeclareBomb(HBOMB, [&seen](const M3Action& action) { seen = action; });
    board.Tick();
    EXPECT_TRUE(m3.TrySwap({0, 0}, {1, 0}));
    EXPECT_EQ(seen.type, type);
    EXPECT_EQ(seen.chip->type(), HBOMB);
    EXPECT_EQ(seen.chip2->type(), KindOf(M3Chips::red));
    EXPECT_EQ(seen.pos, M3Pos(1, 0));
  }
}

TEST(Bombs, ExplodeTogetherWhenTheyHaveACombo) {
  DrawnBoard board("H B V");
  M3Sim& m3 = board.Start();
  int single = 0, combos = 0;
  for (M3Chips kind : {M3Chips::hbomb, M3Chips::bbomb, M3Chips::vbomb})
    m3.DeclareBomb(KindOf(kind), [&single](const M3Action&) { ++single; });
  m3.DeclareCombo(HBOMB, KindOf(M3Chips::bbomb), [&combos](const M3Action& action) {
    ++combos;
    // The combo was declared with HBOMB first, yet chip is the bomb that the player moved. A
    // handler can't rely on the order of the declaration.
    EXPECT_EQ(action.chip->type(), KindOf(M3Chips::bbomb));
  });
  // A pair has one entry whatever the order of its kinds, so declaring it the other way round
  // throws.
  EXPECT_THROW(m3.DeclareCombo(KindOf(M3Chips::bbomb), HBOMB, nullptr), Error);
  board.Tick();
  EXPECT_TRUE(m3.TrySwap({1, 0}, {2, 0}));  // no combo: they change places, and the turn counts
  EXPECT_EQ(m3.turns_num(), 1);
  EXPECT_TRUE(m3.TrySwap({2, 0}, {1, 0}));
  EXPECT_TRUE(m3.TrySwap({1, 0}, {0, 0}));
  // The combo replaces the actions of the two bombs: neither of their own handlers runs.
  EXPECT_EQ(single, 0);
  EXPECT_EQ(combos, 1);
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". . V"));
}

TEST(Bombs, GoOffWhenTapped) {
  DrawnBoard board("H r g");
  // Two turns are just enough to tell the taps apart: the blocked one and the one on an ordinary
  // chip are free, while both accepted on the bomb are paid, which leaves 0.
  board.level.turns_limit = 2;
  M3Sim& m3 = board.Start();
  int bangs = 0;
  m3.DeclareBomb(HBOMB, [&bangs](const M3Action&) { ++bangs; });
  board.Tick();
  m3.BlockInput(true);
  EXPECT_FALSE(m3.TryActivateAt({0, 0}));
  m3.BlockInput(false);
  EXPECT_FALSE(m3.TryActivateAt({1, 0}));
  EXPECT_EQ(m3.turns_num(), 0);
  EXPECT_TRUE(m3.TryActivateAt({0, 0}));
  EXPECT_FALSE(m3.TryActivateAt({0, 0}));  // it is going off already, but the tap costs
  EXPECT_EQ(m3.turns_left(), 0);
  EXPECT_EQ(bangs, 1);
}

TEST(Combos, AreReportedWhenTheBoardHasSettled) {
  DrawnBoard board(R"(
    r g g
    g r r
    r b b
    b g g)");
  M3Sim& m3 = board.Start();
  std::vector<std::uint32_t> combos;
  m3.OnComboEnd.Add([&combos](std::uint32_t combo) { combos.push_back(combo); });
  board.Tick();
  EXPECT_TRUE(m3.TrySwap({0, 0}, {0, 1}));
  board.TickUntilIdle();
  // The 0 comes before any match has counted. The swap makes g g g above r r r, and these two
  // matches are reported together as one 2, after which the counter starts again from 0.
  EXPECT_THAT(combos, ElementsAre(0, 2));
  EXPECT_EQ(m3.combo_counter(), 0u);
}

// The end.

TEST(Turns, AreLostOnTheFifthIdleTickWithoutOne) {
  DrawnBoard board(R"(
    r g b
    g r r)");
  board.level.turns_limit = 1;
  M3Sim& m3 = board.Start();
  std::vector<M3Event> events;
  m3.OnEvent.Add([&events](M3Event event) { events.push_back(event); });
  board.Tick();
  m3.TrySwap({0, 0}, {0, 1});
  board.TickUntilIdle();
  EXPECT_EQ(events.back(), M3Event::AfterTurn);
  // The board is idle and the turn has ended, but the loss waits for four more ticks and comes
  // with the fifth.
  board.Tick(4);
  EXPECT_FALSE(m3.is_loss);
  board.Tick();
  EXPECT_TRUE(m3.is_loss);
  EXPECT_EQ(events.back(), M3Event::NoMoreTurns);
  m3.DecTurnsLeft();  // a script takes one that isn't there
  board.Tick(10);
  EXPECT_TRUE(m3.is_loss);
  // If the extra DecTurnsLeft had gone below zero, three new turns would leave 2. The count of 3
  // shows that it stops at zero, and the new turns also take back the loss.
  m3.AddTurns(3);
  EXPECT_FALSE(m3.IsGameOver(true));
  EXPECT_EQ(m3.turns_left(), 3);
}

TEST(Turns, TheLastOneServesOneSwap) {
  DrawnBoard board(R"(
    r g # b y
    g r # y b
    g r # y b)");
  board.level.turns_limit = 1;
  M3Sim& m3 = board.Start();
  board.Tick();
  EXPECT_TRUE(m3.TrySwap({0, 0}, {1, 0}));
  // This swap would line up the two right columns just as the first did the left ones. It is
  // refused solely because the single turn is spent.
  EXPECT_FALSE(m3.TrySwap({3, 0}, {4, 0}));
  EXPECT_EQ(m3.turns_left(), 0);
  board.TickUntilIdle();
  board.Tick(10);
  EXPECT_TRUE(m3.is_loss);
}

// The end of a turn changes the board before the next turn begins, however hasty the player is.
TEST(Turns, DoNotBeginWithAChipThatTheLastOnesEndHasTaken) {
  for (const bool is_tapped : {false, true}) {
    DrawnBoard board(R"(
      g H g
      r g b)");
    M3Sim& m3 = board.Start();
    m3.DeclareBomb(KindOf(M3Chips::hbomb), [](const M3Action&) {});
    board.TickUntilIdle();
    m3.CheckUserTurn();
    // The listener plays the part of a script that removes a chip at the end of a turn. No tick
    // follows, so AfterTurn has to fire inside the player's next call, before that call uses the
    // bomb at (1, 0).
    m3.OnEvent.Add([&m3](M3Event event) {
      if (event == M3Event::AfterTurn) m3.DestroyAt({1, 0});
    });
    EXPECT_FALSE(is_tapped ? m3.TryActivateAt({1, 0}) : m3.TrySwap({1, 0}, {1, 1}));
    EXPECT_EQ(m3.turns_num(), 1);
    EXPECT_EQ(board.Picture(), Drawn("g . g\n r g b"));
  }
}

TEST(Turns, AreNotPaidForChipsThatAnotherMatchTakes) {
  DrawnBoard board(R"(
    r r b g
    g b r r)");
  M3Sim& m3 = board.Start();
  board.TickUntilIdle();
  EXPECT_TRUE(m3.TrySwap({2, 0}, {2, 1}));
  board.Tick();
  // The red chip would join r r r in the upper row, but those three are already being matched.
  // Nothing else would come of the swap, so it costs no turn.
  EXPECT_FALSE(m3.TrySwap({3, 0}, {3, 1}));
  EXPECT_EQ(m3.turns_num(), 1);
}

// The player moves the last red chip on while the swap that needs it is still on its way to the board.
TEST(Turns, TheFirstOfTwoHastySwapsKeepsItsMatch) {
  DrawnBoard board(R"(
    y y b
    r g b
    g r r
    y y b)");
  M3Sim& m3 = board.Start();
  board.TickUntilIdle();
  // Holding this chip keeps the row r r r of the first swap from matching at once, which leaves
  // time for a second swap.
  M3Chip* const held = board.At({2, 2});
  ASSERT_TRUE(m3.RequestControl(held));
  EXPECT_TRUE(m3.TrySwap({0, 1}, {0, 2}));
  board.Tick();
  m3.ReleaseControl(held);
  // By itself this swap is good: it would bring b up to make b b b in the last column. It is
  // refused because it would take away the red chip on which the first swap relies.
  EXPECT_FALSE(m3.TrySwap({2, 2}, {2, 3}));
  board.Tick();
  EXPECT_EQ(m3.combo_counter(), 1u);
  EXPECT_EQ(m3.turns_num(), 1);
}

TEST(Turns, AreNotPaidForChipsThatASledgehammerIsGoingToHit) {
  DrawnBoard board(R"(
    r g b
    g r r)");
  M3Sim& m3 = board.Start();
  board.TickUntilIdle();
  // The chip is busy with a hit and will not be there for the match, though the row would read r r
  // r after the swap.
  board.At({2, 1})->damage_sequence_ticks = 5;
  EXPECT_FALSE(m3.TrySwap({0, 0}, {0, 1}));
  EXPECT_EQ(m3.turns_num(), 0);
}

// A chip that is falling into the place where the match needs it stays there, wherever it would have gone.
TEST(Turns, BringAMatchAlsoWithChipsThatFallPast) {
  // The pictures differ in where the falling red chip could go after (2, 1): nowhere, straight
  // down, or diagonally into the last column. The swap must find it at (2, 1) in each case.
  for (const char* const picture : {"g r r\n r g .\n X X X", "g r r\n r g .\n X X .", "g r r #\n r g . #\n X X X ."}) {
    DrawnBoard board(picture);
    M3Sim& m3 = board.Start();
    while (!board.At({2, 1})) board.Tick();
    EXPECT_TRUE(m3.TrySwap({1, 0}, {1, 1}));
    board.TickUntilIdle();
    EXPECT_EQ(board.Picture().find('r'), std::string::npos) << board.Picture();
  }
}

// Of four red chips another match has the last one. The first would fall before that is gone.
TEST(Turns, BringAMatchAlsoWithTheChipsThatAreLeft) {
  DrawnBoard board("r r g r\n b X r X");
  M3Sim& m3 = board.Start();
  board.TickUntilIdle();
  board.At({3, 0})->match_sequence_ticks = 5;
  EXPECT_TRUE(m3.TrySwap({2, 0}, {2, 1}));
  board.Tick();
  // This empties the cell under the first red chip. If that chip fell now, only two of the three
  // that are left would remain in the row.
  m3.DestroyAt({0, 1});
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". . . .\n . . g ."));
}

TEST(Turns, AreNotPaidForAMatchThatComesWithoutThem) {
  for (const char* const picture : {"g b r\n r r .", "g b r\n y r ."}) {
    DrawnBoard board(picture);
    board.conf.Chip(M3Chips::yellow).color = M3Chips::red;  // another piece of the same colour
    M3Sim& m3 = board.Start();
    while (!board.At({2, 1})) board.Tick();
    // The red chip falling into (2, 1) completes the lower row with or without the swap, which
    // only exchanges two pieces of the same colour.
    EXPECT_FALSE(m3.TrySwap({0, 1}, {1, 1}));
    board.TickUntilIdle();
    EXPECT_EQ(board.Picture(), Drawn(". . .\n g b ."));
  }
}

TEST(Turns, TheLastOneMayWin) {
  DrawnBoard board(R"(
    r g b
    g r r)");
  board.level.turns_limit = 1;
  board.Field().goals[0].id = KindOf(M3Chips::red);
  board.Field().goals[0].amount = 3;
  M3Sim& m3 = board.Start();
  std::vector<M3Event> events;
  m3.OnEvent.Add([&events](M3Event event) { events.push_back(event); });
  m3.TrySwap({0, 0}, {0, 1});
  board.TickUntilIdle();
  // A loss would come on the fifth idle tick, so ten ticks are enough to show that the win keeps
  // it away and isn't announced twice.
  board.Tick(10);
  EXPECT_TRUE(m3.is_win);
  EXPECT_EQ(std::count(events.begin(), events.end(), M3Event::Win), 1);
  EXPECT_EQ(std::count(events.begin(), events.end(), M3Event::NoMoreTurns), 0);
}

}  // namespace
}  // namespace game
