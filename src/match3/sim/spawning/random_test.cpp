/*
 * Checks that seeded draws repeat exactly, ignore the engine's shared generator and spread evenly,
 * that a temporary generator leaves its original alone, and that a shuffle bag deals in full
 * rounds. Draw is the common probe: it lists numbers from 0 to 999 for comparison.
 */
#include "match3/sim/spawning/random.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/random.h"
#include "match3/sim/spawning/shuffle_bag.h"

namespace game {
namespace {

std::vector<int> Draw(M3IRandom& rand, int count) {
  std::vector<int> drawn;
  for (int i = 0; i < count; ++i) drawn.push_back(rand.GetRandomRange(0, 1000));
  return drawn;
}

TEST(M3FixedRandom, DependsOnTheSeedAndTheDrawsSoFarAlone) {
  M3FixedRandom rand(2989);
  const auto fresh = rand.hash_sum();
  const auto first = Draw(rand, 20);
  auto clone = rand.Clone();
  const auto next = Draw(rand, 20);
  EXPECT_NE(first, next);
  // Cloned after 20 draws, the copy must go on from there, not from the seed.
  EXPECT_EQ(Draw(*clone, 20), next);
  EXPECT_NE(rand.hash_sum(), fresh);

  rand.Reset();
  EXPECT_EQ(rand.hash_sum(), fresh);
  Random::Shared().Seed(5);
  EXPECT_EQ(Draw(rand, 20), first);
}

// Replays recorded on one device must play on every other one.
TEST(M3FixedRandom, DrawsTheSameNumbersOnEveryDevice) {
  M3FixedRandom rand(1);
  // Literal results, so a change to the generator's arithmetic fails here even when it still
  // repeats itself.
  EXPECT_EQ(Draw(rand, 4), (std::vector<int>{566, 591, 113, 431}));
}

TEST(M3FixedRandom, LeavesTheSharedGeneratorAlone) {
  Random::Shared().Seed(7);
  const auto expected = Random::Shared().Range(0, 1 << 30);
  Random::Shared().Seed(7);
  M3FixedRandom rand(3);
  Draw(rand, 5);
  EXPECT_EQ(Random::Shared().Range(0, 1 << 30), expected);
}

TEST(M3FixedRandom, NeighbouringSeedsSpreadEvenly) {
  M3FixedRandom rand(0);
  std::vector<int> hits(6);
  for (int i = 0; i < 60000; ++i) ++hits[std::size_t(rand.GetRandomRange(10, 16) - 10)];
  // 60000 draws over six values give 10000 each. The standard deviation is about 91, so 400 is
  // more than four of them.
  for (int count : hits) EXPECT_NEAR(count, 10000, 400);
  // An empty range yields its lower bound.
  EXPECT_EQ(rand.GetRandomRange(3, 3), 3);
}

TEST(M3TmpRand, DrawsFromTheCopyAndReportsTheOriginal) {
  auto orig = std::make_shared<M3FixedRandom>(11);
  const auto hash = orig->hash_sum();
  M3TmpRand tmp(orig, orig->Clone());
  const auto tried = Draw(tmp, 3);
  EXPECT_EQ(tmp.hash_sum(), hash);
  // The original has not moved, so it now repeats what the copy drew.
  EXPECT_EQ(Draw(*orig, 3), tried);
}

TEST(M3RandShuffleBag, HandsOutEachItemOncePerRound) {
  // Both start from one seed, so equal checksums mean equally many draws.
  M3FixedRandom rand(4), draws(4);
  M3RandShuffleBag<char> bag(rand);
  for (char item : {'a', 'b', 'c'}) bag.Add(item, 1);
  for (int round = 0; round < 5; ++round) {
    std::string handed{bag.Next(), bag.Next(), bag.Next()};
    std::sort(handed.begin(), handed.end());
    EXPECT_EQ(handed, "abc");
    Draw(draws, 2);  // the last item of a round costs no number
    EXPECT_EQ(rand.hash_sum(), draws.hash_sum());
  }
  bag.Reset();
  EXPECT_THROW(bag.Next(), Error);
}

}  // namespace
}  // namespace game
