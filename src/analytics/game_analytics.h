// The one door through which the game reports what players do.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "core/device/device_id.h"
#include "core/text/text.h"
#include "records/analytics/app_events.h"
#include "records/analytics/level_events.h"
#include "records/analytics/reward_events.h"
#include "records/analytics/shop_events.h"
#include "records/analytics/social_events.h"
#include "records/analytics/window_kinds_enums.h"

namespace game {

class M3GameSession;
struct AdShowResult;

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
  static EventFacebookLogin MakeFacebookLoginEvent(std::int32_t status, std::string_view name, std::int32_t ab_group) {
    return MakeLoginEvent<EventFacebookLogin>(status, name, ab_group);
  }
  static EventAppleLogin MakeAppleLoginEvent(std::int32_t status, std::string_view name, std::int32_t ab_group) {
    return MakeLoginEvent<EventAppleLogin>(status, name, ab_group);
  }
  static EventPinefieldLogin MakePinefieldLoginEvent(std::int32_t status, std::string_view name,
                                                     std::int32_t ab_group) {
    return MakeLoginEvent<EventPinefieldLogin>(status, name, ab_group);
  }
  static EventUIOpen MakeUIOpenEvent(std::string_view ui_name, std::int32_t ab_group) {
    auto event = MakeEvent<EventUIOpen>();
    event.ui_name = Truncate(ui_name, 32);
    event.ab_group_index = ab_group;
    return event;
  }
  static EventButtonPressed MakeButtonPressedEvent(std::string_view button_name, std::int32_t ab_group) {
    auto event = MakeEvent<EventButtonPressed>();
    event.button_name = Truncate(button_name, 64);
    event.ab_group_index = ab_group;
    return event;
  }
  static EventAdSegmentChange MakeAdSegmentChangeEvent(std::string segment, std::string old_segment, double revenue,
                                                       bool promotion_up) {
    auto event = MakeEvent<EventAdSegmentChange>();
    event.new_segment = std::move(segment);
    event.old_segment = std::move(old_segment);
    event.revenue = revenue;
    event.device_id = DeviceId();
    event.promotion_up = promotion_up;
    return event;
  }
  static EventRewardedAdImpression MakeAdEvent(const AdShowResult&) {
    return {};
  }  // stub: what was shown, and what it paid
  static EventProtractedFail MakeProtractedFailEvent(EnumProtractedFailWndType, std::uint32_t /*index*/) {
    return {};  // stub: the player's attempts and purchases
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

 private:
  template <class Login>
  static Login MakeLoginEvent(std::int32_t status, std::string_view name, std::int32_t ab_group) {
    auto event = MakeEvent<Login>();
    event.status = status;
    event.name = Truncate(name, 64);
    event.ab_group_index = ab_group;
    return event;  // stub: the session and the screen
  }
};

}  // namespace game
