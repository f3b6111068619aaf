// Payments that settle after the end of their offer, on a phone's store, and what the offer owes for them.
#include <gtest/gtest.h>

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "clubs/club_gifts_manager.h"
#include "engine/base/random.h"
#include "events/gvnt_hub.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/mesa_manager.h"
#include "records/offers/base.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "shop/billing/billing.h"
#include "shop/billing/payments_history.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"
#include "shop/offers/kinds/step_chain.h"
#include "shop/offers/windows/events/ui_gvnt_prolong.h"
#include "shop/results/billing_result_base.h"
#include "testing/game/event_at_home.h"
#include "testing/game/staged_offers.h"
#include "testing/game/test_season.h"
#include "testing/gateway/live_events_service.h"
#include "testing/gateway/store_service.h"
#include "ui/loading/ui_long_loading_indicator.h"

namespace game {
namespace {

using Outcome = StoreService::Outcome;

GameState WithPhonesStore() {
  return {.level = 50,
          .stock = {{EnumStock::MONEY, 5000}},
          .knows_everything = true,
          .with_server = true,
          .before_start = [](PlayedGame& game) {
            game.gateway.Get<StoreService>().Install(game);
            game.gateway.Get<LiveEventsService>().Announce(EnumGvntType::Easter21, 4 * game.DAY);
          }};
}

struct LatePayments : testing::Test {
  void Pay(const std::string& pack, Outcome outcome) {
    store.outcome = outcome;
    game.root().billing->Purchase(*StagedOffers::Pack(pack));
    game.Step(1);
  }
  std::int64_t GainFrom(const PKITPurchase& receipt) {
    const std::int64_t before = game.Has(EnumStock::MONEY);
    store.delegate->OnReceiveSuccessfulPurchase(receipt);
    game.ComeHome();
    return game.Has(EnumStock::MONEY) - before;
  }
  // EndEvent goes on until the player is offered more time.
  void EndEvent() {
    const GvntBase& event = MeetEvent(game, EnumGvntType::Easter21);
    G::self->conf->Get<ConfSpecialOffer>("@marketing/offer/gvnt/easter21/prolong").start_condition =
        vexa::Reference("offers", "mail_is_over");
    servers.End(servers.events[0]);
    ASSERT_TRUE(game.StepUntil([&] { return event.info.status == EnumGvntStatus::Finished; }, 70));
    const auto is_offered = [] { return UI::Exists<UIGvntProlong>(); };
    for (int i = 0; i < 3 && !is_offered(); ++i) game.ComeHomeUnless(is_offered);
    game.Await<UIGvntProlong>();
  }

