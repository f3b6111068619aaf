/*
 * Checks how a level draws on a player's boosters: which store pays, what burning and victorious
 * boosters do to the player's stock, when a booster unlocks, and how one is bought. The fixture
 * wires the inventory under test to a real stock, infinity stock and lent boosters, and to a stub
 * shop. Tests put amounts straight into those stores and read them back there. They move the clock
 * through now and the unlock script's answer through scripted_level.
 */
#include "match3/session/player_boosters.h"

#include <gtest/gtest.h>

#include "match3/session/temporary_boosters.h"
#include "match3/sim/setup/conf_repo.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/inventory/inventory.h"
#include "records/match3/boosters.h"
#include "testing/board/test_levels.h"

namespace game {
namespace {

constexpr std::uint32_t BOOSTER = 5, SIMPLE = 6, LEVEL = 1;

// Gives the same conf for whatever name is asked, so a test sells something by adding items to
// conf.
class Shop : public M3IConfRepo {
 public:
  int Count() const override { return 0; }
  std::uint32_t ClassAt(int) const override { return 0; }
  const ConfBase* At(int) const override { return nullptr; }

  ConfShopBooster conf;

 protected:
  const ConfBase* Find(std::uint32_t) const override { return nullptr; }
  const ConfBase* Find(std::string_view) const override { return &conf; }
};

class PlayerBoosters : public testing::Test {
 protected:
  bool Spend(std::int64_t amount) { return boosters.Spend(BOOSTER, amount, LEVEL); }

  std::uint32_t now = 100;
  // The clock is read through the fixture at each call, so raising now ends an infinity without
  // waiting.
  InfinityStock endless{[this] { return now; }};
  Inventory stock{endless};
  TemporaryBoosters lent;
  TestLevels levels{12};
  Shop shop;
  std::int32_t scripted_level = 0;
  // Declared last because it keeps references to the members above, which must be built before it
  // and destroyed after it.
  M3BoostersInventory boosters{
      {stock, lent, &endless, levels.manager, shop, [this](const ConfVEXA&) { return scripted_level; }}};
};

TEST_F(PlayerBoosters, SpendFromTheFirstStoreThatCoversAll) {
  stock.SetTotalAmount(BOOSTER, 1);
  boosters.MoveToTemporaryStorageBurning(BOOSTER, 0);  // one burning booster lies on the level now
  stock.SetTotalAmount(BOOSTER, 2);
  boosters.AddWinstreak(BOOSTER, 2);
  boosters.AddVictorious(BOOSTER, 4);

  EXPECT_TRUE(Spend(3));  // two from a win streak are too few: the burning one and two of the player's go
  EXPECT_EQ(boosters.GetAmountWinstreak(BOOSTER), 2);
  EXPECT_EQ(boosters.GetAmountBurning(BOOSTER), 0);
  // Two from the win streak and four victorious ones are left. They make six together, but those
  // stores are not added up, so five cannot be paid.
  EXPECT_FALSE(Spend(5));
  EXPECT_TRUE(Spend(4));  // the victorious ones
  EXPECT_TRUE(Spend(2));  // those of the win streak
  EXPECT_FALSE(Spend(1));

  lent.Add(BOOSTER);
  endless.Add(BOOSTER, 10);
  // The infinity pays for any amount here, and the lent booster stays untouched.
  EXPECT_TRUE(Spend(9));
  EXPECT_TRUE(lent.Has(BOOSTER));
  now += 11;
  // With the infinity over, the lent booster covers the whole request of nine and is used up by
  // it.
  EXPECT_TRUE(Spend(9));
  EXPECT_FALSE(lent.Has(BOOSTER));
}

TEST_F(PlayerBoosters, BurningOnesComeAlongUnlessTheOrdinaryOneIsEndless) {
  stock.SetTotalAmount(BOOSTER, 3);
  endless.Add(SIMPLE, 10);
  boosters.MoveToTemporaryStorageBurning(BOOSTER, SIMPLE);
  // SIMPLE is endless at this moment, so nothing was taken out of the stock.
  EXPECT_EQ(stock.GetTotalAmount(BOOSTER), 3);
  now += 11;
  boosters.MoveToTemporaryStorageBurning(BOOSTER, SIMPLE);
  // The second call must neither lose nor double anything: the three from the stock end up as
  // three burning ones.
  boosters.MoveToTemporaryStorageBurning(BOOSTER, SIMPLE);
  EXPECT_EQ(stock.GetTotalAmount(BOOSTER), 0);
  EXPECT_EQ(boosters.GetAmountBurning(BOOSTER), 3);
}

TEST_F(PlayerBoosters, VictoriousOnesBecomeThePlayersWhenTheLevelIsWon) {
  boosters.AddVictorious(BOOSTER, 2);
  EXPECT_EQ(boosters.GetTotalAmount(BOOSTER), 2);
  boosters.SaveVictorious(BOOSTER);
  EXPECT_EQ(stock.GetTotalAmount(BOOSTER), 2);
  // Still two and not four: once saved, they no longer count as victorious as well.
  EXPECT_EQ(boosters.GetTotalAmount(BOOSTER), 2);
}

TEST_F(PlayerBoosters, UnlockWithTheLevelOrWithTheScriptsAnswer) {
  levels.main().SetLevel(9);
  M3ConfBooster conf;
  conf.level_unlock = 10;
  // Level 9 is enough for an unlock at 10, but not for one at 11.
  EXPECT_FALSE(boosters.IsLocked(conf));
  conf.level_unlock = 11;
  EXPECT_TRUE(boosters.IsLocked(conf));
  conf.level_unlock_script.fn = 1;
  // A script that is set overrules level_unlock, which is still 11: the answer 0 unlocks and -1
  // locks.
  EXPECT_FALSE(boosters.IsLocked(conf));
  scripted_level = -1;
  EXPECT_TRUE(boosters.IsLocked(conf));
}

TEST_F(PlayerBoosters, AreSoldForMoney) {
  ConfShopItemBooster& offer = shop.conf.items.emplace_back();
  offer.item.proto_id = BOOSTER;
  offer.item.amount = 3;
  offer.price = 50;
  EXPECT_FALSE(boosters.GetOffer(SIMPLE));
  ASSERT_TRUE(boosters.GetOffer(BOOSTER));
  // There is no money yet, so the purchase fails. With 60 against a price of 50 it succeeds and
  // brings all three.
  EXPECT_FALSE(boosters.TryBuy(*boosters.GetOffer(BOOSTER)));
  stock.SetTotalAmount(EnumStock::MONEY, 60);
  EXPECT_TRUE(boosters.TryBuy(*boosters.GetOffer(BOOSTER)));
  EXPECT_EQ(boosters.GetTotalAmount(BOOSTER), 3);
}

}  // namespace
}  // namespace game
