// The chain of personal offers: which comes next, when, and with which packs.
#include <gmock/gmock.h>

#include "records/analytics/ab_tests.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "script/runtime/conditions.h"
#include "shop/billing/billing.h"
#include "shop/offers/personal/special_offer_for_you.h"
#include "shop/offers/personal/special_offers_sub_manager_for_you.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"

namespace game {
namespace {

// Drives the personal offers of one played game by moving its calendar and buying packs. The days
// given to After add up, as each call goes on from where the last one stopped.
struct PersonalOffers : testing::Test {
  static SpecialOffersSubManagerForYou& personal() {
    return *G::self->special_offers->GetSubManager<SpecialOffersSubManagerForYou>();
  }
  // After returns what runs after so many days.
  std::string After(std::int64_t days) {
    game.MoveCalendar(days * game.DAY);
    game.Step(0.1f);
    // Replaced on each call rather than once at the start, so that it also holds after a Restart
    // or Kill in between.
    G::self->conf->Get<ConfSpecialOffersPlan>("@marketing/offer/plan").plans_for_you_start_condition = ConfVEXA();
    personal().Check(true);
    const auto active = personal().GetActiveOffers();
    const std::string name = active.empty() ? "none" : active.front()->conf->strid;
    // Keeps what follows the last slash, so "@marketing/offer/personal/check_up" becomes
    // "check_up". For "none" rfind gives npos, which wraps to 0 when 1 is added, and the whole
    // word stays.
    return name.substr(name.rfind('/') + 1);
  }
  void Buy(const std::string& pack) {
    G::self->billing->Purchase(*StagedOffers::Pack(pack));
    game.Step(1);
    game.ComeHome();
  }
  // Throws through at(0) when no offer is active, which fails the test instead of reading past the
  // end.
  std::vector<std::uint32_t> Prices() {
    std::vector<std::uint32_t> prices;
    for (const OfferPtr& pack : personal().GetActiveOffers().at(0)->GetPackOffers()) prices.push_back(pack->usd_price);
    return prices;
  }

