/*
 * Tests daily rewards at two levels. Most cases drive a whole played game: they move its calendar,
 * restart or kill it, press the window's button and compare the purse with what the days should
 * have paid. The GoldenTree cases work on a single track with a small config, an inventory and
 * made-up times. Several game cases change the loaded config in place to see how a running
 * calendar takes it.
 */
#include "progression/daily_rewards/daily_rewards.h"

#include <gtest/gtest.h>

#include <tuple>

#include "core/coding/stream.h"
#include "engine/base/error.h"
#include "engine/motion/animator.h"
#include "progression/daily_rewards/windows/ui_daily_rewards.h"
#include "progression/daily_rewards/windows/ui_monthly_reward.h"
#include "progression/rewards/windows/ui_absence_reward.h"
#include "records/events/rewards.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "save/config_bundle.h"
#include "script/modules/builder.h"
#include "testing/game/played_game.h"
#include "testing/heard_events.h"
#include "ui/windows/active_window.h"

namespace game {
namespace {

// The coins, and six kinds of boosters counted together, so a payout can be added up without
// knowing which booster was given.
struct Purse {
  static Purse Of(const PlayedGame& game) {
    using enum EnumStock;
    Purse purse{game.Has(MONEY)};
    for (const EnumStock booster : {M3_BOOSTER_HAMMER, M3_BOOSTER_GLOVE, M3_BOOSTER_RAINBOW, M3_BOOSTER_HBBOMB,
                                    M3_BOOSTER_SLEDGEHAMMER, M3_BOOSTER_DOUBLE_ROCKET})
      purse.boosters += game.Has(booster);
    return purse;
  }
  void operator+=(Purse other) { coins += other.coins, boosters += other.boosters; }

