/*
 * Tests whom a session attaches to its level and in what order, what it remembers of them, and how
 * it keeps boosters, money and goals. The followers write their attaching and detaching into a
 * diary that belongs to the fixture, so one comparison covers both the calls and their order. No
 * board is built: the session gets null for it, and the followers here ignore that pointer.
 */
#include "match3/session/game_session.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "common/side_activities.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "match3/mode/game_mode_m3.h"
#include "testing/board/test_levels.h"
#include "testing/game/test_events.h"
#include "testing/game/test_tmnts.h"
#include "ui/windows/ui_queue.h"

namespace game {
namespace {

using testing::ElementsAre;

using Diary = std::vector<std::string>;

// Writes "+name" or "-name" for the board and the same with " flow" for the level flow, whatever
// kind of feature Base is. The diary is held by reference and has to outlive the follower.
template <class Base>
class Follower : public Base {
 public:
  Follower(std::string name, Diary& diary) : name(std::move(name)), diary(diary) {}

  void AttachToM3(M3Sim*) override { diary.push_back("+" + name); }
  void DetachFromM3(M3Sim*) override { diary.push_back("-" + name); }
  void AttachToM3Meta(GameModeM3&) override { diary.push_back("+" + name + " flow"); }
  void DetachFromM3Meta(GameModeM3&) override { diary.push_back("-" + name + " flow"); }

 private:
  std::string name;
  Diary& diary;
};

// OpenRush is a rush that the player has not begun.
class OpenRush : public RainbowRush {
 public:
  OpenRush(RainbowRushHub& hub, Diary& diary) : RainbowRush(hub, {}), diary(diary) {}
  // Both answers are yes, so neither can be what keeps the rush away in the test. If it were
  // attached after all, "+rush" would show up in the diary.
  bool IsActive() const override { return true; }
  bool IsAllowed() const override { return true; }
  void AttachToM3(M3Sim*) override { diary.push_back("+rush"); }

