// The one door through which the game reports what players do.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "records/analytics/level_events.h"

namespace game {

class M3GameSession;

// Between EventBegin and EventCommit every item gained or spent is written down with the event.
class GameAnalytics {
 public:
  template <class Event>
  static Event MakeEvent() {
    return {};  // stub: the header that all events share
  }
  template <class Event>
  static Event MakeEventBooster(std::uint32_t) {
    return {};  // stub: the booster and the level that is played
  }
  static void EventBegin(Poly<AnalyticsEvent>) {}  // stub: keeps the event and logs what is exchanged
  static void EventCommit() {}                     // stub: sends it
  static bool HasPendingEvent() { return false; }  // stub: whether one is kept
  static void DiscardPendingEvent() {}             // stub: drops it and closes the log
  static void Event(const AnalyticsEvent&) {}      // stub: sends one
  static AnalyticsEvent MakeFacebookLoginEvent(std::int32_t /*status*/, std::string_view, std::int32_t /*ab_group*/) {
    return {};  // stub: how signing in ended
  }
  static AnalyticsEvent MakeAppleLoginEvent(std::int32_t /*status*/, std::string_view, std::int32_t /*ab_group*/) {
    return {};  // stub: the same
  }
  static void DiagnosticMessage(std::string_view) {}  // stub: sends a text

  static void M3LevelStarted(const AnalyticsM3Level&, std::int32_t /*seed*/) {}  // stub: sends the start
  static EventM3LevelFinished M3LevelFinishedMake(const AnalyticsM3Level& level, bool won, std::int32_t seed,
                                                  const M3GameSession&) {
    EventM3LevelFinished event;  // stub: what the attempt used, and how far it came
    event.level_id = level.id;
    event.level_num = level.num;
    event.sequence = level.sequence;
    event.attempt = level.attempt;
    event.level_rev = level.revision;
    event.seed = seed;
    event.won = won;
    return event;
  }
  static void OnboardingComplete() {}  // stub: sends that the player knows the game

  static void AppStart() {}         // stub: the program has started
  static void AppPause() {}         // stub: it leaves the screen
  static void AppResume() {}        // stub: it is back
  static void ResetValidation() {}  // stub: forgets what events are checked against

  // The action's exchanges go into the pending event, or into the fallback when there is none.
  template <class Action>
  static void SafeguardTracking(Poly<AnalyticsEvent> fallback, Action action) {
    if (HasPendingEvent()) return action();
    EventBegin(std::move(fallback));
    action();
    EventCommit();
  }
};

}  // namespace game
