// Operations on any statistics event: facts about the player that many carry, urgency, and batches as text.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "records/analytics/event_bases.h"
#include "records/analytics/report.h"

namespace game {

// These functions store facts about the player that many events carry, where the event has room for them. The answer
// tells whether it has.
bool SetPaymentsCount(AnalyticsEvent& event, std::uint32_t count);
bool SetM3AbAudienceTag(AnalyticsEvent& event, std::int32_t tag);
bool SetRegTime(AnalyticsEvent& event, std::uint32_t stamp);
bool SetDerbyMarker(AnalyticsEvent& event, EnumRaceMarker marker);
bool SetBillingTableGrade(AnalyticsEvent& event, std::uint32_t grade);
bool SetAdSegment(AnalyticsEvent& event, std::string_view segment);
bool SetSuspicions(AnalyticsEvent& event, std::uint8_t suspicions);
bool SetPlayerCohort(AnalyticsEvent& event, std::int32_t cohort);
bool SetClubMembers(AnalyticsEvent& event, std::int32_t members);
bool SetSysRamSizeMb(AnalyticsEvent& event, std::int32_t size);
bool SetSysVramSizeMb(AnalyticsEvent& event, std::int32_t size);
bool SetSysDeviceModel(AnalyticsEvent& event, std::string_view model);
bool SetSysGpuModel(AnalyticsEvent& event, std::string_view model);
// Six events leave these two to whoever sends them.
bool SetCountry(AnalyticsEvent& event, std::string_view country);
bool SetCurrency(AnalyticsEvent& event, std::string_view currency);

// An expedited event is sent at the next chance instead of with the next batch.
bool IsExpedited(const AnalyticsEvent& event);

// Batches of events as lines of text, each a whole report in Base64.
class MsgPackReportSerializer {
 public:
  using Events = std::vector<Poly<AnalyticsEvent>>;

  static std::string SerializeAsString(const Events& events);  // empty if they can't be written
  static Events ParseString(std::string_view line);            // those that were whole, if the line is damaged
};

namespace statgen {

// AutogenBundle is the class-id factory of the statistics records.
class AutogenBundle {
 public:
  static Poly<IMetaStruct> createById(std::uint32_t class_id);  // empty for an id that no class has
};

}  // namespace statgen
}  // namespace game
