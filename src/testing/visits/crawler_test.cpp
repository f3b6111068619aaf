/*
 * Runs the crawler one press deep: over a real visit whose servers refuse, and over a visit whose
 * close button has been rewired to misbehave, where exactly one fault must be counted.
 */
#include "testing/visits/crawler.h"

#include <gtest/gtest.h>

#include <csignal>

#include "engine/canvas/button.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

GameState WithCloseButton(void (*on_click)()) {
  GameState visit = FindVisit("coming_soon");
  // The old lead is captured by copy, since the assignment replaces the one that it calls.
  visit.lead = [=, lead = visit.lead](PlayedGame& game) {
    lead(game);
    auto& listeners = game.Get("close_btn").GetOrAdd<Button>().on_click;
    listeners.Clear();
    listeners.Add(on_click);
  };
  return visit;
}

// docs/testing.md says how to press everything.
TEST(Crawler, FindsAWayHomeFromClubsWhoseServersRefuse) {
  Crawler crawler(Crawler::Servers::Refuse, 1);
  crawler.Crawl({FindVisit("my_club")});
  EXPECT_GE(crawler.presses(), 3);
  EXPECT_EQ(crawler.faults(), 0);
}

TEST(Crawler, OutlivesACrashAndTellsOfIt) {
  Crawler crawler(Crawler::Servers::Answer, 1);
  // SIGKILL can't be caught, so the copy that dies can't report it itself; the fault has to come
  // from the process that waits for it.
  crawler.Crawl({WithCloseButton([] { std::raise(SIGKILL); })});
  EXPECT_EQ(crawler.faults(), 1);
}

TEST(Crawler, TellsOfAWindowThatWaitsUnseen) {
  Crawler crawler(Crawler::Servers::Answer, 1);
  crawler.Crawl({WithCloseButton([] { UI::OpenAsync(WindowClass::Named("UIAddLives")).Forget(); })});
  EXPECT_EQ(crawler.faults(), 1);
}

}  // namespace
}  // namespace game
