/*
 * Plays the growing-plants event through a simulated game: seeds are planted, the calendar is
 * moved or the game restarted, and the pots, stock and windows are checked. Most tests use the
 * Garden fixture, whose Open meets the event and waits for its window. Those about the server's
 * list of events build their own PlayedGame with a server. Config changes go in through
 * game.update before a restart, or straight into the loaded config.
 */
#include <gtest/gtest.h>

#include "events/families/gvnt_growing_plants.h"
#include "events/garden/garden_popups.h"
#include "events/garden/ui_gvnt_growing_plants.h"
#include "events/popups/ui_gvnt_endings.h"
#include "events/popups/ui_gvnt_not_enough.h"
#include "records/events/currency_events.h"
#include "records/events/rewards.h"
#include "save/configs.h"
#include "testing/game/event_at_home.h"
#include "testing/gateway/live_events_service.h"

namespace game {
namespace {

using enum EnumGvntPotStatus;

constexpr std::uint32_t SEED = std::uint32_t(EnumStock::GVNT_FLOWER_SEED);
constexpr std::uint32_t FLOWER = std::uint32_t(EnumStock::GVNT_FLOWER);
constexpr const char* FIRST_POT = "flower_container_01_btn";

// GoogleTest builds a new fixture for each test, so every TEST_F starts with its own game. Tests
// that go on with the event after a restart fetch it again instead of keeping the reference from
// Open.
struct Garden : testing::Test {
  GvntGrowingPlantsBase& Open() {
    auto& event = dynamic_cast<GvntGrowingPlantsBase&>(MeetEvent(game, EnumGvntType::FlowerFest));
    event.ui_actions.Main();
    game.Await<UIGvntGrowingPlants>();
    return event;
  }
  static EnumGvntPotStatus FirstPot(const GvntGrowingPlantsBase& event) {
    return event.GetPotStatus(event.GetPotIdByIndex(0));
  }
  std::int64_t Has(std::uint32_t item) const { return game.inventory().GetTotalAmount(item); }
  // Adds up the three lantern pieces, so a test can expect one prize without knowing which piece
  // it will be.
  std::int64_t Decor() const {
    std::int64_t pieces = 0;
    for (const char* name :
         {"@item/festive/wreath_lanterns", "@item/festive/figure_lanterns", "@item/festive/gate_lanterns"})
      pieces += Has(Configs::ID(name));
    return pieces;
  }

  PlayedGame game{WithEvent(EnumGvntType::FlowerFest)};
};

TEST_F(Garden, GrowsAPlantWhileThePlayerIsAwayAndPaysForItOnce) {
  MeetEvent(game, EnumGvntType::FlowerFest);
  game.inventory().Add(SEED, 4);
  Open();
  game.Press(FIRST_POT);
  game.Step(1);
  // One of four seeds is left, so planting costs 3. The other tests rely on this price when they
  // add 3 seeds.
  EXPECT_EQ(Has(SEED), 1);

  game.Restart(3600);
  // Kills the game at different moments after the press, to catch a state where half of the prize
  // is saved. Flowers and decor must be there together or not at all.
  for (const float seconds : {0.1f, 2.0f, 4.0f}) {
    if (FirstPot(Open()) == Flower) game.Press(FIRST_POT);
    game.Step(seconds);
    game.Kill();
    EXPECT_EQ(Has(FLOWER) > 0, Decor() == 1) << seconds;
  }
  // If none of the interrupted runs has picked the flower, it is picked now. Either way the pot
  // must end up empty with exactly one piece of decor.
  if (FirstPot(Open()) == Flower) {
    game.Press(FIRST_POT);
    game.Await<UIGvntGrowingPlantsGrownCongrats>();
  }
  game.ComeHome();
  game.Restart();
  EXPECT_EQ(FirstPot(Open()), Empty);
  EXPECT_EQ(Decor(), 1);
  EXPECT_GT(Has(FLOWER), 0);
}

TEST_F(Garden, GrowsAPlantInItsTimeWhenTheClockWasAhead) {
  MeetEvent(game, EnumGvntType::FlowerFest);
  game.inventory().Add(SEED, 3);
  // The seed is planted with the clock 20 hours ahead, and then the clock goes back. The plant
  // must not be ripe at once, nor wait for those 20 hours: one more hour is enough.
  game.Restart(20 * game.HOUR);
  Open();
  game.Press(FIRST_POT);
  game.Restart(-20 * game.HOUR);
  EXPECT_EQ(FirstPot(Open()), Planted);
  game.Restart(game.HOUR);
  EXPECT_EQ(FirstPot(Open()), Flower);
}

// What the event leaves goes when the next one begins, though it is worth nothing.
TEST(GardenThatIsLeftOut, OutlastsOneAnswerButNotTheNextGarden) {
  PlayedGame game({.level = 50, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::FlowerFest, 4 * game.DAY);
                   }});
  MeetEvent(game, EnumGvntType::FlowerFest);
  // Looks the event up afresh at each call and gives null when the hub has none, which the
  // ASSERT_TRUE checks rely on.
  const auto find = [] {
    return dynamic_cast<GvntGrowingPlantsBase*>(G::self->gvnt_hub->FindAvailable(EnumGvntType::FlowerFest));
  };
  auto& listed = game.gateway.Get<LiveEventsService>().events;
  const auto sync = [&](const std::vector<GvntInfo>& events) {
    listed = events;
    G::self->gvnt_hub->Sync(true).Forget();
    game.Step(3);
  };
  // The third pot and the 7 flowers mark this garden, so that the checks below can tell it from a
  // new one.
  find()->PotAdd(find()->GetPotIdByIndex(2));
  game.inventory().Add(FLOWER, 7);
  // A copy, because sync overwrites the list that listed refers to.
  std::vector<GvntInfo> events = listed;
  // A single answer without the event must not drop it: when the same id is listed again, pot and
  // flowers are still there.
  sync({});
  ASSERT_TRUE(find());
  sync(events);
  ASSERT_TRUE(find());
  EXPECT_TRUE(find()->PotExists(find()->GetPotIdByIndex(2)));
  EXPECT_EQ(game.inventory().GetTotalAmount(FLOWER), 7);