  PlayedGame game{WithPhonesStore()};
  LiveEventsService& servers = game.gateway.Get<LiveEventsService>();
  StoreService& store = game.gateway.Get<StoreService>();
};

TEST_F(LatePayments, BringWhatTheirOffersShowedThoughTheyHaveEnded) {
  game.ComeHome();
  const auto calendar = [] {
    constexpr auto CALENDAR = std::uint32_t(EnumMesaType::Advent01Christmas23);
    return dynamic_cast<MesaAdvent*>(G::self->mesa_manager->FindById(CALENDAR));
  };
  const auto steps = [] { return dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Find("treasury")).GetLimitValue(); };
  struct Case {
    const char *offer, *pack;
    std::int64_t coins;
    std::uint32_t seconds_left = 60;
  };
  constexpr Case CASES[] = {{"double_coins", "coins_1", 2000},
                            {"decreasing_bonus", "melting_1", 3750, 21'000},  // its first hour
                            {"golden_box", "golden_box", 2500},
                            {"treasury", "treasury", 2000},
                            {"advent_currency", "advent_3", 0}};
  calendar()->Start(0);
  for (const Case& it : CASES) {
    SpecialOffer& offer = StagedOffers::Run(it.offer, it.seconds_left);
    if (offer.conf->points_stock != 0) game.inventory().SetTotalAmount(offer.conf->points_stock, 2500);
    if (auto* const chain = dynamic_cast<SpecialOfferTreasury*>(&offer)) chain->ClaimReward();
    Pay(it.pack, Outcome::Pending);
    EXPECT_FALSE(game.root().billing->IsBusy()) << it.offer;
    game.ComeHome();
    if (offer.GetOfferTimeLeft() > game.DAY) offer.Finish();  // the calendar itself lasts longer
  }
  const std::vector<PKITPurchase> receipts = std::exchange(store.receipts, {});
  ASSERT_EQ(receipts.size(), std::size(CASES));

  game.Kill(game.DAY);
  game.ComeHome();
  for (std::size_t i = 0; i < receipts.size(); ++i) {
    EXPECT_FALSE(StagedOffers::Find(CASES[i].offer).IsRunning()) << CASES[i].offer;
    EXPECT_EQ(GainFrom(receipts[i]), CASES[i].coins) << CASES[i].offer;
  }
  EXPECT_EQ(steps(), 2u);
  EXPECT_EQ(calendar()->m3_gameplay->GetRemainingCurrencyToComplete(), 0);
  EXPECT_EQ(GainFrom({StagedOffers::Pack("coins_1")->sku, "another"}), 1000);
}

TEST_F(LatePayments, WaitUntilALevelIsOver) {
  game.ComeHome();
  const std::int64_t before = game.Has(EnumStock::MONEY);
  game.OpenLevel();
  store.receipts = {{StagedOffers::Pack("coins_1")->sku, "late"}};
  store.DeliverReceipts();
  game.Step(1);
  EXPECT_EQ(game.Has(EnumStock::MONEY), before);
  game.LoseLevel();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + 1000);
}

TEST_F(LatePayments, OweNothingForATapThatWasTakenBack) {
  game.ComeHome();
  const SpecialOffer& gold = StagedOffers::Run("double_coins", 10);
  Pay("coins_1", Outcome::Cancelled);
  game.ComeHome();
  game.Step(10);
  EXPECT_FALSE(gold.IsRunning());
  EXPECT_EQ(GainFrom({StagedOffers::Pack("coins_1")->sku, "a gift"}), 1000);

  // The store refuses a second payment while the first is pending.
  StagedOffers::Run("double_coins", 10);
  Pay("coins_1", Outcome::Pending);
  game.ComeHome();
  game.Step(10);
  game.ExpectError("OnReceiveFailedPurchase");
  Pay("coins_1", Outcome::Refused);
  game.ComeHome();
  EXPECT_EQ(GainFrom(store.receipts.at(0)), 2000);
}

// Some sales have their window before the store answers.
TEST_F(LatePayments, OutliveATapWhileTheStoreIsClosed) {
  game.ComeHome();
  StagedOffers::Run("double_coins", 60);
  Pay("coins_1", Outcome::PaidUnheard);
  store.holds_products_back = true;
  game.Kill(game.HOUR);
  game.ComeHome();
  const std::int64_t before = game.Has(EnumStock::MONEY);
  Pay("coins_1", Outcome::Paid);
  game.Await<UIBillingResultBase>();
  EXPECT_EQ(store.orders, 1);
  game.ComeHome();
  store.AnswerProducts();
  game.Step(1);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY) - before, 2000);
}

TEST_F(LatePayments, GiveAnEventItsTimeOrTheMoneyBack) {
  EndEvent();
  const auto find = [] { return G::self->gvnt_hub->FindAvailable(EnumGvntType::Easter21); };
  game.ExpectError("Suspicious payment - empty rewards");
  store.outcome = Outcome::PaidUnheard;
  game.Press("offer_anchor/offer_anim/btn");
  game.Step(1);

  game.Kill(3 * game.HOUR);
  game.ComeHome();
  EXPECT_EQ(find()->info.status, EnumGvntStatus::Active);
  EXPECT_GE(find()->SecondsLeft(), 2 * game.DAY) << "as was sold";
  EXPECT_TRUE(store.receipts.empty());

  store.receipts = {{StagedOffers::Pack("prolong")->sku, "of another event"}};
  store.DeliverReceipts();
  game.Step(1);
  EXPECT_EQ(store.receipts.size(), 1u) << "the store pays back what the game doesn't take";
  EXPECT_FALSE(UI::HaveOpenWindowOrDialog());
}

