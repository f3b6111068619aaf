/*
 * Changes an Event from within its own listeners, and lets a Subscription outlive its Event.
 */
#include "engine/base/event.h"

#include <gtest/gtest.h>

#include <string>

namespace engine {
namespace {

TEST(Event, ListenersMayLeaveJoinAndEndTheEventDuringTheCall) {
  auto event = std::make_unique<Event<std::string>>();
  std::string heard;
  Subscription second;
  event->Add([&](const std::string& text) {
    heard += "1" + text;
    second.Leave();
    event->Add([&](const std::string&) { heard += "late"; });
  });
  second = event->Subscribe([&](const std::string&) { heard += "2"; });
  event->Add([&](const std::string&) {
    heard += "3";
    event.reset();
  });
  event->Add([&](const std::string&) { heard += "4"; });
  (*event)("a");
  // The first listener removes the second before its turn, and "late" joined too late for this
  // call. The fourth is still heard because the call holds the list itself.
  EXPECT_EQ(heard, "1a34");
}

TEST(Event, TokensOutliveTheEvent) {
  Subscription token;
  {
    Event<> event;
    token = event.Subscribe([] {});
    EXPECT_TRUE(event.HasListeners());
  }
  token.Leave();
}

}  // namespace
}  // namespace engine
