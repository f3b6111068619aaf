/*
 * Plays purchases against a simulated store and checks that what was paid for is granted once,
 * wherever the purchase is cut short. A test taps a pack in the bank or calls billing directly,
 * then compares the coins, the receipts still open with the store and the payment history. Kill
 * followed by ComeHome plays a restart, after which open receipts get another chance. The tests at
 * the end check the history's sums and the choice of a price table without a running game.
 */
#include "shop/billing/billing.h"

#include <gtest/gtest.h>

#include "progression/inventory/inventory.h"
#include "records/save/state.h"
#include "records/shop/billing.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "shop/bank/ui_bank.h"
#include "shop/billing/payments_history.h"
#include "shop/offers/kinds/step_chain.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/gateway/store_service.h"
#include "testing/heard_events.h"

namespace game {
namespace {

using Step = EnumBillingPaymentProcessingStep;
using Outcome = StoreService::Outcome;
using Result = EnumBillingPaymentResult;

// What one tap on the first pack brings, and what a receipt for coins_1 brings as well.
constexpr std::int64_t COINS_OF_THE_HEAP = 1000;

// Installs the simulated store before the game starts, so that the start already runs with it.
GameState WithPhonesStore() {
  return {.level = 6, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& game) {
            game.gateway.Get<StoreService>().Install(game);
          }};
}

// Goes home first, where the coin counter is, and waits for the bank before it presses a pack
// inside it.
void TapTheFirstHeap(PlayedGame& game) {
  game.ComeHome();
  game.Press("coins_counter/plate/plus");
  game.Await<UIBank>();
  game.Press("plate_02/btn");
}

// DeathAtStep lets nothing reach the disk or the store from this step on, as if the game had died there.
struct DeathAtStep final : IProcessingLog {
  DeathAtStep(Step last, StoreService& store) : last(last), store(store) {}
  // Steps other than the chosen one pass without effect. At the chosen one the game runs on, but
  // its saves are forbidden and the store misses the consumption, so a later Kill falls back on
  // what was saved before.
  void LogStep(Step step, const std::string&) override {
    if (step != last) return;
    G::self->game_data->ForbidSaves();
    store.hears_of_consumption = false;
  }
  void SetPayload(const std::string&) override {}
  void SetOrderId(const std::string&) override {}

  const Step last;
  StoreService& store;
};

struct Cut {
  const char* name;
  Outcome outcome = Outcome::Paid;
  // UNKNOWN means no death at a step that billing reports. The case that dies in the grant leaves
  // it so, and the test itself logs UNKNOWN to set the death off.
  Step dies_at = Step::UNKNOWN;
  bool dies_in_the_grant = false;  // between the save before it and the one after
  bool consumption_is_lost = false;
};

class CutPurchase : public testing::TestWithParam<Cut> {};

// The first purchase is cut as the parameter says, the second runs undisturbed. For a paid case
// the coins stand at before + 1000 after the restart and at before + 2000 after the second
// purchase; for a cancelled one at before and before + 1000.
TEST_P(CutPurchase, GivesOnceWhatWasPaidAndTheShopGoesOn) {
  const Cut& cut = GetParam();
  PlayedGame game(WithPhonesStore());
  auto& store = game.gateway.Get<StoreService>();
  const std::int64_t before = game.Has(EnumStock::MONEY);
  store.outcome = cut.outcome;
  store.hears_of_consumption = !cut.consumption_is_lost;
  // Replacing the log lets the steps that billing reports decide the moment of death.
  game.root().billing->processing_log = std::make_unique<DeathAtStep>(cut.dies_at, store);
  game.ExpectError("OnReceiveFailedPurchase");
  game.ExpectError("left with the store");
  game.ComeHome();
  // The inventory reports a change while the goods are being added. That is after the save at the
  // start of OnBillingPurchase and before any save that could hold the goods.
  Subscription death = game.inventory().GetEventsHandler().OnEvent.Subscribe([&](const auto&) {
    if (cut.dies_in_the_grant) G::self->billing->processing_log->LogStep(cut.dies_at);
  });
  TapTheFirstHeap(game);
  game.Step(1);
  // Ends the listening before the restart, so that the death is confined to the first purchase.
  death.Leave();

  // From here on the store works as usual, so what follows shows how the game recovers from the
  // cut.
  store.outcome = Outcome::Paid;
  store.hears_of_consumption = true;
  game.Kill();
  game.ComeHome();
  // Lost replies and pending payments count as paid, for their money is owed goods in the end.
  // Only a cancelled or refused purchase leaves nothing to grant.
  const int paid = cut.outcome == Outcome::Cancelled || cut.outcome == Outcome::Refused ? 0 : 1;
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + paid * COINS_OF_THE_HEAP);
  // A receipt that remained would mean that the store was never told of the consumption.
  EXPECT_TRUE(store.receipts.empty());

