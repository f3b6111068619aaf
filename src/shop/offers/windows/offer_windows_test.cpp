// The windows of special offers, opened and used by taps on the whole game.
#include <gtest/gtest.h>

#include <tuple>

#include "common/g.h"
#include "common/platform.h"
#include "common/settings.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/scroll_view.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/mesa_manager.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/offers/multipliers.h"
#include "records/offers/packs.h"
#include "records/offers/personal.h"
#include "records/shop/billing.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "shop/bank/ui_base_bank.h"
#include "shop/billing/billing.h"
#include "shop/offers/kinds/golden_box.h"
#include "shop/offers/kinds/step_chain.h"
#include "shop/offers/windows/events/ui_gvnt_prolong.h"
#include "shop/offers/windows/packs/ui_starter_two.h"
#include "shop/offers/windows/sales/ui_black_friday_21.h"
#include "shop/results/billing_result_base.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/game/test_season.h"
#include "testing/gateway/live_events_service.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_maintenance.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// Each test begins at home in a game of its own at level 30. The member game is built before the
// constructor's body runs, so ComeHome can use it there.
struct OfferWindows : testing::Test {
  OfferWindows() { game.ComeHome(); }

  // Starts the offer with the given time left and opens it the way a tap on its icon does. A
  // window that doesn't come is reported with the list of those that are open, but the test goes
  // on, so later presses may fail as well.
  SpecialOffer& Open(const std::string& name, const std::string& window, std::uint32_t seconds = 7200) {
    SpecialOffer& offer = StagedOffers::Run(name, seconds);
    if (auto* const box = dynamic_cast<IGoldenBox*>(&offer)) {
      // A box has its stock filled to the maximum while its shown points go back to zero, so the
      // window opens on a full box whose points have yet to be shown.
      game.inventory().SetTotalAmount(offer.conf->points_stock, box->points_max());
      box->SetShownPoints(0);
    }
    offer.OnHUDIconClick(true);
    EXPECT_TRUE(game.WaitFor(window)) << name << ": " << game.OpenWindows();
    return offer;
  }

  PlayedGame game{{.level = 30, .stock = {{EnumStock::MONEY, 5000}}, .knows_everything = true}};
};

struct Sale {
  const char *offer, *window, *button;
};

// Each row gives one buying button, so a window with several plates is tried with a single one of
// them. The path must lead to a button that buys, not to one that opens the bank.
constexpr Sale SALES[] = {
    {"starter_pack", "UIStarterPack2", "green_btn_anchor/green_btn"},
    {"two_packs", "UIStarterTwo", "plate_02_anchor/plate_anim/plate/btn"},
    {"sofa", "UISofaNew", "plate_03_anchor/plate_anim/btn"},
    {"golden_tree", "UIGoldenTree", "green_btn_anchor/green_btn"},
    {"golden_box", "UIGoldenBox", "green_btn_anchor/green_btn"},
    {"personal/check_up", "UIDolphinCheckUp", "green_btn_anchor/green_btn"},
    {"personal/super_whale", "UISuperWhale", "plate_02_anchor/plate_01_anim/plate_01/btn"},
    {"decreasing_bonus", "UIDecreasingBonus", "plate_02_anchor/plate_01_anim/plate_01/btn"},
    {"dress_sale", "UIDressSale", "buy_btn_anchor/buy_btn_anim/buy_btn"},
};

// Each sale runs twice: the first time it is bought and must finish as purchased, the second time
// it is left alone until its time is up.
TEST_F(OfferWindows, SellAtATapAndGoWithTheirOffer) {
  for (const Sale& sale : SALES) {
    SpecialOffer& offer = Open(sale.offer, sale.window);
    // The amount is taken after the window is open but before the tap, so coins that came on the
    // way there don't count as the pack's.
    const std::int64_t before = game.Has(EnumStock::MONEY);
    game.Press(sale.button);
    game.Await<UIBillingResultBase>();
    EXPECT_GT(game.Has(EnumStock::MONEY), before) << sale.offer;
    game.ComeHome();
    EXPECT_EQ(offer.state, EnumSpecialOfferState::FinishedPurchased) << sale.offer;

    game.inventory().SetTotalAmount(Configs::ID("@item/dress/rire/festive"), 0);  // nobody is offered it twice
    // The offer has 8 seconds and the wait allows 12, so the window must close by itself when the
    // time runs out; nothing is pressed here.
    Open(sale.offer, sale.window, 8);
    EXPECT_TRUE(game.StepUntil([&] { return !UI::Exists<UISpecialOfferWindow>(); }, 12)) << sale.offer;
    game.ComeHome();
  }
}

// Finish comes between the request to show the window and the first step of the game. The request
// is then still pending for an offer that is over, and must come to nothing.
TEST_F(OfferWindows, DoNotComeWhenTheirOfferHasEndedMeanwhile) {
  for (const char* name : {"starter_pack", "golden_box"}) {
    SpecialOffer& offer = StagedOffers::Run(name);
    game.inventory().SetTotalAmount(offer.conf->points_stock, 100);
    offer.ShowUINow(true);
    offer.Finish();
    game.Step(3);
    EXPECT_FALSE(UI::HaveOpenWindowOrDialog()) << name;
  }
}

