/*
 * Checks the inventory together with the parts that hang on it: the stock of endless items, the
 * hooks for bought coins and for acquisition times, booster boxes and the saved rows. The fixture
 * writes the text of each inventory event into a diary, so that a test can compare what was
 * announced with what was really held. Time is a plain number that the tests move by hand, which
 * lets them stand exactly on the second where something ends.
 */
#include "progression/inventory/inventory.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "progression/inventory/available_items.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/inventory/inventory_hooks.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "records/shared/player_avatars.h"
#include "records/shop/shop.h"
#include "save/config_bundle.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr std::uint32_t HAMMER = 7, GLOVE = 8;

// The inventory refers to the endless stock and the stock reads the time through this object, so
// the three members are declared in that order. The constructor body subscribes when the diary
// already exists.
class PlayerInventory : public testing::Test {
 protected:
  PlayerInventory() {
    inventory.events.OnEvent.Add([this](const auto& change) { diary.push_back(change.e.ToString()); });
  }
  // Reading empties the diary, so each expectation sees only what happened since the last call.
  std::vector<std::string> Heard() { return std::exchange(diary, {}); }

  std::uint32_t now = 100;
  InfinityStock endless{[this] { return now; }};
  Inventory inventory{endless};

 private:
  std::vector<std::string> diary;
};

TEST_F(PlayerInventory, TellsWhatComesAndGoes) {
  inventory.Add(HAMMER, 5);
  inventory.Add(HAMMER, -1);
  EXPECT_THAT(Heard(), ElementsAre("Added 7 x5", "Added 7 x-1"));
  // Four hammers are left after 5 - 1, so 5 are refused. A negative amount is refused too, while
  // spending zero works even for an item the player never had. None of the three is announced.
  EXPECT_FALSE(inventory.Spend(HAMMER, 5));
  EXPECT_FALSE(inventory.Spend(HAMMER, -1));
  EXPECT_TRUE(inventory.Spend(GLOVE, 0));
  EXPECT_THAT(Heard(), IsEmpty());
  EXPECT_TRUE(inventory.Spend(HAMMER, 4));
  // The total is 0 here. Setting 3 is announced as an addition of 3, setting 3 again says nothing,
  // and going down to 1 is announced as a spending of 2.
  inventory.SetTotalAmount(HAMMER, 3);
  inventory.SetTotalAmount(HAMMER, 3);
  inventory.SetTotalAmount(HAMMER, 1);
  EXPECT_THAT(Heard(), ElementsAre("Spent 7 x4", "Added 7 x3", "Spent 7 x2"));
}

TEST_F(PlayerInventory, SpendsAListOnlyWhenItHasAllOfIt) {
  inventory.Add(HAMMER, 2);
  inventory.Add(GLOVE, 1);
  // One glove is missing, so the hammer that comes first in the list must stay as well: a list is
  // checked as a whole before anything is taken.
  EXPECT_FALSE(inventory.Spend({IInventory::MakeItem(HAMMER, 1), IInventory::MakeItem(GLOVE, 2)}));
  EXPECT_EQ(inventory.GetTotalAmount(HAMMER), 2);
  EXPECT_TRUE(inventory.Spend({IInventory::MakeItem(HAMMER, 1), IInventory::MakeItem(GLOVE, 1)}));
  EXPECT_EQ(inventory.GetTotalAmount(HAMMER) + inventory.GetTotalAmount(GLOVE), 1);
  // Either entry alone could be paid with the one hammer left. Together they need two, so entries
  // for the same item must be added up before the check.
  EXPECT_FALSE(inventory.Spend({IInventory::MakeItem(HAMMER, 1), IInventory::MakeItem(HAMMER, 1)}));
  EXPECT_EQ(inventory.GetTotalAmount(HAMMER), 1);
}