  TapTheFirstHeap(game);
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + (paid + 1) * COINS_OF_THE_HEAP);
  // The history has to agree with the coins: a payment granted after the restart is one row, not
  // two.
  EXPECT_EQ(game.root().billing_history->GetPaymentsCount(), paid + 1);
}

// The last argument turns each case's name into a part of the test's name, so names must be unique
// and made of letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(All, CutPurchase,
                         testing::Values(Cut{"Cancelled", Outcome::Cancelled}, Cut{"Refused", Outcome::Refused},
                                         Cut{"ReplyLost", Outcome::PaidUnheard}, Cut{"SettledLater", Outcome::Pending},
                                         Cut{.name = "KilledInTheStore", .dies_at = Step::SYS_FLOW_STARTED},
                                         Cut{.name = "KilledAsItIsReported", .dies_at = Step::SYS_FLOW_COMPLETE},
                                         Cut{.name = "KilledAsItIsVerified", .dies_at = Step::COMPLETE},
                                         Cut{.name = "KilledInTheGrant", .dies_in_the_grant = true},
                                         Cut{.name = "KilledAfterTheGrant", .dies_at = Step::REWARD_GRANTED},
                                         Cut{.name = "KilledAsItIsConsumed", .dies_at = Step::SYS_CONSUME_STARTED},
                                         Cut{.name = "ConsumptionLost", .consumption_is_lost = true}),
                         [](const auto& info) { return info.param.name; });

// The game dies right after the grant, before the goods and the offer's progress reach the disk.
// The restart has to bring back both from the receipt.
TEST(Billing, SavesTheGoodsTogetherWithTheStepOfTheOfferThatSoldThem) {
  PlayedGame game(WithPhonesStore());
  auto& store = game.gateway.Get<StoreService>();
  game.ExpectError("left with the store");
  game.ComeHome();
  // Looks the offer up at each call, so that the check after the restart reads the offer of the
  // restarted game.
  const auto steps = [] { return dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Find("treasury")).GetLimitValue(); };
  dynamic_cast<SpecialOfferTreasury&>(StagedOffers::Run("treasury")).ClaimReward();
  game.root().billing->processing_log = std::make_unique<DeathAtStep>(Step::REWARD_GRANTED, store);
  game.root().billing->Purchase(*StagedOffers::Pack("treasury"));
  game.Step(1);

  store.hears_of_consumption = true;
  game.Kill();
  game.ComeHome();
  // One step was claimed and one was bought. A smaller number would mean that the payment was
  // honoured without moving the offer on.
  EXPECT_EQ(steps(), 2u);
  EXPECT_EQ(game.root().billing_history->GetPaymentsCount(), 1);
}

TEST(Billing, ReportsEachStepAndThePayment) {
  PlayedGame game(WithPhonesStore());
  // Must exist before the tap, or the first steps would go unheard.
  const HeardEvents heard;
  TapTheFirstHeap(game);
  std::vector<std::int32_t> steps;
  for (const auto& event : heard.Of<EventBillingPaymentProcessingLog>()) steps.push_back(event.step);
  // The list is in the order of reporting, not of the numbers: 90 comes after 110 and 120.
  EXPECT_EQ(steps, (std::vector{10, 30, 40, 50, 60, 110, 120, 90}));
  const auto payments = heard.Of<EventBillingPayment>();
  ASSERT_EQ(payments.size(), 1u);
  EXPECT_EQ(payments[0].revenue, 2u);
  EXPECT_EQ(payments[0].currency, "EUR");
  EXPECT_EQ(payments[0].res_received.size(), 1u);
}

