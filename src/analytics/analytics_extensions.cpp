/*
 * Answers questions about events and turns ids and enumeration values into the names used in
 * statistics. The methods are static and keep nothing between calls: they work from the event or
 * id they are given, look up its record where needed, and build longer names from shorter ones.
 * Only the daily quest is read from the running game.
 */
#include "analytics/analytics_extensions.h"

#include <limits>

#include "analytics/stats_util.h"
#include "common/g.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/record_names.h"
#include "records/analytics/report_ops.h"
#include "records/match3/levels.h"
#include "records/settings/notifications_enums.h"
#include "records/shop/ads_enums.h"
#include "records/shop/payments_enums.h"

namespace game {

Poly<AnalyticsEvent> AnalyticsExtensions::Copy(const AnalyticsEvent& event) {
  // The clone is released from its first owner and handed to the new one, so it has one owner
  // throughout. The cast holds because a copy of an event is an event.
  return Poly<AnalyticsEvent>(static_cast<AnalyticsEvent*>(event.clone().release()));
}

bool AnalyticsExtensions::IsExpedited(const AnalyticsEvent& event) {
  // Without game:: the name would find this very method, and the call would never end.
  return game::IsExpedited(event);
}

bool AnalyticsExtensions::HasResources(const AnalyticsEvent& event) {
  return !event.res_received.empty() || !event.res_spent.empty();
}

AnalyticsResource AnalyticsExtensions::MakeResource(std::uint32_t id, std::int64_t amount) {
  AnalyticsResource resource;
  resource.id = id;
  resource.amount = amount;
  return resource;
}

bool AnalyticsExtensions::IsMoney(const AnalyticsResource& resource) {
  return EnumStock(resource.id) == EnumStock::MONEY || EnumStock(resource.id) == EnumStock::MONEY_PAID;
}

bool AnalyticsExtensions::IsOfTypes(std::uint32_t item_id, const ConfTypeCheck& types) {
  // The lookup comes first, so that IsMatch is asked only about items that have a record.
  return StatsUtil::ConfFind(item_id) && types.IsMatch(item_id);
}

bool AnalyticsExtensions::IsMainSequence(const EventM3& event) {
  return event.sequence == StatsUtil::GetM3MainSequenceId();
}

std::string AnalyticsExtensions::LevelSequenceName(const EventM3& event) {
  return IsMainSequence(event) ? "MAIN" : StatsUtil::GetResourceName(event.sequence);
}

std::string AnalyticsExtensions::LevelName(const EventM3& event) {
  return Format("M3_{0}_{1:00000}", {LevelSequenceName(event), event.level_num});
}

std::int32_t AnalyticsExtensions::TurnsLimit(const EventM3& event) {
  const auto* const level = dynamic_cast<const M3ConfLevel*>(StatsUtil::ConfFind(event.level_id));
  // A missing level or a negative limit becomes the largest number, so comparing turns with it
  // works as if there were no limit. A limit of 0 stays 0.
  return level && level->turns_limit >= 0 ? level->turns_limit : std::numeric_limits<std::int32_t>::max();
}

AnalyticsExtensions::BoostersUsageDictionary AnalyticsExtensions::ConvertUsedBoosters(
    const EventM3LevelFinished& event) {
  BoostersUsageDictionary usage;
  for (const AnalyticsResource& booster : event.used_boosters)
    usage[ReplaceAll(StatsUtil::GetResourceName(booster.id), "m3_boosters_", "")] = std::int32_t(booster.amount);
  // This entry is needed even at 0 turns: GetBoostersUsedLabel reads a size of 1 as no boosters
  // used.
  usage["TURNS"] = std::int32_t(event.turns_taken);
  return usage;
}

bool AnalyticsExtensions::IsCancelled(const EventRewardedAdImpression& event) {
  // IsError is defined as neither success nor this, so any other status counts as an error.
  return EnumAdPlacementStatus(event.status) == EnumAdPlacementStatus::SysSDKCancelled;
}

bool AnalyticsExtensions::HasRevenueData(const EventRewardedAdImpression& event) {
  return !event.ad_platform.empty() && !event.revenue_currency.empty();
}

std::string AnalyticsExtensions::GetPlacementName(const EventRewardedAdImpression& event) {
  // Ids above 100 are offerwalls and bring their own name; 100 itself is still looked up in the
  // enumeration.
  return IsOfferwallImpression(event) ? event.sdk_placement : StatsName(EnumAdPlacement(event.placement_id));
}

std::string AnalyticsExtensions::GetStatusMessage(const EventRewardedAdImpression& event) {
  return StatsName(EnumAdPlacementStatus(event.status));
}

std::string AnalyticsExtensions::GetStatusMessage(const EventOfferwallReward& event) {
  return StatsName(EnumAdOfferwallRewardStatus(event.status));
}

std::string AnalyticsExtensions::GetName(const EventLocalNotification& event) {
  return StatsName(EnumLocalNotification(event.notificaition_kind));
}

std::string AnalyticsExtensions::GetCurrentDailyQuestType() {
  // The game is touched only after InGame says yes; otherwise the pointer is null and the answer
  // is empty.
  const DailyQuestSystem* const system = G::InGame() ? G::self->daily_quests.Get() : nullptr;
  return system && system->HasCurrentQuest() ? ShortAlias(system->current_quest->conf) : "";
}

std::string AnalyticsExtensions::TutorialStr(std::uint32_t tutorial_id) {
  return StatsAliasWithout(StatsUtil::ConfFind(tutorial_id), "tutorial/");
}

std::string AnalyticsExtensions::SpecialOfferStr(std::uint32_t offer_id) {
  return StatsAliasWithout(StatsUtil::ConfFind(offer_id), "marketing/offer/");
}

std::string AnalyticsExtensions::SpecialOfferPlanForYouStr(std::uint32_t plan_id) {
  // The prefix is longer than the one in SpecialOfferStr, which would leave plans_for_you/ in the
  // name.
  return StatsAliasWithout(StatsUtil::ConfFind(plan_id), "marketing/offer/plans_for_you/");
}

}  // namespace game