  std::int64_t coins = 0, boosters = 0;
};

TEST(DailyRewards, FortyDaysPayEverythingOnceWhereverTheGameIsKilled) {
  const Purse week[] = {{100, 0}, {0, 1}, {150, 0}, {0, 1}, {200, 0}, {0, 1}, {300, 2}};
  const std::map<int, Purse> milestones{{3, {200, 1}}, {14, {350, 3}}, {22, {500, 3}}, {30, {1000, 6}}};
  // Two days away keep the calendar running. Four and eight days begin it anew and bring an
  // absence reward; minus three turns the clock back.
  const std::map<int, int> days_away{{9, 2}, {14, 4}, {19, -3}, {26, 8}};  // before these visits; else one
  const float seconds_into_claim[] = {0.3f, 1.7f, 2.5f, 4.5f};

  PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
  Purse expected = Purse::Of(game);
  int envelope = 0, claimed = 0;
  for (int visit = 0; visit < 33; ++visit) {
    SCOPED_TRACE(visit);
    const int away = days_away.contains(visit) ? days_away.at(visit) : 1;
    if (visit > 0) game.Restart(away * game.DAY);
    if (away < 0 || away > 3) envelope = 0;
    if (away > 3) {
      game.Await<UIAbsenceReward>();
      game.Kill();
      expected += away < 7 ? Purse{300, 1} : Purse{700, 3};
    }
    if (away > 0) {
      game.Await<UIDailyRewards>();
      game.Press("green_btn");
      game.Step(seconds_into_claim[visit % 4]);
      game.root().SaveStateLocal();
      game.Kill();
      // The week repeats after seven envelopes. On the third visit this adds 150 coins, and the
      // milestone of day 3 adds 200 and a booster.
      expected += week[envelope++ % 7];
      if (milestones.contains(++claimed)) expected += milestones.at(claimed);
    }
    game.ComeHome();
    ASSERT_EQ(Purse::Of(game).coins, expected.coins);
    ASSERT_EQ(Purse::Of(game).boosters, expected.boosters);
  }
  // Of the 33 visits 32 claim a day, the one with the clock set back being the exception. The
  // thirtieth claim ends the month, so 2 days count towards the next.
  EXPECT_EQ(game.root().daily_rewards->Get<MonthlyRewards>().GetDaysCount(), claimed - 30);
}

TEST(AbsenceReward, WaitsForAPlayerWhoLeavesBeforeItComes) {
  PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
  game.ComeHome();
  game.Quit();
  game.MoveCalendar(8 * game.DAY);
  game.Launch();
  ASSERT_TRUE(game.ReachTitleScreen());
  // The game is left at the title screen, so the reward for the eight days has not been shown yet;
  // the short restarts must not lose it.
  game.Restart(game.MINUTE);
  game.Restart(game.MINUTE);  // from the house, which has just been entered
  game.Await<UIAbsenceReward>();
  game.ComeHome();
  game.Restart(game.MINUTE);
  EXPECT_FALSE(game.StepUntil([] { return UI::Exists<UIAbsenceReward>(); }, 10));
}

TEST(DailyRewards, ComeWithTheSeventhLevelAndAreReported) {
  PlayedGame game({.level = 6, .knows_everything = true, .gets_gifts = true});
  HeardEvents heard;
  game.WinLevel();
  EXPECT_TRUE(heard.Of<EventMonthlyDay>().empty());
  game.Await<UIDailyRewards>();
  game.Press("reward_01/placeholder");
  game.Step(0.5f);
  UI::HandleAndroidBackButton();
  EXPECT_TRUE(heard.Of<EventMonthlyDay>().empty()) << "not while a hint is open";
  game.Press("background_tap");
  game.ComeHome();
  ASSERT_EQ(heard.Of<EventDailyReward>().size(), 1u);
  EXPECT_EQ(heard.Of<EventDailyReward>()[0].day_id, 1u);
  EXPECT_EQ(heard.Of<EventMonthlyDay>().size(), 1u);
}

TEST(DailyRewards, QuittingInTheMiddleOfAClaimCompletesIt) {
  PlayedGame game("monthly_box");
  const std::int64_t before = game.Has(EnumStock::MONEY);
  game.Await<UIDailyRewards>();
  game.Press("green_btn");
  // Leaves the claim unfinished: the restart has to pay the rest, and the window must not ask for
  // the same day again.
  game.Step(0.3f);
  EXPECT_TRUE(game.Get("env_01/mark").Get<Animator>()->IsIn("opened")) << "the ticks of earlier days stay";
  game.Restart();
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + 200 + 200);
  EXPECT_FALSE(game.WaitFor("UIDailyRewards", 4));
}

TEST(DailyRewards, AreClaimedInFullWhenTheMonthsBoxFails) {
  PlayedGame game("monthly_box");
  const std::int64_t before = game.Has(EnumStock::MONEY);
  game.Await<UIDailyRewards>();
  game.Press("green_btn");
  const auto& box = game.Await<UIMonthlyReward>();
  game.ExpectError("broken");
  // Fails the box's window by hand during its opening. Both sums of 200 must arrive nevertheless.
  UI::GetActiveWindow(box)->Fail(std::make_exception_ptr(Error("broken")), "its opening");
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + 200 + 200);
}

TEST(DailyRewards, DoNotComeByTheDevicesDate) {
  PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
  game.ComeHome();
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  // Static, so that the lambda below needs no capture and converts to a plain function pointer.
  static std::int64_t (*const right_time)() = device_clock;
  // The replaced clock runs four days ahead, in microseconds. Neither return from a pause may pay
  // a further day.
  game.Set(device_clock, [] { return right_time() + 4 * RunningGame::DAY * 1'000'000; });
  for (int pause = 0; pause < 2; ++pause) {
    game.scenes.Pause(true);
    game.scenes.Pause(false);
    game.ComeHome();
  }
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
}

TEST(DailyRewards, KeepACalendarThatLooksLikeAnyOfTheVariants) {
  PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
  game.ComeHome();
  auto& variants = G::self->conf->Get<ConfDailyRewards>("@daily_rewards").variants;
  // One more item gives the first variant another shape. The running calendar must still pass by
  // its likeness to another variant, since a new calendar would have a day to claim at once.
  variants.front().days.front().rewards.push_back(variants.back().days.front().rewards.front());
  const auto comes = [&](std::uint32_t later) {
    return game.root().daily_rewards->HaveUnlockedRewards<EnterRewards>(G::GetTimeStamp() + later);
  };
  EXPECT_FALSE(comes(0));
  variants.clear();
  EXPECT_FALSE(comes(game.DAY)) << "there is no calendar any more";
}

