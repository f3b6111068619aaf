// Paths under which the line statistics count events: by their own rules, and the common ones where they have none.
#pragma once

#include <string>

namespace game {

struct AnalyticsEvent;

struct LinePath {
  static LinePath Of(const AnalyticsEvent& event);

  std::string path;  // empty: the event is not counted
  bool with_resources = false;
};

}  // namespace game
