// HeardEvents keeps every event that is reported while it lives, and passes it on to the reporter that was there
// before. In a running game make it after the start, and let it go before a restart.
#pragma once

#include <vector>

#include "analytics/analytics_extensions.h"
#include "analytics/game_analytics.h"

namespace game {

class HeardEvents final : public AnalyticsReporter {
 public:
  HeardEvents() {
    GameAnalytics::SetReporter(this);
    events.clear();  // what earlier tests have left waiting
  }
  ~HeardEvents() override {
    if (GameAnalytics::GetReporter() == this) GameAnalytics::SetReporter(next);
  }

  void ReportEvent(AnalyticsEvent& event) override {
    events.push_back(AnalyticsExtensions::Copy(event));
    if (next) next->ReportEvent(event);
  }
  void SetCustomUserProperty(std::string_view key, const PropertyValue& value) override {
    if (next) next->SetCustomUserProperty(key, value);
  }

  // Of returns the events of this class, the oldest first.
  template <class T>
  std::vector<T> Of() const {
    std::vector<T> found;
    for (const Poly<AnalyticsEvent>& event : events)
      if (const T* const one = event.as<T>()) found.push_back(*one);
    return found;
  }

  std::vector<Poly<AnalyticsEvent>> events;

 private:
  AnalyticsReporter* const next = GameAnalytics::GetReporter();
};

}  // namespace game