// With a server in use and no network, a tap on a buying button brings the maintenance notice in
// place of a purchase. Once the notice is closed the player must be able to get home.
TEST_F(OfferWindows, MakeWayWhenTheStoreIsOutOfReach) {
  Open("decreasing_bonus", "UIDecreasingBonus");
  game.Set(Settings::USE_SERVER, true);
  game.Set(Platform::reachability, [] { return Platform::Reachability::NotReachable; });
  game.Press("plate_02_anchor/plate_01_anim/plate_01/btn");
  game.Await<UIMaintenance>();
  game.Press("close_btn");
  game.ComeHome();

  // The offer may end while the notice covers its window.
  SpecialOffer& offer = Open("decreasing_bonus", "UIDecreasingBonus");
  game.Press("plate_02_anchor/plate_01_anim/plate_01/btn");
  game.Await<UIMaintenance>();
  offer.Finish();
  game.Press("close_btn");
  game.ComeHome();
  EXPECT_FALSE(UI::HaveOpenWindowOrDialog()) << game.OpenWindows();
  // Another sale has to open after this, which shows that the notice and the window beneath it
  // have left nothing behind that blocks the next one.
  Open("sofa", "UISofaNew");
}

// A window must listen to its own offer and no other. The end of a second doubling offer leaves it
// open, while the end of the one it shows closes it.
TEST_F(OfferWindows, CloseWithTheirOwnOffersAlone) {
  SpecialOffer& doubling = Open("gvnt/christmas22/double", "UIGvntXMultiplyMerge");
  StagedOffers::Run("gvnt/easter21/double").Finish();
  game.Step(2);
  EXPECT_TRUE(UI::Exists<UISpecialOfferWindow>());
  doubling.Finish();
  game.Step(2);
  EXPECT_FALSE(UI::Exists<UISpecialOfferWindow>());

  SpecialOffer& offer = StagedOffers::Run("starter_pack");
  offer.ShowUINow(true);
  // The window is caught while it still loads, and the offer ends at that moment. This is an
  // ASSERT because the rest proves nothing if the window was already open or had never been asked
  // for.
  ASSERT_TRUE(game.StepUntil([] { return UI::Find<UISpecialOfferWindow>(UI::Loading) != nullptr; }, 3));
  offer.Finish();
  game.Step(3);
  EXPECT_FALSE(UI::HaveOpenWindowOrDialog());
}

TEST_F(OfferWindows, FollowASceneAndLeadToAnother) {
  auto& conf = G::self->conf->Get<ConfSpecialOfferDressSale>("@marketing/offer/dress_sale");
  conf.intro_cutscene = conf.complete_cutscene = Configs::ID("@cutscenes/idle/office_hours");
  // An empty condition lets the offer start by itself, so no StagedOffers::Run is needed and the
  // scene before the window plays as in a real game.
  conf.start_condition = ConfVEXA();
  int scenes = 0;
  const auto is_playing = [] { return G::self->idle_mode->IsEventCutsceneActive(); };
  // StepUntil tells whether the scene came, and adding its answer counts it as 0 or 1. The total
  // of 2 at the end stands for one scene before the window and one after the purchase.
  scenes += game.StepUntil(is_playing, 60);
  EXPECT_TRUE(game.Await<UISpecialOfferWindow>(120).is_first_open);
  game.Press("buy_btn_anchor/buy_btn_anim/buy_btn");
  game.Await<UIBillingResultBase>();
  // The way home is cut short if the scene begins, so the next wait can still catch it playing.
  game.ComeHomeUnless(is_playing);
  scenes += game.StepUntil(is_playing, 60);
  EXPECT_TRUE(game.StepUntil([&] { return !is_playing(); }, 120));
  EXPECT_EQ(scenes, 2);
  game.ComeHome();
}