TEST(DailyRewards, ADayWithoutAnyDoesNotBeginTheCalendarAnew) {
  PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
  game.update = [](Configs& configs) {
    for (ConfDailyRewardVariant& variant : configs.Get<ConfDailyRewards>("@daily_rewards").variants)
      variant.days.at(3).rewards = variant.days.back().rewards = {};
  };
  game.Restart();
  game.ComeHome();
  // Read after the first restart, which may itself begin a calendar to fit the changed days. The
  // next two starts must keep it, with one row standing for an empty day.
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  for (int start = 0; start < 2; ++start) {
    game.Restart(game.MINUTE);
    game.ComeHome();
    EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
  }
}

TEST(DailyRewards, ADaySettlesWhatItGivesAndGivesItOnce) {
  const std::uint32_t box = Configs::ID("@season/box/small");
  PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
  game.ComeHome();
  game.update = [&](Configs& configs) {
    auto& conf = configs.Get<ConfDailyRewards>("@daily_rewards");
    conf.daily_reset_period_sec = 3 * game.DAY;  // the calendar begins anew, with these days
    for (ConfDailyRewardVariant& variant : conf.variants) {
      auto& rewards = variant.days.front().rewards;
      rewards.push_back(IInventory::MakeItem(box, 1));
      // The condition is not met in this test, so the first day's own coins must be left out.
      rewards.front().condition = vexa::Reference("offers", "mail_is_over");
    }
  };
  const std::int64_t coins = game.Has(EnumStock::MONEY), hammers = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  game.Restart(8 * game.DAY);
  for (int start = 0; start < 3; ++start) {
    game.ComeHome();
    EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 700) << "for the days away alone";
    EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), hammers + 2 + 1);
    EXPECT_EQ(game.inventory().GetTotalAmount(box), 0);
    game.Restart(game.MINUTE);
  }
}

TEST(DailyRewards, ComeAlsoWhenTheirWindowCant) {
  PlayedGame game("monthly_box");
  const std::int64_t before = game.Has(EnumStock::MONEY);
  game.ExpectError("Left out: UIDailyRewards");
  // Gives the window a prefab that does not suit it, so it is left out with an error; the rewards
  // must be paid without it.
  game.Set(UI::GetClassMeta(WindowClass::Of<UIDailyRewards>()).prefab, "kit/heading");
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + 200 + 200);
}

TEST(DailyRewards, TheCalendarBeginsAnewOnlyWhenDaysWereMissed) {
  const std::pair<const char*, void (*)(ConfDailyRewards&)> contents[] = {
      {"a gift for other players",
       [](ConfDailyRewards& conf) {
         for (ConfDailyRewardVariant& variant : conf.variants)
           variant.days[0].rewards[0].condition = vexa::Reference("offers", "mail_is_over");  // which is not there
       }},
      {"no period", [](ConfDailyRewards& conf) { conf.daily_unlock_period_sec = conf.daily_reset_period_sec = 0; }},
  };
  PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
  auto& conf = G::self->conf->Get<ConfDailyRewards>("@daily_rewards");
  const ConfDailyRewards usual = conf;
  EnterRewards& calendar = game.root().daily_rewards->Get<EnterRewards>();
  std::uint32_t time = G::GetTimeStamp();
  for (const auto& [why, content] : contents) {
    SCOPED_TRACE(why);
    calendar.CheckIn(time += 30 * game.DAY);
    conf = usual;
    content(conf);
    calendar.CheckIn(time += 30 * game.DAY);
    calendar.ClaimAll(time);
    // A minute after the claim nothing is due, a day later one day is. The first day still being
    // claimed shows that no new calendar was begun.
    EXPECT_FALSE(calendar.HaveUnlockedRewards(time + game.MINUTE));
    EXPECT_TRUE(calendar.HaveUnlockedRewards(time += game.DAY));
    EXPECT_EQ(calendar.GetDays()[0].state, EnumDailyRewardState::CLAIMED);
  }
  conf = usual;
}