TEST_F(LatePayments, BuyNoTimeForAnEventWhoseNextHasBegun) {
  EndEvent();
  servers.Announce(EnumGvntType::Easter21, 7 * game.DAY);
  const auto has_begun = [] { return G::self->gvnt_hub->FindAllowed(EnumGvntType::Easter21) != nullptr; };
  ASSERT_TRUE(game.StepUntil(has_begun, 70));
  game.Press("offer_anchor/offer_anim/btn");
  game.Await<UIBillingResultBase>();
  EXPECT_EQ(store.orders, 0);
}

TEST_F(LatePayments, CutTheNextEventOfAKindNotShort) {
  const GvntBase& next = MeetEvent(game, EnumGvntType::Easter21);
  game.ExpectError("Suspicious payment - empty rewards");
  const SpecialOffer& offer = StagedOffers::Run("gvnt/easter21/prolong");
  Pay("prolong", Outcome::Paid);
  game.ComeHome();
  EXPECT_GT(next.SecondsLeft(), 3 * game.DAY);
  EXPECT_EQ(offer.state, EnumSpecialOfferState::FinishedPurchased);
}

TEST_F(LatePayments, StayWithTheStoreWhenTheServersDropWhatWasSold) {
  GvntBase& last = MeetEvent(game, EnumGvntType::Easter21);
  StagedOffers::Run("gvnt/easter21/prolong");
  Pay("prolong", Outcome::PaidUnheard);
  last.progress().SetSeenIntro(false);  // what the player has begun would stay
  servers.Announce(EnumGvntType::Easter21).status = EnumGvntStatus::Incoming;
  servers.events.erase(servers.events.begin());
  G::self->gvnt_hub->Sync(false).Forget();
  game.Step(1);
  const GvntBase* const next = G::self->gvnt_hub->FindAvailable(EnumGvntType::Easter21);
  ASSERT_TRUE(next && next->info.id == 2);
  store.DeliverReceipts();
  game.Await<UIBillingResultBase>();
  EXPECT_EQ(game.Text("panel_error/text"), "Предложение уже закончилось. Магазин вернет деньги.");
  EXPECT_EQ(store.receipts.size(), 1u);
  EXPECT_EQ(next->info.status, EnumGvntStatus::Incoming);
  game.ComeHome();

  // The store takes no more money from now on: the event is over, and the announcement sells a ticket, too, but there
  // is no season.
  StagedOffers::Run("golden_ticket");
  StagedOffers::Run("double_medals_announce");
  for (const char* pack : {"prolong", "golden_ticket"}) {
    Pay(pack, Outcome::Paid);
    game.Await<UIBillingResultBase>();
    game.ComeHome();
  }
  StagedOffers::EndAll();
  Pay("golden_ticket", Outcome::Paid);
  game.Await<UIBillingResultBase>();
  EXPECT_EQ(game.Text("panel_error/text"), "Предложение уже закончилось. Деньги не были списаны.");
  EXPECT_EQ(store.orders, 1);
}

