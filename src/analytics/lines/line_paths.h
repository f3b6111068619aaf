// Paths under which the line statistics count events: by their own rules, and the common ones where they have none.
#pragma once

#include <string>

#include "analytics/event_table.h"

namespace game {

struct AnalyticsEvent;

struct LinePath {
  static LinePath Of(const AnalyticsEvent& event);
  // Add is for features that keep the paths of their events themselves, as they register.
  static void Add(std::initializer_list<EventTable<std::string>::Row> rows, bool with_resources = true);

  std::string path;  // empty: the event is not counted
  bool with_resources = false;
};

}  // namespace game
