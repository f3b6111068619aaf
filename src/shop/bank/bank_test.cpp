#include "records/shop/bank.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "core/collections.h"
#include "core/text/format.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "match3/sim/sim.h"
#include "match3/view/ui_m3.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/mesa_manager.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/analytics/shop_events.h"
#include "records/analytics/window_kinds_enums.h"
#include "records/offers/multipliers.h"
#include "records/offers/packs.h"
#include "records/shop/billing.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "shop/bank/ui_bank.h"
#include "shop/bank/ui_extended_bank.h"
#include "shop/bank/ui_sale_info.h"
#include "shop/billing/billing.h"
#include "shop/billing/stores/payment_api_debug.h"
#include "shop/offers/kinds/golden_box.h"
#include "shop/offers/kinds/step_chain.h"
#include "shop/results/billing_result_base.h"
#include "shop/shop_windows.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/game/test_season.h"
#include "testing/gateway/statistics_service.h"
#include "testing/test_groups.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/rewards/ui_flight_reward.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

struct Bank : testing::Test {
  Bank() { game.ComeHome(); }

  void Open() {
    UIBank::Show([this](const SettledItems& rewards) { heard += "bought " + std::to_string(rewards.size()) + ";"; },
                 [this] { heard += "cancelled;"; });
    game.Step(2);
  }
  void OpenExtended() {
    Open();
    game.Press("plate_05/btn");
    game.Await<UIExtendedBank>();
  }
  static bool Shows(const std::string& path) {
    return UI::Find<UIBank>()->Part("plate_anchor/plate_anim/" + path)->IsActive();
  }

  std::string heard;
  PlayedGame game{{.level = 6, .knows_everything = true}};
};

TEST_F(Bank, TellsItsOpenerOnceHowItWent) {
  OpenExtended();
  game.Press("plate_01/btn");
  game.Await<UIBillingResultBase>();
  EXPECT_EQ(heard, "") << "not before the goods were seen";
  game.ComeHome();
  EXPECT_EQ(std::exchange(heard, ""), "bought 5;");

  OpenExtended();
  game.Press("backwards_btn");
  game.ComeHome();
  EXPECT_EQ(std::exchange(heard, ""), "cancelled;");

  auto& store = dynamic_cast<PaymentAPIDebug&>(*G::self->billing->api);
  store.delay_sec = 1;
  Open();
  game.Press("plate_02/btn");
  game.Press("plate_03/btn");  // before the store has come
  game.Await<UIBillingResultBase>();
  game.ComeHome();
  EXPECT_EQ(std::exchange(heard, ""), "bought 1;");

  store.payment_result = EnumBillingPaymentResult::CANCELLED;
  Open();
  game.Press("plate_02/btn");
  game.Await<UIBillingResultBase>();
  game.Press("green_btn");
  game.Step(1);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
  EXPECT_EQ(std::exchange(heard, ""), "cancelled;");

  G::self->billing->WithdrawOffers();
  Open();
  game.Await<UIMaintenance>().OnPressedClose();
  game.Step(1);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
  EXPECT_EQ(heard, "cancelled;");
}

TEST(StoreOfADesktop, AsksBeforeItSells) {
  for (const bool buys : {true, false}) {
    PlayedGame game("purchase_question");
    FindVisit("purchase_question").lead(game);
    const std::int64_t before = game.Has(EnumStock::MONEY);
    game.Press(buys ? "green_btn" : "close_btn");
    game.Await<UIBillingResultBase>();
    EXPECT_EQ(game.Has(EnumStock::MONEY) > before, buys);
  }
}

TEST(BrokenBank, CostsTheLevelNothing) {
  PlayedGame game({.level = 17, .knows_everything = true});
  game.ExpectError("");
  game.OpenLevel();
  game.inventory().SetTotalAmount(EnumStock::MONEY, 0);
  game.Set(UI::GetClassMeta(UIBank::ResolveType()).prefab, "kit/heading");
  int answers = 0;
  OpenBank(
      {}, [&] { ++answers; }, EnumWndType::UIM3LossBuyMoves);
  game.Step(2);
  EXPECT_EQ(answers, 1);
  game.WinOpenLevel();
  EXPECT_EQ(game.level(), 18);
}