TEST_F(OfferWindows, TurnPlatesOverUntilThreeStepsBringTheirGift) {
  SpecialOffer& offer = Open("personal/three_steps", "UIThreeSteps");
  // The plates of the two packs start at number 02. Plate 01 is pressed after both are bought and
  // must bring the gift's window, not a billing result, which is why it stands outside the loop.
  for (const char* pack : {"plate_02_anchor", "plate_03_anchor"}) {
    game.Press(std::string(pack) + "/plate_anim/btn");
    game.Await<UIBillingResultBase>();
    game.Press("green_btn");
    game.Step(3);
  }
  game.Press("plate_01_anchor/plate_anim/btn");
  ASSERT_TRUE(game.WaitFor("UI3StepReward")) << game.OpenWindows();
  EXPECT_EQ(offer.state, EnumSpecialOfferState::FinishedPurchased);
  game.ComeHome();

  // The second round doesn't wait after the last purchase but closes the window at once. The offer
  // must finish as purchased in both, so its end can't depend on the window playing to its end.
  for (const bool is_patient : {true, false}) {
    SpecialOffer& gifts = Open("personal/gifts_for_pay", "UIGiftsForPay");
    for (const char* pack : {"plate_01_anchor", "plate_02_anchor", "plate_03_anchor"}) {
      EXPECT_TRUE(gifts.IsRunning());
      game.Press(std::string(pack) + "/plate_01_anim/plate_01/btn");
      game.Await<UIBillingResultBase>();
      game.Press("green_btn");
      // The name is wrapped in a std::string so that the texts are compared; two plain character
      // pointers would be compared by address.
      if (is_patient || pack != std::string("plate_03_anchor")) game.Step(3);
    }
    if (!is_patient) UI::Find<UISpecialOfferWindow>()->CloseSelf();
    game.Step(1);
    EXPECT_EQ(gifts.state, EnumSpecialOfferState::FinishedPurchased) << is_patient;
    EXPECT_FALSE(UI::Exists<UISpecialOfferWindow>());
  }
}

// The plate with the goods is hidden when the window opens and must be there after 6 seconds, once
// the new dress has been put on.
TEST_F(OfferWindows, LetANewDressBePutOnFirst) {
  G::self->conf->Get<ConfSpecialOffer>("@marketing/offer/dress_sale").start_condition = ConfVEXA();
  auto& window = game.Await<UISpecialOfferWindow>();
  EXPECT_FALSE(window.Part("shop_plate_anchor")->IsActive());
  game.Step(6);
  EXPECT_TRUE(window.Part("shop_plate_anchor")->IsActive());
}

TEST_F(OfferWindows, ShowAllThatComesWithADress) {
  for (const char* window : {"UIDressSale", "UIDressSalePapamanHunter"}) {
    auto& sale = StagedOffers::Find("dress_sale");
    // The class is written into the record before Open, so the same offer and the same pack are
    // shown by both windows in turn.
    G::self->conf->Get<ConfSpecialOffer>(sale.conf->strid).window.ui_class = window;
    Open("dress_sale", window);
    const Place boosters =
        UI::Find<UISpecialOfferWindow>()->Part("shop_plate_anchor/shop_plate_anim/shop_plate_image/boosters");
    EXPECT_TRUE(boosters->IsActiveSelf()) << window;
    // The dress and the coins have cards of their own, so two rewards are taken off: a pack of
    // five must leave three children among the boosters. An exact count also catches leftover
    // samples of the layout.
    const std::size_t others = StagedOffers::Pack("dress")->rewards.size() - 2;
    EXPECT_EQ(std::size_t(boosters->ChildCount()), others) << window;
    game.ComeHome();
  }
}

TEST_F(OfferWindows, HaveNoPlaceForCoinsWithoutCoins) {
  // Money is taken out of all packs of the table, so whichever pack a window picks has none.
  for (ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>("@billing/table/generic").groups)
    for (ConfBillingItem& pack : group.items)
      std::erase_if(pack.reward, [](const ItemAmount& item) { return IsMoney(item.proto_id); });
  // The table has changed under the running game, and the refresh brings the packs on sale in line
  // with it. It must come before the windows open.
  G::self->billing->RefreshOffers();
  for (const auto& [offer, window, coins] : {std::tuple{"dress_sale", "UIDressSale", "plate_02"},
                                             {"golden_tree", "UIGoldenTree", "offer_coins"},
                                             {"sofa", "UISofa", "coin_panel_anchor"}}) {
    G::self->conf->Get<ConfSpecialOffer>(StagedOffers::Find(offer).conf->strid).window.ui_class = window;
    Open(offer, window);
    game.Step(1);
    EXPECT_FALSE(game.IsShown(coins)) << window;
    game.ComeHome();
  }
}

TEST_F(OfferWindows, ShowCoinsThatDoNotCountAsBought) {
  // Each pack is left with a single reward of 3000 in the money item instead of the usual stock.
  // The windows must still find their coins in it.
  for (ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>("@billing/table/generic").groups)
    for (ConfBillingItem& pack : group.items) pack.reward = {IInventory::MakeItem(MONEY_ITEM, 3000)};
  // The box counts its coins in a stock named by its own record, so changing the packs alone would
  // not be enough for it.
  G::self->conf->Get<ConfSpecialOfferGoldenBox>("@marketing/offer/golden_box").reward_stock = MONEY_ITEM;
  G::self->billing->RefreshOffers();
  for (const auto& [offer, window, coins] : {std::tuple{"starter_pack", "UIStarterPack2", "offer_coins/plate/text"},
                                             {"golden_box", "UIGoldenBox", "coin_counter_anim/plate/text_counter"}}) {
    Open(offer, window);
    EXPECT_TRUE(game.IsShown(coins)) << window;
    // Coins are all that the pack holds, so nothing is left for the boosters and their frame has
    // to be hidden.
    EXPECT_FALSE(game.IsShown("pivot_anim/boosters")) << "an empty frame";
    game.ComeHome();
  }
}

