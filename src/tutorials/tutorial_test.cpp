/*
 * Drives Tutorial with scripts that wait, refuse or throw, and compares the order of what is
 * heard. Events and completion callbacks write to the same list, heard, so one comparison covers
 * both what happened and in which order. RunTutorial only prepares a lesson; its script and its
 * events come with Tick.
 */
#include "tutorials/tutorial.h"

#include <gmock/gmock.h>

#include "common/in_game_events.h"
#include "records/progression/tutorials.h"
#include "records/save/state.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// With 0 it ends without waiting, so the script goes straight on to its next call.
Wait<> Script_Lesson(std::int32_t ticks) {
  while (ticks-- > 0) co_await NextTick{};
}
OrFail<void> Script_Refuse() {
  return Fail{};
}
void Script_Break() {
  throw Error("broken");
}
// Counts the blocks in force: BlockTemp adds one, and the Undo it returns takes it back when the
// script ends, however that comes about.
int blocks = 0;
Undo Script_BlockTemp() {
  ++blocks;
  return [] { --blocks; };
}

const NativeList& Lessons() {
  static const NativeList natives{Fn("Lesson", Script_Lesson, {"ticks"}), Fn("Refuse", Script_Refuse),
                                  Fn("Break", Script_Break), Fn("BlockTemp", Script_BlockTemp)};
  return natives;
}

struct Tutorials : testing::Test {
  Tutorials() {
    vexa::Module lessons("lessons");
    lessons.Function("long", {}, {vexa::Call("Lesson", 2)}).Function("refused", {}, {vexa::Call("Refuse")});
    // "broken0" throws without having waited, "broken2" only when it is resumed after its wait.
    for (const int ticks : {0, 2})
      lessons.Function(("broken" + std::to_string(ticks)).c_str(), {},
                       {vexa::Call("BlockTemp"), vexa::Call("Lesson", ticks), vexa::Call("Break")});
    // The deferred call throws as well, so this script fails a second time while it is being wound
    // up.
    lessons.Function("broken to the end", {},
                     {vexa::Defer({vexa::Call("Break")}), vexa::Call("Lesson", 1), vexa::Call("Break")});
    scripts.Add({lessons});
    first = Proto(7, "long");
    second = Proto(8, "long");
    refused = Proto(9, "refused");
    events.OnEvent.Add([this](const auto& event) {
      EXPECT_EQ(event.arg, event.sender_id);
      heard.push_back(NameOfEvent(event.e) + std::to_string(event.arg));
    });
    tutorial.Init(events);
  }
  ~Tutorials() { tutorial.Clear(); }

  static ProtoTutorial Proto(std::uint32_t id, const char* script) {
    ProtoTutorial proto;
    proto.id = id;
    proto.script = vexa::Reference("lessons", script);
    return proto;
  }
  // Cuts off the first eight characters of the event's text, so that the start of tutorial 7 is
  // heard as "Started 7".
  static std::string NameOfEvent(EnumInGameEvent event) { return EventText(event).substr(8) + " "; }
  Tutorial::Action Tells(std::string what) {
    return [this, what] { heard.push_back(what); };
  }
  // Five ticks are more than the longest script here needs, so a call without a number sees a
  // lesson through to its end.
  void Tick(int ticks = 5) {
    while (ticks-- > 0) tutorial.Tick();
  }

  TestScripts scripts{&Lessons()};
  InGameEvents events;
  Tutorial tutorial;
  ProtoTutorial first, second, refused;
  std::vector<std::string> heard;
};

TEST_F(Tutorials, AreShownOnceUnlessForced) {
  EXPECT_TRUE(tutorial.RunTutorial(first, {.on_complete = Tells("done")}));
  EXPECT_EQ(tutorial.GetTutorialState(7), EnumTutorialState::Active);
  // The state is Active at once, but the Started event waits for the first tick.
  EXPECT_THAT(heard, IsEmpty());
  Tick();
  EXPECT_THAT(heard, ElementsAre("Started 7", "Complete 7", "done"));
  EXPECT_EQ(tutorial.GetTutorialState(7), EnumTutorialState::Complete);
  EXPECT_FALSE(tutorial.IsBusy());

  heard.clear();
  // For a completed tutorial the callback runs inside RunTutorial itself, without events, and the
  // result false says that nothing was started.
  EXPECT_FALSE(tutorial.RunTutorial(first, {.on_complete = Tells("known")}));
  EXPECT_FALSE(tutorial.IsBusy());
  EXPECT_THAT(heard, ElementsAre("known"));
  EXPECT_TRUE(tutorial.RunTutorial(first, {.force_run = true}));
}

