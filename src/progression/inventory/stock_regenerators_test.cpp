/*
 * Checks the refilling stocks against a clock that the tests set by hand: refill, held payment,
 * gifts above the maximum, saving and unlimited time. The tests change the inventory directly and
 * then call Update, as the regenerator notices such a change only there. The last test plays a
 * whole game instead.
 */
#include "progression/inventory/stock_regenerators.h"

#include <gtest/gtest.h>

#include "progression/inventory/infinity_stock.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "testing/heard_events.h"

namespace game {
namespace {

class Lives : public testing::Test {
 protected:
  std::int64_t Amount() const { return inventory.GetTotalAmount(EnumStock::M3_LIFE); }
  void Have(std::int64_t amount) { inventory.SetTotalAmount(EnumStock::M3_LIFE, amount); }

  // A stamp of 0 means that nothing runs or is held, so the clock has to start above 0.
  static constexpr std::uint32_t START = 100000, PERIOD = 1800;
  std::uint32_t now = START;
  Inventory inventory;
  LivesRegenerator lives{inventory, PERIOD, 5, [this] { return now; }};
};

TEST_F(Lives, ComeBackWithTimeAndKeepWhatIsLeftOfThePeriod) {
  Have(2);
  lives.Update();
  now = START + PERIOD - 1;
  lives.Update();
  EXPECT_EQ(Amount(), 2);
  now = START + 4000;
  lives.Update();
  EXPECT_EQ(Amount(), 4);
  // Two periods, 3600 seconds, are used up by the two lives. The other 400 count towards the
  // third, which leaves 1400.
  EXPECT_EQ(lives.SecondsUntilNextRegen(), 3 * PERIOD - 4000);
  now = START + 10000;
  lives.Update();
  EXPECT_EQ(Amount(), 5);
  EXPECT_FALSE(lives.IsRegenerating());
}

TEST_F(Lives, AreOnlyTakenWhenTheHeldLevelIsLost) {
  Have(5);
  lives.Hold(1);
  lives.HoldRelease();
  lives.HoldCharge();
  EXPECT_EQ(Amount(), 5);
  lives.Hold(1);
  now += 100;
  lives.HoldRenewStamp();
  now += 50;

  DataGame state;  // the game ends in the middle of the level
  lives.Save(state);
  LivesRegenerator later(inventory, PERIOD, 5, [this] { return now; });
  later.Load(state);
  later.HoldCharge();
  EXPECT_EQ(Amount(), 4);
  // The life counts as lost at the renewed stamp, 50 seconds ago, not when it is charged, so that
  // much of the period is already over.
  EXPECT_EQ(later.SecondsUntilNextRegen(), PERIOD - 50);
}

TEST_F(Lives, ThatWereGivenAboveTheMaximumAreLostOneByOne) {
  Have(8);
  lives.Hold(1);
  now += 10 * PERIOD;  // the game was ended in the level
  // 8 less 1 is still above the maximum of 5, so no clock starts and the ten periods bring
  // nothing.
  lives.HoldCharge();
  EXPECT_EQ(Amount(), 7);
  lives.Add(1);  // a video's, which has no room
  EXPECT_EQ(Amount(), 7);

  Have(4);
  lives.Update();
  now += PERIOD;
  Have(8);  // by a gift in a level, where lives don't refill
  // One life is due, but the refill would stop at 5. Update keeps the larger of that and the 8 in
  // stock.
  lives.Update();
  EXPECT_EQ(Amount(), 8);
}

TEST_F(Lives, ThatFallDueAsTheGameIsSavedAreNotLost) {
  Have(2);
  lives.Update();
  now += PERIOD;
  DataGame state;
  inventory.Save(state);
  // The inventory was saved with 2 lives, so the row must still carry the old stamp. With the
  // stamp moved on by the credit, the third life would be gone after loading.
  lives.Save(state);
  inventory.Load(state);
  lives.Load(state);
  EXPECT_EQ(Amount(), 3);
}

TEST_F(Lives, AreUnlimitedForAWhile) {
  Have(2);
  lives.AddUnlimitedSeconds(3600);
  lives.AddUnlimitedSeconds(600);
  EXPECT_EQ(Amount(), 5);
  lives.HoldUnlimitedSeconds(4200);  // until the gift has been shown
  lives.Update();
  lives.HoldUnlimitedSecondsRelease();
  // 3600 and 600 seconds add up to 4200, so this is the last second of the unlimited time.
  now += 4199;
  Have(3);
  lives.Update();
  EXPECT_EQ(Amount(), 5);
  EXPECT_TRUE(lives.IsUnlimited());
  Have(7);  // by gifts
  const HeardEvents heard;
  lives.Update();
  EXPECT_TRUE(heard.events.empty()) << "the statistics would hear of it every frame";
  ++now;
  lives.Update();
  EXPECT_FALSE(lives.IsUnlimited());
}

TEST(BoosterRegenerator, HasMoreUsesWithEachUpgrade) {
  constexpr std::uint32_t BOOSTER = 1, USES = 2, UPGRADE = 3, SAMPLE = 4;
  M3ConfAccumulativeBooster conf;
  conf.id = BOOSTER;
  conf.use_id = USES;
  conf.def_uses = 3;
  conf.upgrades = {UPGRADE};
  conf.regen_time = 3600;
  conf.sampler = SAMPLE;
  Inventory inventory;
  BoosterRegenerator booster(conf, inventory, [] { return 10u; });
  inventory.Add(SAMPLE, 1);
  EXPECT_EQ(booster.max_value(), 0);
  inventory.Add(BOOSTER, 1);
  inventory.Add(UPGRADE, 2);
  // 3 uses by default and one for each of the 2 upgrades.
  EXPECT_EQ(inventory.GetTotalAmount(USES), 5);
  EXPECT_EQ(inventory.GetTotalAmount(SAMPLE), 0);
  EXPECT_EQ(booster.regen_period(), 720u);
}

TEST(EndlessItems, ThatWereGrantedOutliveAKill) {
  PlayedGame game({.level = 6, .knows_everything = true});
  game.ComeHome();
  // The lives are asked of player_lives and the rainbow booster of infinity_stock, so one item of
  // each kind is granted.
  for (const char* item : {"@item/endless_lives_60", "@item/endless_rainbow_30"})
    game.inventory().Add(game.root().conf->ValidID(item), 1);
  game.root().SaveStateLocal();  // as after many a reward
  game.Step(0.1f);
  game.Kill();
  EXPECT_TRUE(game.root().player_lives->IsUnlimited());
  EXPECT_TRUE(game.root().infinity_stock->IsInfinity(std::uint32_t(EnumStock::M3_BOOSTER_RAINBOW)));
}

}  // namespace
}  // namespace game