TEST_F(OfferWindows, KeepManyGoodsOnTheirCards) {
  // Four more boosters go into each list, enough to make a column outgrow its card unless the
  // window scales it down.
  const auto add_goods = [](std::vector<ItemAmount>& goods) {
    for (const char* booster : {"rocket", "hammer", "glove", "hbbomb"})
      goods.push_back(IInventory::MakeItem(Configs::ID("@m3/boosters/" + std::string(booster)), 1));
  };
  for (ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>("@billing/table/generic").groups)
    for (ConfBillingItem& pack : group.items) add_goods(pack.reward);
  G::self->billing->RefreshOffers();
  // This offer keeps rewards by interval in its own record, apart from the billing table, so they
  // are lengthened separately.
  auto& melting = G::self->conf->Get<ConfSpecialOfferForYouDecreasingBonus>("@marketing/offer/decreasing_bonus");
  for (auto& pack : melting.grade2refs.front().pack_refs)
    for (auto& interval : pack.interval2reward) add_goods(interval.rewards);
  for (const auto& [offer, window, goods] :
       {std::tuple{"ladder", "UIBlackFriday21",
                   "panel_anchor/panel_anim/content/plate_group/plate_02_anchor/plate_anim/plate/pivot"},
        {"personal/three_steps", "UIThreeSteps",
         "action_special_3steps_anchor/action_special_3steps_anim/plate_group_start/plate_02_anchor/plate_anim/"
         "bonus_set_pivot"},
        {"decreasing_bonus", "UIDecreasingBonus",
         "action_decriasing_bonus_anchor/action_decriasing_bonus_anim/plate_02_anchor/plate_01_anim/plate_01/pivot"}}) {
    Open(offer, window);
    game.Step(1);
    const Place column = UI::Find<UISpecialOfferWindow>()->Part(goods);
    // The preferred size is measured before scaling, while the frame's size is not affected by it:
    // 400 at a scale of 0.5 takes up 200. The extra 1 in the check below allows for rounding.
    const float height = column.As<LayoutGroup>().PreferredSize().y * column->transform.LocalScale().y;
    EXPECT_LE(height, column.As<RectTransform>().Size().y + 1) << window;
    game.ComeHome();
  }
}

// The button must both open the bank and close the sale, so that the player doesn't come back to a
// window that has done its work.
TEST_F(OfferWindows, LeadFromASaleToTheBank) {
  struct Case {
    const char *offer, *window, *button;
  };
  for (const Case& it : {Case{"gift_sale", "UIBlackFriday", "green_btn"},
                         {"winter_sale", "UIChristmasSale", "green_btn_anchor/green_btn"},
                         {"dress_gift", "UIBlackFridayWithGiftDress", "open_btn_anchor/open_btn"},
                         {"double_coins", "UIGoldXMultiply", "btn_green"}}) {
    Open(it.offer, it.window);
    game.Press(it.button);
    game.Await<UIBaseBank>();
    EXPECT_FALSE(UI::Exists<UISpecialOfferWindow>()) << it.offer;
    game.ComeHome();
    // Ending all offers after each case keeps the earlier sales from adding windows of their own
    // to the next one.
    StagedOffers::EndAll();
  }
}

// GetLimitValue counts the steps taken so far, so it tells a purchase from a tap that did nothing.
// The locked second plate leaves it at 0, and each step in order raises it by one.
TEST_F(OfferWindows, LetALadderBeClimbedStepByStep) {
  auto& ladder = dynamic_cast<SpecialOfferBlackFriday21&>(Open("ladder", "UIBlackFriday21"));
  // The pause after the press leaves time for the purchase to be shown and the next plate to be
  // unlocked before the following press.
  const auto press = [this](int step) {
    game.Press("plate_0" + std::to_string(step) + "_anchor/plate_anim/plate/btn");
    game.Step(4);
  };
  press(2);
  EXPECT_EQ(ladder.GetLimitValue(), 0u) << "it is locked";
  game.Press("text_plate_message/gifts_message_anim/background_tap");  // which says why
  press(1);
  EXPECT_EQ(ladder.GetLimitValue(), 1u);
  game.ComeHome();  // what was free is shown at home
  ladder.OnHUDIconClick(true);
  ASSERT_TRUE(game.WaitFor("UIBlackFriday21"));
  press(2);
  EXPECT_EQ(ladder.GetLimitValue(), 2u);
  EXPECT_TRUE(UI::Exists<UIBlackFriday21>()) << "it shows the purchase itself";
  // Plate 3 is pressed in the same window that sold plate 2, so the lock must go without the
  // window being opened again.
  press(3);
  EXPECT_EQ(ladder.GetLimitValue(), 3u) << "the lock has gone";
}