TEST(Billing, HoldsPaymentsThroughARestartAndKeepsThoseItCannotHonour) {
  PlayedGame game(WithPhonesStore());
  auto& store = game.gateway.Get<StoreService>();
  const std::int64_t before = game.Has(EnumStock::MONEY);
  // The first receipt is for a pack in the table, the second for a SKU that no offer has.
  store.receipts = {{StagedOffers::Pack("coins_1")->sku, "late"}, {"of.another.table", "strange"}};
  // Without offers a receipt cannot be matched to its goods, so both have to wait. They are
  // delivered twice to show that a repeated delivery is not granted twice later.
  game.root().billing->WithdrawOffers();
  store.DeliverReceipts();
  store.DeliverReceipts();
  game.Step(1);
  EXPECT_EQ(game.Has(EnumStock::MONEY), before);

  game.root().billing->RefreshOffers();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + COINS_OF_THE_HEAP);
  // The receipt with the unknown SKU is neither granted nor consumed, so the payment stays on
  // record with the store.
  ASSERT_EQ(store.receipts.size(), 1u);
  EXPECT_EQ(store.receipts[0].order_id, "strange");

  store.promotion = StagedOffers::Pack("prolong")->sku;  // no event can be prolonged
  EXPECT_TRUE(game.root().billing->PromotedPaymentPendingContinue());
  EXPECT_FALSE(game.root().billing->PromotedPaymentPendingExists()) << "the player is told once";
  TapTheFirstHeap(game);
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + 2 * COINS_OF_THE_HEAP);

  store.promotion = StagedOffers::Pack("coins_1")->sku;
  // The promoted pack and the tapped one bring 1000 coins each, which takes the total from before
  // + 2000 to before + 4000.
  EXPECT_TRUE(game.root().billing->PromotedPaymentPendingContinue());
  TapTheFirstHeap(game);
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + 4 * COINS_OF_THE_HEAP) << "after a promotion the usual way is back";
}

// Each currency has its own table, and an offer's window may still show the packs of another.
TEST(Billing, TakesNoMoneyForAPackThatThePlayersTableLacks) {
  PlayedGame game(WithPhonesStore());
  auto& store = game.gateway.Get<StoreService>();
  game.ComeHome();
  // Fetched before the ids change, as a window would hold it. After the refresh its SKU is missing
  // from the table, and Purchase has to stop before it orders anything.
  const OfferPtr pack = StagedOffers::Pack("pack_1");
  for (ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>("@billing/table/generic").groups)
    for (ConfBillingItem& item : group.items) item.id += "_elsewhere";
  game.root().billing->RefreshOffers();
  game.root().billing->Purchase(*pack);
  EXPECT_EQ(store.orders, 0);

  // With its products held back the store cannot tell the currency, so EUR has to be known without
  // its answer.
  store.holds_products_back = true;
  game.Kill();
  EXPECT_EQ(game.root().billing->user.currency->GetUserCurrency(), "EUR") << "before the store has answered";
}

TEST(Billing, LeavesAPaymentWithTheStoreUntilItIsSaved) {
  PlayedGame game(WithPhonesStore());
  auto& store = game.gateway.Get<StoreService>();
  game.ComeHome();
  const std::int64_t before = game.Has(EnumStock::MONEY);
  store.receipts = {{StagedOffers::Pack("coins_1")->sku, "late"}};

  // While saves are forbidden a delivered payment must not be granted, since the grant could not
  // be kept.
  game.root().game_data->ForbidSaves();
  store.DeliverReceipts();
  game.Step(1);
  EXPECT_EQ(game.Has(EnumStock::MONEY), before);

  game.ExpectError("left with the store");
  // Saves are allowed again, but the blocking error makes them fail. The receipt has to stay with
  // the store, so that the restart can grant it.
  game.root().game_data->blocking_error = {PersistCode::NO_FILE};
  game.root().game_data->AllowSaves();
  game.Step(1);
  EXPECT_EQ(store.receipts.size(), 1u);

  game.Kill();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + COINS_OF_THE_HEAP);
  EXPECT_TRUE(store.receipts.empty());
}

TEST(Billing, LetsThePlayerGoWhenTheStoreAnswersWithAnOrderThatWasGranted) {
  PlayedGame game(WithPhonesStore());
  auto& store = game.gateway.Get<StoreService>();
  const std::int64_t before = game.Has(EnumStock::MONEY);
  // The first order is granted, but the store does not learn of its consumption and keeps the
  // receipt.
  store.hears_of_consumption = false;
  TapTheFirstHeap(game);
  game.ComeHome();

  store.hears_of_consumption = true;
  store.outcome = Outcome::PaidUnheard;
  TapTheFirstHeap(game);
  // Removes the receipt of the second tap. The delivery then answers the waiting purchase with the
  // first order, which must end the wait and be consumed without a second grant.
  store.receipts.pop_back();  // nothing new is sold while the first order stands
  store.DeliverReceipts();
  game.Step(1);
  EXPECT_FALSE(game.root().billing->IsBusy());
  EXPECT_TRUE(store.receipts.empty());

  store.outcome = Outcome::Paid;
  TapTheFirstHeap(game);
  // Three taps, but two payments: the first and the last.
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + 2 * COINS_OF_THE_HEAP);
}

