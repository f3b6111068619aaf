/*
 * Steps a Scenes by hand and checks when coroutines run, end and free their locals. Most tests let
 * the coroutines append words to one string, so a single comparison covers both what happened and
 * in which order. Comparing before and after a Step shows what ran inside the starting call and
 * what needed a frame.
 */
#include "engine/base/task.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace engine {
namespace {

class TaskTest : public testing::Test {
 protected:
  Scenes scenes;
  std::string heard;
};

// Its word appears when the coroutine's frame lets go of its locals, whether by finishing or by
// being destroyed.
struct Guard {
  std::string* heard;
  ~Guard() { *heard += "freed "; }
};

Task<int> Add(std::string* heard, int a, int b) {
  Guard guard{heard};
  *heard += "begin ";
  co_await Until{[] { return true; }};
  *heard += "met ";
  co_await NextFrame{};
  *heard += "next ";
  co_return a + b;
}

Task<int> AddThree(std::string* heard) {
  const int two = co_await Add(heard, 1, 1);
  co_return two + 1;
}

TEST_F(TaskTest, TheFirstStretchRunsInTheCallAndAConditionThatHoldsLosesNoFrame) {
  auto sum = AddThree(&heard);
  EXPECT_EQ(heard, "begin met ");
  // One step is enough for both tasks: Add finishes and makes AddThree ready, and the same loop
  // resumes it.
  scenes.Step(0.1f);
  EXPECT_EQ(heard, "begin met next freed ");
  ASSERT_TRUE(sum.IsDone());
  EXPECT_EQ(sum.Take(), 3);
}

Task<void> WaitSeconds(float seconds) {
  co_await Seconds{seconds};
}

TEST_F(TaskTest, SecondsCountScaledGameTimeFromTheNextFrameOn) {
  // Leaves a delta of 0.25 behind, which must not count for the task begun next. Of its 0.5
  // seconds the next step takes 0.25, the step at scale 0 takes nothing, and the last takes the
  // rest.
  scenes.Step(0.25f);
  auto half = WaitSeconds(0.5f);
  scenes.Step(0.25f);
  scenes.SetTimeScale(0);
  scenes.Step(5);
  EXPECT_FALSE(half.IsDone());
  scenes.SetTimeScale(1);
  scenes.Step(0.25f);
  EXPECT_TRUE(half.IsDone());
}

Task<void> Fail(bool at_once) {
  if (!at_once) co_await NextFrame{};
  throw Error("failed");
}

Task<void> Catch(std::string* heard, Task<void> task) {
  try {
    co_await std::move(task);
  } catch (const std::exception& e) {
    *heard += e.what();
  }
}

TEST_F(TaskTest, FailuresReachWhoeverAwaitsAndStayQuietOtherwise) {
  auto listening = ListenToLog([&](const LogEvent& event) { heard += "log " + event.text; });
  // Nobody awaits this one, so its failure must add no "log " to the text.
  Fail(false).Forget();
  auto caught = Catch(&heard, Fail(false));
  EXPECT_EQ(heard, "");
  scenes.Step(0.1f);
  EXPECT_EQ(heard, "failed");
  EXPECT_TRUE(caught.IsDone());
  heard.clear();
  std::vector<Task<void>> list;
  list.push_back(WaitSeconds(0.1f));
  // This task fails inside the call, yet nothing is heard before the step: All awaits in list
  // order, and the first task still waits.
  list.push_back(Fail(true));
  Catch(&heard, All(std::move(list))).Forget();
  EXPECT_EQ(heard, "");
  scenes.Step(0.2f);
  EXPECT_EQ(heard, "failed");
}

Task<int> AddOnWorker() {
  co_return co_await OnWorker([] { return 40; }) + 2;
}

TEST_F(TaskTest, WorkersHandTheirResultToTheMainThread) {
  auto sum = AddOnWorker();
  // Makes sure that the result is there before the step; otherwise the test would depend on the
  // speed of the threads.
  FinishWorkers();
  scenes.Step(0.1f);
  EXPECT_EQ(sum.Take(), 42);
}

class Host : public Component {
 public:
  Task<void> Inner(std::string* heard) {
    Guard guard{heard};
    co_await NextFrame{};
    value = 1;
    // The routine is on the stack here, so cancelling it only marks it. Its code goes on to the
    // next wait, and then the frames are destroyed.
    if (destroys) Owner().Destroy();
    value = 2;
    co_await NextFrame{};
    *heard += "never ";
  }
  Task<void> Outer(std::string* heard) {
    Guard guard{heard};
    co_await Inner(heard);
    *heard += "outer ";
  }
  int value = 0;
  bool destroys = false;
};

TEST_F(TaskTest, RoutinesDieWithTheirHostEvenIfTheyEndItThemselves) {
  auto& host = SceneObject::Create("host").Add<Host>();
  auto routine = host.StartRoutine(host.Outer(&heard));
  auto waiting = [](Routine routine, std::string* heard) -> Task<void> {
    co_await routine;
    *heard += "ended ";
  }(routine, &heard);
  host.destroys = true;
  scenes.Step(0.1f);
  EXPECT_FALSE(routine.IsRunning());
  // The two guards are those of Outer and Inner, as Outer's frame takes the task it awaits along.
  // Awaiting a stopped routine throws nothing, so "ended " follows in the same step.
  EXPECT_EQ(heard, "freed freed ended ");

  heard.clear();
  auto& hidden = SceneObject::Create("hidden").Add<Host>();
  hidden.StartRoutine(hidden.Outer(&heard));
  // Ends the routine at once, without a step, so Inner never gets past its first wait and value
  // stays 0.
  hidden.Owner().SetActive(false);
  EXPECT_EQ(heard, "freed freed ");
  scenes.Step(0.1f);
  EXPECT_EQ(hidden.value, 0);
}

Task<void> AwaitToItsEnd(std::string* heard) {
  co_await AddThree(heard).ToItsEnd();
  *heard += "never ";
}

TEST_F(TaskTest, ATaskAwaitedToItsEndRunsOnWhenWhoeverAwaitsItIsGone) {
  auto& host = SceneObject::Create("host").Add<Host>();
  host.StartRoutine(AwaitToItsEnd(&heard));
  // Destroys the awaiter and its handle to AddThree. That task lives on because its own promise
  // holds a reference to the core.
  host.Owner().Destroy();
  EXPECT_EQ(heard, "begin met ");
  scenes.Step(0.1f);
  EXPECT_EQ(heard, "begin met next freed ");
}

TEST(Tasks, EndBeforeTheObjectsThatTheyUse) {
  struct Used : Component {
    ~Used() override { *heard += "object "; }
    std::string* heard = nullptr;
  };
  // Stands outside the block because the guard and the object both write to it while Scenes is
  // being destroyed.
  std::string heard;
  {
    Scenes scenes;
    SceneObject::Create("used").Add<Used>().heard = &heard;
    Add(&heard, 1, 1).Forget();
  }
  EXPECT_EQ(heard, "begin met freed object ");
}

TEST_F(TaskTest, WhatARoutineThrowsIsLogged) {
  auto listening = ListenToLog([&](const LogEvent& event) { heard += event.text + " "; });
  auto& host = SceneObject::Create("host").Add<Host>();
  // This one has already failed when StartRoutine receives it, while the next fails during the
  // step. Each must be logged once.
  host.StartRoutine(Fail(true));
  host.StartRoutine(Fail(false));
  scenes.Step(0.1f);
  EXPECT_EQ(heard, "failed failed ");
}

TEST_F(TaskTest, MayBeginInAWorkThatHasDestroyedItsAuthor) {
  struct Author final : Object {};
  auto author = std::make_unique<Author>();
  const AtWork at_work(author.get());
  author.reset();
  // A new task notes who is at work as its author, and here that object is already gone.
  const Task<void> begun = []() -> Task<void> { co_await NextFrame{}; }();
  EXPECT_FALSE(begun.IsDone());
}

TEST_F(TaskTest, CancellingEndsATaskWhereItWaitsAndTellsItsAwaiter) {
  CancelSource source;
  auto sum = AddThree(&heard);
  source.Add(sum);
  auto caught = [](Task<int>& sum, std::string* heard) -> Task<void> {
    try {
      co_await sum.ToItsEnd();
    } catch (const Cancelled&) {
      *heard += "cancelled ";
    }
  }(sum, &heard);
  // Frees the frames of AddThree and Add at once, but only makes the awaiter ready. It hears of
  // the cancellation in the next step.
  source.Cancel();
  EXPECT_EQ(heard, "begin met freed ");
  scenes.Step(0.1f);
  EXPECT_EQ(heard, "begin met freed cancelled ");
}

Task<void> Record(std::string* heard) {
  co_await EndOfFrame{};
  *heard += "end ";
  co_await EndOfFrame{};
  *heard += "end ";
}

TEST_F(TaskTest, TheEndOfTheFrameComesAfterDrawingAndOncePerFrame) {
  scenes.draw = [&] { heard += "draw "; };
  // The second wait begins while the first step's end is being handled. It joins the queue for the
  // next frame, so each step gives one "end ".
  Record(&heard).Forget();
  scenes.Step(0.1f);
  EXPECT_EQ(heard, "draw end ");
  scenes.Step(0.1f);
  EXPECT_EQ(heard, "draw end draw end ");
}

}  // namespace
}  // namespace engine