TEST_F(OfferWindows, SayWhatAGiftHoldsAsOftenAsThePlayerAsks) {
  for (const auto& [offer, window, gift, bubble] : {std::tuple{"ladder", "UIBlackFriday21", "image_btn", "tooltip"},
                                                    {"treasury", "UITreasury", "box_btn", "gift_message_bonus"}}) {
    Open(offer, window);
    const std::string plate = bubble + std::string("/gifts_message_anim/plate_01");
    // The second round shows that a bubble closed by a tap elsewhere can be opened again. The tap
    // near the corner of the screen closes it.
    for (int times = 0; times < 2; ++times) {
      game.Press(gift);
      game.Step(0.7f);
      EXPECT_TRUE(game.IsShown(plate)) << window;
      game.Tap(Vec2{5, 5});
    }
    game.Step(1);
    EXPECT_FALSE(game.IsShown(plate)) << window;
    game.ComeHome();
  }
}

TEST_F(OfferWindows, NoLongerOfferOnALaterStepWhatAnEarlierOneGave) {
  const std::uint32_t dress = Configs::ID("@item/dress/rire/postmistress");
  // The dress goes to items 1 and 3, which count from zero and so belong to plates 2 and 4. Both
  // copies carry a condition that should fail once the player owns the dress.
  for (ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>("@billing/table/generic").groups)
    if (group.id == EnumBillingGoodsGroup::SpecialOfferBlackFriday21)
      for (const int step : {1, 3}) {
        group.items.at(step).reward.push_back(IInventory::MakeItem(dress, 1));
        group.items.at(step).reward.back().condition = vexa::Reference("battle_pass", "lacks_uniform");
      }
  G::self->billing->RefreshOffers();
  // The first step is taken without a window, so plate 2 is open for sale from the start.
  StagedOffers::Run("ladder").OnSuccessfulPurchase();
  Open("ladder", "UIBlackFriday21");
  const Place shown = UI::Find<UIBlackFriday21>()->Part(
      "panel_anchor/panel_anim/content/plate_group/plate_04_anchor/plate_anim/plate/pivot/pivot_02_anchor/pivot_01/"
      "panel_02_anchor");
  // Plate 4 shows the dress before the purchase on plate 2 and must hide it afterwards in the same
  // window. The inventory then holds exactly one.
  EXPECT_TRUE(shown->IsActiveSelf());
  game.Press("plate_02_anchor/plate_anim/plate/btn");
  game.Step(4);
  EXPECT_EQ(game.inventory().GetTotalAmount(dress), 1);
  EXPECT_FALSE(shown->IsActiveSelf());
}

TEST_F(OfferWindows, HaveRoomForLongerLists) {
  // Copies of the first entry go in at the front until the list has the wanted size, so the
  // original last entry stays last. The list must not be empty, since its front is read.
  const auto lengthen = [](auto& list, std::size_t size) {
    while (list.size() < size) list.insert(list.begin(), list.front());
  };
  const auto press_last = [this](const char* offer, const char* window, const char* button) {
    Open(offer, window);
    game.Press(button);
    game.Await<UIBillingResultBase>();
    game.ComeHome();
  };
  Configs& configs = *G::self->conf;
  lengthen(configs.Get<ConfSpecialOfferTwoPackSale>("@marketing/offer/two_packs").pack_ref, 3);
  press_last("two_packs", "UIStarterTwo", "plate_03_anchor/plate_anim/plate/btn");
  lengthen(configs.Get<ConfSpecialOfferSofa>("@marketing/offer/sofa").packs_ref, 5);
  press_last("sofa", "UISofaNew", "plate_05_anchor/plate_anim/btn");

  auto& gifts = configs.Get<ConfSpecialOfferForYouGiftsForPay>("@marketing/offer/personal/gifts_for_pay");
  // Each purchase has a limit to count it, so the fourth pack gets one more limit along with its
  // place in the list.
  lengthen(gifts.packs_ref, 4);
  gifts.limits.push_back(EnumLimit::special_offer_day_pause);
  press_last("personal/gifts_for_pay", "UIGiftsForPay", "plate_04_anchor/plate_01_anim/plate_01/btn");
  auto& steps = configs.Get<ConfSpecialOfferForYouThreeSteps>("@marketing/offer/personal/three_steps");
  lengthen(steps.packs_ref, 3);
  steps.limits.push_back(EnumLimit::special_offer_day_pause);
  // Packs begin on plate 02 in this window, so the third of them is found on plate 04.
  press_last("personal/three_steps", "UIThreeSteps", "plate_04_anchor/plate_anim/btn");
  StagedOffers::EndAll();

  for (auto& pack : configs.Get<ConfSpecialOfferForYouDecreasingBonus>("@marketing/offer/decreasing_bonus")
                        .grade2refs.front()
                        .pack_refs)
    lengthen(pack.interval2reward, 5);
  press_last("decreasing_bonus", "UIDecreasingBonus", "plate_02_anchor/plate_01_anim/plate_01/btn");

  lengthen(configs.Get<ConfSpecialOfferBlackFriday21>("@marketing/offer/ladder").pack_refs, 7);
  auto& ladder = dynamic_cast<SpecialOfferBlackFriday21&>(StagedOffers::Run("ladder"));
  // Six steps are taken directly on the offer, which leaves the seventh as the only one for sale
  // when the window opens. Buying it must finish the offer.
  for (int step = 0; step < 6; ++step) ladder.OnSuccessfulPurchase();
  Open("ladder", "UIBlackFriday21");
  game.Press("plate_07_anchor/plate_anim/plate/btn");
  EXPECT_EQ(ladder.state, EnumSpecialOfferState::FinishedPurchased);
}

