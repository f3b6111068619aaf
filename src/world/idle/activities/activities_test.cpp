/*
 * Checks how GameActivities hands turns around and how competing activities are ranked and
 * counted. The activities of Rotation write their letters into one shared string, so what a tick
 * leaves there shows who had a turn, and in what order. The competitive tests feed hand-made
 * contenders straight to the observer and the limiter, without Init or any hub.
 */
#include <gtest/gtest.h>

#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/activities/competitive_activities_observer.h"
#include "world/idle/activities/script_game_activity.h"

namespace game {
namespace {

// Writes its letter down at every tick, and answers as it is told.
class Turn final : public BehaviorTreeTerminalNode {
 public:
  Turn(char letter, std::string& turns, const BHS& answer) : letter(letter), turns(turns), answer(answer) {}
  BHS execute() override {
    turns += letter;
    return answer;
  }

 private:
  const char letter;
  std::string& turns;
  // Held by reference, so a test can change b_answers after the node is built and the next tick
  // sees it.
  const BHS& answer;
};

struct Rotation : testing::Test {
  Rotation() {
    activities.Add<ScriptActivity>("a", MakeNode<Turn>('a', turns, fails));
    activities.Add<ScriptIdleOnceActivity>("b", MakeNode<Turn>('b', turns, b_answers));
    activities.Add<ScriptActivity>("c", MakeNode<Turn>('c', turns, fails));
  }
  std::string Tick() {
    activities.Tick();
    // Empties the string as well, so each call returns the letters of its own tick alone.
    return std::exchange(turns, {});
  }

  const BHS fails = BHS::FAILURE;
  BHS b_answers = BHS::FAILURE;
  std::string turns;
  // Declared last and so destroyed first, before the string and the answers that its nodes refer
  // to.
  GameActivities activities;
};

TEST_F(Rotation, WhoIsBusyKeepsTheTurn) {
  EXPECT_EQ(Tick(), "abc");
  b_answers = BHS::RUNNING;
  // The failing a passes the turn on, while the running b keeps it, so c has to wait.
  EXPECT_EQ(Tick(), "ab");
  EXPECT_EQ(Tick(), "b");
  EXPECT_TRUE(activities.IsBusy());
  activities.hold = true;
  EXPECT_EQ(Tick(), "");
  activities.hold = false;
  b_answers = BHS::FAILURE;
  // The turn resumes at b, not at a. Now that b fails, c follows within the same tick.
  EXPECT_EQ(Tick(), "bc");
  EXPECT_EQ(Tick(), "abc");
}

TEST_F(Rotation, ARunToTheEndIsTheLastUntilTheNextLevel) {
  b_answers = BHS::SUCCESS;
  EXPECT_EQ(Tick(), "abc");
  // Success lets b's sequence reach its added last node, which raises the limiter to 1 of 1, so b
  // is skipped. A failure stops short of that node and costs nothing.
  EXPECT_EQ(Tick(), "ac");
  activities.ResetIdleLimit();
  EXPECT_EQ(Tick(), "abc");
}

TEST_F(Rotation, NobodyIsBusyAfterAReset) {
  b_answers = BHS::RUNNING;
  Tick();
  activities.Reset();
  EXPECT_FALSE(activities.IsBusy());
}

TEST(ScriptActivity, MayBeResetByItsOwnStep) {
  GameActivities activities;
  int undone = 0;
  // The guard calls Reset from inside the activity's own tick, so the reset is put off until the
  // loop has returned.
  activities.Add<ScriptActivity>("leaves",
                                 MakeNode<SysScript::DelegateGuard>([&] { activities.Reset(); }, [&] { ++undone; }),
                                 MakeNode<builtin::suspend>());
  activities.Tick();
  EXPECT_FALSE(activities.IsBusy());
  EXPECT_EQ(undone, 1);
}

struct Contender final : ICompetitiveActivity {
  Contender(EnumActivityType type, std::uint32_t id, std::uint32_t left = 1, std::uint32_t finish = 0)
      : type(type), id(id), priority(CompetitiveActivitiesUtils::CalcPriority(left, finish)) {}
  EnumActivityType GetActivityType() const override { return type; }
  std::uint32_t GetActivityId() const override { return id; }
  std::uint64_t GetPriority() const override { return priority; }

  EnumActivityType type;
  std::uint32_t id;
  std::uint64_t priority;
};

TEST(CompetitiveActivities, WhatHasRunOutGoesFirstAndThenWhatEndsSoonest) {
  Contender late(EnumActivityType::Gvnt, 1, 900, 2000), soon(EnumActivityType::Derby, 2, 100, 1200);
  Contender over(EnumActivityType::Gvnt, 3, 0, 5000);
  CompetitiveActivitiesObserver observer;
  for (Contender* each : {&late, &soon, &over}) observer.OnAdded(*each);
  // Bit 32 puts over first although it finishes last. Then ~1200 = 4294966095 beats ~2000 =
  // 4294965295.
  EXPECT_EQ(observer.list, (std::vector<ICompetitiveActivity*>{&over, &soon, &late}));
  observer.OnRemoved(soon);
  EXPECT_EQ(observer.list, (std::vector<ICompetitiveActivity*>{&over, &late}));
}

TEST(CompetitiveActivities, OnlyWhatWasCountedGoesOnAtTheLimit) {
  const Contender event(EnumActivityType::Gvnt, 7), other_event(EnumActivityType::Gvnt, 8),
      derby(EnumActivityType::Derby, 7);
  CompetitiveActivitiesLimiter limiter(2);
  limiter.Consider(derby);  // not yet enabled
  limiter.enabled = true;
  limiter.Consider(event);
  limiter.Consider(event);
  // One place of two is taken: event counts once, and derby came while counting was off.
  EXPECT_FALSE(limiter.IsLimited(derby));
  limiter.Consider(other_event);
  EXPECT_TRUE(limiter.IsLimited(derby));
  EXPECT_FALSE(limiter.IsLimited(event));
  limiter.Reset();
  EXPECT_FALSE(limiter.IsLimited(derby));
}

}  // namespace

}  // namespace game