TEST(Billing, LetsThePlayerGoWhenTheStoreNeverAnswers) {
  PlayedGame game(WithPhonesStore());
  auto& store = game.gateway.Get<StoreService>();
  const std::int64_t before = game.Has(EnumStock::MONEY);
  store.outcome = Outcome::PaidUnheard;
  TapTheFirstHeap(game);
  // Lets the longest wait pass, after which billing must be free again. The receipt that arrives
  // later is still granted.
  game.Step(Billing::LONGEST_WAIT);
  game.ComeHome();
  EXPECT_FALSE(game.root().billing->IsBusy());
  store.DeliverReceipts();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + COINS_OF_THE_HEAP);
}

// No store is installed here, so orders are simulated. Starting again at 1 after the restart would
// give two payments the same order id.
TEST(Billing, NumbersSimulatedOrdersOnAfterARestart) {
  PlayedGame game({.level = 6, .knows_everything = true});
  TapTheFirstHeap(game);
  game.Kill();
  TapTheFirstHeap(game);
  const auto& rows = game.root().billing_history->GetHistory();
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[1].order_id, "2");
}

// Rows one to three went through, the fourth is pending and the fifth was declined. The sums use
// the first three, 10 + 1 + 4 = 15, while the payer's category also looks at the others.
TEST(PaymentsHistory, CountsWhatWentThroughAndSortsThePayerByAll) {
  DataGame state;
  for (const auto& [price, stamp] : {std::pair{10u, 100u}, {1, 200}, {4, 300}, {20, 400}, {35, 500}}) {
    DataClientPayment& row = state.client_payments.emplace_back();
    row.id = stamp / 100, row.price = price, row.stamp = stamp;
  }
  state.client_payments[3].status = EnumClientPaymentStatus::PENDING;
  state.client_payments[4].result = Result::ERR_DECLINED;
  PaymentsHistory history;
  EXPECT_EQ(RFMBasedOnSpending().GetCategoryForHistory(history), EnumPlayerRFMCategory::StarterPack);
  history.Load(state);
  history.GetTimeStamp = [] { return 450u; };

  EXPECT_EQ(history.GetGrossPaymentsSum(), 15u);
  EXPECT_EQ(history.GetLatestPaymentsSum(100, 300), 1u);
  // The start of the interval is left out, so 1 and 4 remain, and their median 2.5 is cut to 2.
  EXPECT_EQ(history.GetMedianPaymentsInInterval(100, 600), 2u);
  EXPECT_EQ(history.GetLastPaymentAboveOrEqualThis(5), 10u);
  // The clock says 450 and the last row 500; the negative difference is held at zero.
  EXPECT_EQ(history.GetTimeSinceLastPayment(), 0u) << "the calendar was set back";
  // The mean of the last three rows, whatever their status: (4 + 20 + 35) / 3.
  EXPECT_EQ(RFMBasedOnSpending().GetCategoryForHistory(history), EnumPlayerRFMCategory::Whale) << "19.67";
}

TEST(OffersStore, ChoosesTheTableByCurrencyAndCountry) {
  ConfBillingMapping mapping;
  for (const auto& [currency, country] :
       {std::pair{"EUR", "DE"}, {"EUR", ""}, {"CHF", "CH"}, {"USD", "US"}, {"USD", "EC"}}) {
    ConfBillingForGeo& entry = mapping.mapping.emplace_back();
    entry.currency_code = currency, entry.country = country;
  }
  EXPECT_EQ(OfferStoreGeoMapped::FindEntry(mapping, "EUR", "DE"), &mapping.mapping[0]);
  EXPECT_EQ(OfferStoreGeoMapped::FindEntry(mapping, "EUR", "FR"), &mapping.mapping[1]);
  // CHF has a single entry, which serves any country. USD has two, neither for FR nor without a
  // country, so nothing is found.
  EXPECT_EQ(OfferStoreGeoMapped::FindEntry(mapping, "CHF", "FR"), &mapping.mapping[2]);
  EXPECT_EQ(OfferStoreGeoMapped::FindEntry(mapping, "USD", "FR"), nullptr);
}

}  // namespace
}  // namespace game