// With 5000 of 20,000 seconds left, 15,000 have passed, more than the two intervals of 3600
// together. The last bonus must go on shrinking to the end of the offer instead of vanishing at
// 7200.
TEST_F(OfferWindows, LetTheLastBonusMeltUntilTheOfferEnds) {
  auto& bonus = G::self->conf->Get<ConfSpecialOfferForYouDecreasingBonus>("@marketing/offer/decreasing_bonus");
  bonus.duration = 20'000;
  for (auto& pack : bonus.grade2refs.front().pack_refs) {
    pack.interval2reward.resize(2);
    for (auto& interval : pack.interval2reward) interval.duration = 3600;
  }
  Open("decreasing_bonus", "UIDecreasingBonus", 5000);
  game.Step(2);
  const auto* const bar = UI::Find<UISpecialOfferWindow>()->Owner().GetInChildren<engine::ScrollBar>();
  ASSERT_TRUE(bar);
  // The expected size agrees with a bar split evenly between two bonuses: the last one spans
  // 20,000 - 3600 = 16,400 seconds, and 5000 of them is about 0.3, or 0.15 of the whole bar.
  EXPECT_NEAR(bar->Size(), 0.15f, 0.05f);
}

// The struck-out price is first seen with the usual table, so its absence later is due to the
// usual price of 0 and not to a wrong path.
TEST_F(OfferWindows, StrikeOutNoPriceThatStillHolds) {
  Open("golden_tree", "UIGoldenTree");
  EXPECT_TRUE(game.IsShown("pivot_anim/text_bottom"));
  game.ComeHome();
  for (ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>("@billing/table/generic").groups)
    for (auto& item : group.items) item.usual_usd_price = 0;
  G::self->billing->RefreshOffers();
  Open("golden_tree", "UIGoldenTree");
  EXPECT_FALSE(game.IsShown("pivot_anim/text_bottom"));
}

TEST_F(OfferWindows, StayAwayWithABoxThatIsNotSold) {
  // The reference points to an index that the table is not expected to have, so the offer runs
  // without a pack. Neither the claim after a won level nor the box itself may then appear.
  G::self->conf->Get<ConfSpecialOfferGoldenBox>("@marketing/offer/golden_box").pack_ref.index = 99;
  StagedOffers::Run("golden_box");
  game.WinLevel();
  game.ComeHome();
  EXPECT_FALSE(game.windows_seen.contains("UIGoldenBoxClaim"));
  EXPECT_FALSE(game.windows_seen.contains("UIGoldenBox"));
}

// The box has 60 seconds when the level is opened, and the calendar moves on by an hour while it
// is played. The win comes after the end of the offer, so it must not lead to a claim.
TEST_F(OfferWindows, PutNothingIntoABoxThatHasEndedOnTheBoard) {
  StagedOffers::Run("golden_box", 60);
  game.OpenLevel();
  game.MoveCalendar(game.HOUR);
  game.WinOpenLevel();
  EXPECT_FALSE(game.windows_seen.contains("UIGoldenBoxClaim"));
}

TEST_F(OfferWindows, AreNotNeededForATreesCoins) {
  // The window gets the prefab of something else and can't be set up as it should be, which the
  // next line declares as an expected error. The coins must arrive all the same.
  game.Set(UI::GetClassMeta(WindowClass::Named("UIGoldenTreeDaily")).prefab, "kit/heading");
  game.ExpectError("UIGoldenTreeDaily");
  game.inventory().Add(Configs::ID("@item/golden_tree"), 3);
  const std::int64_t before = game.Has(EnumStock::MONEY);
  game.Restart();
  game.ComeHome();
  EXPECT_GT(game.Has(EnumStock::MONEY), before);
}

// The coins are counted after the player has come home and again after the game is killed. Equal
// amounts mean they were saved by then and are neither lost nor given a second time.
TEST_F(OfferWindows, KeepATreesCoinsOverAKill) {
  game.inventory().Add(Configs::ID("@item/golden_tree"), 3);
  game.Restart();
  game.WaitFor("UIGoldenTreeDaily");
  game.ComeHome();
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.Kill();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
}

