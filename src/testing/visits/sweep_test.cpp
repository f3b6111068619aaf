#include "testing/visits/sweep.h"

#include <gtest/gtest.h>

#include <csignal>

#include "save/configs.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

// docs/testing.md says how to try more.
TEST(Sweep, FindsNoFaultAfterAFewChanges) {
  Sweep sweep("1");
  sweep.Run({FindVisit("regatta_welcome")}, 2);
  EXPECT_GE(sweep.changes(), 2);
  EXPECT_EQ(sweep.faults(), 0);
}

TEST(Sweep, FindsNoFaultWhenAFeatureLosesWhatItIsAbout) {
  Sweep sweep;
  sweep.Run(FindVisit("regatta_welcome"), {"@royal_regatta stages emptied"});
  sweep.Run(FindVisit("river_rumble_demo"), {"@river_rumble/lilies main_ui.prefab emptied"});
  sweep.Run(FindVisit("event_fish_guide"), {"@item/gvnt/elephant removed"});
  EXPECT_EQ(sweep.faults(), 0);
}

TEST(Sweep, TellsOfAReleaseThatTheGameDoesNotOutlive) {
  GameState visit{.name = "a house that needs its news"};
  visit.lead = [](PlayedGame&) {
    if (!G::self->conf->Find<ConfBase>("@news")) std::raise(SIGKILL);
  };
  Sweep sweep;
  sweep.Run(visit, {"@news removed"});
  EXPECT_EQ(sweep.faults(), 2);  // for newcomers, and for players who have been there
}

}  // namespace
}  // namespace game
