/*
 * Checks absence rewards, campaign rewards, mystery boxes and the manufactory against small
 * configs built on the spot. The clock and the level reach AbsenceRewards as callbacks, so a test
 * moves time by changing a variable. Only the test of the reward window runs a whole played game.
 */
#include <gtest/gtest.h>

#include "core/coding/stream.h"
#include "progression/inventory/item_lists.h"
#include "progression/inventory/limits.h"
#include "progression/manufactory.h"
#include "progression/rewards/absence_rewards.h"
#include "progression/rewards/conditional_rewards.h"
#include "progression/rewards/mystery_box_controller.h"
#include "records/progression/conditional_rewards.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "save/config_bundle.h"
#include "testing/game/played_game.h"
#include "testing/heard_events.h"
#include "testing/test_scripts.h"
#include "ui/rewards/ui_conditional_reward.h"

namespace game {
namespace {

// The clock stands at 1000: a stop at 991 is 9 away and earns nothing, 990 is 10 and just reaches
// "short". At 970 the absence of 30 is both the maximum of "short" and the minimum of "long", and
// "long" must win. A stop time ahead of the clock must not pay, although 1000 - 1001 wraps to a
// huge number in unsigned arithmetic.
TEST(AbsenceRewards, FitTheTimeAwayAndTheLevel) {
  Configs configs;
  ConfAbsenceRewards conf;
  conf.rewards.resize(2);
  conf.rewards[0].id = "short";
  conf.rewards[0].min_absence_time = 10;
  conf.rewards[0].max_absence_time = 30;
  conf.rewards[0].min_m3_level = 20;
  conf.rewards[1].id = "long";
  conf.rewards[1].min_absence_time = 30;
  const struct {
    std::uint32_t level, stopped;
    const char* paid;
  } cases[] = {{20, 991, ""}, {20, 990, "short"}, {19, 990, ""}, {20, 970, "long"},
               {16, 970, ""}, {20, 0, ""},        {20, 1001, ""}};
  for (const auto& one : cases) {
    HeardEvents heard;
    Inventory inventory;
    std::string complaint;
    AbsenceRewards rewards(
        configs, conf, inventory, [&] { return one.level; }, [] { return 1000u; },
        [&](const std::string& text) { complaint = text; });
    SettledItems items;
    rewards.UpdateLastAbsenceTime(one.stopped);
    const bool is_paid = rewards.TryClaimReward(items);
    EXPECT_EQ(is_paid ? heard.Of<EventAbsenceReward>().at(0).reward_id : "", one.paid) << one.stopped;
    // The same absence must not pay twice, and this complaint may come only after a payment.
    rewards.UpdateLastAbsenceTime(one.stopped);
    EXPECT_FALSE(rewards.TryClaimReward(items));
    EXPECT_EQ(complaint.find("has not yet passed") != complaint.npos, is_paid);
  }
}

// After the first payment the clock goes back an hour, so the stop time lies ahead of it. At the
// last claim only three days less an hour seem to have passed since that payment, yet it must be
// paid for the full three days away.
TEST(AbsenceRewards, ComeAgainInTimeAfterTheClockWasSetBack) {
  constexpr std::uint32_t DAYS = 3 * 86400, HOUR = 3600;
  Configs configs;
  ConfAbsenceRewards conf;
  conf.rewards.emplace_back().min_absence_time = DAYS;
  Inventory inventory;
  std::uint32_t now = 10 * DAYS;
  AbsenceRewards rewards(
      configs, conf, inventory, [] { return 20u; }, [&] { return now; },
      [](const std::string& text) { ADD_FAILURE() << text; });
  SettledItems items;
  rewards.UpdateLastAbsenceTime(now - DAYS);
  EXPECT_TRUE(rewards.TryClaimReward(items));
  now -= HOUR;
  rewards.UpdateLastAbsenceTime(now + HOUR);
  EXPECT_FALSE(rewards.TryClaimReward(items));
  now += DAYS;
  rewards.UpdateLastAbsenceTime(now - DAYS);
  EXPECT_TRUE(rewards.TryClaimReward(items));
}

TEST(AbsenceRewards, AwaitAPlayerWhoLooksAwayWhileTheGameLoads) {
  constexpr std::uint32_t DAYS = 3 * 86400, MINUTE = 60;
  Configs configs;
  ConfAbsenceRewards conf;
  conf.rewards.emplace_back().min_absence_time = DAYS;
  Inventory inventory;
  std::uint32_t now = 10 * DAYS;
  AbsenceRewards rewards(
      configs, conf, inventory, [] { return 20u; }, [&] { return now; }, nullptr);
  rewards.UpdateLastAbsenceTime(now - DAYS);
  now += MINUTE;
  // This shorter absence of a minute must not displace the three days that are still unclaimed.
  rewards.UpdateLastAbsenceTime(now - MINUTE);
  SettledItems items;
  EXPECT_TRUE(rewards.TryClaimReward(items));
  rewards.UpdateLastAbsenceTime(now - MINUTE);
  EXPECT_FALSE(rewards.TryClaimReward(items));

  // Six days on, the earlier payment cannot be what blocks the claim; OnPlayerIsHome has dropped
  // the absence of three days.
  now += 2 * DAYS;
  rewards.UpdateLastAbsenceTime(now - DAYS);
  rewards.OnPlayerIsHome();  // where there was nothing for him yet, at his level
  rewards.UpdateLastAbsenceTime(now - MINUTE);
  EXPECT_FALSE(rewards.TryClaimReward(items)) << "long after he is back";
}

TEST(ConditionalRewards, TheFirstNodeThatAcceptsDecidesAndTheQueueKeepsWhatWasGranted) {
  TestScripts scripts;
  scripts.Add({vexa::Module("test").Function("never", {}, {vexa::Return(0)})});
  const auto for_places = [](std::vector<std::uint32_t> places, std::int64_t amount) {
    ConfConditionalRewardContestPlaceSpec spec;
    spec.places = std::move(places);
    spec.reward = {IInventory::MakeItem(8, 1000), IInventory::MakeItem(7, amount)};
    // A condition that fails must take this item out, or amount() below would read 1000 from the
    // front of the list.
    spec.reward[0].condition = vexa::Reference("test", "never");
    return spec;
  };
  ConfConditionalRewardTmntPlaceNode of_one_kind, of_all;
  of_one_kind.types = {EnumTmntType(1)};
  of_one_kind.place_rewards = {for_places({1}, 100), for_places({4, 10}, 10)};
  of_all.place_rewards = {for_places({}, 1)};
  ConfConditionalRewardContestPlaceNode derby;
  derby.place_rewards = {for_places({1}, 5), for_places({2}, 3)};
  ConfConditionalRewards campaign;
  campaign.activities_nodes.resize(2);
  campaign.activities_nodes[0].activity_type = EnumActivityType::Tmnt;
  campaign.activities_nodes[0].reward_nodes = {of_one_kind, of_all};
  campaign.activities_nodes[1].activity_type = EnumActivityType::Derby;
  campaign.activities_nodes[1].reward_nodes = {derby};
  ConfigBundle bundle;
  bundle.Add("@campaign", campaign);
  Configs configs;
  configs.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
  Inventory inventory;
  ConditionalRewards rewards(configs, nullptr, inventory);
  const auto amount = [](const ConditionalRewards::Result& result) { return result ? result->at(0).amount : 0; };

  EXPECT_EQ(amount(rewards.TryApplyTmntReward(EnumTmntType(1), 55, 10)), 10);
  EXPECT_EQ(amount(rewards.TryApplyTmntReward(EnumTmntType(1), 55, 2)), 0) << "the later node is not asked";
  EXPECT_EQ(amount(rewards.TryApplyTmntReward(EnumTmntType(2), 55, 2)), 1);
  EXPECT_EQ(amount(rewards.TryGetRegattaReward(1)), 0);
  rewards.TryApplyDerbyReward(55, 1);
  rewards.TryApplyDerbyReward(55, 2);
  EXPECT_EQ(inventory.GetTotalAmount(7), 19);
  EXPECT_FALSE(rewards.TryDequeueBillingPaymentAppliedReward(""));
  // Both tournament grants come out as one pile, 10 + 1, while the derby grants stay apart and
  // keep their order.
  for (const int shown : {11, 0})
    EXPECT_EQ(amount(rewards.TryDequeueActivityAppliedReward(EnumActivityType::Tmnt, 55)), shown);
  for (const int shown : {5, 3, 0})
    EXPECT_EQ(amount(rewards.TryDequeueActivityAppliedReward(EnumActivityType::Derby, 55)), shown);
}

// ComeHome after the click gives a second call the chance to show itself; collected would then be
// 2.
TEST(ConditionalRewards, TheirWindowCallsBackOnceWhateverClosesIt) {
  PlayedGame game({.level = 6, .knows_everything = true});
  game.ComeHome();
  int collected = 0;
  UIConditionalReward::Open(SettledItems(15, IInventory::MakeItem(MONEY_ITEM, 1)), [&] { ++collected; });
  game.Await<UIConditionalReward>().OnBackgroundClick();
  game.ComeHome();
  EXPECT_EQ(collected, 1);
  EXPECT_FALSE(UI::RequiresUserInteraction());
}

TEST(MysteryBoxes, GiveWhatTheirPreviewShowedAndASeedCanBeginAgain) {
  ConfLimits conf;
  conf.items.emplace_back().id = EnumLimit::random_seed_for_asset;
  Limits limits(conf);
  const auto now = [] { return 1u; };
  ProtoMysteryBox box;
  // With fifty equal options two runs of five agree by chance about once in 312 million, 50 to the
  // fifth.
  for (std::uint32_t item = 1; item <= 50; ++item) box.reward.one_of.emplace_back().proto_id = item;
  const auto open_five = [&] {
    std::vector<std::uint32_t> items;
    for (int i = 0; i < 5; ++i) {
      const SettledItems preview = MysteryBoxController::Pick(box, limits, now);
      EXPECT_TRUE(AreEqual(MysteryBoxController::Open(box, limits, now), preview));
      items.push_back(preview.at(0).proto_id);
    }
    return items;
  };
  EXPECT_NE(open_five(), open_five());
  box.use_own_random_seed = true;
  // The seed starts from an unset limit. The second run goes on where the first stopped, and the
  // reset removes the limit, so the third run repeats the first.
  const auto first = open_five();
  EXPECT_NE(open_five(), first);
  MysteryBoxController::ResetRandomSeed(box, limits, now);
  EXPECT_EQ(open_five(), first);
}

// The second call for machine 1 brings no new status and machine 3 is not registered, so one
// change is told, and Load adds none. The boost of 500 takes the start time of 100 down to 0 and
// no further. Machine 2 is idle and not saved, and Load does not keep it.
TEST(Manufactory, TellsOfChangesAndSavesOnlyMachinesAtWork) {
  Manufactory manufactory;
  int changes = 0;
  manufactory.OnMachineStatusChanged.Add([&](std::uint32_t) { ++changes; });
  for (const std::uint32_t id : {1u, 2u}) manufactory.RegisterMachine(id);
  for (const std::uint32_t id : {1u, 1u, 3u}) manufactory.SetStatus(id, 4, 100);
  manufactory.BoostProductionTime(1, 500);
  DataGame state;
  manufactory.Save(state);
  manufactory.Load(state);
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(manufactory.GetStatus(1), 4);
  EXPECT_EQ(manufactory.GetStartTime(1), 0u);
  EXPECT_FALSE(manufactory.MachineRegistered(2) || manufactory.MachineRegistered(3));
}

}  // namespace

}  // namespace game