TEST(DailyRewards, ComeInCalendarsOfAnyLength) {
  PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
  game.ComeHome();
  constexpr std::int64_t MONTHLY_GIFT = 200;  // on the third day
  for (const auto& [days, has_window, gift] :
       {std::tuple(5u, true, std::int64_t{0}), {9u, true, MONTHLY_GIFT}, {8u, false, 0}}) {
    for (auto& variant : G::self->conf->Get<ConfDailyRewards>("@daily_rewards").variants)
      variant.days.assign(days, variant.days[0]);
    const std::int64_t coins = game.Has(EnumStock::MONEY);
    // The changed length fits none of the variants, so this check-in begins a new calendar and
    // unlocks its first day, worth 100. The day claimed before the loop and those of the first two
    // rounds make three, hence the gift in the second round.
    game.root().daily_rewards->Get<EnterRewards>().CheckIn(G::GetTimeStamp());
    if (has_window) {
      UIDailyRewards::Show({});
      game.Await<UIDailyRewards>();
      game.Press("green_btn");
      game.ComeHome();
    } else {
      UIDailyRewards::ClaimUnseen();
    }
    EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 100 + gift);
  }
}

TEST(DailyRewards, AWindowThatIsLeftOpenCountsAndPaysEachDayThatComes) {
  PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
  game.Await<UIDailyRewards>();
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  // Two more days come while the window stays open. One press then pays 100 for the first day, 150
  // for the third and 200 for the milestone of day 3; the second day gives a booster.
  for (int night = 0; night < 2; ++night) {
    game.MoveCalendar(game.DAY);
    game.scenes.Pause(true);
    game.scenes.Pause(false);
  }
  game.Press("green_btn");
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 100 + 150 + 200) << "two days, and the month's first gift";
  EXPECT_EQ(game.root().daily_rewards->Get<MonthlyRewards>().GetDaysCount(), 3);
}

TEST(DailyRewards, AMonthMayHaveNoMilestonesOrMoreThanTheBarHasPlacesFor) {
  for (const std::size_t count : {0, 6}) {
    PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
    auto& month = game.root().daily_rewards->Get<MonthlyRewards>();
    auto& milestones = G::self->conf->Get<ConfDailyRewards>("@daily_rewards").monthly_rewards.milestones;
    milestones.resize(count, milestones.front());
    // Thirty counted days make the old milestones due. Claiming them and checking in again begins
    // a month with the changed list. The time of 1 does not matter, since this track uses it just
    // for stamps.
    game.inventory().Add(Configs::ID("@item/stock/monthly_day"), 30);
    month.CheckIn(1);
    month.ClaimAll(1);
    month.CheckIn(1);  // the next month
    ASSERT_EQ(month.GetDays().size(), count);
    game.Await<UIDailyRewards>();
    game.Press("green_btn");
    game.ComeHome();
    EXPECT_EQ(month.GetLockedCount(), std::int32_t(count));
  }
}

TEST(DailyRewards, AMilestoneThatHoldsNothingForThisPlayerPassesUnseen) {
  PlayedGame game({.level = 17, .knows_everything = true, .gets_gifts = true});
  auto& month = game.root().daily_rewards->Get<MonthlyRewards>();
  auto& first = G::self->conf->Get<ConfDailyRewards>("@daily_rewards").monthly_rewards.milestones.front();
  first.day = 1;
  for (auto& variant : first.variants) {
    variant.rewards.resize(1);
    // With its single item left out, the milestone is an empty day that still unlocks at one
    // counted day.
    variant.rewards[0].condition = vexa::Reference("offers", "mail_is_over");  // which is not there
  }
  game.inventory().Add(Configs::ID("@item/stock/monthly_day"), 30);
  month.CheckIn(1);
  month.ClaimAll(1);
  month.CheckIn(1);  // the next month
  game.Await<UIDailyRewards>();
  game.Press("green_btn");
  game.ComeHome();
  EXPECT_FALSE(game.windows_seen.contains("UIMonthlyReward"));
  EXPECT_EQ(month.GetDays()[0].state, EnumDailyRewardState::CLAIMED);
}

class GoldenTree : public testing::Test {
 protected:
  static constexpr std::uint32_t START = 1000;

