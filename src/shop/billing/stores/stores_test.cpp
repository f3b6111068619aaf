/*
 * Runs the payment classes against two StoreService fakes, one for the store and one for the
 * market, and checks what the game gets to hear. Start collects init results in answers and
 * purchases in reported, while game.Step lets time pass for the timers and retries. With
 * holds_products_back set, a fake keeps its product answers until AnswerProducts is called, which
 * makes batches, repeats and lost answers testable. The last test covers the choice of a payment
 * API from a config instead.
 */
#include <gtest/gtest.h>

#include "analytics/stats_util.h"
#include "services/publisher/pkit_bridge.h"
#include "shop/billing/stores/api_selector.h"
#include "shop/billing/stores/pkit_payment_api_fusion.h"
#include "shop/billing/stores/sku_transformers.h"
#include "shop/billing/user_dossier.h"
#include "testing/game/played_game.h"
#include "testing/gateway/store_service.h"

namespace game {
namespace {

// The root is there for its logger and the publisher's services.
struct Stores : testing::Test {
  // The purchase listener is set first, because a store may report old receipts during Init.
  void Start(PaymentAPI& api) {
    api.OnPurchased = [this](PurchaseRequest& request) { reported.push_back(request); };
    api.Init([this](EnumBillingInitResult result) { answers.push_back(result); });
  }

