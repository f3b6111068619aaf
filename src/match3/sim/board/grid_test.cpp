/*
 * Checks the walks over rectangles, grids and linked cells, the lines between cells, the candidate
 * list and the message channel. Grids hold plain pointers, so each test keeps its entries in local
 * variables that outlive the walk. Expected orders are written out as text, which makes a changed
 * visiting order fail and not just a changed set.
 */
#include "match3/sim/board/grid.h"

#include <gtest/gtest.h>

#include <set>

#include "match3/sim/setup/sync_chan.h"

namespace game {
namespace {

struct Entry {
  M3Pos pos;
  std::string ToString() const { return "o"; }
};

TEST(M3Rect, IsWalkedRowByRow) {
  M3PosList walked;
  for (M3RectIterator it(M3Rect({1, 1}, 2, 2)); it.Next();) walked.push_back(it.pos);
  EXPECT_EQ(walked.ToString(), "(x:1,y:1)(x:2,y:1)(x:1,y:2)(x:2,y:2)");
  // The height of 2 does not matter here: a width of 0 alone leaves nothing to visit.
  EXPECT_FALSE(M3RectIterator(M3Rect({1, 1}, 0, 2)).Next());
}

TEST(M3Grid, IteratorSkipsEmptyEntriesAndStaysInside) {
  M3Grid<Entry> grid(3, 2);
  EXPECT_FALSE(grid.GetIterator().Next());
  Entry a, b, c;
  grid.SetAt({0, 0}, &a);
  grid.SetAt({2, 0}, &b);
  grid.SetAt({1, 1}, &c);
  // The 9 x 9 rectangle is cut to the 3 x 2 grid. Its left edge at x = 1 holds for the second row
  // too, and leaves out a.
  auto it = grid.GetIterator(1, 0, 9, 9);
  EXPECT_TRUE(it.Next() && it.item == &b && it.Next() && it.item == &c);
  EXPECT_FALSE(it.Next());
  EXPECT_EQ(grid.ToString(), "\no-o\n-o-\n");
  EXPECT_THROW(grid.At({3, 0}), Error);
  EXPECT_EQ(grid.TryAt({0, -1}), nullptr);
}

TEST(M3Grid, RandomWalkEndsAfterAHundredDrawsAndThenFindsEveryEntry) {
  M3Grid<Entry> grid(4, 4);
  Entry entries[16];
  // Steps of 5 fill the diagonal: (0,0), (1,1), (2,2) and (3,3).
  for (int i = 0; i < 16; i += 5) grid.SetAt({i % 4, i / 4}, &entries[i]);
  M3FixedRandom rand(7);
  // The rectangle spans x from -1 to 7, so many draws fall outside the grid and must count as
  // misses, not throw.
  M3GridRandIterator<Entry> random(grid, rand, M3Rect({-1, 0}, 9, 4));
  int found = 0;
  while (random.Next()) ++found;
  EXPECT_GT(found, 0);
  EXPECT_FALSE(random.Next());

  M3FixedRandom counted(7);
  // The walk makes 100 rounds of two draws, hits and misses alike, hence 200 calls.
  for (int i = 0; i < 200; ++i) counted.GetRandomRange(0, 4);  // x and y of each draw
  EXPECT_EQ(rand.hash_sum(), counted.hash_sum());

  std::set<Entry*> last;
  std::vector<Entry*> all;
  for (M3GridRandAllIterator<Entry> it(grid, rand, M3Rect({-1, 0}, 9, 4)); it.Next();) all.push_back(it.item);
  // The random part may repeat or miss entries. Only the ordered pass behind it is sure to give
  // each of the four once, so the last four must differ.
  for (std::size_t i = all.size() - 4; i < all.size(); ++i) last.insert(all[i]);
  EXPECT_EQ(last.size(), 4u);
}

TEST(M3Partitions, FindTheLineBetweenNeighbours) {
  M3Partitions<Entry> lines(5, 6);
  Entry below, right;
  lines.SetAt(M3Dir::DOWN, {2, 3}, &below);
  lines.SetAt(M3Dir::RIGHT, {2, 5}, &right);
  // The line below row 3 is stored as the line above row 4.
  EXPECT_EQ(lines.hs.At({2, 4}), &below);
  EXPECT_EQ(lines.vs.At({3, 5}), &right);
  EXPECT_EQ(lines.GetBetween({2, 4}, {2, 3}), &below);
  EXPECT_EQ(lines.GetBetween({3, 5}, {2, 5}), &right);
  EXPECT_EQ(lines.At(M3Dir::UP, {2, 4}), &below);
  EXPECT_EQ(lines.At(M3Dir::LEFT, {3, 5}), &right);
  // Diagonal cells share no line.
  EXPECT_FALSE(lines.HasBetween({2, 3}, {3, 4}));
}

TEST(M3PosCandidateList, KeepsTheLatestPlaceOfAPosition) {
  M3PosCandidateList list;
  list.Add(1, {1, 0});
  list.Add(1, {2, 0});
  list.Add(2, {1, 0});
  // Both earlier entries of (1,0), at ticks 1 and 2, go before the new one is added.
  list.AddUniqueToEnd(3, {1, 0});
  EXPECT_EQ(list.ToString(), "(x:2,y:0@1)(x:1,y:0@3)");
  // Starts with other values to show that a failed Find resets its output.
  M3PosCandidate found{9, {9, 9}};
  EXPECT_FALSE(list.Find({5, 5}, found));
  EXPECT_EQ(found, M3PosCandidate());
}

TEST(M3AdjacentIterator, GoesDownUpRightLeft) {
  M3ConfLevelSpecifics specifics;
  // The last number holds the links: 8 is down, 2 right and 1 left. Up, which is 4, is left out,
  // so the walk has to step over a gap.
  specifics.sparams = {0, 4, 4, 1 | 2 | 8};
  M3PosList walked;
  M3AdjacentIterator it(specifics);
  while (it.Next()) walked.push_back(it.current);
  EXPECT_EQ(walked.ToString(), "(x:4,y:5)(x:5,y:4)(x:3,y:4)");
}

TEST(SyncChan, HandsMessagesOverInOrder) {
  SyncChan chan;
  chan.Send(1, 2, 3, 4);
  chan.Send(5, 6, 7, 8);
  std::int32_t type = 0, a = 0, b = 0, c = 0;
  EXPECT_TRUE(chan.Recv(type, a, b, c));
  EXPECT_EQ(type * 1000 + a * 100 + b * 10 + c, 1234);
  EXPECT_TRUE(chan.Recv(type, a, b, c));
  EXPECT_FALSE(chan.Recv(type, a, b, c));
  // The OR is 0 only if the failed Recv cleared all four outputs.
  EXPECT_EQ(type | a | b | c, 0);
}

}  // namespace
}  // namespace game
