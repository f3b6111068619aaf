/*
 * Checks the budget against a small table: who is refused, who reserves, and when points come
 * back. The fixture starts with 3 points of at most 6, refilled by one point after 4 seconds and
 * then after every 2. Time passes frame by frame through Pass, which ticks the budget as the game
 * would, and raising cycle stands for a return from a level.
 */
#include "ui/windows/ui_attention.h"

#include <gtest/gtest.h>

#include <utility>

#include "testing/test_windows.h"

namespace game {
namespace {

class Attention : public testing::Test {
 protected:
  using enum EnumUIAttentionGroup;

  Attention() {
    ConfGameActivitiesSettings conf;
    conf.start_attention = conf.return_attention = 3;
    conf.max_attention = 6;
    const auto add_cost = [&](EnumUIAttentionGroup group, int cost, bool after_return) {
      ConfUIAttentionCost& row = conf.ui_list.emplace_back();
      row.ui = group;
      row.attention_cost = cost;
      row.after_start = true;
      row.after_return = after_return;
    };
    add_cost(GVNT_INTRO, 5, true);
    add_cost(DAILY_QUEST, 0, false);
    add_cost(SURPRISE_BOX, 5, false);
    add_cost(OTHER, 2, true);
    for (const int seconds : {4, 2}) {
      ConfUIAttentionRegen& step = conf.regen_attention.emplace_back();
      step.attention_add = 1;
      step.time_sec = seconds;
    }
    budget.Init(conf, [this] { return cycle; });
  }
  ~Attention() override { UI::FEATURE_ATTENTION = was_on; }

  void Pass(
      float seconds, const std::function<void()>& each_frame = [] {}) {
    for (float time = 0; time < seconds; time += game.FRAME) {
      game.Step();
      budget.Tick();
      each_frame();
    }
  }

  // The switch is global, so its former value is kept here for the destructor to restore.
  const bool was_on = std::exchange(UI::FEATURE_ATTENTION, true);
  Harness game;
  UIAttention budget;
  int cycle = 0;
};

TEST_F(Attention, IsReservedByTheFirstThatWasRefusedWhileItKeepsAsking) {
  EXPECT_FALSE(budget.Allow(GVNT_INTRO, true));
  EXPECT_TRUE(budget.Allow(RATE_GAME, true));  // costs what the last row says
  EXPECT_FALSE(budget.Allow(GVNT_INTRO));
  EXPECT_TRUE(budget.Allow(DAILY_QUEST));
  // The point at 4 seconds makes 4, still short of 5, and each refused request sets the wait back
  // to 0.
  Pass(5.9f, [&] { ASSERT_FALSE(budget.Allow(RATE_GAME) || budget.Allow(GVNT_INTRO)); });
  // The point at 6 seconds makes 5, but the silence has lasted only about 0.2 seconds, so the
  // reservation holds.
  Pass(0.2f);
  EXPECT_EQ(budget.attention, 5);
  EXPECT_FALSE(budget.Allow(RATE_GAME));
  // After about 0.7 seconds of silence the front is dropped, and RATE_GAME is next in the queue.
  Pass(0.5f);
  EXPECT_TRUE(budget.Allow(RATE_GAME));
}

TEST_F(Attention, RefillsStepByStepAndBeginsAnewAfterALevel) {
  budget.Paid(GVNT_INTRO);
  EXPECT_EQ(budget.attention, 0);
  // Points come after 4, 6 and 8 seconds.
  Pass(8.1f);
  EXPECT_EQ(budget.attention, 3);
  Pass(10);
  EXPECT_EQ(budget.attention, 6);
  ++cycle;
  budget.Regen();
  // Regen went back to the first step, which takes 4 seconds, so no point has come yet.
  Pass(3.5f);
  EXPECT_EQ(budget.attention, 3);
  // Its cost of 0 doesn't help, because its row forbids it after a return.
  EXPECT_FALSE(budget.Allow(DAILY_QUEST));
  UI::FEATURE_ATTENTION = false;
  EXPECT_TRUE(budget.Allow(DAILY_QUEST) && budget.Allow(GVNT_INTRO));
}

TEST_F(Attention, IsNotReservedAfterALevelByWhatComesOnlyBeforeIt) {
  EXPECT_FALSE(budget.Allow(SURPRISE_BOX));
  // The 3 points would cover its cost of 2, but SURPRISE_BOX is first in the queue.
  EXPECT_FALSE(budget.Allow(RATE_GAME));
  ++cycle;
  budget.Regen();
  // A single tick drops SURPRISE_BOX, which may not come in this cycle.
  Pass(0.1f);
  EXPECT_TRUE(budget.Allow(RATE_GAME));
}

TEST_F(Attention, IsNotReservedByWhatNoBudgetWillEverPay) {
  ConfGameActivitiesSettings conf;
  conf.start_attention = conf.return_attention = conf.max_attention = 2;
  for (const auto& [group, cost] : {std::pair(GVNT_INTRO, 3), std::pair(OTHER, 1)}) {
    ConfUIAttentionCost& row = conf.ui_list.emplace_back();
    row.ui = group;
    row.attention_cost = cost;
    row.after_start = true;
  }
  ConfUIAttentionRegen& step = conf.regen_attention.emplace_back();
  step.attention_add = step.time_sec = 1;
  budget.Init(conf, [this] { return cycle; });
  // A cost of 3 is above both limits of 2, so this refusal reserves nothing.
  EXPECT_FALSE(budget.Allow(GVNT_INTRO));
  EXPECT_TRUE(budget.Allow(RATE_GAME));
}

}  // namespace
}  // namespace game