  GoldenTree() {
    conf.daily_unlock_period_sec = 10;
    conf.daily_reset_period_sec = 20;
    ConfigBundle bundle;
    ProtoItem fruit;
    bundle.Add("@fruit", fruit);
    coin.daily_reward.proto_id = fruit.id;
    bundle.Add("@coin", coin);
    configs.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
  }

  ConfDailyRewards conf;
  ProtoGoldenTreeCoin coin;
  Configs configs;
  Inventory inventory;
  AutoIncrementIdFactory ids;
  // Built before the constructor's body fills conf and configs, which works because the track
  // keeps references to both.
  GoldenTreeRewards tree{ids, conf, configs, inventory};
  HeardEvents heard;
};

TEST_F(GoldenTree, CoinsThatAreFoundAtLoadingLoseNoDay) {
  inventory.Add(coin.id, 3);
  // An empty save makes Load plant the coins without knowing the time. The first check-in must
  // stamp the days as new, or else the time since 0 would count as missed.
  tree.Load(DataGame());
  EXPECT_TRUE(tree.HaveUnlockedRewards(START));
  EXPECT_EQ(tree.GetLockedCount(), 2);
  EXPECT_EQ(inventory.GetTotalAmount(coin.id), 0);
}

TEST_F(GoldenTree, SkipsMissedDaysAndEndsWithASkippedOne) {
  inventory.Add(coin.id, 5);
  // The first visit claims day 0. At 50 seconds the two skips use up 20 each and leave 10, so days
  // 1 and 2 are lost, day 3 unlocks and day 4 stays locked.
  for (const std::uint32_t time : {START, START + 50}) {
    ASSERT_TRUE(tree.HaveUnlockedRewards(time));
    tree.ClaimAll(time);
  }
  EXPECT_EQ(inventory.GetTotalAmount(coin.daily_reward.proto_id), 2);
  EXPECT_EQ(tree.GetLockedCount(), 1) << "two were skipped";

  inventory.Add(coin.id, 2);
  EXPECT_EQ(tree.GetDaysLeft(), 1 + 2);
  // 50 seconds after the last unlock, the last day is skipped too and nothing can be claimed. The
  // following check-in finds the tree over and plants the two new coins.
  EXPECT_FALSE(tree.HaveUnlockedRewards(START + 100));
  EXPECT_TRUE(tree.HaveUnlockedRewards(START + 101)) << "the next tree";
  EXPECT_EQ(tree.GetDays().size(), 2u);
}

TEST_F(GoldenTree, GoesOnAfterAClockThatWasAhead) {
  inventory.Add(coin.id, 3);
  ASSERT_TRUE(tree.HaveUnlockedRewards(START + 1000));
  tree.ClaimAll(START + 1000);
  // The clock falls back by 1000, and counting starts afresh at START. Loading into a second track
  // shows that the saved stamps were pulled back as well, since last_action_time is derived from
  // them.
  EXPECT_FALSE(tree.HaveUnlockedRewards(START));
  DataGame state;
  tree.Save(state);
  GoldenTreeRewards loaded(ids, conf, configs, inventory);
  loaded.Load(state);
  EXPECT_FALSE(loaded.HaveUnlockedRewards(START + 9));
  EXPECT_TRUE(loaded.HaveUnlockedRewards(START + 10));
}

TEST_F(GoldenTree, LosesNoDayToAClockThatWasAhead) {
  inventory.Add(coin.id, 5);
  for (const std::uint32_t time : {START, START + 50, START + 1})
    if (tree.HaveUnlockedRewards(time)) tree.ClaimAll(time);
  // The skip of days 1 and 2 was stamped START + 50, later than START + 1, so both are locked
  // again beside day 4.
  EXPECT_EQ(tree.GetLockedCount(), 3);
}

TEST_F(GoldenTree, RowsWithAGapAreDropped) {
  DataGame state;
  // Id 2 after 0 leaves out day 1, so Load discards the rows and calls Init, which has no coins to
  // plant.
  for (const std::uint32_t day : {0u, 0u, 0u, 2u}) {
    state.daily_rewards.emplace_back().day_id = day;
    state.daily_rewards.back().type = std::uint32_t(EnumDailyRewardType::GOLDEN_TREE);
  }
  tree.Load(state);
  EXPECT_TRUE(tree.GetDays().empty());
}

}  // namespace

}  // namespace game
