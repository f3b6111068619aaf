/*
 * These tests check how the board runs script tasks inside its ticks. Each wraps a lambda in a
 * behaviour tree node, hands it to AddTask and records what the node did over some ticks. They
 * cover the order of runs, the bomb tracker that a task inherits, and how tasks end by success, by
 * an error or with the board.
 */
#include "match3/sim/setup/task_manager.h"

#include <gmock/gmock.h>

#include "testing/board/drawn_board.h"

namespace game {
namespace {

using testing::ElementsAre;

class TestTask : public BehaviorTreeTerminalNode {
 public:
  explicit TestTask(std::function<BHS()> work, int* stops = nullptr) : work(std::move(work)), stops(stops) {}
  BHS execute() override { return work(); }
  // Counts the ends of the node, so that a test can tell a task that was stopped from one that is
  // merely no longer run.
  void deinit() override {
    if (stops) ++*stops;
  }

 private:
  std::function<BHS()> work;
  int* stops;
};

RunnableNode Task(std::function<BHS()> work, int* stops = nullptr) {
  return std::make_shared<TestTask>(std::move(work), stops);
}

TEST(BoardTasks, RunOnceATickAndWithThemThoseTheyAdd) {
  DrawnBoard board("r g");
  M3Sim& m3 = board.Start();
  std::vector<std::string> runs;
  const RunnableNode task = Task([&] {
    runs.push_back("a" + std::to_string(m3.tick_num()));
    // This task is added in the middle of tick 1 and still runs in that tick, hence "b" between
    // "a1" and "a2".
    if (m3.tick_num() == 1) m3.AddTask(Task([&] { return runs.push_back("b"), BHS::SUCCESS; }));
    return m3.tick_num() == 2 ? BHS::SUCCESS : BHS::RUNNING;
  });
  m3.AddTask(task);
  // Adding a node that is already running changes nothing: "a1" is expected once, not twice.
  m3.AddTask(task);
  board.Tick();
  EXPECT_FALSE(m3.IsIdle({.check_marks = true, .check_tasks = true}));
  EXPECT_TRUE(m3.IsIdle({.check_marks = true}));
  // The task succeeds in tick 2, and tick 3 shows that it is not run again.
  board.Tick(2);
  EXPECT_THAT(runs, ElementsAre("a1", "b", "a2"));
  EXPECT_FALSE(m3.tasks->IsBusy());
}

TEST(BoardTasks, KeepTheTraceOfTheBombThatStartedThem) {
  DrawnBoard board("H~ r g");
  M3Sim& m3 = board.Start();
  std::vector<std::string> trace;
  m3.DeclareAboveBombDamageTracker(KindOf(M3Mats::carpet), [&trace](M3Pos pos) { trace.push_back(pos.ToString()); });
  m3.DeclareBomb(KindOf(M3Chips::hbomb), [&m3](const M3Action&) {
    // The position x:0 in the trace comes from setting off the bomb. The task then hits x:1 in its
    // first run and x:2 in its second, where it ends.
    m3.AddTask(Task([&m3, x = 0]() mutable {
      m3.DamageAt({++x, 0}, M3DamageType::BOMB_DIRECT);
      return x == 2 ? BHS::SUCCESS : BHS::RUNNING;
    }));
  });
  m3.TryActivateAt({0, 0});
  board.Tick(3);
  EXPECT_THAT(trace, ElementsAre("x:0,y:0", "x:1,y:0", "x:2,y:0"));
  EXPECT_EQ(m3.PeekBombDamageTracker(), nullptr);
}

TEST(BoardTasks, StopWithTheBoardAndTellOfTheirErrors) {
  int stops = 0;
  {
    DrawnBoard board("r g");
    M3Sim& m3 = board.Start();
    m3.AddTask(Task([] { return BHS::RUNNING; }, &stops));
    board.Tick();
    EXPECT_EQ(stops, 0);
    m3.AddTask(Task([]() -> BHS { throw Error("no such target"); }));
    EXPECT_THROW(m3.Tick(), ScriptError);
  }
  // Leaving the block destroys the board, which stops the task that was still running, and stops
  // it just once.
  EXPECT_EQ(stops, 1);
}

}  // namespace
}  // namespace game