TEST_F(Bank, FillsItsSlotsByTheTestGroupAndPutsPriorityOffersFirst) {
  std::map<std::string, std::string> pictures;  // by the price: the same goods look the same wherever they stand
  struct Case {
    std::int32_t group;
    std::optional<OfferList> priority_offers;
    const char* prices;
  };
  for (const Case& it : {Case{0, {}, "$3$7$2$5$10"},
                         {1, {}, "$12$7$5$20$10"},
                         {0, OfferList{StagedOffers::Pack("pack_4"), StagedOffers::Pack("coins_5")}, "$25$3$50$2$5"}}) {
    auto own_tests = std::exchange(G::self->ab_testing, std::make_unique<TestGroups>(it.group));
    UI::OpenAsync<UIBankNoOfferwall>({.init = [&](UIBankNoOfferwall& bank) {
      bank.priority_offers = it.priority_offers;
    }}).Forget();
    UIBank& bank = game.Await<UIBank>();
    G::self->ab_testing = std::move(own_tests);

    std::string prices;
    for (int slot = 0; slot < 5; ++slot) {
      const Place plate =
          bank.Part("plate_anchor/plate_anim")[Format("plate_{0:00}_anchor/plate_{0:00}_anim/plate_{0:00}", {slot})];
      const std::string& price = plate["btn/image/text"].As<Label>().text;
      const std::string& picture = plate[slot < 2 && it.group > 0 ? "icon_ab_test" : "icon"].As<Image>().sprite->Path();
      EXPECT_EQ(pictures.try_emplace(price, picture).first->second, picture) << "the goods for " << price;
      prices += price;
    }
    EXPECT_EQ(prices, it.prices);
    game.ComeHome();
  }
}

TEST_F(Bank, HasAPlaceForEveryPackOfTheTable) {
  for (const std::size_t count : {2u, 9u}) {
    for (ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>("@billing/table/generic").groups)
      if (group.id == EnumBillingGoodsGroup::BankPacks || group.id == EnumBillingGoodsGroup::BankCoinsOffers)
        while (group.items.size() != count) {
          group.items.resize(std::min(group.items.size() + 1, count), group.items.front());
          group.items.back().id += std::to_string(group.items.size());
        }
    G::self->billing->RefreshOffers();
    OpenExtended();
    const Place places = UI::Find<UIExtendedBank>()->Part("scroll_view/viewport/icons/content");
    std::size_t shown = 0;
    for (int i = 0; i < places->ChildCount(); ++i) shown += places->Child(i).IsActive();
    EXPECT_EQ(shown, 2 * count);
    game.ComeHome();
  }
}

TEST_F(Bank, GoesBackToItsPlainSelfWhenOffersEnd) {
  const std::string pack = "plate_01_anchor/plate_01_anim/plate_01/";
  StagedOffers::Run("double_coins", 5);
  StagedOffers::Run("starter_pack", 5);
  StagedOffers::Run("gift_for_payment", 5);
  Open();
  EXPECT_TRUE(Shows(pack + "double_score_tag") && Shows(pack + "text_crossed") && Shows("plate_offer"));
  EXPECT_FALSE(Shows(pack + "tag") || Shows("plate_00_anchor"));
  game.Press("plate_03/gift_for_payment/marketing_offer_gift_for_payment");
  const Place gift = UI::Find<UIBank>()->Part("gift_for_payment_tooltip");
  EXPECT_TRUE(gift->IsActive());
  game.Step(5);
  EXPECT_FALSE(Shows(pack + "double_score_tag") || Shows(pack + "text_crossed") || Shows("plate_offer"));
  EXPECT_TRUE(Shows(pack + "tag") && Shows("plate_00_anchor"));
  EXPECT_FALSE(gift->IsActive());
}

TEST_F(Bank, DrawsAPackAsItIsAlsoBesideTheGoldenTicket) {
  RunSeason();
  StagedOffers::Run("golden_ticket");
  Open();
  const auto picture = [](const std::string& slot) {
    const std::string path = "plate_anchor/plate_anim/" + slot + "_anchor/" + slot + "_anim/" + slot + "/icon";
    return UI::Find<UIBank>()->Part(path).As<Image>().sprite.Get();
  };
  EXPECT_TRUE(Shows("plate_gold_pass_anchor"));
  const auto* const first_pack = picture("plate_01");  // it stands in the second place
  G::self->special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::GoldenTicket)
      ->SetState(EnumSpecialOfferState::FinishedPurchased);
  game.Step(2);
  EXPECT_FALSE(Shows("plate_gold_pass_anchor"));
  EXPECT_EQ(picture("plate_00"), first_pack);
  EXPECT_NE(picture("plate_01"), first_pack);
}

