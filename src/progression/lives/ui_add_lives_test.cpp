/*
 * Plays the window in a game at level 5 with 1200 coins: a test sets the lives, presses the heart
 * icon and reads which buttons and texts are shown. The helpers change the game's own regenerator,
 * so the window has to notice through its Update. Other cases call the window's public methods in
 * place of the bank and the advertisement.
 */
#include "progression/lives/ui_add_lives.h"

#include <gtest/gtest.h>

#include "clubs/clubs_hub.h"
#include "common/settings.h"
#include "progression/inventory/stock_regenerators.h"
#include "save/configs.h"
#include "shop/ads/ad_results.h"
#include "testing/game/played_game.h"
#include "testing/game/test_ads.h"
#include "testing/game/test_features.h"

namespace game {
namespace {

struct MoreLives : testing::Test {
  MoreLives() { game.ComeHome(); }
  StockRegenerator& lives() const { return *game.root().player_lives; }
  // Adds the difference to what the player has, which may be negative: from 3 lives, a count of 0
  // adds -3.
  void SetLives(std::int64_t count) const { lives().Add(count - game.Has(EnumStock::M3_LIFE)); }
  UIAddLives& OpenWith(std::int64_t count) {
    SetLives(count);
    game.Press("heart_icon");
    return game.Await<UIAddLives>();
  }
  // Steps the game first so that the window can refresh. Names come in the order of the loop, each
  // followed by a space, and the expected strings must match both.
  std::string Buttons() {
    game.Step(0.1f);
    std::string shown;
    for (const char* name : {"btn_green", "btn_to_ask", "orange_adv_btn_container", "btn_orange"})
      if (game.IsShown(std::string("btn_container/") + name)) shown += name + std::string(" ");
    return shown;
  }

  PlayedGame game{{.level = 5, .stock = {{EnumStock::MONEY, 1200}}, .knows_everything = true}};
};

TEST_F(MoreLives, FollowsTheLivesWhileItIsOpen) {
  game.Set(Settings::USE_SERVER, true);
  OpenWith(0);
  EXPECT_EQ(Buttons(), "btn_green btn_orange ");
  OpenVideos(UIAddLives::ADS_PLACEMENT);
  // One life below the maximum is enough for the level, so the green button goes, and the
  // advertisement that is now ready replaces the free lives.
  SetLives(lives().max_value() - 1);
  EXPECT_EQ(Buttons(), "orange_adv_btn_container ");
  EXPECT_TRUE(game.IsShown("counter_conteiner/time_counter"));
  game.MoveCalendar(lives().regen_period() + 1);
  EXPECT_EQ(Buttons(), "btn_to_ask ");
  EXPECT_FALSE(game.IsShown("counter_conteiner/time_counter"));
  // Lives were full already, so the button stays and only the title tells the difference.
  lives().AddUnlimitedSeconds(600);
  EXPECT_EQ(Buttons(), "btn_to_ask ");
  EXPECT_EQ(game.Text("plate/title/txt"), "Бесконечные жизни");
}

TEST_F(MoreLives, ComeWithTimeAloneWhereNobodyCanSendThem) {
  OpenWith(3);
  EXPECT_EQ(Buttons(), "");
  EXPECT_EQ(game.Text("plate/txt2"), "");
  SetLives(0);
  EXPECT_EQ(Buttons(), "btn_green ");
  EXPECT_NE(game.Text("plate/txt2"), "");
  SetLives(1);
  EXPECT_EQ(Buttons(), "");
  for (auto& level : game.root().conf->Get<ProtoLevelSequence>("@m3/sequences/main").levels) level.lives_cost = 3;
  SetLives(2);
  EXPECT_EQ(Buttons(), "btn_green ") << "they don't do for the next level";
}

TEST_F(MoreLives, ComeForAVideoWhereNobodyCanSendThem) {
  OpenVideos(UIAddLives::ADS_PLACEMENT);
  for (const bool has_clubs : {false, true}) {  // whose servers don't answer
    game.Set(Settings::USE_SERVER, has_clubs);
    OpenWith(3);
    EXPECT_EQ(Buttons(), "orange_adv_btn_container ");
    game.ComeHome();
  }
}

TEST_F(MoreLives, AreNotPromisedByAPresentOfAnotherKind) {
  DataClubGift present;
  present.id = 1;
  present.gift_type = EnumClubGiftType::GOLDEN_CARD_REWARD;
  G::self->clubs_hub->gifts.SyncWithRemote({present});
  OpenWith(3);
}

TEST_F(MoreLives, SellsAFullSetAndBringsTheHudBack) {
  OpenWith(0);
  game.Press("btn_green");
  // The fixture's 1200 coins less the price of 1000.
  EXPECT_EQ(game.Has(EnumStock::MONEY), 200);
  EXPECT_TRUE(lives().IsMax());
  game.Await<UIIdleHud>();
  EXPECT_TRUE(game.IsAtHome());
}

TEST_F(MoreLives, AfterTheBankTheyAreBoughtOnceEvenIfThePlayerIsFaster) {
  UIAddLives& window = OpenWith(0);
  const SettledItem coins = IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 5000);
  // The coins go in before the call, because CompleteLivesPurchase checks the inventory for the
  // price.
  game.inventory().Add(coins);
  window.CompleteLivesPurchase({coins});
  game.Step(0.5f);
  // After half a second the routine is still in its waits, so this call buys first. The routine's
  // own call then finds the lives full and returns: 1200 + 5000 - 1000 leaves 5200, where a second
  // payment would leave 4200.
  window.PurchaseLives();
  game.Await<UIIdleHud>();
  EXPECT_EQ(game.Has(EnumStock::MONEY), 5200);
}

TEST_F(MoreLives, OnlyAnAdvertisementThatWasWatchedGivesALife) {
  UIAddLives& window = OpenWith(0);
  window.OnAdImpressionComplete(
      {.placement = UIAddLives::ADS_PLACEMENT, .status = EnumAdPlacementStatus::SysSDKCancelled});
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), 0);
  window.OnAdImpressionComplete({.placement = UIAddLives::ADS_PLACEMENT});
  game.Step(4);
  game.Kill();
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), 1);
}

}  // namespace

}  // namespace game