TEST_F(Tutorials, GiveWayToTheNext) {
  tutorial.RunTutorial(first, {.on_complete = Tells("never")});
  // One tick starts the first lesson and leaves it waiting, so the second cuts it off halfway. The
  // first then gets neither an event for its end nor its callback, and stays Active.
  Tick(1);
  tutorial.RunTutorial(second, {.on_complete = Tells("done")});
  Tick();
  EXPECT_THAT(heard, ElementsAre("Started 7", "Started 8", "Complete 8", "done"));
  EXPECT_EQ(tutorial.GetTutorialState(7), EnumTutorialState::Active);
}

// The callback runs after a failure too, so whoever waits for the lesson can go on. The state goes
// back to Inactive, not to Complete.
TEST_F(Tutorials, AreNotKnownAfterAFailure) {
  tutorial.RunTutorial(refused, {.on_complete = Tells("done")});
  Tick();
  EXPECT_THAT(heard, ElementsAre("Started 9", "Cancelled 9", "done"));
  EXPECT_EQ(tutorial.GetTutorialState(9), EnumTutorialState::Inactive);
}

TEST_F(Tutorials, GiveWayWhenTheyBreak) {
  for (const char* script : {"broken0", "broken2", "broken to the end"}) {
    SCOPED_TRACE(script);
    heard.clear();
    const ProtoTutorial broken = Proto(9, script);
    tutorial.RunTutorial(broken, {.on_complete = Tells("done")});
    Tick();
    EXPECT_THAT(heard, ElementsAre("Started 9", "Cancelled 9", "done"));
    // The block taken before the throw has been undone.
    EXPECT_EQ(blocks, 0);
    EXPECT_FALSE(tutorial.IsBusy());
  }
}

TEST_F(Tutorials, EndOnceForAListenerThatBreaks) {
  // This listener throws at every event, which must neither end the lesson a second time nor hold
  // back its callback.
  events.OnEvent.Add([](const auto&) { throw Error("deaf"); });
  tutorial.RunTutorial(first, {.on_complete = Tells("done")});
  Tick();
  EXPECT_THAT(heard, ElementsAre("Started 7", "Complete 7", "done"));
}

TEST_F(Tutorials, TakeBackWhatTheyLeftOnceAllHaveEnded) {
  tutorial.RunTutorial(first);
  tutorial.AfterAll(Tells("free"));
  Tick(1);
  tutorial.RunTutorial(second);
  Tick(1);
  // The change from one lesson to the next does not count as the end of all, so "free" is not
  // heard yet.
  EXPECT_THAT(heard, ElementsAre("Started 7", "Started 8"));
  tutorial.Clear();
  Tick(1);
  EXPECT_THAT(heard, ElementsAre("Started 7", "Started 8", "free"));
}

TEST_F(Tutorials, CanAllBeSkipped) {
  // The flag is static and would outlast this test, so it is set back below. While it is on, the
  // second lesson does not push out the first: both complete, in the order they were asked for,
  // and both callbacks run.
  Tutorial::debug_skip_all.Set(true);
  tutorial.RunTutorial(first, {.on_complete = Tells("one")});
  tutorial.RunTutorial(second, {.on_complete = Tells("two")});
  Tick(2);
  Tutorial::debug_skip_all.Set(false);
  EXPECT_THAT(heard, ElementsAre("Started 7", "Complete 7", "one", "Started 8", "Complete 8", "two"));
}

TEST_F(Tutorials, BeginAnewWhereTheGameWasClosed) {
  tutorial.SetTutorialState(5, EnumTutorialState::Complete);
  EXPECT_THAT(heard, ElementsAre("Complete 5"));
  tutorial.RunTutorial(first);
  EXPECT_EQ(tutorial.GetTutorialState(6), EnumTutorialState::Inactive);
  DataGame state;
  tutorial.Save(state);
  // These are 5, 7 and 6: merely asking for the state of 6 has given it an entry.
  EXPECT_EQ(state.tutorials.size(), 3u);
  state.tutorials[0].step = 4;
  // An entry with nothing filled in, which must be gone after loading and saving: four go in and
  // three come out.
  state.tutorials.emplace_back();

  Tutorial loaded;
  loaded.Load(state);
  EXPECT_EQ(loaded.GetTutorialState(5), EnumTutorialState::Complete);
  // It was saved as Active, but its script does not run after loading, so it counts as not yet
  // shown.
  EXPECT_EQ(loaded.GetTutorialState(7), EnumTutorialState::Inactive);
  loaded.Save(state);
  ASSERT_EQ(state.tutorials.size(), 3u);
  EXPECT_EQ(state.tutorials[0].step, 4);
}

}  // namespace
}  // namespace game