// Windows that the sample's offers don't name open as well; a missing part would be in the log.
TEST_F(OfferWindows, OpenUnderEveryNameThatARecordMayGive) {
  for (const auto& [offer, window] : {std::pair{"personal/check_up", "UIStarterPack"},
                                      {"personal/check_up", "UIStarterPack3"},
                                      {"personal/check_up", "UIHalloweenDolphinCheckUp"},
                                      {"two_packs", "UIGvntOfferSaleV1"},
                                      {"two_packs", "UIGvntOfferSaleV2"},
                                      {"two_packs", "UIGvntOfferSaleV3"},
                                      {"two_packs", "UIGvntOfferSaleV4"},
                                      {"two_packs", "UIGvntOfferSaleV5"},
                                      {"sofa", "UISofa"},
                                      {"dress_sale", "UIDressSalePapamanHunter"},
                                      {"gift_for_payment", "UIGiftForPayment"},
                                      {"starfall", "UIStarfall"},
                                      {"ladder_announce", "UIBlackFriday21Announce"}}) {
    // The record is changed for one window at a time, and Open then checks that the offer really
    // comes with that window.
    G::self->conf->Get<ConfSpecialOffer>(StagedOffers::Find(offer).conf->strid).window.ui_class = window;
    Open(offer, window);
    game.ComeHome();
    EXPECT_FALSE(UI::Exists<UISpecialOfferWindow>()) << window;
  }
}

TEST_F(OfferWindows, SellTheGiftsThatThePlayersTableHas) {
  auto& gifts = G::self->conf->Get<ConfSpecialOfferForYouGiftsForPay>("@marketing/offer/personal/gifts_for_pay");
  // The first pack can't be found in the table, so the two others move up to plates 1 and 2. The
  // offer must stay open until both are bought, and must not wait for a third.
  gifts.packs_ref.front().index = 99;
  SpecialOffer& offer = Open("personal/gifts_for_pay", "UIGiftsForPay");
  for (int plate = 1; plate <= 2; ++plate) {
    EXPECT_TRUE(offer.IsRunning());
    game.Press(Format("plate_0{0}_anchor/plate_01_anim/plate_01/btn", {plate}));
    game.Await<UIBillingResultBase>();
    game.Press("green_btn_anchor/green_btn");
    game.Step(4);
  }
  EXPECT_EQ(offer.state, EnumSpecialOfferState::FinishedPurchased);
}

TEST_F(OfferWindows, FollowWhatACalendarStillAsksFor) {
  auto& advent =
      dynamic_cast<MesaAdvent&>(*G::self->mesa_manager->FindById(std::uint32_t(EnumMesaType::Advent01Christmas23)));
  advent.Start(0);
  Open("advent_currency", "UIAdventBuyCurrency");
  const auto amount = [] {
    return UI::Find<UISpecialOfferWindow>()->Part("reward_anchor/reward_anim/reward/text_counter").As<Label>().text;
  };
  const std::string before = amount();
  // The currency arrives from elsewhere while the window is open, and the amount is read again
  // without a step of the game. The window must therefore update within the change itself.
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), 5);
  EXPECT_NE(amount(), before);
  game.Press("btn_container/btn");
  game.Step(1);
  // One purchase has to cover all that the calendar still asks for, with nothing remaining.
  EXPECT_EQ(advent.m3_gameplay->GetRemainingCurrencyToComplete(), 0);
  game.ComeHome();  // the currency finds its way there
}

// Each visit gets a new game built from its own state. There are no expectations here: the visit
// must lead to its moment, and the game must find its way home from it.
TEST(OfferMoments, ComeWhereTheGameLeadsToThem) {
  for (const char* name :
       {"offer_golden_present", "offer_golden_tree_daily", "offer_two_dresses", "offer_double_medals"}) {
    const GameState state = FindVisit(name);
    PlayedGame game(state);
    state.lead(game);
    game.ComeHome();
  }
}

TEST(OfferWindowsOfEvents, LeadToTheEventAndBackToWhoHasAsked) {
  PlayedGame game(WithEvent(EnumGvntType::Easter21));
  MeetEvent(game, EnumGvntType::Easter21);
  game.ComeHome();
  SpecialOffer& offer = StagedOffers::Run("gvnt/easter21/double");
  int returns = 0;
  // A caller who passes a callback gets the player back: the press must run it exactly once and
  // stay at home. The same button leads to the event when the window is opened from the icon,
  // where no one waits.
  offer.ShowOfferWindow([&] { ++returns; });
  ASSERT_TRUE(game.WaitFor("UIGvntXMultiplyMerge"));
  game.Press("green_btn");
  game.Step(2);
  EXPECT_EQ(returns, 1);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
  offer.OnHUDIconClick(true);
  ASSERT_TRUE(game.WaitFor("UIGvntXMultiplyMerge"));
  game.Press("green_btn");
  EXPECT_TRUE(game.StepUntil([&] { return !game.IsAtHome() && !UI::Exists<UISpecialOfferWindow>(); }, 10));
  game.ComeHome();

  SpecialOffer& more_time = StagedOffers::Run("gvnt/easter21/prolong");
  // With no multiplying offer to follow, the window has no percentage to promise, so its right
  // plate must be hidden under each of the three names.
  G::self->conf->Get<ConfSpecialOfferGvntProlong>(more_time.conf->strid).x_multiply_special_offer = 0;
  for (const char* window : {"UIGvntProlongWithDecor", "UIGvntProlongWithOutfits", "UIGvntProlongWithCheckpoints"}) {
    G::self->conf->Get<ConfSpecialOffer>(more_time.conf->strid).window.ui_class = window;
    more_time.OnHUDIconClick(true);
    EXPECT_TRUE(game.WaitFor(window));
    EXPECT_FALSE(game.IsShown("plate/card_plate_right")) << "it brings no more than time";
    game.ComeHome();
  }
}

