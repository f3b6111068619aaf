// The servers' part in the statistics: they take reports and the facts about the player, and know where the player
// came from. Reports come only when a test has asked for them.
#pragma once

#include <string>
#include <vector>

#include "records/analytics/report.h"

namespace game {

class Gateway;
class RunningGame;

class StatisticsService {
 public:
  static constexpr const char* TOKEN = "token-of-the-tests";

  explicit StatisticsService(Gateway& gateway);
  static void AskForReports(RunningGame& game);  // before the start

  // Events returns all events of this class that have come, the oldest first.
  template <class T = AnalyticsEvent>
  std::vector<const T*> Events() const {
    std::vector<const T*> found;
    for (const AnalyticsReport& report : reports)
      for (const Poly<AnalyticsEvent>& event : report.events)
        if (const T* const one = event.as<T>()) found.push_back(one);
    return found;
  }

  std::vector<AnalyticsReport> reports;
  int status = 200;      // of its answers to reports; it takes none with another
  std::string campaign;  // empty: the player came unasked
};

}  // namespace game