  sync({});
  // A new id makes it another event, so this time the pot and the flowers must be gone.
  events.front().id += 1;
  sync(events);
  game.ComeHome();
  ASSERT_TRUE(find());
  EXPECT_FALSE(find()->PotExists(find()->GetPotIdByIndex(2)));
  EXPECT_EQ(game.inventory().GetTotalAmount(FLOWER), 0);
}

TEST(LastPlant, IsRipeThoughThePlayerComesBackAfterTheEnd) {
  PlayedGame game({.level = 50, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::FlowerFest, 3 * game.DAY);
                   }});
  auto& event = dynamic_cast<GvntGrowingPlantsBase&>(MeetEvent(game, EnumGvntType::FlowerFest));
  game.inventory().Add(SEED, 3);
  event.PlantSeed(event.GetPotIdByIndex(0));
  auto& servers = game.gateway.Get<LiveEventsService>();
  // The server now calls the event finished, and the restart lands 4 days on, past its 3 days.
  // What was planted in time must still be found ripe.
  servers.events[0].status = EnumGvntStatus::Finished;
  servers.events[0].frtime = servers.events[0].ftime;
  game.Restart(4 * game.DAY);
  auto& garden = dynamic_cast<GvntGrowingPlantsBase&>(*G::self->gvnt_hub->FindAvailable(EnumGvntType::FlowerFest));
  EXPECT_EQ(garden.info.status, EnumGvntStatus::Finished);
  EXPECT_EQ(garden.GetPotStatus(garden.GetPotIdByIndex(0)), Flower);

  // Seeds that are still in stock after the end can be planted too, and they ripen within the
  // hour.
  game.inventory().Add(SEED, 3);
  garden.PlantSeed(garden.GetPotIdByIndex(1));
  garden.ui_actions.Main();
  game.Await<UIGvntGrowingPlants>();
  game.MoveCalendar(game.HOUR);
  game.Step(1);
  EXPECT_EQ(garden.GetPotStatus(garden.GetPotIdByIndex(1)), Flower) << "planted after the end";
}

TEST_F(Garden, GivesWhatIsRipeAlsoToWhoStaysAwayUntilTheEndIsOldNews) {
  auto& event = dynamic_cast<GvntGrowingPlantsBase&>(MeetEvent(game, EnumGvntType::FlowerFest));
  game.inventory().Add(SEED, 3);
  event.PlantSeed(event.GetPotIdByIndex(0));
  const std::int64_t money = game.Has(EnumStock::MONEY);
  // Ten days later the event is long over and nobody has picked the flower. Coming home must grant
  // the decor and turn the flowers into money, leaving none in stock.
  game.Restart(10 * game.DAY);
  game.ComeHome();
  EXPECT_EQ(Decor(), 1);
  EXPECT_GT(game.Has(EnumStock::MONEY), money + 100) << "the flowers, and the gift for the first piece";
  EXPECT_EQ(Has(FLOWER), 0);
}

