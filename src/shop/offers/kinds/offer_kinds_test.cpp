// Goods and prices of each kind of offer.
#include <gmock/gmock.h>

#include <utility>

#include "minievents/advent/mesa_advent.h"
#include "minievents/mesa_manager.h"
#include "progression/inventory/limits.h"
#include "records/battlepass/battle_pass.h"
#include "records/offers/base.h"
#include "save/configs.h"
#include "shop/billing/billing.h"
#include "shop/offers/core/offer_scheduler_periods.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "shop/offers/kinds/golden_box.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "shop/offers/kinds/special_offer_advent_buy_currency.h"
#include "shop/offers/kinds/special_offer_dress_sale.h"
#include "shop/offers/kinds/step_chain.h"
#include "shop/offers/personal/multi_pack_offers.h"
#include "shop/offers/personal/special_offer_for_you_decreasing_bonus.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/game/test_season.h"

namespace game {
namespace {

using enum EnumSpecialOfferState;

// Each test gets a new fixture and so a game of its own, already at home, which lets it change
// records and stocks without undoing it for the next one.
struct OfferKinds : testing::Test {
  OfferKinds() { game.ComeHome(); }

  // The cast is to a reference, so an offer of another kind than the test expects throws
  // std::bad_cast instead of giving a null to be used later.
  template <class Kind>
  static Kind& Run(const std::string& name) {
    return dynamic_cast<Kind&>(StagedOffers::Run(name));
  }
  // The purchase goes through billing and names no offer, so whichever running offers find the
  // pack relevant react to it. The tests with two offers on one pack rely on that.
  void Buy(const std::string& pack) {
    G::self->billing->Purchase(*StagedOffers::Pack(pack));
    game.Step(1);
    game.ComeHome();
  }
  // Gain returns how much more of the item there is after the action.
  template <class Action>
  std::int64_t Gain(EnumStock item, Action action) {
    // The amount is read before the action runs, so spending gives a negative gain, as the -900 of
    // the three-step offer shows.
    const std::int64_t before = game.Has(item);
    action();
    return game.Has(item) - before;
  }