// Offers come and go, the store answers now, later or never, and the game may end at any moment.
TEST_F(LatePayments, AreGrantedOnceEachInWhateverOrderTheyCome) {
  struct Sale {
    const char *offer, *pack;
  };
  constexpr Sale SALES[] = {{"double_coins", "coins_1"},
                            {"gift_sale", "pack_1"},
                            {"sofa", "sofa_2"},
                            {"treasury", "treasury"},
                            {"dress_sale", "dress"},
                            {"golden_tree", "golden_tree"},
                            {"ladder", "ladder_2"},
                            {"gift_for_payment", "pack_2"},
                            {"decreasing_bonus", "melting_2"},
                            {"personal/gifts_for_pay", "gifts_1"},
                            {"personal/three_steps", "three_steps_1"},
                            {"personal/super_whale", "whale_2"}};
  const char* const seed = std::getenv("SHOPPER");
  Random random(seed ? std::atoi(seed) : 1);
  const auto one_in = [&](int times) { return random.Range(0, times) == 0; };
  game.ExpectError("OnReceiveFailedPurchase");
  std::string diary;
  int paid = 0;
  for (int step = 0; step < 20; ++step) {
    game.ComeHome();
    const Sale& sale = SALES[random.Range(0, int(std::size(SALES)))];
    if (one_in(2)) StagedOffers::Run(sale.offer, std::uint32_t(random.Range(5, 7200)));
    const auto outcome = Outcome(random.Range(0, 5));
    diary += "\n" + std::string(sale.offer) + " " + std::to_string(int(outcome));
    const std::size_t receipts = store.receipts.size();
    Pay(sale.pack, outcome);
    paid += outcome == Outcome::Paid || store.receipts.size() > receipts;
    if (outcome == Outcome::PaidUnheard || one_in(5)) {
      diary += ", is killed";
      game.Kill(random.Range(0, 3) * game.HOUR);
    }
    if (one_in(3)) store.DeliverReceipts();
  }
  game.Restart();
  game.ComeHome();
  EXPECT_TRUE(store.receipts.empty()) << diary;
  EXPECT_EQ(game.root().billing_history->GetPaymentsCount(), paid) << diary;
}

TEST(LateTicket, OpensItsSeasonAndBringsTheClubItsGift) {
  GameState state = WithPhonesStore();
  state.has_battle_pass = true;
  PlayedGame game(state);
  game.ExpectError("Suspicious payment");  // a ticket is no resource
  game.ComeHome();
  RunSeason("@season/post_roads");
  StagedOffers::Run("golden_ticket");
  const std::int64_t lives = game.Has(EnumStock::M3_LIFE_MAX);
  game.gateway.Get<StoreService>().outcome = Outcome::PaidUnheard;
  game.root().billing->Purchase(*StagedOffers::Pack("golden_ticket"));
  game.Step(1);

  game.Kill();
  game.ComeHome();
  EXPECT_EQ(G::self->club_gifts_manager->HistoryGetCount(), 1);
  EXPECT_TRUE(
      BattlePassExtensions::FindProgressByBattlePassProtoId(Configs::ID("@season/post_roads"))->rewards.IsVip());
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE_MAX), lives + 3);

  BattlePass& season = *BattlePassExtensions::FindActiveByProtoId(Configs::ID("@season/post_roads"));
  season.OnStart();  // the payment may settle before the welcome
  EXPECT_TRUE(season.GetProgress().IsVip());
  BattlePass& next = RunSeason("@season/honey_fair");
  next.OnStart();
  EXPECT_FALSE(next.GetProgress().IsVip());
}

TEST(LateTicket, ClosesItsWindowAlsoWhenAFailureNamesNoProduct) {
  GameState state = WithPhonesStore();
  state.has_battle_pass = true;
  PlayedGame game(state);
  game.ExpectError("OnReceiveFailedPurchase");
  game.ComeHome();
  RunSeason("@season/post_roads").OpenGoldenTicketInfoUI();
  StoreService& store = game.gateway.Get<StoreService>();
  store.outcome = Outcome::PaidUnheard;
  game.Press("btn_green");
  store.delegate->OnReceiveFailedPurchase({});
  game.Await<UIBillingResultBase>();
  game.Press("green_btn_anchor/green_btn");
  game.Step(3);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
}

TEST_F(LatePayments, GoOnWhileASecondOneIsRefused) {
  game.ComeHome();
  const SpecialOffer& gold = StagedOffers::Run("double_coins", 10);
  Pay("coins_1", Outcome::PaidUnheard);
  Pay("coins_1", Outcome::Paid);
  game.Step(1);
  EXPECT_TRUE(UI::Exists<UILongLoadingIndicator>() && !UI::Exists<UIBillingResultBase>());
  game.Step(10);
  EXPECT_TRUE(gold.IsRunning()) << "the player is still in the store";
  EXPECT_EQ(GainFrom(store.receipts.at(0)), 2000);
  EXPECT_FALSE(UI::Exists<UILongLoadingIndicator>());
}