TEST_F(Garden, PaysForTheSeedsOfWhatIsNotRipeAtTheEnd) {
  auto& event = dynamic_cast<GvntGrowingPlantsBase&>(MeetEvent(game, EnumGvntType::FlowerFest));
  game.inventory().Add(SEED, 3);
  // Moves to the end before planting, so that the plant has no time to ripen.
  game.MoveCalendar(3 * game.DAY);
  game.Step(0.1f);
  event.PlantSeed(event.GetPotIdByIndex(0));
  SettledItems rewards, converted;
  ASSERT_TRUE(event.hub.PayFinalRewards(event, rewards, converted));
  EXPECT_EQ(converted.front().amount, 0) << "no flowers";
  // The 3 seeds were in the pot and no longer in stock, so this amount stands for the planted
  // ones.
  EXPECT_EQ(converted.back().amount, 3);
  EXPECT_EQ(Has(SEED), 0);
}

TEST_F(Garden, MarksNewDecorInWhateverOrderItComes) {
  const GvntGrowingPlantsBase& event = Open();
  EXPECT_FALSE(event.HasNewDecor());
  // The other two lantern pieces are not owned, so the mark must not depend on getting them first.
  game.inventory().Add(Configs::ID("@item/festive/gate_lanterns"), 1);
  EXPECT_TRUE(event.HasNewDecor());
}

TEST_F(Garden, GrowsAnotherKindWhenAnUpdateRemovesTheOneThatIsPlanted) {
  GvntGrowingPlantsBase& event = Open();
  game.inventory().Add(SEED, 3);
  game.Press(FIRST_POT);
  // The kind is read now and captured by value, since the lambda is meant for the configs of the
  // next start, when the pot's plant is no longer listed.
  game.update = [kind = event.GetPotFlower(event.GetPotIdByIndex(0))](Configs& configs) {
    std::erase_if(configs.Get<ConfGvntGrowingPlants>("@gvnt/flowers").plants,
                  [kind](const ConfGvntGrowingPlantsFlower& plant) { return plant.type == kind; });
  };
  game.Restart(game.DAY / 2);
  EXPECT_EQ(FirstPot(Open()), Flower);
}

TEST_F(Garden, GivesWhatTheShopHasWhenAnUpdateRemovesThePrize) {
  GvntGrowingPlantsBase& event = Open();
  game.inventory().Add(SEED, 3);
  event.PlantSeed(event.GetPotIdByIndex(0));
  const std::uint32_t left = Configs::ID("@item/festive/gate_winter");
  game.update = [left](Configs& configs) {
    auto& cards = configs.Get<ConfGvntDecorShop>("@gvnt/flowers/shop").shop_cards;
    // The shop shrinks to a single card with another piece, so whatever prize was due before, this
    // piece is the one that can be given.
    cards.resize(1);
    cards.front().decor_id = left;
  };
  game.Restart(game.DAY / 2);
  GvntGrowingPlantsBase& updated = Open();
  updated.PickFlower(updated.GetPotIdByIndex(0));
  EXPECT_EQ(Has(left), 1);
  EXPECT_GT(Has(FLOWER), 0);
}

TEST_F(Garden, SellsOnlyTheNextPotAndGrowsForMoney) {
  GvntGrowingPlantsBase& event = Open();
  const std::int64_t money = game.Has(EnumStock::MONEY);
  game.Press("flower_container_03_btn");
  game.Await<UIGvntGrowingPlantsNewPot>();
  game.Press("green_btn");
  game.Step(1);
  // Index 2 is the button numbered 03: the ids count from zero, the buttons from one.
  EXPECT_TRUE(event.PotExists(event.GetPotIdByIndex(2)));
  EXPECT_EQ(game.Has(EnumStock::MONEY), money - 300);

  game.inventory().Add(SEED, 3);
  game.Press(FIRST_POT);
  game.Step(1.5f);
  // The second press, on a pot that is already growing, brings up the boost popup, whose right
  // panel sells instant growth.
  game.Press(FIRST_POT);
  game.Step(1);
  game.Press("panel_right/green_btn");
  game.Step(1);
  EXPECT_EQ(FirstPot(event), Flower);
  EXPECT_LT(game.Has(EnumStock::MONEY), money - 300);
}

