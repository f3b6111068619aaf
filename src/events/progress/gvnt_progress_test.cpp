/*
 * Checks how claims move along a track of exchanges, what a save brings back, and the order in
 * which an event's shop is walked. Each test starts from a Track with three single exchanges,
 * giving items 1 to 3, and two that repeat, giving 4 and 5, and then alters its shop in place to
 * play an update. The sources are built on the track's own members, so the track is declared
 * before any progress and outlives it.
 */
#include "events/progress/gvnt_progress.h"

#include <gmock/gmock.h>

#include "common/g.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "testing/stats_surroundings.h"

namespace game {
namespace {

using testing::ElementsAre;

ItemAmount Item(std::uint32_t id) {
  return IInventory::MakeItem(id, 1);
}

struct Track : StatsSurroundings {
  static constexpr std::uint32_t OF_A_PLACE = 20;

  Track() : StatsSurroundings(AddDecor) {
    for (std::uint32_t id = 1; id <= 3; ++id) shop.exchange_sequence.emplace_back().reward = {Item(id)};
    for (std::uint32_t id = 4; id <= 5; ++id) shop.periodic_exchange_sequence.emplace_back().reward = {Item(id)};
  }
  static void AddDecor(ConfigBundle& bundle) {
    // Ids 6 to 8 are in no exchange of the constructor, which leaves them free for cards and
    // milestones. 99 is never added, so it can play an item that is gone.
    for (std::uint32_t id = 1; id <= 8; ++id) Add<ProtoFestiveDecor>(bundle, "@decor/" + std::to_string(id), id);
    Add<ProtoGvntLocationDecor>(bundle, "@decor/of_a_place", OF_A_PLACE);
  }