TEST_F(Bank, PromisesNoGiftAfterTheEndOfItsOffer) {
  const std::string dress =
      "plate_00_anchor/plate_00_anim/plate_00/pivot/rows/pivot_03_anchor/pivot_02/panel_05_anchor";
  StagedOffers::Run("winter_sale", 8);
  StagedOffers::Run("dress_gift", 8);
  Open();
  EXPECT_TRUE(Shows(dress));
  game.Press("plate_01/tags_small/christmas_tag");
  game.Await<UISaleInfo>();
  game.Step(8);
  EXPECT_FALSE(Shows(dress) || UI::Exists<UISaleInfo>());
}

TEST_F(Bank, DropsADecreasingBonusAtItsEndAndShowsWhatABoxHolds) {
  StagedOffers::Run("decreasing_bonus", 4);
  Open();
  EXPECT_TRUE(Shows("plate_offer/pack"));
  dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury")).ClaimReward();  // the next step is sold
  game.Step(4);
  EXPECT_FALSE(Shows("plate_offer/pack"));
  game.Press("box_btn");
  game.Step(1);
  EXPECT_TRUE(Shows("plate_offer/treasury/plate_anchor/gift_message_bonus"));
}

TEST_F(Bank, PromisesNoBonusThatHasMeltedWhileTheDeviceSlept) {
  const auto bonus_shown = [] {
    const std::string plate = "plate_anchor/plate_anim/plate_offer/pack/plate_anchor/plate_anim/plate/";
    return UI::Find<UIBank>()->Part(plate + "tag/text").As<Label>().text;
  };
  StagedOffers::Run("decreasing_bonus", 20'000);
  Open();
  EXPECT_THAT(bonus_shown(), testing::EndsWith("+150%"));
  RunningGame::MoveCalendar(RunningGame::HOUR);
  game.Step(1);
  EXPECT_THAT(bonus_shown(), testing::EndsWith("+100%"));
}

TEST(BankWidget, ReportsThePurchaseOfAnOfferThatEndsWhileTheStoreIsOpen) {
  PlayedGame game(
      {.level = 6, .knows_everything = true, .with_server = true, .before_start = StatisticsService::AskForReports});
  game.ComeHome();
  StagedOffers::Run("starter_pack", 6);
  StagedOffers::Run("dress_sale");
  dynamic_cast<PaymentAPIDebug&>(*G::self->billing->api).delay_sec = 8;
  game.Press("coins_counter/plate/plus");
  game.Await<UIBank>();
  game.Press("plate_offer/pack/plate_anchor/plate_anim/plate/btn");
  game.Await<UIBillingResultBase>();
  for (int round = 0; round < 2; ++round) {  // the reports leave a minute later
    RunningGame::MoveCalendar(RunningGame::MINUTE);
    game.Step(2);
  }
  std::string bought;
  for (const auto* event : game.gateway.Get<StatisticsService>().Events<EventBankWidget>())
    if (event->action == std::uint8_t(UIBankWidgetAction::Purchase)) bought += event->sku;
  EXPECT_EQ(bought, StagedOffers::Pack("starter")->sku);
}

TEST_F(Bank, LetsAPaymentInWhileItWaitsForTheStore) {
  const OfferPtr coins = StagedOffers::Pack("coins_1");
  G::self->billing->WithdrawOffers();
  Open();
  G::self->billing->RefreshOffers();
  G::self->billing->Purchase(*coins);
  game.Await<UIBillingResultBase>();
  game.Press("green_btn_anchor/green_btn");
  game.Await<UIMaintenance>().OnPressedClose();
  game.ComeHome();
  EXPECT_EQ(heard, "cancelled;");
}

TEST_F(Bank, LeadsToTheResultThatSuitsTheOffer) {
  struct Case {
    const char *offer, *pack, *window;
  };
  for (const Case& it : {Case{"sofa", "sofa", "UIBillingResultSofa"},
                         {"golden_tree", "golden_tree", "UIBillingResultGoldenTree"},
                         {"dress_sale", "dress", "UIBillingResultDressSaleWithBoosters"},
                         {"treasury", "treasury", "UIBillingResult"},
                         {"golden_box", "golden_box", "UIBillingResultOnlyCoins"},
                         {"double_coins", "pack_1", "UIBillingResult"},
                         {"double_coins", "coins_1", "UIBillingResult"},
                         {"protracted_fail", "coins_1", "UIBillingResult"},
                         {"gift_sale", "pack_1", "UIBillingResultWithGift"},
                         {"winter_sale", "pack_2", "UIChristmasSalePurchase"}}) {
    StagedOffers::EndAll();
    const SpecialOffer& offer = StagedOffers::Run(it.offer);
    if (dynamic_cast<const IGoldenBox*>(&offer)) game.inventory().SetTotalAmount(offer.conf->points_stock, 2500);
    Open();
    UI::Find<UIBank>()->BuyPack(StagedOffers::Pack(it.pack), false);
    ASSERT_TRUE(game.WaitFor(it.window)) << it.offer << ": " << game.OpenWindows();
    game.ComeHome();
    EXPECT_TRUE(std::exchange(heard, "").starts_with("bought")) << it.offer;
  }
}

TEST_F(Bank, CountsCoinsWhoseWindowCannotBeShown) {
  game.ExpectError("UIBillingResultSofa");
  game.Set(UI::GetClassMeta(WindowClass::Named("UIBillingResultSofa")).prefab, "kit/heading");
  StagedOffers::Run("sofa");
  Open();
  UI::Find<UIBank>()->BuyPack(StagedOffers::Pack("sofa"), false);
  game.ComeHome();
  game.Step(2);
  EXPECT_EQ(game.Text("coins_counter/plate/text_counter"), UIExtensions::FmtCoins(game.Has(EnumStock::MONEY)));
}

TEST_F(Bank, SellsGoodsWithoutACounterToWhoPlaysOn) {
  for (const char* pack : {"golden_ticket", "golden_tree"}) UIFlightReward::Show(StagedOffers::Pack(pack)->GetGoods());
  game.Step(3);  // an error in the log would fail the test
}

TEST_F(Bank, PromisesGrantsAndListsTheSame) {
  for (const std::vector<const char*>& sales : {std::vector{"double_coins"},
                                                {"protracted_fail", "double_coins"},
                                                {"gift_sale", "gift_for_payment"},
                                                {"dress_gift", "protracted_fail", "gift_for_payment"}}) {
    for (const char* sale : sales) StagedOffers::Run(sale);
    Open();
    const OfferPtr pack = StagedOffers::Pack("pack_1");
    const SettledItems promised = MergeItems(G::self->special_offers->ReplaceOffer(pack)->GetGoods());
    const std::int64_t before = game.Has(EnumStock::MONEY);
    UI::Find<UIBank>()->BuyPack(pack, false);
    SettledItems listed = game.Await<UIBillingResultBase>().rewards;
    EXPECT_EQ(game.Has(EnumStock::MONEY) - before, promised.front().amount) << sales.back();
    game.Press("green_btn");
    game.Step(2);
    if (const auto* gift = UI::Find<UIAdditionalBillingResult>()) AddRange(listed, gift->rewards);
    EXPECT_TRUE(std::ranges::is_permutation(listed, promised)) << sales.back();
    game.ComeHome();
    StagedOffers::EndAll();
  }
}

TEST_F(Bank, PromisesOnlyWhatAPackStillGives) {
  for (ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>("@billing/table/generic").groups)
    if (group.id == EnumBillingGoodsGroup::BankPacks) {
      group.items.front().reward.at(1).proto_id = 0;  // an update has removed it
      group.items.front().reward.at(2).condition = vexa::Reference("offers", "never");
    }
  G::self->billing->RefreshOffers();
  Open();
  const std::string goods = "plate_00_anchor/plate_00_anim/plate_00/pivot/rows/";
  EXPECT_TRUE(Shows(goods + "pivot_01_anchor/pivot_01/panel_03_anchor"));
  EXPECT_FALSE(Shows(goods + "pivot_02_anchor/pivot_02/panel_04_anchor"));
  game.Press("plate_00/btn");
  EXPECT_EQ(game.Await<UIBillingResultBase>().rewards.size(), 3u);
}

TEST_F(Bank, HeedsTheConditionsOfWhatOffersSellAndAdd) {
  const ConfVEXA never = vexa::Reference("offers", "never");
  for (ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>("@billing/table/generic").groups) {
    if (group.id == EnumBillingGoodsGroup::SpecialOfferStarterPacks) group.items.front().reward.at(2).condition = never;
    if (group.id == EnumBillingGoodsGroup::BankPacks)
      for (ItemAmount& item : group.items.front().reward) item.condition = never;
  }
  auto& sale = G::self->conf->Get<ConfSpecialOfferBlackFriday>("@marketing/offer/gift_sale");
  for (ItemAmount& gift : sale.pack_refs.at(1).rewards.front().items) gift.condition = never;
  G::self->billing->RefreshOffers();
  Open();
  EXPECT_EQ(game.Text("plate_00/btn"), "$7") << "a pack that gives this player nothing isn't sold";
  game.ComeHome();

  StagedOffers::Run("starter_pack");
  StagedOffers::Run("gift_sale");
  EXPECT_EQ(G::self->special_offers->ReplaceOffer(StagedOffers::Pack("pack_2"))->rewards.size(), 7u);
  Open();
  const std::string goods = "plate_offer/pack/plate_anchor/plate_anim/plate/pivot/";
  EXPECT_TRUE(Shows(goods + "pivot_03_anchor/pivot_03/panel_06_anchor"));
  EXPECT_FALSE(Shows(goods + "pivot_03_anchor/pivot_03/panel_07_anchor"));
}

TEST_F(Bank, StaysOpenWhenAPartOfAnOfferIsBroken) {
  for (ConfUIBankWidget& widget : G::self->conf->Get<ConfUIBankWidgets>("@ui_bank_widgets").widgets)
    widget.prefab = "kit/heading";
  G::self->conf->Get<ConfSpecialOffer>("@marketing/offer/gift_for_payment").bank_extra_icon = "kit/heading";
  StagedOffers::Run("starter_pack");
  StagedOffers::Run("gift_for_payment");
  game.ExpectError("the bank's @marketing/offer/starter_pack");
  game.ExpectError("the bank's @marketing/offer/gift_for_payment");
  Open();
  EXPECT_TRUE(Shows("plate_00_anchor"));
  EXPECT_FALSE(Shows("plate_offer"));
}

// The windows of some offers are made for what their packs usually hold.
TEST_F(Bank, ShowsWhateverGoodsAnOffersPackHolds) {
  const auto item = [](const char* id) { return IInventory::MakeItem(Configs::ID(id), 2); };
  const ItemList one = {item("@m3/boosters/hammer")};
  const ItemList many = {
      item("@m3/boosters/glove"),        item("@m3/boosters/hammer"), item("@m3/boosters/rocket"),
      item("@m3/boosters/rainbow"),      item("@m3/boosters/hbbomb"), item("@item/stock/money_paid"),
      item("@m3/boosters/sledgehammer"), item("@item/golden_tree"),   item("@item/dress/rire/winter")};
  for (const char* offer : {"dress_sale", "sofa", "golden_tree"}) {
    for (const ItemList& goods : {one, many}) {
      const SpecialOffer& sale = StagedOffers::Run(offer);
      const OfferPtr pack = sale.GetPackOffers().front();
      for (ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>("@billing/table/generic").groups)
        for (ConfBillingItem& sold : group.items)
          if (sold.id == pack->sku) sold.reward = goods;
      G::self->billing->RefreshOffers();
      Open();
      UI::Find<UIBank>()->BuyPack(pack, false);
      EXPECT_EQ(game.Await<UIBillingResultBase>().rewards.size(), goods.size()) << offer;
      game.ComeHome();
    }
  }
}

TEST_F(Bank, CountsAStepOfALadderThatASaleImproves) {
  auto& ladder = dynamic_cast<SpecialOfferBlackFriday21&>(StagedOffers::Run("ladder"));
  auto& sale = G::self->conf->Get<ConfSpecialOfferBlackFriday>("@marketing/offer/gift_sale");
  sale.pack_refs.front().pack_ref = ladder.sale_conf().pack_refs.at(1);
  StagedOffers::Run("gift_sale");
  ladder.ClaimReward();
  ladder.OnHUDIconClick(true);
  ASSERT_TRUE(game.WaitFor("UIBlackFriday21"));
  game.Press("plate_02_anchor/plate_anim/plate/btn");
  game.Await<UIBillingResultBase>();
  EXPECT_EQ(ladder.GetLimitValue(), 2u);
  game.Press("green_btn_anchor/green_btn");
  game.Step(6);
  game.Press("plate_03_anchor/plate_anim/plate/btn");
  EXPECT_EQ(ladder.GetLimitValue(), 3u) << "the window has moved on";
}

TEST_F(Bank, CountsOneStepOfEachChainThatHasComeToAPack) {
  auto& ladder = dynamic_cast<SpecialOfferBlackFriday21&>(StagedOffers::Run("ladder"));
  auto& treasury = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  const auto buy = [&] { G::self->billing->Purchase(*ladder.GetPackOffers()[1]); };
  const_cast<ConfSpecialOfferTreasury&>(treasury.sale_conf()).rewards[1].pack_ref = {ladder.sale_conf().pack_refs[1]};
  treasury.ClaimReward();
  buy();
  game.ComeHome();
  EXPECT_EQ(treasury.GetLimitValue(), 2u);
  EXPECT_EQ(ladder.GetLimitValue(), 0u) << "its first step is free";
  ladder.ClaimReward();
  buy();
  game.ComeHome();
  EXPECT_EQ(treasury.GetLimitValue(), 2u);
  EXPECT_EQ(ladder.GetLimitValue(), 2u);
}

TEST_F(Bank, EmptiesAllBoxesThatOnePaymentOpens) {
  std::int64_t coins = game.Has(EnumStock::MONEY);
  for (const auto& [name, points] : {std::pair("golden_box", 5000), {"personal/golden_box", 2100}}) {
    game.inventory().SetTotalAmount(StagedOffers::Run(name).conf->points_stock, points);
    coins += points;
  }
  G::self->billing->Purchase(*StagedOffers::Pack("golden_box"));
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
}

TEST_F(Bank, ComesBackAfterAPackThatACalendarMakesMoreOf) {
  dynamic_cast<MesaAdvent&>(*G::self->mesa_manager->FindById(std::uint32_t(EnumMesaType::Advent01Christmas23)))
      .Start(0);
  auto& sale = G::self->conf->Get<ConfSpecialOfferAdventBuyCurrency>("@marketing/offer/advent_currency");
  for (auto& range : sale.rewards) range.pack_ref = {.group_id = EnumBillingGoodsGroup::BankPacks, .index = 0};
  StagedOffers::Run("advent_currency");
  Open();
  game.Press("plate_00/btn");
  game.Await<UIBillingResultBase>();
  game.ComeHome();
  EXPECT_TRUE(heard.starts_with("bought")) << heard;
}

// Its payment may have been pending for long.
TEST_F(Bank, TellsOfAStepWhileAnotherChainHasItsWindowOpen) {
  auto& bought = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  bought.ClaimReward();
  StagedOffers::Run("personal/treasury").OnHUDIconClick(true);
  ASSERT_TRUE(game.WaitFor("UITreasuryForYou"));
  G::self->billing->Purchase(*StagedOffers::Pack("treasury"));
  game.Await<UIBillingResultBase>();
  EXPECT_EQ(bought.GetLimitValue(), 2u);
}

TEST_F(Bank, TellsOfAPurchaseFromAnotherWindow) {
  StagedOffers::Run("winter_sale");
  Open();
  game.Press("plate_00/christmas_tag");
  game.Await<UISaleInfo>();
  game.Press("green_btn");
  game.Await<UIBillingResultBase>();
}

TEST_F(Bank, LetsItsOpenerWaitForTheGiftOfADress) {
  StagedOffers::Run("dress_gift");
  StagedOffers::Run("gift_sale");
  Open();
  game.Press("plate_00/btn");
  ASSERT_TRUE(game.WaitFor("UIBillingResultWithGift"));
  game.Press("green_btn");
  game.Await<UIAdditionalBillingResult>();
  EXPECT_EQ(heard, "");
  game.ComeHome();
  EXPECT_TRUE(heard.starts_with("bought"));
}

TEST_F(Bank, ShowsAndGivesWhatACampaignAddsToAPack) {
  const std::int64_t of_the_pack = 2, of_the_campaign = 2, before = game.Has(EnumStock::M3_BOOSTER_RAINBOW);
  OpenExtended();
  game.Step(1);
  const std::string slot = "scroll_view/viewport/icons/content/plate_03_anchor/plate_03_anim/plate_03";
  EXPECT_TRUE(UI::Find<UIExtendedBank>()->Part(slot + "/advent_ball_tag")->IsActive());

  game.Press("plate_03/btn");
  game.Await<UIBillingResultBase>();
  game.Press("green_btn");
  EXPECT_EQ(game.Await<UIConditionalReward>().rewards.at(0).amount, of_the_campaign);
  game.Kill();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_RAINBOW), before + of_the_pack + of_the_campaign);
}