TEST(OfferWindowsOfEvents, GoWithTheirEvent) {
  PlayedGame game({.level = 50, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::Easter21, 4 * game.DAY);
                   }});
  auto& servers = game.gateway.Get<LiveEventsService>();
  MeetEvent(game, EnumGvntType::Easter21);
  const SpecialOffer& offer = StagedOffers::Run("gvnt/easter21/double");
  EXPECT_TRUE(offer.IconExtraCondition());
  // The event is ended on the server's side alone. The wait of 70 gives the game time to learn of
  // it, after which the offer's icon has no reason to stay.
  servers.End(servers.events[0]);
  EXPECT_TRUE(game.StepUntil([&] { return !offer.IconExtraCondition(); }, 70)) << "there is nothing more to play for";
}

TEST(OfferWindowsOfEvents, AreThereWhileSomethingIsLeftToWin) {
  for (const auto& [type, name, goes_on_in] :
       {std::tuple{EnumGvntType::Easter21, "gvnt/easter21/double", ""},
        {EnumGvntType::HillsGreenhouse22, "gvnt/hills_greenhouse22/double", "UIGvntMergeFieldBonusLocation"}}) {
    PlayedGame game(WithEvent(type));
    GvntProgress& progress = MeetEvent(game, type).progress();
    SpecialOffer& offer = StagedOffers::Run(name);
    EXPECT_TRUE(offer.IconExtraCondition()) << name;
    // Claiming as many rewards as there are completes the event. The icon may then stay only where
    // the table names a window in which play goes on, and the button must lead there.
    progress.rewards_claimed = progress.GetRewardsCount();
    EXPECT_EQ(offer.IconExtraCondition(), *goes_on_in != 0) << name;
    if (!offer.IconExtraCondition()) continue;
    offer.OnHUDIconClick(true);
    game.Await<UISpecialOfferWindow>();
    game.Press("green_btn");
    EXPECT_TRUE(game.WaitFor(goes_on_in)) << game.OpenWindows();
  }
}

TEST(OfferWindowsOfEvents, LeadFromDoubleMedalsToTheirSeason) {
  // Without a season the tap on the icon must leave the player at home, and with one it must lead
  // away, so both answers are compared with has_season.
  for (const bool has_season : {false, true}) {
    PlayedGame game({.level = 26, .knows_everything = true, .has_battle_pass = has_season});
    game.ComeHome();
    SpecialOffer& offer = StagedOffers::Run("double_medals");
    EXPECT_EQ(offer.IconExtraCondition(), has_season);
    offer.OnHUDIconClick(true);
    game.Step(3);
    EXPECT_EQ(game.IsAtHome(), !has_season) << game.OpenWindows();
  }
}

TEST_F(OfferWindows, SayHowManyDecorationsAreLeft) {
  const ConfSpecialOfferGvntProlong without_texts;
  for (const auto& [count, text] : {std::pair{1, "1 украшение"},
                                    {2, "2 украшения"},
                                    {5, "5 украшений"},
                                    {11, "11 украшений"},
                                    {21, "21 украшение"},
                                    {112, "112 украшений"},
                                    {122, "122 украшения"}})
    EXPECT_EQ(UIGvntProlong::GetRewardsRemainText(without_texts, count), text);
}

// The last part of a path is dropped if it names a group of players: "whale_super_whale" goes in
// the second case but stays in the third, where "sale" follows it. Parts that remain are joined by
// an underscore.
TEST(StarterTwo, NamesItselfAfterItsRecord) {
  const auto name = UIStarterTwoBase::BuildAnalyticsSOName;
  EXPECT_EQ(name("@marketing/offer/gvnt/easter23_sale/minnow"), "easter23_sale");
  EXPECT_EQ(name("@marketing/offer/whale/whale_super_whale"), "whale");
  EXPECT_EQ(name("@marketing/offer/whale_super_whale/sale"), "whale_super_whale_sale");
}

TEST(OfferWindowsOfEvents, PromiseNoMedalsForLevelsThatBringNone) {
  PlayedGame game({.level = 15, .knows_everything = true});
  game.ComeHome();
  RunSeason();
  StagedOffers::Run("double_medals");
  // The offer is running and there is a season, so only the kind of level can be the reason for
  // the medal card to stay away.
  FindVisit("one_try").lead(game);
  game.Step(1);
  EXPECT_FALSE(game.IsShown("card_anchor_left"));
}

}  // namespace
}  // namespace game