TEST_F(LatePayments, BuyWhatAGoldenBoxHeldThoughTheNextHasBegun) {
  game.ComeHome();
  for (const int days : {1, 8}) {
    SpecialOffer& box = StagedOffers::Run("golden_box", 60);
    game.inventory().SetTotalAmount(box.conf->points_stock, 2500);
    Pay("golden_box", Outcome::Pending);
    game.ComeHome();
    game.MoveCalendar(days * game.DAY);
    game.Step(2);
    ASSERT_FALSE(box.IsRunning());
    G::self->special_offers->GetSubManager<SpecialOffersSubManagerRegular>()->ForceStart(box);
    EXPECT_EQ(game.inventory().GetTotalAmount(box.conf->points_stock), days == 1 ? 2500 : 0);
    if (days == 1) {
      EXPECT_EQ(GainFrom(store.receipts.back()), 2500);
    }
  }
}

// The calendar's last balls may be won meanwhile.
TEST_F(LatePayments, KeepTheCalendarsOfferWhileThePlayerIsInTheStore) {
  game.ComeHome();
  auto& calendar =
      dynamic_cast<MesaAdvent&>(*G::self->mesa_manager->FindById(std::uint32_t(EnumMesaType::Advent01Christmas23)));
  calendar.Start(0);
  const SpecialOffer& offer = StagedOffers::Run("advent_currency");
  Pay("advent_3", Outcome::PaidUnheard);
  const MesaGameplayAdvent& balls = *calendar.m3_gameplay;
  game.inventory().Add(balls.GetShopCurrency(), balls.GetRemainingCurrencyToComplete());
  EXPECT_EQ(balls.GetRemainingCurrencyToComplete(), 0);
  EXPECT_TRUE(offer.IsRunning());
}

TEST_F(LatePayments, EndThePlayersWaitAlsoWhenAFailureNamesNoProduct) {
  game.ComeHome();
  Pay("coins_1", Outcome::PaidUnheard);
  ASSERT_TRUE(UI::Exists<UILongLoadingIndicator>());
  game.ExpectError("OnReceiveFailedPurchase");
  store.delegate->OnReceiveFailedPurchase({});
  game.Step(1);
  EXPECT_FALSE(UI::Exists<UILongLoadingIndicator>());
}

TEST_F(LatePayments, KeepTheirWordThoughTheGameDiesInASecondAttempt) {
  game.ComeHome();
  StagedOffers::Run("double_coins", 10);
  Pay("coins_1", Outcome::Pending);
  game.ComeHome();
  game.Step(10);
  Pay("coins_1", Outcome::PaidUnheard);
  const std::vector<PKITPurchase> receipts = std::exchange(store.receipts, {});
  game.Kill();
  game.ComeHome();
  EXPECT_EQ(GainFrom(receipts.at(0)), 2000);
}

TEST_F(LatePayments, AreAStepOfAChainThatARewardHasProlonged) {
  game.ComeHome();
  auto& chain = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury"));
  chain.ClaimReward();
  Pay("treasury", Outcome::Pending);
  game.ComeHome();
  game.Step(10);
  G::self->special_offers->GetSubManager<SpecialOffersSubManagerRegular>()->ForceStart(chain);
  const std::uint32_t steps = chain.GetLimitValue();
  EXPECT_EQ(GainFrom(store.receipts.at(0)), 2000);
  EXPECT_EQ(chain.GetLimitValue(), steps + 1);
}

TEST_F(LatePayments, AreNoStepOfAChainThatHasBegunAnew) {
  game.ComeHome();
  auto& chain = dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury", 60));
  chain.ClaimReward();
  Pay("treasury", Outcome::Pending);
  game.ComeHome();
  game.Step(60);
  StagedOffers::Run("treasury", chain.conf->duration);
  const std::uint32_t steps = chain.GetLimitValue();
  EXPECT_EQ(GainFrom(store.receipts.at(0)), 2000);
  EXPECT_EQ(chain.GetLimitValue(), steps);
}

}  // namespace
}  // namespace game