TEST_F(Bank, SellsNoTimeForAnEventThatIsGone) {
  StagedOffers::Run("gvnt/easter21/prolong");
  Open();
  EXPECT_FALSE(UI::Find<UIBank>()->Owner().FindDeep("prolong"));
}

TEST_F(Bank, BuysTheMovesForWhichCoinsRanShort) {
  game.inventory().SetTotalAmount(EnumStock::MONEY, 0);
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  const std::int32_t turns = UIM3::active->m3->turns_left();
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  ASSERT_TRUE(game.WaitFor("UIM3LossBuyMoves"));
  game.Press("btn_container/btn/image");
  game.Await<UIBank>();
  game.Press("plate_02/btn");
  game.Await<UIBillingResultBase>();
  game.Press("green_btn");
  game.Step(4);
  EXPECT_EQ(game.Has(EnumStock::MONEY), 100);
  EXPECT_GT(UIM3::active->m3->turns_left(), turns);
}

TEST(BillingResults, ThankForMoreTimeOfAnEventAndForTheTicketOfASeason) {
  GameState state = WithEvent(EnumGvntType::Easter21);
  state.has_battle_pass = true;
  PlayedGame game(state);
  game.ExpectError("Suspicious payment");  // neither is a resource
  MeetEvent(game, EnumGvntType::Easter21);
  RunSeason("@season/post_roads");
  StagedOffers::Run("gvnt/easter21/prolong");
  G::self->conf->Get<ConfSpecialOfferGvntXMultiply>("@marketing/offer/gvnt/easter21/double").multiplier = 0.25f;
  G::self->conf->Get<ConfSpecialOfferGvntProlong>("@marketing/offer/gvnt/easter21/prolong").prolong_duration =
      36 * 3600;
  game.ComeHome();
  game.Press("coins_counter/plate/plus");
  game.Await<UIBank>();
  game.Press("prolong/plate_anchor/plate_anim/plate/btn");
  ASSERT_TRUE(game.WaitFor("UIBillingResultGvntProlongMerge")) << game.OpenWindows();
  EXPECT_EQ(game.Text("plate_group/plate_02_anchor/plate_anim/decor/text"), "+25%");
  EXPECT_NE(game.Text("text_bottom").find("продлено на 1,5 дн."), std::string::npos) << game.Text("text_bottom");
  game.ComeHome();

  const SpecialOffer& ticket = StagedOffers::Run("golden_ticket");
  const SpecialOffer& announcement = StagedOffers::Run("double_medals_announce");
  G::self->billing->Purchase(*StagedOffers::Pack("golden_ticket"));
  ASSERT_TRUE(game.WaitFor("UIBillingResultGoldenTicketAiro21")) << game.OpenWindows();
  EXPECT_FALSE(ticket.IsRunning() || announcement.IsRunning());

  game.ComeHome();
  StagedOffers::Run("double_medals_announce").OnHUDIconClick(true);
  ASSERT_TRUE(game.WaitFor("UIBattlePassSports2021MultiplyAnnounce")) << game.OpenWindows();
  game.Press("btn_container/green_btn");
  game.Step(2);
  EXPECT_TRUE(game.IsAtHome()) << "nobody is sold a second ticket: " << game.OpenWindows();
}

TEST(BillingResults, AllOpenAndLetThePlayerGo) {
  for (const char* name :
       {"purchase_ticket", "purchase_dress", "purchase_prolong", "purchase_prolong_garden", "purchase_prolong_tiles"}) {
    const GameState state = FindVisit(name);
    PlayedGame game(state);
    state.lead(game);
    for (int taps = 0; UI::Exists<UIBillingResultBase>(); ++taps) {
      ASSERT_LT(taps, 10) << game.OpenWindows();
      auto& result = game.Await<UIBillingResultBase>();
      game.Press(result.FindPart("continue_btn_anchor") ? "continue_btn"
                 : result.FindPart("pivot")             ? "green_btn"
                                                        : "backwards_btn");
      game.Step(1.5f);
    }
    game.ComeHome();
  }
}

}  // namespace
}  // namespace game
