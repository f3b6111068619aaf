// The one door through which the game reports what players do. Main thread only.
//
//   auto event = GameAnalytics::MakeEvent<EventQuestReward>();
//   GameAnalytics::Event(event);  // or, with what an action spends and receives:
//
//   GameAnalytics::EventBegin(event);
//   inventory.Add(rewards);
//   GameAnalytics::EventCommit();
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "analytics/analytics_reporter.h"
#include "records/analytics/app_events.h"
#include "records/analytics/level_events.h"
#include "records/analytics/reward_events.h"
#include "records/analytics/shop_events.h"
#include "records/analytics/social_events.h"
#include "records/analytics/window_kinds_enums.h"
#include "records/events/mahjong_field_enums.h"
#include "records/events/merge_field_enums.h"

namespace game {

class AnalyticsExchangeLog;
class IGvnt;
class M3GameSession;
struct AdShowResult;
struct EventBillingPayment_Runtime;
struct PurchaseRequest;

class GameAnalytics {
 public:
  using EventValidation = std::function<void(const AnalyticsEvent&)>;

  // MakeEvent makes a new event with its header, and with the facts about the player that it has room for.
  template <class T>
  static T MakeEvent() {
    T event;
    InitEvent(event);
    return event;
  }
  static void InitEvent(AnalyticsEvent& event);

  // Event reports at once, or as soon as there is a reporter. Pass the event as its own class, not as a base.
  static void Event(Poly<AnalyticsEvent> event) { Fire(std::move(event)); }
  template <class T>
  static void Event() {
    Event(MakeEvent<T>());
  }

  // Between EventBegin and EventCommit every item gained or spent is written down with the event. Brackets don't nest
  // and don't outlive the frame: a second EventBegin, or the next frame, drops the event.
  static void EventBegin(Poly<AnalyticsEvent> event);
  template <class T>
  static void EventBegin() {
    EventBegin(MakeEvent<T>());
  }
  static void EventCommit();
  static void DiscardPendingEvent();
  static bool HasPendingEvent();

  // The action's exchanges go into the pending event, or into the fallback when there is none.
  template <class Action>
  static void SafeguardTracking(Poly<AnalyticsEvent> fallback, Action action) {
    if (HasPendingEvent()) return action();
    EventBegin(std::move(fallback));
    action();
    EventCommit();
  }

  static void SetCustomUserProperty(std::string_view key, const PropertyValue& value);
  static void DiagnosticMessage(std::string_view text);

  // Builders: event_builders.cpp. Those that begin with Make leave it to the caller to complete and report the event.
  // Those that take a feature's objects stand beside them, such as MakeRaceJoinEvent and MakeRaceFinishEvent.
  template <class T>
  static T MakeEventM3(const AnalyticsM3Level& level) {
    T event = MakeEvent<T>();
    InitEventM3(event, level);
    return event;
  }
  template <class T>
  static T MakeEventM3() {
    return MakeEventM3<T>(CurrentLevel());
  }
  template <class T>
  static T MakeEventBooster(std::uint32_t booster_id) {
    T event = MakeEventM3<T>();
    event.proto_id = booster_id;
    return event;
  }
  template <class T>
  static T MakeEventGvnt(const IGvnt& gvnt) {
    T event = MakeEvent<T>();
    InitEventGvnt(event, gvnt);
    return event;
  }
  template <class T>
  static T MakeMergeFieldEvent(EnumMergeFieldTag tag) {
    T event = MakeEvent<T>();
    event.merge_field_tag = std::int32_t(tag);
    return event;
  }
  template <class T>
  static T MakeMahjongFieldEvent(EnumMahjongFieldTag tag) {
    T event = MakeEvent<T>();
    event.mahjong_field_tag = std::int32_t(tag);
    return event;
  }
  template <class T>
  static T MakeEventMesa(std::uint32_t mesa_id, std::int32_t attempt) {
    T event = MakeEvent<T>();
    event.mesa_id = mesa_id;
    event.current_attempt = attempt;
    return event;
  }
  template <class T, class Mesa>
  static T MakeEventMesa(const Mesa& mesa) {
    return MakeEventMesa<T>(mesa.id, mesa.GetCurrentAttempt());
  }
  template <class T>
  static T MakeEventWinStreak(std::uint32_t win_streak_type, std::uint32_t win_streak_id) {
    T event = MakeEvent<T>();
    event.ws_type = std::int32_t(win_streak_type);
    event.ws_id = win_streak_id;
    return event;
  }
  template <class T>
  static T MakeEventJoinClubFunnel(EnumJoinClubFunnelEvent type, EnumJoinClubFunnelOpenUI open_ui,
                                   std::int32_t club_type) {
    T event = MakeEvent<T>();
    event.event_type = type;
    event.open_ui = open_ui;
    event.club_type = club_type;
    return event;
  }
  template <class T>
  static T MakeCollectionEvent() {
    return MakeEventWithRFM<T>();
  }
  template <class T>
  static T MakeSpecialOfferAdventBuyCurrency(std::uint32_t offer_id) {
    return MakeOfferEvent<T>(offer_id);
  }

