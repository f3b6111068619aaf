// Small questions to events that several reporters ask.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "analytics/entries.h"
#include "records/analytics/app_events.h"
#include "records/analytics/level_events.h"
#include "records/analytics/reward_events.h"
#include "records/analytics/shop_events.h"

namespace game {

class ConfTypeCheck;
struct RuntimeInfo;

// EventBillingPayment_Runtime is a payment as the running client knows it; what is stored and sent is its base.
struct EventBillingPayment_Runtime : EventBillingPayment {
  std::uint32_t special_offer_proto_id = 0;  // whose pack was bought, if any
  std::shared_ptr<const RuntimeInfo> runtime_info;
};

// The event as one of this class, or none.
template <class T>
const T* EventAs(const AnalyticsEvent& event) {
  return event.getTable().DerivesFrom(T::TABLE) ? static_cast<const T*>(&event) : nullptr;
}

// The name of an enumeration's item; the number of a value that has none.
template <class Enum>
std::string StatsName(Enum value) {
  const EnumItem* const item = TableOf(value).find(std::int32_t(value));
  return item ? std::string(item->name) : std::to_string(std::int32_t(value));
}

class AnalyticsExtensions {
 public:
  struct BoostersUsageDictionary : Entries<std::string, std::int32_t> {
    const char* GetBoostersUsedLabel() const { return size() < 2 ? "false" : "true"; }  // the turns are always there
  };

  static Poly<AnalyticsEvent> Copy(const AnalyticsEvent& event);  // of whatever class it is
  static bool IsExpedited(const AnalyticsEvent& event);
  static bool HasResources(const AnalyticsEvent& event);
  static AnalyticsResource MakeResource(std::uint32_t id, std::int64_t amount);
  static bool IsMoney(const AnalyticsResource& resource);
  static bool IsOfTypes(std::uint32_t item_id, const ConfTypeCheck& types);  // an item without a record is of none

  static bool IsMainSequence(const EventM3& event);
  static std::string LevelSequenceName(const EventM3& event);
  static std::string LevelName(const EventM3& event);
  static std::int32_t TurnsLimit(const EventM3& event);
  static BoostersUsageDictionary ConvertUsedBoosters(const EventM3LevelFinished& event);

  static bool IsSuccess(const EventSocialNetworkLogin& event) { return event.status == 0; }
  static bool IsError(const EventSocialNetworkLogin& event) { return event.status == 1; }
  static bool IsCancelled(const EventSocialNetworkLogin& event) { return event.status == 2; }

  static bool IsSuccess(const EventRewardedAdImpression& event) { return event.status == 0; }
  static bool IsError(const EventRewardedAdImpression& event) { return !IsSuccess(event) && !IsCancelled(event); }
  static bool IsCancelled(const EventRewardedAdImpression& event);
  static bool IsOfferwallImpression(const EventRewardedAdImpression& event) { return event.placement_id > 100; }
  static bool HasRevenueData(const EventRewardedAdImpression& event);
  static std::string GetPlacementName(const EventRewardedAdImpression& event);
  static std::string GetStatusMessage(const EventRewardedAdImpression& event);

  static bool IsSuccess(const EventOfferwallReward& event) { return event.status == 0; }
  static std::string GetStatusMessage(const EventOfferwallReward& event);

  static std::string GetName(const EventLocalNotification& event);
  static std::string GetCurrentDailyQuestType();  // empty without one
  static std::string TutorialStr(std::uint32_t tutorial_id);
  static std::string SpecialOfferStr(std::uint32_t offer_id);
  static std::string SpecialOfferPlanForYouStr(std::uint32_t plan_id);
};

}  // namespace game
