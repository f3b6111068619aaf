#include "match3/session/player_boosters.h"

#include <gtest/gtest.h>

#include <unordered_map>

#include "match3/flow/level_sequence_manager.h"
#include "match3/session/temporary_boosters.h"
#include "match3/sim/conf_repo.h"
#include "progression/infinity_stock.h"
#include "progression/inventory.h"
#include "records/match3/boosters.h"

namespace game {
namespace {

constexpr std::uint32_t BOOSTER = 5, SIMPLE = 6, LEVEL = 1;

class Stock : public IInventory {
 public:
  std::int64_t GetTotalAmount(std::uint32_t id) const override {
    const auto item = items.find(id);
    return item != items.end() ? item->second : 0;
  }
  void SetTotalAmount(std::uint32_t id, std::int64_t amount) override { items[id] = amount; }
  void Add(std::uint32_t id, std::int64_t amount) override { items[id] += amount; }
  bool Spend(std::uint32_t id, std::int64_t amount) override {
    if (items[id] < amount) return false;
    items[id] -= amount;
    return true;
  }
  bool Exchange(const ConfShopOffer& offer) override {
    if (!Spend(0, offer.price)) return false;
    Add(offer.item.proto_id, offer.item.amount);
    return true;
  }

  std::unordered_map<std::uint32_t, std::int64_t> items;
};

class Endless : public InfinityStock {
 public:
  bool IsInfinity(std::uint32_t id) const override { return id == endless; }
  std::uint32_t endless = 0;
};

class Levels : public LevelSequenceManager {
 public:
  bool HasMainSequence() const override { return true; }
  std::uint32_t GetCurrentLevelNumber() const override { return 10; }
};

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

  Stock stock;
  TemporaryBoosters lent;
  Endless endless;
  Levels levels;
  Shop shop;
  std::int32_t scripted_level = 0;
  M3BoostersInventory boosters{
      {stock, lent, &endless, levels, shop, [this](const ConfVEXA&) { return scripted_level; }}};
};

TEST_F(PlayerBoosters, SpendFromTheFirstStoreThatCoversAll) {
  stock.items[BOOSTER] = 1;
  boosters.MoveToTemporaryStorageBurning(BOOSTER, 0);  // one burning booster lies on the level now
  stock.items[BOOSTER] = 2;
  boosters.AddWinstreak(BOOSTER, 2);
  boosters.AddVictorious(BOOSTER, 4);

  EXPECT_TRUE(Spend(3));  // two from a win streak are too few: the burning one and two of the player's go
  EXPECT_EQ(boosters.GetAmountWinstreak(BOOSTER), 2);
  EXPECT_EQ(boosters.GetAmountBurning(BOOSTER), 0);
  EXPECT_FALSE(Spend(5));
  EXPECT_TRUE(Spend(4));  // the victorious ones
  EXPECT_TRUE(Spend(2));  // those of the win streak
  EXPECT_FALSE(Spend(1));

  lent.Add(BOOSTER);
  endless.endless = BOOSTER;
  EXPECT_TRUE(Spend(9));
  EXPECT_TRUE(lent.Has(BOOSTER));
  endless.endless = 0;
  EXPECT_TRUE(Spend(9));
  EXPECT_FALSE(lent.Has(BOOSTER));
}

TEST_F(PlayerBoosters, BurningOnesComeAlongUnlessTheOrdinaryOneIsEndless) {
  stock.items[BOOSTER] = 3;
  endless.endless = SIMPLE;
  boosters.MoveToTemporaryStorageBurning(BOOSTER, SIMPLE);
  EXPECT_EQ(stock.items[BOOSTER], 3);
  endless.endless = 0;
  boosters.MoveToTemporaryStorageBurning(BOOSTER, SIMPLE);
  boosters.MoveToTemporaryStorageBurning(BOOSTER, SIMPLE);
  EXPECT_EQ(stock.items[BOOSTER], 0);
  EXPECT_EQ(boosters.GetAmountBurning(BOOSTER), 3);
}

TEST_F(PlayerBoosters, VictoriousOnesBecomeThePlayersWhenTheLevelIsWon) {
  boosters.AddVictorious(BOOSTER, 2);
  EXPECT_EQ(boosters.GetTotalAmount(BOOSTER), 2);
  boosters.SaveVictorious(BOOSTER);
  EXPECT_EQ(stock.items[BOOSTER], 2);
  EXPECT_EQ(boosters.GetTotalAmount(BOOSTER), 2);
}

TEST_F(PlayerBoosters, UnlockWithTheLevelOrWithTheScriptsAnswer) {
  M3ConfBooster conf;
  conf.level_unlock = 10;
  EXPECT_FALSE(boosters.IsLocked(conf));
  conf.level_unlock = 11;
  EXPECT_TRUE(boosters.IsLocked(conf));
  conf.level_unlock_script.fn = 1;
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
  EXPECT_FALSE(boosters.TryBuy(*boosters.GetOffer(BOOSTER)));
  stock.items[0] = 60;
  EXPECT_TRUE(boosters.TryBuy(*boosters.GetOffer(BOOSTER)));
  EXPECT_EQ(boosters.GetTotalAmount(BOOSTER), 3);
}

}  // namespace
}  // namespace game
