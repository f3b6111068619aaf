// Paths under which the line statistics count events: by their own rules, and the common ones where they have none.
#pragma once

#include <string>

#include "analytics/event_table.h"

namespace game {

struct AnalyticsEvent;

struct LinePath {
  static LinePath Of(const AnalyticsEvent& event);
  static void Add(std::initializer_list<EventTable<std::string>::Row> rows);  // of a feature's own events

  std::string path;  // empty: the event is not counted
  bool with_resources = false;
};

}  // namespace game
