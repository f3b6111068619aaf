// What the window over the world gives to other windows.
#include <gtest/gtest.h>

#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_last_level.h"
#include "testing/game/played_game.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "world/ui_idle_hud.h"
#include "world/ui_m3_helper.h"

namespace game {
namespace {

TEST(UIIdleHud, CountsCoinsWhenTheyLand) {
  PlayedGame game;
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  game.inventory().SetTotalAmount(EnumStock::MONEY, 100);
  game.Step(3);
  const auto shown = [] {
    return UI::Find<UIIdleHud>()->GetChild<Label>("ui_safe_area/coins_counter/plate/text_counter").text;
  };
  ASSERT_EQ(shown(), "100");
  ItemAmount coins;
  coins.proto_id = std::uint32_t(EnumStock::MONEY);
  coins.amount = 50;
  // The inventory holds the 50 coins before they fly, as when a reward is granted. No step may
  // come between this and the start of the flight, or the counter could already show 150.
  game.inventory().SetTotalAmount(EnumStock::MONEY, 150);
  IRewardsFlightTarget* target = UIRewardUtils::GetUIFlightTarget(coins);
  ASSERT_TRUE(target);
  target->OnRewardFlightStart(coins);
  game.Step(3);
  EXPECT_EQ(shown(), "100");
  // Only the landing releases the coins: 100 + 50 = 150.
  target->OnRewardFlightComplete(coins);
  game.Step(3);
  EXPECT_EQ(shown(), "150");
}

TEST(UIM3Helper, LeadsToTheNextLevelOrSaysThatThereIsNone) {
  PlayedGame game;
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  LevelSequence& main = *G::self->m3_levels->FindMainSequence();
  const std::int32_t level = main.GetCurrentLevelIndex();
  // A sequence that starts over would never be complete, so the cycle is switched off in the
  // loaded configuration itself.
  const_cast<ProtoLevelSequence&>(*main.conf).cycle_through_levels = false;
  // One past the last index: with 10 levels, 0 to 9, this is 10.
  main.SetLevel(main.GetLevelsCount());
  ASSERT_TRUE(main.IsComplete());
  // The argument decides whether the player is told: both calls return false, but only true opens
  // the window.
  EXPECT_FALSE(UIM3Helper::PlayNextLevel(false));
  game.Step(1);
  EXPECT_FALSE(UI::Exists<UILastLevel>());
  EXPECT_FALSE(UIM3Helper::PlayNextLevel(true));
  ASSERT_TRUE(game.StepUntil([] { return UI::Find<UILastLevel>() != nullptr; }, 5));
  UI::Find<UILastLevel>()->CloseSelfImmediately();
  // The remembered level makes the sequence playable again.
  main.SetLevel(level);
  EXPECT_TRUE(UIM3Helper::PlayNextLevel(false));
  EXPECT_TRUE(game.WaitFor("UIM3LevelDescription"));
}

}  // namespace
}  // namespace game
