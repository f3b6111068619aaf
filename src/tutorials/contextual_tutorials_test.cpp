/*
 * Checks in which order tutorials are offered, with one list for the house, one for levels and
 * three events. As tutorials are completed or given up one by one, the answer moves from the
 * house's list to the events, and from the latest event to the one before. At the end a running
 * tutorial must silence the offers.
 */
#include "tutorials/contextual_tutorials.h"

#include <gtest/gtest.h>

#include "common/in_game_events.h"
#include "records/progression/tutorials.h"
#include "script/natives/core_natives.h"
#include "testing/game/test_events.h"
#include "testing/test_scripts.h"
#include "tutorials/tutorial.h"

namespace game {
namespace {

// An event that teaches one tutorial, with no condition set for it. An inactive one is marked as
// finished.
struct TeachingEvent : TestGvnt, IGvntWithContextualTutorials {
  TeachingEvent(std::uint32_t id, bool active) {
    tutorials.resize(1), tutorials[0].tutorial_id = id;
    if (!active) info.status = EnumGvntStatus::Finished;
  }
  const std::vector<ConfContextualTutorial>& GetContextualTutorials() const override { return tutorials; }

  std::vector<ConfContextualTutorial> tutorials;
};

TEST(ContextualTutorials, OfferTheFirstThatIsNewAndDue) {
  TestScripts scripts{&DiagnosticNatives()};
  vexa::Module when("when");
  when.Function("never", {}, {vexa::Return(false)})
      .Function("broken", {}, {vexa::Call("Throw", "no"), vexa::Return(true)});
  scripts.Add({when});
  InGameEvents events;
  Tutorial mgr;
  mgr.Init(events);
  ConfContextualTutorials conf;
  const auto add = [](std::vector<ConfContextualTutorial>& list, std::uint32_t id, ConfVEXA condition = {}) {
    list.emplace_back().tutorial_id = id;
    list.back().start_condition = condition;
  };
  add(conf.tutorials, 1, vexa::Reference("when", "never"));
  add(conf.tutorials, 2, vexa::Reference("when", "broken"));
  add(conf.tutorials, 3);
  add(conf.tutorials, 4);
  add(conf.m3_tutorials, 5);
  ContextualTutorials due(mgr, conf);
  EmptyGvntHub hub;
  TeachingEvent first(6, true), second(7, true), over(8, false);
  // The finished event stands last, where the search begins, so the later answer 7 also shows that
  // it was passed over.
  hub.available = {&first, &second, &over};

  EXPECT_EQ(due.GetM3TutorialIdToRun(), 5u);
  // Tutorial 1 has a condition that is false and tutorial 2 one that throws, which must count as
  // not due, so 3 is the first left.
  EXPECT_EQ(due.GetTutorialIdToRun(hub), 3u);
  mgr.SetTutorialState(3, EnumTutorialState::Complete);
  EXPECT_EQ(due.GetTutorialIdToRun(hub), 4u);
  mgr.SetTutorialState(4, EnumTutorialState::Complete);
  EXPECT_EQ(due.GetTutorialIdToRun(hub), 7u) << "the latest event";
  due.GiveUp(7);
  EXPECT_EQ(due.GetTutorialIdToRun(hub), 6u);

  ProtoTutorial running;
  // The id is one from the house's list, or IsRunningAny would not count it.
  running.id = 1;
  mgr.RunTutorial(running);
  EXPECT_TRUE(due.IsRunningAny());
  EXPECT_EQ(due.GetM3TutorialIdToRun(), 0u);
  // Clear sets no state itself. It is the idle manager that turns the answer.
  mgr.Clear();
  EXPECT_FALSE(due.IsRunningAny());
}

}  // namespace
}  // namespace game