TEST_F(Garden, SellsNoPotToWhoTapsItTwice) {
  GvntGrowingPlantsBase& event = Open();
  for (const int index : {2, 3, 4, 5}) {
    // The point is taken before the window opens, so the second tap lands on the same spot of the
    // screen, now with the window over it. That tap must not count as a purchase.
    const Vec2 pot = game.ScreenPoint("flower_container_0" + std::to_string(index + 1) + "_btn");
    game.Tap(pot);
    game.Await<UIGvntGrowingPlantsNewPot>();
    game.Step(0.35f);
    game.Tap(pot);
    game.Step(1);
    EXPECT_FALSE(event.PotExists(event.GetPotIdByIndex(index))) << index;
    UI::Close<UIGvntGrowingPlantsNewPot>();
    game.Step(1);
    game.inventory().Add(EnumStock::MONEY, 600);
    // Adds the pot directly, so that the next index in the loop becomes the one for sale.
    event.PotAdd(event.GetPotIdByIndex(index));
  }
}

TEST_F(Garden, SpeedsUpOnlyWhatGrows) {
  Open();
  game.inventory().Add(SEED, 3);
  game.Press(FIRST_POT);
  game.Step(1.5f);
  game.Press(FIRST_POT);
  game.Step(1);
  EXPECT_TRUE(game.IsShown("fast_growth_message_copy"));
  // An hour is enough to ripen the plant, and the offer to speed it up must then disappear from
  // the open garden.
  game.MoveCalendar(game.HOUR);
  game.Step(1);
  EXPECT_FALSE(game.IsShown("fast_growth_message_copy"));
}

TEST_F(Garden, SendsWhoLacksFlowersToPlantThem) {
  GvntBase& event = MeetEvent(game, EnumGvntType::FlowerFest);
  event.ui_actions.Shop();
  game.Press("green_btn");
  game.Press("buy_btn_anim/buy_btn");
  // Buying without flowers must explain that they are grown, and the button there must lead to the
  // garden.
  EXPECT_EQ(game.Await<UIGvntGrowingPlantsNotEnough>().mode, UIGvntGrowingPlantsNotEnough::Plants);
  game.Press("green_btn_anchor/green_btn");
  game.Await<UIGvntGrowingPlants>();
}

TEST_F(Garden, PromisesNoSeedsWhenTheEventIsOver) {
  Open();
  // One seed is too few for a pot. While the event runs the garden offers more; after the end it
  // must hide the offer and answer a press with the ending notice.
  game.inventory().Add(SEED, 1);
  EXPECT_TRUE(game.IsShown("plus_btn"));
  game.MoveCalendar(3 * game.DAY);
  game.Step(0.1f);
  EXPECT_FALSE(game.IsShown("plus_btn")) << "a pot for plants that nobody will have seeds for";
  EXPECT_FALSE(game.IsShown("table_right_btn_copy"));
  game.Press(FIRST_POT);
  game.Await<UIGvntEndingNotice>();
  EXPECT_FALSE(UI::Exists<UIGvntGrowingPlantsNotEnough>());
}

TEST_F(Garden, SendsNobodyToPlantWhoHasNoSeedsWhenTheEventIsOver) {
  GvntBase& event = Open();
  const auto says_plant = [&] {
    event.ui_actions.NotEnoughResources(UIGvntGrowingPlantsNotEnough::Plants);
    game.Step(1);
    return UI::Exists<UIGvntGrowingPlantsNotEnough>();
  };
  game.MoveCalendar(3 * game.DAY);
  game.Step(0.1f);
  // Without seeds the advice to plant would lead nowhere after the end; with 3 in stock it makes
  // sense again, as the last check shows.
  EXPECT_FALSE(says_plant());
  game.Press("green_btn_anchor/green_btn");
  game.inventory().Add(SEED, 3);
  EXPECT_TRUE(says_plant());
}

TEST_F(Garden, HasRoomForMorePotsThanItsLayout) {
  // Set before Open, so that the garden is built with the larger number of pots.
  G::self->conf->Get<ConfGvntGrowingPlants>("@gvnt/flowers").max_pots = 8;
  Open();
  EXPECT_TRUE(game.IsShown("flower_container_08_btn"));
}

TEST_F(Garden, GrowsWhatNeedsNoTimeAtOnce) {
  GvntGrowingPlantsBase& event = Open();
  for (auto& flower : G::self->conf->Get<ConfGvntGrowingPlants>("@gvnt/flowers").plants) flower.to_bud_time = 0;
  game.inventory().Add(SEED, 4);
  game.Press(FIRST_POT);
  game.Step(2);
  // Only the time to the bud is zero, so the plant stops at Bud and does not go on to Flower.
  EXPECT_EQ(FirstPot(event), Bud);
}

}  // namespace
}  // namespace game