  // Comes before pkit, whose initializer reads G::self, and is destroyed after the stores.
  PlayedGame game;
  const PKITBridge& pkit = *G::self->pkit;
  StoreService store, market;
  std::vector<EnumBillingInitResult> answers;
  std::vector<PurchaseRequest> reported;
};

TEST_F(Stores, AskForProductsInBatchesAndAnswerOnce) {
  std::vector<std::string> skus;
  // 250 SKUs make three requests of 100, 100 and 50.
  for (int i = 0; i < 250; ++i) skus.push_back("games.oakhollow.brellwick.coins_" + std::to_string(i));
  PKITPaymentAPI api(pkit, store, skus);
  api.SetSKUTransformation(std::make_shared<FixCoins2OnGooglePlay>());
  store.holds_products_back = true;
  // The promotion is there from the start, so the check below shows that it stays hidden until the
  // last batch has arrived.
  store.promotion = skus[7];
  Start(api);
  store.AnswerProducts();
  store.AnswerProducts();
  EXPECT_TRUE(answers.empty());
  EXPECT_FALSE(api.PromotedPaymentPendingExists());

  store.AnswerProducts();
  store.AnswerProducts();  // the last one comes twice
  EXPECT_EQ(answers, std::vector{EnumBillingInitResult::OK});
  ASSERT_EQ(store.product_requests.size(), 3u);
  // The SKUs are taken from the back, so the first request begins with coins_249.
  EXPECT_EQ(store.product_requests[0].front(), skus.back());
  EXPECT_EQ(store.product_requests[2].size(), 50u);
  // The store lists coins_2 under another name; the price is found only if the lookup transforms
  // the SKU too.
  EXPECT_EQ(api.GetLocalizedPrice(skus[2]), "4,99 €");
  EXPECT_EQ(api.GetLocalizedPrice("unknown"), "N/A");

  api.Purchase(skus[2], "payload");
  EXPECT_EQ(store.receipts.at(0).product_identifier, "games.oakhollow.brellwick.coins_new_2");
  EXPECT_EQ(reported.at(0).sku, skus[2]);
  EXPECT_EQ(reported.at(0).payload, "payload");
  api.Consume(reported.at(0), [](const PurchaseRequest&, ConsumptionResult) {});
  // The receipt goes away only if Consume turns the game's SKU back into the store's.
  EXPECT_TRUE(store.receipts.empty());
}

TEST_F(Stores, OpenLaterWhenTheyWereAwayAtTheStart) {
  PKITPaymentAPI plain(pkit, store, {"pack"});
  PKITPaymentAPIFusion fusion(pkit, store, market, {"pack"}, [](const std::string&) { return true; });
  for (PaymentAPI* api : std::initializer_list<PaymentAPI*>{&plain, &fusion}) {
    store.is_available = false;
    Start(*api);
    // The bank refuses at 0, 30 and 60 seconds, yet the caller hears of it once. The next try
    // falls at 90, within the following step of 30.
    game.Step(70);
    EXPECT_EQ(std::exchange(answers, {}), std::vector{EnumBillingInitResult::ERR_DISABLED});
    store.is_available = true;
    game.Step(30);
    EXPECT_EQ(std::exchange(answers, {}), std::vector{EnumBillingInitResult::OK});
    EXPECT_EQ(api->GetLocalizedPrice("pack"), "4,99 €");
  }
}

TEST_F(Stores, KnowTheCurrencyThoughTheLastProductsAreGone) {
  // One SKU more than fits into a request, so there are two answers: the first names the currency,
  // the second is empty.
  PKITPaymentAPI api(pkit, store, std::vector<std::string>(PKITPaymentAPI::PRODUCTS_IN_A_REQUEST + 1, "pack"));
  store.holds_products_back = true;
  Start(api);
  store.AnswerProducts();
  store.delegate->OnReceiveProductsResponse({});
  EXPECT_EQ(api.currency(), "EUR");
}

TEST_F(Stores, OpenThoughAnAnswerWasLost) {
  PKITPaymentAPI plain(pkit, store, {"pack"});
  PKITPaymentAPIFusion fusion(pkit, store, market, {"pack"}, [](const std::string&) { return true; });
  store.holds_products_back = true;
  Start(plain);
  // The products are requested at 0 and 60 seconds, and each silence is taken for a failure 30
  // seconds later. The round at 120 gets its answer within the second step.
  game.Step(70);
  store.holds_products_back = false;
  game.Step(70);
  // The first answer is a failure, so the last one counts. An empty list must not reach back();
  // the value used instead makes the check fail.
  EXPECT_EQ(answers.empty() ? EnumBillingInitResult::ERR_DISABLED : answers.back(), EnumBillingInitResult::OK);

  answers.clear();
  market.holds_products_back = true;
  Start(fusion);
  game.Step(70);
  // The store is open at once, but the caller waits until the market's silence ends at 30 seconds.
  // The market's second failure would come only at 90 and is not passed on anyway.
  EXPECT_EQ(answers, std::vector{EnumBillingInitResult::OK});
}

TEST_F(Stores, TurnEachRefusalIntoItsResult) {
  using enum EnumBillingPaymentResult;
  game.ExpectError("OnReceiveFailedPurchase");
  PKITPaymentAPI api(pkit, store, {"pack"});
  Start(api);
  store.outcome = StoreService::Outcome::Refused;
  for (const auto& [code, result] : {std::pair{1, ERR_SYSTEM},
                                     {2, ERR_NOT_READY},
                                     {3, ERR_ITEM_UNAVAILABLE},
                                     {4, ERR_INET},
                                     {6, ERR_INET},
                                     {7, ERR_UNKNOWN}}) {
    store.refusal.code = code;
    api.Purchase("pack", "");
    EXPECT_EQ(reported.back().result, result) << code;
  }
  // The same code 7 gave ERR_UNKNOWN in the loop; here the "com.google" in the error changes how
  // it is read.
  store.refusal = {"com.google", 7, "owned"};
  api.Purchase("pack", "");
  EXPECT_EQ(reported.back().result, ERR_SYSTEM);
  EXPECT_EQ(reported.back().runtime_info->error_message, "[com.google] Code 7 (ItemAlreadyOwned): 'owned'");
}

TEST_F(Stores, UseTheMarketOnlyWhenItIsThereAndWanted) {
  struct Case {
    bool has_store, has_market;
    const char* currency;
    int market_orders;
  };
  for (const Case& it :
       {Case{true, true, "RUB", 1}, {true, true, "EUR", 0}, {true, false, "RUB", 0}, {false, true, "RUB", 0}}) {
    // The fakes outlive each case, so their delegates and order counts have to be reset.
    store = market = {};
    store.is_available = it.has_store, market.is_available = it.has_market, store.currency = it.currency;
    PKITPaymentAPIFusion api(pkit, store, market, {"pack"},
                             [](const std::string& currency) { return currency == "RUB"; });
    Start(api);
    EXPECT_EQ(answers.back(), it.has_store ? EnumBillingInitResult::OK : EnumBillingInitResult::ERR_DISABLED);
    // The market gets its delegate as soon as the store is open, even if it then proves
    // unavailable. Without the store it is never connected.
    EXPECT_EQ(market.delegate != nullptr, it.has_store);
    api.Purchase("pack", "");
    EXPECT_EQ(market.orders, it.market_orders);
  }
}

TEST_F(Stores, HearOfTheConsumptionOfWhatTheyHaveSoldThemselves) {
  // This receipt is reported while the store starts, before the market can sell anything.
  store.receipts = {{"pack", "from before the market opened"}};
  PKITPaymentAPIFusion api(pkit, store, market, {"pack"}, [](const std::string&) { return true; });
  Start(api);
  api.Purchase("pack", "");
  ASSERT_EQ(reported.size(), 2u);
  // The delegate now always picks the market, so the old receipt is cleared only if Consume goes
  // by the seller and not by PickAPI.
  for (const PurchaseRequest& request : reported)
    api.Consume(request, [](const PurchaseRequest&, ConsumptionResult) {});
  EXPECT_TRUE(store.receipts.empty());
  EXPECT_TRUE(market.receipts.empty());
}

TEST_F(Stores, AreSelectedByTheFirstOptionThatFits) {
  struct Country final : UserGeo {
    std::string GetUserCountry() const override { return code; }
    std::string code;
  } geo;
  ConfBillingAPISelector conf;
  conf.platforms.resize(2);
  conf.platforms[0].api = EnumBillingAPI::PKITWeb, conf.platforms[0].only_for_qa = true;
  conf.platforms[1].api = EnumBillingAPI::PKITFusion, conf.platforms[1].only_for_countries = {"RU"};
  const BillingAPISelectorConfigBased selector(conf, {}, geo);
  // Neither option fits: the first is for QA only and the second for another country, so the
  // default is chosen.
  EXPECT_EQ(selector.GetAPIToUse().api, EnumBillingAPI::PKIT);
  // The selector was built before this change, so the country must be read at each call, and "ru"
  // has to match "RU".
  geo.code = "ru";
  EXPECT_EQ(selector.GetAPIToUse().api, EnumBillingAPI::PKITFusion);
}

}  // namespace
}  // namespace game