TEST_F(PlayerInventory, KeepsWhatIsEndless) {
  endless.Add(HAMMER, 10);
  // An endless item counts as 1 although the inventory has no entry for it, yet it cannot be spent
  // until one was added.
  EXPECT_EQ(inventory.GetTotalAmount(HAMMER), 1);
  EXPECT_FALSE(inventory.Spend(HAMMER, 1));  // never had one
  inventory.Add(HAMMER, 2);
  Heard();
  // Nine can be spent with only two held, because the hammer is endless. Nothing is taken, so
  // nothing is announced.
  EXPECT_TRUE(inventory.Spend(HAMMER, 9));
  EXPECT_THAT(Heard(), IsEmpty());
  // The ten seconds began at 100 and reach to 110. At 111 the real amount decides again, and it is
  // still 2.
  now = 111;
  EXPECT_FALSE(inventory.Spend(HAMMER, 9));
  EXPECT_EQ(inventory.GetTotalAmount(HAMMER), 2);
}

TEST_F(PlayerInventory, LeavesOutWhatIsNotAvailable) {
  TestScripts scripts;
  // The script answers 0, so an item with this condition is not available.
  scripts.Add({vexa::Module("test").Function("never", {}, {vexa::Return(0)})});
  ItemAmount item = IInventory::MakeItem(HAMMER, 1);
  item.condition = vexa::Reference("test", "never");
  inventory.Add(SeparateAvailableItems({item}));
  EXPECT_THAT(Heard(), IsEmpty());
  // The item leaves no entry at all, not even one with amount 0.
  EXPECT_EQ(inventory.Find(HAMMER), nullptr);

  inventory.Add(EnumStock::MONEY, 10);
  ConfShopOffer offer;
  offer.price = 10;
  offer.item = item;
  EXPECT_FALSE(inventory.Exchange(offer));
  EXPECT_EQ(inventory.GetTotalAmount(EnumStock::MONEY), 10) << "nobody pays for what does not come";
}

TEST_F(PlayerInventory, CountsTheCoinsThatWereBought) {
  InventoryPaidStockPair coins;
  inventory.AddHook(coins);
  inventory.Add(EnumStock::MONEY_PAID, 100);
  inventory.Add(EnumStock::MONEY, 50);
  // Bought money is announced under the same id as other money, so listeners cannot tell the two
  // apart by the event.
  EXPECT_THAT(Heard(), ElementsAre("Added 140136229 x100", "Added 140136229 x50"));
  ConfShopOffer offer;
  offer.price = 70;
  offer.item = IInventory::MakeItem(GLOVE, 2);
  EXPECT_TRUE(inventory.Exchange(offer));
  EXPECT_EQ(inventory.GetTotalAmount(GLOVE), 2);
  // The price of 70 comes out of the 100 bought coins first. That leaves 30 of them and all 50 of
  // the others.
  EXPECT_EQ(coins.GetPaidAmount(), 30);
  EXPECT_EQ(coins.GetBonusAmount(inventory), 50);

  DataGame state;
  coins.Save(state);
  InventoryPaidStockPair later;
  later.Load(state);
  EXPECT_EQ(later.GetPaidAmount(), 30);
  // Of the 40 coins, 30 use up the bought ones and 10 come from the rest. The 40 that remain do
  // not cover the price of 70, so the next exchange fails and the gloves stay at 2.
  EXPECT_TRUE(inventory.Spend(EnumStock::MONEY, 40));
  EXPECT_EQ(coins.GetPaidAmount(), 0);
  EXPECT_FALSE(inventory.Exchange(offer));
  EXPECT_EQ(inventory.GetTotalAmount(GLOVE), 2);
}

TEST_F(PlayerInventory, IsSavedWithOneEntryForEachItem) {
  DataGame state;
  // The hammer has two rows, 2 and 3, which become one entry of 5 under the first id, 40. The
  // glove has a row with amount 0.
  for (const auto& [id, item, amount] : {std::tuple{40u, HAMMER, 2}, {41u, GLOVE, 0}, {50u, HAMMER, 3}}) {
    DataItem& row = state.items.emplace_back();
    row.id = id;
    row.proto_id = item;
    row.amount = amount;
  }
  inventory.Load(state);
  // The glove gets no default amount, because an entry with 0 still shows that the player once had
  // it. Item 9 has no entry and receives its 9.
  inventory.CheckDefaultItems({IInventory::MakeItem(GLOVE, 9), IInventory::MakeItem(9, 9)});
  state.items.clear();
  inventory.Save(state);
  ASSERT_EQ(state.items.size(), 3u);
  EXPECT_EQ(state.items[0].id, 40u);
  EXPECT_EQ(state.items[0].amount, 5);
  EXPECT_EQ(state.items[1].amount, 0);
  // The new entry gets an id above 50, although the row with 50 was merged away.
  EXPECT_GT(state.items[2].id, 50u);
  EXPECT_EQ(state.items[2].amount, 9);
}