  ConfGvntDecorShop shop;
  Inventory inventory;
};

TEST(GvntProgress, GoesRoundTheRewardsThatRepeat) {
  Track track;
  GvntProgress progress(std::make_unique<GvntProgressExchange>(track.configs, track.shop, track.inventory), 1, {});
  std::vector<std::uint32_t> claimed;
  for (int i = 0; i < 8; ++i) {
    // Marked again before each claim, so that a false afterwards can only come from the claim
    // itself.
    progress.SetItemSeen(4, true);
    claimed.push_back(progress.ClaimNextReward()->front().proto_id);
    EXPECT_EQ(progress.IsProgressCompleted(), i >= 2) << i;
    // At i = 4 and i = 6 the claim takes item 5, the last of a round, and the marks are cleared
    // for the next one. Claiming item 4 itself, at i = 3, leaves its mark alone.
    EXPECT_EQ(progress.IsItemSeen(4), i != 4 && i != 6) << "a new round, with all of it new: " << i;
  }
  EXPECT_THAT(claimed, ElementsAre(1, 2, 3, 4, 5, 4, 5, 4));

  // With all three single steps claimed and none that repeat, a claim must give null and leave the
  // count alone. The progress asked for stays that of the last step: index 2 plus 1.
  track.shop.periodic_exchange_sequence.clear();
  progress.rewards_claimed = 3;
  EXPECT_EQ(progress.ClaimNextReward(), nullptr);
  EXPECT_EQ(progress.rewards_claimed, 3);
  EXPECT_EQ(progress.GetNextRewardProgress(), 3);
}

TEST(GvntProgress, GoesOnWhenAnUpdateHasShortenedItsTrack) {
  Track track;
  const auto source = [&] {
    return std::make_unique<GvntProgressExchange>(track.configs, track.shop, track.inventory);
  };
  GvntProgress progress(source(), 1, {});
  // Four claims are the three single steps and the first that repeats. The shortened track has
  // only 2 + 1 steps, so the saved count lies past its end, and loading must still lead to the
  // repeating step with item 4.
  progress.rewards_claimed = 4;
  for (const std::uint32_t won : {1u, 2u}) track.inventory.Add(won, 1);
  track.shop.exchange_sequence.resize(2);
  track.shop.periodic_exchange_sequence.resize(1);
  const GvntProgress loaded(source(), progress.Save());
  ASSERT_TRUE(loaded.GetNextReward());
  EXPECT_EQ(loaded.GetNextReward()->front().proto_id, 4u);
}

TEST(GvntProgress, LeavesNoPieceOfAPlaceOutWhenAnUpdateHasShortenedItsTrack) {
  Track track;
  const auto source = [&] {
    return std::make_unique<GvntProgressExchange>(track.configs, track.shop, track.inventory);
  };
  track.shop.exchange_sequence[2].reward = {Item(Track::OF_A_PLACE)};
  GvntProgress progress(source(), 1, {});
  for (int i = 0; i < 2; ++i) track.inventory.Add(*progress.ClaimNextReward());
  // Items 1 and 2 are claimed, and the track shrinks to item 2 and the piece of a place. The saved
  // count of 2 taken as it is would skip to the repeating steps, though the inventory lacks that
  // piece.
  track.shop.exchange_sequence.erase(track.shop.exchange_sequence.begin());
  EXPECT_EQ(GvntProgress(source(), progress.Save()).GetNextReward()->front().proto_id, Track::OF_A_PLACE);
}

TEST(GvntProgress, SurvivesTheSaveAndForgetsTheItemsOfAnEventThatIsOver) {
  Track track;
  const auto source = [&] {
    return std::make_unique<GvntProgressExchange>(track.configs, track.shop, track.inventory);
  };
  GvntProgress progress(source(), 7, EnumGvntType::Pirate21);
  // Marking -1 must reach index 63 as well, which is checked below and never marked by itself.
  progress.SetItemSeen(-1, true);
  progress.SetSeenDuring(2, true);
  progress.ConfirmEnding();
  progress.rewards_claimed = 2;
  G::time_stamp_cached = 100;
  progress.SetProlongTime(50);
  // The clock stands at 100, so only a finish at 99 lies in the past and drops the item marks.
  // Neither 0 nor 100, the present moment, may do so, and the other marks survive in all three
  // cases.
  for (const std::uint32_t ftime : {0u, 99u, 100u}) {
    progress.RegisterFinish(ftime);
    const GvntProgress loaded(source(), progress.Save());
    EXPECT_EQ(loaded.IsItemSeen(63), ftime != 99) << ftime;
    EXPECT_TRUE(loaded.HasSeenDuring(2) && !loaded.HasSeenDuring(1) && loaded.is_ending_confirmed);
    EXPECT_EQ(loaded.GetEnd(1), 150u);
  }
}

TEST(GvntShopWalks, CountAllItemsOnInOneOrder) {
  Track track;
  track.shop.shop_cards.resize(3);
  track.shop.shop_cards[0].decor_id = 99;  // not in this configuration: takes no number
  track.shop.shop_cards[1].decor_id = 6;
  track.shop.shop_cards[2].decor_id = 7;
  track.shop.exchange_sequence[1].reward = {Item(99), Item(8), Item(2)};  // counts once
  track.shop.milestones.resize(2);
  track.shop.milestones[1].reward = {Item(6), Item(8)};
  std::vector<std::string> walk;
  const auto note = [&](std::int32_t index, std::uint32_t id, std::uint32_t, std::int64_t) {
    walk.push_back(std::to_string(index) + ":" + std::to_string(id));
    return true;
  };
  // Nine visits, but seven numbers: the milestone's items 6 and 8 come again under 1 and 4, which
  // they got before. The second exchange is visited as item 8 alone, for 99 doesn't exist and one
  // item stands for the step.
  EXPECT_EQ(GvntExtensions::ForeachAllItems(track.shop, track.configs, note), 9);
  EXPECT_THAT(walk, ElementsAre("1:6", "2:7", "3:1", "4:8", "5:3", "6:4", "7:5", "1:6", "4:8"));

  const auto index_of = [&](std::uint32_t id) { return GvntExtensions::IndexOfItem(track.shop, track.configs, id); };
  EXPECT_EQ(index_of(7), 2);
  EXPECT_EQ(index_of(99), -1);
  EXPECT_EQ(index_of(6), 1) << "it comes again later";
  // Item 2 has no visit of its own, yet it leads to the whole reward as listed, with 99 among its
  // three items.
  EXPECT_EQ(GvntExtensions::GetNodeRewardWith(track.shop, 2).size(), 3u);
}

}  // namespace
}  // namespace game