 private:
  Diary& diary;
};

// Allows everything and has time left, so a test closes it through the public info alone.
class Tournament : public Follower<ITmnt> {
 public:
  using Follower<ITmnt>::Follower;
  const TmntInfo& Info() const override { return info; }
  void SyncWithRemote(const TmntInfo&) override {}
  std::uint32_t SecondsLeft(std::uint32_t) const override { return 1; }
  bool IsAllowed() const override { return true; }
  bool RewardIsAllowed(const TmntPlace&) const override { return true; }
  TmntInfo info = TestTmnt::MakeInfo(EnumTmntType::Individual);
};

// Belongs to one sequence. The 99 stands for some other sequence than the fixture's until a test
// assigns the real id.
class Bound : public Tournament, public ITmntForLevelSequence {
 public:
  using Tournament::Tournament;
  std::uint32_t GetLevelSequenceId() const override { return sequence; }
  std::uint32_t sequence = 99;
};

class GameSession : public testing::Test {
 protected:
  GameModeM3 mode;
  TestLevels levels{1, [](ProtoLevelSequence& main, auto&) { main.used_in_rainbow_rush = false; }};
  // Members are initialized in the order of their declaration, so levels has to stay above this
  // reference.
  LevelSequence& sequence = levels.main();
  Diary diary;
};

TEST_F(GameSession, AttachesWhoMayFollowTheLevelAndRemembersThem) {
  Tournament tmnt("tournament", diary), over("over", diary);
  Bound bound("bound", diary);
  Follower<TestGvnt> gvnt("event", diary);
  over.info.status = EnumTmntStatus::Finished;
  EmptyTmntHub tmnts;
  // The two that must be passed over come first: over has finished and bound belongs to another
  // sequence. Simply taking the first entry would fail the test.
  tmnts.available = {&over, &bound, &tmnt};
  EmptyGvntHub gvnts;
  gvnts.available = {&gvnt};
  Configs configs;
  RainbowRushHub rushes(configs, nullptr);
  OpenRush rush(rushes, diary);  // the sequence doesn't count for it
  rushes.available = {&rush};
  SideActivities activities;
  activities.Add(MakeSideActivity(tmnts));
  activities.Add(MakeSideActivity(rushes));
  activities.Add(MakeSideActivity(gvnts));
  M3GameSession session(mode, sequence, nullptr, activities.Entries());

  session.AttachToM3(nullptr);
  EXPECT_THAT(diary, ElementsAre("+tournament", "+tournament flow", "+event", "+event flow"));
  diary.clear();
  // Detaching goes through the followers in the order of attaching, not in reverse, and for each
  // the board comes before the flow.
  session.DetachFromM3(nullptr);
  EXPECT_THAT(diary, ElementsAre("-tournament", "-tournament flow", "-event", "-event flow"));
  EXPECT_EQ(session.FindLastAttachedTmnt(), &tmnt);
  EXPECT_EQ(session.FindLastAttachedTmnt<Bound>(), nullptr);
  EXPECT_EQ(session.FindLastAttachedRainbowRush(), nullptr);

  // The diary already holds one "-event" from the first detaching. A history that listed the event
  // twice would now add two more and make it 3.
  session.AttachToM3KeepHistory(nullptr);
  session.DetachFromM3(nullptr);
  EXPECT_EQ(std::count(diary.begin(), diary.end(), "-event"), 2);  // once for each time, not for each entry
  session.AttachClearHistory();
  EXPECT_EQ(session.FindLastAttachedGvnt(), nullptr);
  // FindAttachableTmnt works out the followers anew instead of reading the history, so the new id
  // counts at once. Now bound wins over tmnt because it is listed earlier.
  bound.sequence = sequence.id;
  EXPECT_EQ(session.FindAttachableTmnt(), &bound);
}

TEST_F(GameSession, IsFollowedByTheWindowsOfActivitiesInTheirTurn) {
  const auto tell = [this](const char* what) { return [=, this](UIQueue&, M3GameSession&) { diary.push_back(what); }; };
  SideActivities activities;
  activities.Add({.name = "regatta", .on_victory = tell("ranks"), .on_loss = tell("sunk"), .turn_after_level = 2});
  activities.Add({.name = "event", .on_victory = tell("eggs"), .turn_after_level = 1, .is_in_rich_summary = true});
  M3GameSession session(mode, sequence, nullptr, {});
  UIQueue queue;
  // The regatta was added first, but turn 1 comes before turn 2: "eggs", then "ranks". The second
  // call passes true, which leaves out the event because it is in the rich summary. The event has
  // no window for a loss, so the last call adds only "sunk".
  activities.QueueVictory(queue, session, false);
  activities.QueueVictory(queue, session, true);
  activities.QueueLoss(queue, session);
  EXPECT_THAT(diary, ElementsAre("eggs", "ranks", "ranks", "sunk"));
}

TEST_F(GameSession, KeepsTheChosenBoostersWithoutTheEmptySlots) {
  M3GameSession session(mode, sequence, nullptr, {});
  auto chosen = std::make_shared<M3GameSession::BoosterIds>(std::initializer_list<std::uint32_t>{0, 7, 0, 8});
  // The list is changed in place, {0, 7, 0, 8} to {7, 8}, which is why chosen itself is compared
  // afterwards. Index 2 is then past the end and gives 0.
  session.SelectBoosters(chosen);
  EXPECT_THAT(*chosen, ElementsAre(7, 8));
  EXPECT_EQ(session.GetSelectedBoosterIdAt(1), 8u);
  EXPECT_EQ(session.GetSelectedBoosterIdAt(2), 0u);
}

TEST_F(GameSession, CountsMoneyAndGoals) {
  M3GameSession session(mode, sequence, nullptr, {});
  ItemAmount cost;
  cost.amount = 5;
  cost.proto_id = std::uint32_t(EnumStock::M3_LIFE);
  // A life is not money, so its 5 must leave the total alone; the same 5 as money count.
  session.AddOutlay(cost);
  EXPECT_EQ(session.used_money_total, 0);
  cost.proto_id = std::uint32_t(EnumStock::MONEY);
  session.AddOutlay(cost);
  EXPECT_EQ(session.used_money_total, 5);

  session.goals.New(3, 9);
  DataM3PendingSession data;
  session.goals.Save(data);
  M3GameSession::GoalsSummary loaded;
  loaded.Load(data);
  // Save writes three goals however many there are, so one comes back as three. The size is
  // asserted first because Get answers with zeros past the end, and the check of index 2 would
  // pass on a shorter list too.
  ASSERT_EQ(loaded.goal_stats.size(), 3u);
  EXPECT_EQ(loaded.Get(0).required, 9u);
  EXPECT_EQ(loaded.Get(2).required, 0u);
}

}  // namespace
}  // namespace game