TEST_F(PlayerInventory, OpensBoxesAndDatesAvatars) {
  ConfigBundle bundle;
  ProtoBoosterBox box;
  box.reward.all.resize(3);
  // The rewards are 1 hammer, 2 hammers and 3 gloves.
  for (std::size_t i = 0; i < 3; ++i) {
    box.reward.all[i].proto_id = i < 2 ? HAMMER : GLOVE;
    box.reward.all[i].amount = std::int64_t(i) + 1;
  }
  ProtoGvntPlayerAvatar avatar;
  bundle.Add("@box", box);
  bundle.Add("@avatar", avatar);
  Configs configs;
  configs.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
  const auto opened = Inventory::OpenBoosterBoxIfExists(
      {IInventory::MakeItem(Configs::ID("@box"), 1), IInventory::MakeItem(5, 6)}, configs);
  ASSERT_EQ(opened.size(), 3u);
  // The box gives two entries, the first with amount 1 and then the glove, so the second hammer
  // reward adds nothing. Item 5 is no box and passes through with its 6.
  EXPECT_EQ(opened[0].amount, 1);
  EXPECT_EQ(opened[1].proto_id, GLOVE);
  EXPECT_EQ(opened[2].amount, 6);

  TestScripts scripts;
  scripts.Add({vexa::Module("test").Function("never", {}, {vexa::Return(0)})});
  // A box whose own condition fails gives nothing, and it does not stay in the list either.
  ItemAmount shut = IInventory::MakeItem(Configs::ID("@box"), 1);
  shut.condition = vexa::Reference("test", "never");
  EXPECT_TRUE(Inventory::OpenBoosterBoxIfExists({shut}, configs).empty());

  ItemsAcquisitionHistory history(
      inventory, [this] { return now; }, configs);
  inventory.AddHook(history);
  const std::uint32_t id = Configs::ID("@avatar");
  EXPECT_EQ(history.GetAcquisitionStamp(id), 0u);
  inventory.Add(id, 1);
  // A second avatar does not move the stamp of the first. Only when both are spent does the stamp
  // go back to 0, and the next one is dated 200.
  now = 200;
  inventory.Add(id, 1);
  EXPECT_EQ(history.GetAcquisitionStamp(id), 100u);
  inventory.Spend(id, 2);
  EXPECT_EQ(history.GetAcquisitionStamp(id), 0u);
  inventory.Add(id, 1);
  EXPECT_EQ(history.GetAcquisitionStamp(id), 200u);
}

TEST(InfinityStock, LastsForItsTimeOrForOneLevel) {
  std::uint32_t now = 100;
  InfinityStock stock([&] { return now; });
  stock.Add(HAMMER, 50);
  stock.Add(HAMMER, 50);
  // Two times 50 seconds add up from 100 to 200. At 200 the item is still endless with 0 seconds
  // left, and at 201 it is over.
  now = 200;
  EXPECT_TRUE(stock.IsInfinity(HAMMER));
  EXPECT_EQ(stock.GetTimeLeft(HAMMER), 0u);
  now = 201;
  EXPECT_FALSE(stock.IsInfinity(HAMMER));
  DataGame state;
  stock.Save(state);
  InfinityStock later([&] { return now; });
  later.Load(state);
  // The time that ran out at 200 is not extended: the new ten seconds count from now, 201.
  later.Add(HAMMER, 10);
  EXPECT_EQ(later.GetTimeLeft(HAMMER), 10u);

  stock.SetForLevel(GLOVE, 1);
  EXPECT_TRUE(stock.IsInfinityAtLevel(GLOVE, 1));
  // After this the glove is endless at neither level, even though it is set for level 2 next.
  stock.DelForLevel(1);
  stock.SetForLevel(GLOVE, 2);
  EXPECT_FALSE(stock.IsInfinityAtLevel(GLOVE, 1) || stock.IsInfinityAtLevel(GLOVE, 2));
}

}  // namespace
}  // namespace game