  PlayedGame game{{.level = 5, .knows_everything = true, .has_offers = true}};
};

// Counted from the start, check_up comes on day 6, has run out on day 7, and decreasing_bonus
// follows on day 14. The purchase starts a new count: nothing after four days, gifts_for_pay after
// six.
TEST_F(PersonalOffers, FollowWhatThePlayerPays) {
  game.ComeHome();
  EXPECT_EQ(After(0), "none");
  EXPECT_EQ(After(4), "none");
  game.Restart();
  EXPECT_EQ(After(2), "check_up");
  EXPECT_THAT(G::self->special_offers->GetOffers(), testing::Contains(personal().GetActiveOffer()))
      << "no notification would say that it ends";
  // Kept to show that the offer is restored after the kill with its old start, not started afresh
  // with its full time.
  const std::uint32_t began = personal().GetActiveOffers().at(0)->start_stamp;
  game.Kill(game.HOUR);
  EXPECT_EQ(After(0), "check_up");
  EXPECT_EQ(personal().GetActiveOffers().at(0)->start_stamp, began);
  EXPECT_EQ(After(1), "none") << "it has run out";
  EXPECT_EQ(After(6), "none");
  EXPECT_EQ(After(1), "decreasing_bonus") << "a week after the last one's end";
  Buy("melting_2");
  EXPECT_EQ(After(0), "none");
  EXPECT_EQ(After(4), "none");
  EXPECT_EQ(After(2), "gifts_for_pay") << "the first one for those who pay as much";
}

// The player pays once and then ignores two runs of super_whale, each followed by a week's pause;
// after the second the chain turns to gifts_for_pay. The prices are compared across a kill because
// the packs must stay those chosen at the start.
TEST_F(PersonalOffers, NameTheirPacksOnceAndGiveUpOnWhoTakesNone) {
  game.ComeHome();
  Buy("sofa_3");
  EXPECT_EQ(After(0), "super_whale") << "who has paid doesn't wait for the first one";
  const auto first = Prices();
  ASSERT_EQ(first.size(), 2u);
  EXPECT_GE(first[0], 20u);
  game.Kill();
  EXPECT_EQ(After(0), "super_whale");
  EXPECT_EQ(Prices(), first);
  EXPECT_EQ(After(2), "none");
  EXPECT_EQ(After(7), "super_whale");
  EXPECT_EQ(After(2), "none");
  EXPECT_EQ(After(7), "gifts_for_pay");
}

TEST_F(PersonalOffers, GoOnWhereThePlanHasNoneForWhoPaysMore) {
  game.ComeHome();
  After(0);
  EXPECT_EQ(After(6), "check_up");
  // Taken out before the purchase, so that the payment moves the player to a category for which
  // the plan has no group.
  std::erase_if(G::self->conf->Get<ConfSpecialOfferPlanForYou>("@marketing/offer/personal/plan").offers,
                [](const auto& group) { return group.rfm == EnumPlayerRFMCategory::SuperWhale; });
  Buy("sofa_3");
  EXPECT_EQ(After(2), "none");
  EXPECT_EQ(After(14), "decreasing_bonus");
}

TEST_F(PersonalOffers, LeaveTheOthersAloneWhenTheirPlanBreaksOff) {
  // Set before Restart, which loads the configs with it. The unknown ids go to the front of their
  // lists, so they are met before the valid ones.
  game.update = [](Configs& configs) {
    configs.Get<ConfSpecialOfferPlanForYou>("@marketing/offer/personal/plan").offers[0].offers[0].offer = 12347;
    configs.Foreach<ConfSpecialOffersPlan>([](ConfSpecialOffersPlan& plan) {  // that are gone, too
      plan.enabled_offers.insert(plan.enabled_offers.begin(), 12345);
      plan.plans_for_you.insert(plan.plans_for_you.begin(), 12346);
    });
  };
  game.Restart();
  game.ComeHome();
  SpecialOffer& offer = StagedOffers::Run("sofa", 5);
  // Longer than the five seconds that the offer was given, so it has to be over if the manager
  // still runs.
  game.Step(8);
  EXPECT_FALSE(offer.IsRunning()) << "they still end in time";
}

TEST_F(PersonalOffers, RestWithoutAPlanAndKeepTheirPause) {
  game.ComeHome();
  EXPECT_EQ(After(0), "none") << "the first one is on its way";
  game.update = [](Configs& configs) {
    configs.Foreach<ConfSpecialOffersPlan>([](ConfSpecialOffersPlan& plan) { plan.plans_for_you.clear(); });
  };
  game.Restart();
  EXPECT_EQ(After(0), "none");
  game.update = nullptr;
  game.Restart();
  EXPECT_EQ(After(1), "none");
  // Six days in all since the start, as in the run with a plan throughout: the time without a plan
  // counted towards the pause.
  EXPECT_EQ(After(5), "check_up");
}

TEST_F(PersonalOffers, LeaveSomeAloneWhoHaveJustPaid) {
  auto& test = G::self->conf->Get<ConfABTest>("@marketing/offer/ab_tests/pause_after_free_purchase");
  test.groups_count = 2;
  test.force_group_index = 1;
  game.ComeHome();
  Buy("sofa_3");
  EXPECT_EQ(After(2), "none");
  Buy("sofa_3");
  // Four days after the first purchase but two after the second. The next check, four days after
  // the second, finds the offer, so the pause is counted from the latest purchase.
  EXPECT_EQ(After(2), "none") << "the pause has begun anew";
  EXPECT_EQ(After(2), "super_whale");
}

// With all offers of the chain skipped, the search could add to its history at each check. Twenty
// checks in a row must leave at most four saved entries, two more than the chain has, and the
// chain must go on once the condition is lifted.
TEST_F(PersonalOffers, AreAskedForOnceInAWhileWhenAllAreToBeSkipped) {
  const std::vector<const char*> chain{"@marketing/offer/personal/check_up", "@marketing/offer/decreasing_bonus"};
  const auto skip = [&](const ConfVEXA& condition) {
    for (const char* offer : chain) G::self->conf->Get<ConfSpecialOffer>(offer).skip_condition = condition;
  };
  game.ComeHome();
  G::self->conf->Get<ConfSpecialOfferPlanForYou>("@marketing/offer/personal/plan").infinity_history = true;
  skip(vexa::Reference("minievents", "no_calendar_hangs"));
  After(0);
  EXPECT_EQ(After(6), "none");
  for (int second = 0; second < 20; ++second) personal().Check(true);
  DataGame state;
  personal().Save(state);
  EXPECT_LE(state.special_offer_for_you.size(), chain.size() + 2);
  skip({});
  EXPECT_EQ(After(14), "decreasing_bonus");
}

TEST_F(PersonalOffers, AreNotOverWhenTheirBonusDrops) {
  game.ComeHome();
  // The time left in seconds, 5 * 3600. One of the six hours is gone, which is just when the first
  // bonus ends.
  constexpr std::uint32_t FIVE_HOURS = 18'000;  // of six; the first bonus lasts for one
  EXPECT_GT(StagedOffers::Run("decreasing_bonus", FIVE_HOURS).GetOfferTimeLeft(), 0u);
}

TEST_F(PersonalOffers, EndWithTheLastOfTheirPacks) {
  struct Case {
    const char* offer;
    std::vector<const char*> packs;
    std::int64_t coins;  // for the last one
  };
  game.ComeHome();
  // Packs are bought in the order given; the gifts start with the second to show that the order is
  // free. Zero coins means that the amount isn't checked.
  for (const Case& it : {Case{"personal/check_up", {"check_up"}, 5000},
                         {"personal/golden_tree", {"golden_tree"}, 3500},  // with the first day's
                         {"personal/gifts_for_pay", {"gifts_2", "gifts_1", "gifts_3"}, 9500},
                         {"personal/super_whale", {"whale_2"}, 0},
                         {"decreasing_bonus", {"melting_1"}, 3750}}) {
    StagedOffers::EndAll();
    SpecialOffer& offer = StagedOffers::Run(it.offer, 21600);
    for (const char* pack : it.packs) {
      // Asked before each purchase, so an offer that ends ahead of its last pack fails here.
      EXPECT_TRUE(offer.IsRunning()) << it.offer << pack;
      const std::int64_t before = game.Has(EnumStock::MONEY);
      Buy(pack);
      // This compares pointers, not text, which works because pack is a copy of an element of the
      // same vector.
      if (it.coins != 0 && pack == it.packs.back()) {
        EXPECT_EQ(game.Has(EnumStock::MONEY), before + it.coins) << it.offer;
      }
    }
    EXPECT_EQ(offer.state, EnumSpecialOfferState::FinishedPurchased) << it.offer;
  }
}

}  // namespace
}  // namespace game
