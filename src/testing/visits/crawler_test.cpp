#include "testing/visits/crawler.h"

#include <gtest/gtest.h>

#include <csignal>

#include "engine/canvas/button.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

// docs/testing.md says how to press everything.
TEST(Crawler, FindsAWayHomeFromClubsWhoseServersRefuse) {
  Crawler crawler(Crawler::Servers::Refuse, 1);
  crawler.Crawl({FindVisit("my_club")});
  EXPECT_GE(crawler.presses(), 3);
  EXPECT_EQ(crawler.faults(), 0);
}

TEST(Crawler, OutlivesACrashAndTellsOfIt) {
  GameState visit = FindVisit("coming_soon");
  visit.lead = [lead = visit.lead](PlayedGame& game) {
    lead(game);
    game.Get("close_btn").GetOrAdd<Button>().on_click.Add([] { std::raise(SIGKILL); });
  };
  Crawler crawler(Crawler::Servers::Answer, 1);
  crawler.Crawl({visit});
  EXPECT_EQ(crawler.faults(), 1);
}

}  // namespace
}  // namespace game