  static void M3LevelStarted(const AnalyticsM3Level& level, std::int32_t seed);
  static EventM3LevelFinished M3LevelFinishedMake(const AnalyticsM3Level& level, bool won, std::int32_t seed,
                                                  const M3GameSession* session);
  static void M3PlaytestStarted(std::uint32_t playtest);
  static void OnboardingComplete() { Event<EventOnboardingComplete>(); }
  static EventBillingPayment_Runtime MakePaymentEvent(const PurchaseRequest& request);
  static EventProtractedFail MakeProtractedFailEvent(EnumProtractedFailWndType window, std::uint32_t index);

  static EventSysAppStart MakeSysAppStartEvent() { return MakeEventWithRFM<EventSysAppStart>(); }
  static EventSysAppStop MakeSysAppStopEvent();
  static EventSysAppInstall MakeSysAppInstallEvent();
  static void AppStart() { Event(MakeSysAppStartEvent()); }
  static void AppResume() { Event<EventSysAppStart>(); }
  static void AppPause() { Event(MakeSysAppStopEvent()); }
  static void AppInstall() { Event(MakeSysAppInstallEvent()); }

  static EventUIOpen MakeUIOpenEvent(std::string_view ui_name, std::int32_t ab_group);
  static EventButtonPressed MakeButtonPressedEvent(std::string_view button_name, std::int32_t ab_group);
  static EventGame MakeGameEvent(std::string path, std::int64_t count);

  static EventFacebookLogin MakeFacebookLoginEvent(std::int32_t status, std::string_view name, std::int32_t ab_group);
  static EventAppleLogin MakeAppleLoginEvent(std::int32_t status, std::string_view name, std::int32_t ab_group);
  static EventPinefieldLogin MakePinefieldLoginEvent(std::int32_t status, std::string_view name, std::int32_t ab_group);

  static EventRewardedAdImpression MakeAdEvent(const AdShowResult& result);
  static EventAdSegmentChange MakeAdSegmentChangeEvent(std::string segment, std::string old_segment, double revenue,
                                                       bool promotion_up);

  static EventRemoteOfferDebug MakeEventRemoteOfferDebug(std::uint32_t remote_offer_id, std::string action);
  static EventSpecialOfferPurchase MakeSpecialOfferPurchaseEvent(std::uint32_t offer_id, std::string sku,
                                                                 std::string tx_id);
  static EventSpecialOfferTreasuryNewReward MakeSpecialOfferTreasuryNewRewardEvent(std::uint32_t reward_order,
                                                                                   std::uint32_t offer_id);
  static EventSpecialOfferClaimReward MakeSpecialOfferClaimRewardEvent(std::uint32_t reward_order,
                                                                       std::uint32_t offer_id);

  // Wiring. The reporter is borrowed; without one, events and properties wait for the next.
  static void SetReporter(AnalyticsReporter* reporter);
  static AnalyticsReporter* GetReporter();
  static bool HasReporter() { return GetReporter() != nullptr; }
  static void SetupEconomics(std::unique_ptr<AnalyticsExchangeLog> log);  // none: before its inventory goes
  static void AddValidation(EventValidation validation);
  static void ResetValidation();
  static void MarkAsInitialized();
  static bool IsInitialized();
  static void Clear();  // as the program began; for a root that comes or goes

  static bool IsTestMode();
  static std::uint32_t ConvertPaidResourceId(std::uint32_t id);  // bought coins lie in the inventory as coins
  static std::int64_t GetTotalAmount(std::uint32_t id);

 private:
  static void Fire(Poly<AnalyticsEvent> event);
  static void InitEventGvnt(EventGvnt& event, const IGvnt& gvnt);
  static void InitEventM3(EventM3& event, const AnalyticsM3Level& level);
  static AnalyticsM3Level CurrentLevel();
  static std::uint8_t RFMCategory();

  template <class T>
  static T MakeEventWithRFM() {
    T event = MakeEvent<T>();
    event.rfm = RFMCategory();
    return event;
  }
  template <class T>
  static T MakeOfferEvent(std::uint32_t offer_id) {
    T event = MakeEventWithRFM<T>();
    event.offer_proto_id = offer_id;
    return event;
  }
};

}  // namespace game
