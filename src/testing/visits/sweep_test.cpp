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
  EXPECT_EQ(sweep.stops(), 0);
}

TEST(Sweep, FindsNoStopWhenAFeatureLosesWhatItIsAbout) {
  Sweep sweep;
  sweep.Run(FindVisit("regatta_welcome"), {"@royal_regatta stages emptied later"});
  sweep.Run(FindVisit("river_rumble_demo"), {"@river_rumble/lilies main_ui.prefab emptied"});
  sweep.Run(FindVisit("event_fish_guide"), {"@item/gvnt/elephant removed later"});
  sweep.Run(FindVisit("merge_greenhouse"), {"@gvnt/hills_greenhouse22/ui_actions removed later"});
  sweep.Run(FindVisit("decor_lesson"), {"@shop/decor/hall_sofa removed"});
  sweep.Run(FindVisit("event_place"), {"UIGvntLocationHud fails"});
  sweep.Run(FindVisit("event_tasks"), {"UIGvntQuestTasksMain fails"});
  EXPECT_EQ(sweep.stops(), 0);
}

TEST(Sweep, FindsNoLossWhenAFeatureLosesSomethingElse) {
  Sweep sweep;
  sweep.Run(FindVisit("mahjong"), {"@gvnt/mahjong_boat_club22/hints removed"});
  sweep.Run(FindVisit("fireworks"), {"@item/clothing/slagger/slagger_default_suit removed"});
  sweep.Run(FindVisit("event_tasks"), {"@gvnt/pirate21/paths hud_icon_mark emptied later"});
  EXPECT_EQ(sweep.stops() + sweep.losses(), 0);
}

TEST(Sweep, TellsOfAReleaseThatTheGameDoesNotOutlive) {
  GameState visit{.name = "a house that needs its news"};
  visit.lead = [](PlayedGame&) {
    if (!G::self->conf->Find<ConfBase>("@news")) std::raise(SIGKILL);
  };
  Sweep sweep;
  sweep.Run(visit, {"@news removed"});
  EXPECT_EQ(sweep.stops(), 1);
}

TEST(Sweep, TellsOfAWindowThatARecordHasTakenAlong) {
  Sweep sweep;
  sweep.Run(FindVisit("rug"), {"@mesa/jigsaw/rug removed"});
  EXPECT_EQ(sweep.losses(), 1);
}

}  // namespace
}  // namespace game