  PlayedGame game{{.level = 30, .stock = {{EnumStock::MONEY, 5000}}, .knows_everything = true}};
};

// Walks two chains from the first step to the last, free and sold ones mixed, and loads the game
// anew in between.
TEST_F(OfferKinds, GiveTheirStepsInOrderAndEndWithTheLast) {
  struct Case {
    const char* offer;
    std::vector<const char*> steps;  // null: a free one
  };
  for (const Case& it : {Case{"treasury", {nullptr, "treasury", nullptr, nullptr, "treasury_2", nullptr}},
                         Case{"ladder", {nullptr, "ladder_2", nullptr, "ladder_4", nullptr}}}) {
    StagedOffers::Run(it.offer);
    // The chain is looked up by name at each use, because the game is killed halfway and a
    // reference taken before that might not outlive it.
    const auto chain = [&]() -> StepChain<SpecialOffer>& {
      return dynamic_cast<StepChain<SpecialOffer>&>(StagedOffers::Find(it.offer));
    };
    for (std::size_t step = 0; step < it.steps.size(); ++step) {
      ASSERT_TRUE(chain().IsRunning()) << it.offer << step;
      // The limit counts the steps already taken, so before step 3 is taken it is 3.
      EXPECT_EQ(chain().GetLimitValue(), step) << it.offer;
      // At a sold step the claim has to return false and leave the chain where it is. The purchase
      // below then takes the step.
      EXPECT_EQ(chain().ClaimReward(), !it.steps[step]) << it.offer << step;
      if (it.steps[step]) Buy(it.steps[step]);
      // By now one free and one sold step are taken, so the next round, which expects the limit to
      // be 2, proves that both were saved.
      if (step == 1) game.Kill();
    }
    EXPECT_EQ(chain().state, FinishedPurchased) << it.offer;
  }
}

// Spoils the loaded records in place, one reason at a time, and mends them in between where the
// same offer is checked again, so that each refusal has a single cause.
TEST_F(OfferKinds, AreNotShownWhenTheirStepsCantBeTaken) {
  auto& chain = Run<SpecialOfferTreasury>("treasury");
  auto& steps = G::self->conf->Get<ConfSpecialOfferTreasury>(chain.conf->id).rewards;
  const auto all = steps;
  EXPECT_TRUE(chain.IsInteractive());
  // Step 4 is the sold "treasury_2". Though the first step is free and could be taken now, a pack
  // missing further on hides the whole chain.
  steps[4].pack_ref.front().index = 77;
  EXPECT_FALSE(chain.IsInteractive()) << "the player's table lacks a pack";
  steps = all;
  EXPECT_TRUE(chain.ClaimReward());
  // The first step is claimed already, so a list cut down to one step has none left to take.
  steps.resize(1);
  EXPECT_FALSE(chain.IsInteractive()) << "an update has left nothing more";

  auto& three = Run<SpecialOfferForYouThreeSteps>("personal/three_steps");
  auto& three_conf = G::self->conf->Get<ConfSpecialOfferForYouThreeSteps>(three.conf->id);
  // The list keeps one entry, but a default ItemAmount, so a check for an empty list alone
  // wouldn't notice that the reward is gone.
  const auto gifts = std::exchange(three_conf.final_rewards, {ItemAmount()});
  EXPECT_FALSE(three.IsInteractive()) << "an update has removed its last reward";
  three_conf.final_rewards = gifts;
  EXPECT_TRUE(three.IsInteractive());
  three_conf.packs_ref.back().index = 77;
  EXPECT_FALSE(three.IsInteractive()) << "its last reward is out of reach";
  auto& dress = Run<SpecialOfferDressSale>("dress_sale");
  G::self->conf->Get<ConfSpecialOfferDressSale>(dress.conf->id).pack_ref.front().index = 77;
  EXPECT_FALSE(dress.IsInteractive());
  auto& bonus = Run<SpecialOfferForYouDecreasingBonus>("decreasing_bonus");
  for (auto& pack : G::self->conf->Get<ConfSpecialOfferForYouDecreasingBonus>(bonus.conf->id).grade2refs[0].pack_refs)
    pack.pack_ref.index = 77;
  EXPECT_FALSE(bonus.IsInteractive());
  auto& medals = Run<SpecialOffer>("double_medals_announce");
  EXPECT_FALSE(medals.IsInteractive()) << "its season is over";
  const std::uint32_t season_left = RunSeason().SecondsLeft();
  EXPECT_TRUE(medals.IsInteractive());
  // Moving the start by the seconds the season has left puts the announced time past the season's
  // end. It is moved back afterwards, so that the last check fails for the missing ticket alone.
  medals.start_stamp += season_left;
  EXPECT_FALSE(medals.IsInteractive()) << "its season ends before the medals count double";
  medals.start_stamp -= season_left;
  G::self->conf->Foreach<ProtoBattlePass>([](ProtoBattlePass& season) { season.offer_golden_ticket = 0; });
  EXPECT_FALSE(medals.IsInteractive()) << "its window would close at once";

  auto& ladder = Run<SpecialOfferBlackFriday21>("ladder");
  // Entry 3 is the sold "ladder_4". Unlike the treasury, this chain drops a step whose pack is
  // missing: after steps 0, 1 and 2 it still runs, and the next claim takes the free step 4 and
  // ends it.
  G::self->conf->Get<ConfSpecialOfferBlackFriday21>(ladder.conf->id).pack_refs[3].index = 77;
  ladder.ClaimReward();
  Buy("ladder_2");
  ladder.ClaimReward();
  EXPECT_EQ(ladder.state, Running);
  ladder.ClaimReward();
  EXPECT_EQ(ladder.state, FinishedPurchased) << "its steps move up";
}

// Two chains sell the same packs. A purchase moves a chain on just when that pack is the step it
// stands at.
TEST_F(OfferKinds, GoOnTogetherWhenTwoSellTheSameStep) {
  auto& one = Run<SpecialOfferTreasury>("treasury");
  auto& other = Run<SpecialOfferForYouTreasury>("personal/treasury");
  one.ClaimReward();
  Buy("treasury");
  EXPECT_EQ(one.GetLimitValue(), 2u);
  EXPECT_EQ(other.GetLimitValue(), 0u) << "its present is still to be taken";
  // These claims take the free steps 2 and 3, so the first chain stands at 4. The loop then brings
  // the other there too, claiming where it can and buying where it can't. Buying "treasury" again
  // doesn't move the first chain, which now waits for "treasury_2".
  one.ClaimReward();
  one.ClaimReward();
  while (other.GetLimitValue() < 4) other.ClaimReward() ? void() : Buy("treasury");
  // Both stand at step 4 now, so one purchase takes both to 5.
  Buy("treasury_2");
  EXPECT_EQ(one.GetLimitValue(), 5u);
  EXPECT_EQ(other.GetLimitValue(), 5u);
}

TEST_F(OfferKinds, SellTheCoinsThatLevelsHavePutIntoABox) {
  auto& box = Run<SpecialOfferGoldenBox>("golden_box");
  EXPECT_FALSE(box.IsInteractive());
  game.OpenLevel();
  game.WinOnBoard();
  EXPECT_TRUE(box.IsInteractive()) << "the player may leave the game now";
  game.ComeHome();
  EXPECT_GT(box.total_points(), 0);
  EXPECT_FALSE(box.GetBillingOffer()) << "too little yet";
  // The stock is set directly, which saves winning level after level until the box holds enough to
  // be sold.
  game.inventory().SetTotalAmount(box.conf->points_stock, 2500);
  ASSERT_TRUE(box.GetBillingOffer());
  // This second box sells the same pack but holds just 40, so the purchase below must leave it
  // running.
  const auto& other = Run<SpecialOfferForYouGoldenBox>("personal/golden_box");
  game.inventory().SetTotalAmount(other.conf->points_stock, 40);
  EXPECT_EQ(Gain(EnumStock::MONEY, [&] { Buy("golden_box"); }), 2500);
  EXPECT_EQ(box.state, FinishedPurchased);
  EXPECT_EQ(other.state, Running) << "it has the same pack, and too little in it yet";
}

// One purchase has to pay out what the box holds and also what the bonus offer adds for the same
// pack.
TEST_F(OfferKinds, GiveTheGoodsOfBothWhenTwoSellOnePack) {
  auto& box = Run<SpecialOfferGoldenBox>("golden_box");
  game.inventory().SetTotalAmount(box.conf->points_stock, 2500);
  auto& bonus = Run<SpecialOfferForYouDecreasingBonus>("decreasing_bonus");
  // The first pack of each grade is pointed at the box's pack, so the test doesn't depend on the
  // grade of its player.
  for (auto& of_grade : G::self->conf->Get<ConfSpecialOfferForYouDecreasingBonus>(bonus.conf->id).grade2refs)
    of_grade.pack_refs.front().pack_ref = box.sale_conf().pack_ref;
  const std::int64_t more = bonus.GetPackOffers().front()->GetHardCurrencyAmount();
  EXPECT_GT(more, 0);
  EXPECT_EQ(Gain(EnumStock::MONEY, [&] { Buy("golden_box"); }), 2500 + more);
}

// Checks three offers that add to a reward: to stars, to event items and to bought coins.
TEST_F(OfferKinds, AddToWhatIsWon) {
  auto& starfall = Run<SpecialOfferStarfall>("starfall");
  EXPECT_EQ(Gain(EnumStock::M3_STAR, [&] { game.WinLevel(); }), 2);
  EXPECT_EQ(starfall.available_stars(), 18u);
  // Of the 18 stars left 17 are used up here, which leaves one. A single star gets no bonus, and
  // using it ends the offer.
  starfall.AddStars(17);
  EXPECT_EQ(starfall.GetBonusStarsCount(1), 0) << "the last one isn't doubled";
  starfall.AddStars(1);
  EXPECT_EQ(starfall.state, FinishedIgnored);

  const auto& bonus = Run<SpecialOfferGvntXMultiply>("gvnt/easter21/double");
  // The bonus is half the amount, with halves rounded to the even number: 1 gives 0.5 and so 0, 3
  // gives 1.5 and so 2, 5 gives 2.5 and so 2 again.
  for (const auto& [base, more] : {std::pair{1, 0}, {3, 2}, {5, 2}, {10, 5}})
    EXPECT_EQ(bonus.GetBonusAmount(base), more) << base;

  Run<SpecialOffer>("protracted_fail");
  const std::int64_t coins = StagedOffers::Pack("coins_1")->GetHardCurrencyAmount();
  // The offer adds 50 percent to the pack's own coins, so 1000 would become 1500.
  EXPECT_EQ(Gain(EnumStock::MONEY, [&] { Buy("coins_1"); }), coins * 3 / 2);
}

TEST_F(OfferKinds, SayTheirLastWordAsOftenAsTheirCountersAllow) {
  auto& last_chance = Run<SpecialOfferProtractedFail>("protracted_fail");
  // With this limit switched off the first call shows the window, and the second is still refused.
  G::self->conf->Get<ConfSpecialOfferProtractedFail>(last_chance.conf->id).glob_limit = EnumLimit::none;
  EXPECT_TRUE(last_chance.ShowConfirmationWindow());
  EXPECT_FALSE(last_chance.ShowConfirmationWindow());
}

TEST_F(OfferKinds, SellJustWhatACalendarStillAsksFor) {
  auto& advent =
      dynamic_cast<MesaAdvent&>(*G::self->mesa_manager->FindById(std::uint32_t(EnumMesaType::Advent01Christmas23)));
  advent.Start(0);
  auto& offer = Run<SpecialOfferAdventBuyCurrency>("advent_currency");
  // The amount is asked for anew at each use, since it shrinks as the currency comes in.
  const auto missing = [&] { return advent.m3_gameplay->GetRemainingCurrencyToComplete(); };
  EXPECT_EQ(offer.GetOffer()->rewards.back().amount, missing());
  auto& packs = G::self->conf->Get<ConfSpecialOfferAdventBuyCurrency>(offer.conf->id).rewards;
  const auto all = packs;
  // Nothing is earned yet, so the amount missing falls into the last range. Without that range no
  // pack matches.
  packs.pop_back();
  EXPECT_FALSE(offer.IsInteractive()) << "no pack is for so many";
  packs = all;
  // This leaves exactly 12 to earn, which moves the offer to the range of a smaller amount and its
  // pack "advent_2".
  game.inventory().Add(advent.m3_gameplay->GetShopCurrency(), missing() - 12);
  EXPECT_EQ(offer.GetOffer()->sku, StagedOffers::Pack("advent_2")->sku);
  G::self->billing->Purchase(*offer.GetBillingOffer());
  game.Step(1);
  EXPECT_EQ(missing(), 0);
  // The bought currency brings the missing amount to 0, which would by itself end the offer as
  // unsold. It has to count as bought all the same.
  EXPECT_EQ(offer.state, FinishedPurchased);
}

TEST_F(OfferKinds, LeadInThreeStepsToOneLastReward) {
  auto& offer = Run<SpecialOfferForYouThreeSteps>("personal/three_steps");
  ItemAmount& good = G::self->conf->Get<ConfSpecialOfferForYouThreeSteps>(offer.conf->id).good1.item;
  // A condition borrowed from another offer, one that doesn't hold for this player, takes the good
  // off sale. The empty condition set below puts it back.
  good.condition = G::self->conf->Get<ConfSpecialOffer>("@marketing/offer/prolong").start_condition;
  EXPECT_FALSE(offer.BuyGood()) << "there is nothing to buy";
  good.condition = {};
  EXPECT_EQ(Gain(EnumStock::MONEY, [&] { EXPECT_TRUE(offer.BuyGood()); }), -900);
  EXPECT_FALSE(offer.BuyGood()) << "it is bought";
  // The good bought with coins was the first step, so the offer must go on after this pack and end
  // with the next.
  Buy("three_steps_1");
  EXPECT_EQ(offer.state, Running);
  Buy("three_steps_2");
  EXPECT_EQ(offer.state, FinishedPurchased);
  EXPECT_FALSE(offer.final_reward.empty());
  EXPECT_TRUE(game.windows_seen.contains("UI3StepReward"));
}

TEST_F(OfferKinds, MayBeHeldInCertainHoursOfTheWeek) {
  using enum EnumDayOfWeek;
  // Midnight UTC at the start of a Monday, so that a number of days added to it reads as a place
  // in the week: 4.75 is Friday, 18:00.
  constexpr std::uint32_t MONDAY = 1'748'822'400;
  ConfSpecialOffer conf;
  conf.duration = 3600;
  const ConfVEXA always;
  SpecialOffer offer(conf);
  const auto starts = [&](const std::vector<ConfSpecialOfferRunPeriod>& periods, double days) {
    // The days are captured by value, because the offer keeps this clock after the call has
    // returned. The later checks use it as the last call left it.
    offer.GetTimeStamp = [days] { return MONDAY + std::uint32_t(days * RunningGame::DAY); };
    return OfferSchedulerPeriods(periods, always).ShouldStartOffer(offer);
  };
  const auto period = [](EnumDayOfWeek from, EnumDayOfWeek until, EnumDayOfWeek finish) {
    std::vector<ConfSpecialOfferRunPeriod> periods(1);
    periods[0].start_from.day_of_week = from;
    periods[0].start_until.day_of_week = until;
    periods[0].finish.day_of_week = finish;
    // 43200 seconds are noon, so the periods begin and end at half days: Friday at 4.5, Saturday
    // at 5.5.
    for (auto* point : {&periods[0].start_from, &periods[0].start_until, &periods[0].finish})
      point->time_of_day = 43200;
    return periods;
  };
  // The weekend may start from 4.5 to 5.5 and ends at 6.5, so 5.75 is too late to start though it
  // isn't over. The night may start from 6.5 until 0.5 of the next week, so both 6.75 and 0.25 are
  // in it.
  const auto weekend = period(Friday, Saturday, Sunday), night = period(Sunday, Monday, Tuesday);
  for (const auto& [days, in_weekend, in_night] : {std::tuple{0.25, false, true},
                                                   {0.75, false, false},
                                                   {4.25, false, false},
                                                   {4.75, true, false},
                                                   {5.25, true, false},
                                                   {5.75, false, false},
                                                   {6.25, false, false},
                                                   {6.75, false, true}}) {
    EXPECT_EQ(starts(weekend, days), in_weekend) << days;
    EXPECT_EQ(starts(night, days), in_night) << days;
  }
  // The finish, at 5.5, comes before the last moment to start, at 6.5. At 5.75 a start would be in
  // time but its end already past.
  EXPECT_FALSE(starts(period(Friday, Sunday, Saturday), 5.75)) << "it would end at once, and begin again";
  // Day 4.6 lies within the weekend's hours to start, so this one counts as held. Day 11.75 is the
  // Friday after, where a new one begins.
  offer.finish_stamp = MONDAY + std::uint32_t(4.6 * game.DAY);
  EXPECT_FALSE(starts(weekend, 4.75)) << "it has been held this week";
  EXPECT_TRUE(starts(weekend, 11.75));

  OfferSchedulerPeriods scheduler(weekend, always);
  EXPECT_TRUE(scheduler.ShouldStartOffer(offer));
  // Day 13.75 is Sunday, 18:00, past the finish at 13.5. With no end of a period ahead, the time
  // left is the 3600 seconds of the record's duration.
  offer.GetTimeStamp = [] { return MONDAY + std::uint32_t(13.75 * RunningGame::DAY); };
  scheduler.Start(offer, nullptr);
  EXPECT_EQ(scheduler.GetOfferTimeLeft(offer), 3600u) << "that weekend is over";

  offer.state = None;
  // The clock still stands outside the weekend. Under a condition that doesn't hold, the periods
  // are left aside and the offer may start, provided that its duration isn't 0.
  const ConfVEXA& never = G::self->conf->Get<ConfSpecialOffer>("@marketing/offer/coins_from_a_box").start_condition;
  EXPECT_TRUE(OfferSchedulerPeriods(weekend, never).ShouldStartOffer(offer)) << "it doesn't go by its periods";
  conf.duration = 0;
  EXPECT_FALSE(OfferSchedulerPeriods(weekend, never).ShouldStartOffer(offer))
      << "it would end at once, and begin again";
}

}  // namespace
}  // namespace game
