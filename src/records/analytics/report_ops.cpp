/*
 * Writes common values into analytics events of different types, and turns lists of events into
 * text and back. The setters find a field by name at run time, so one call works for any event and
 * tells whether the value was stored. The serializer wraps the events in an AnalyticsReport, and
 * reading relies on createById to make each event from its class id.
 */
#include "records/analytics/report_ops.h"

#include <algorithm>

#include "records/analytics/app_events.h"
#include "records/analytics/level_events.h"
#include "records/analytics/progress_events.h"
#include "records/analytics/shop_events.h"
#include "records/meta_data.h"
#include "records/registry.h"

namespace game {

namespace {

// T must be the exact type of the field, because the cast is not checked. It is named apart from V
// since the two can differ: a string_view is copied into a std::string, so the view need not
// outlive the call. An event without the field is left alone and gives false.
template <class T, class V>
bool Set(AnalyticsEvent& event, std::string_view name, V value) {
  const Field* field = event.getTable().find(name);
  if (field) *static_cast<T*>(field->in(&event)) = value;
  return field;
}

// Compares class ids for equality, so a type derived from one of these needs an entry of its own.
// It governs the currency as well as the country.
bool LeavesCountryToSender(const AnalyticsEvent& event) {
  static constexpr std::uint32_t CLASSES[] = {
      EventBillingPayment::STATIC_CLASS_ID,
      EventM3LevelComplete::STATIC_CLASS_ID,
      EventSysAppStop::STATIC_CLASS_ID,
      EventResourceFlow::STATIC_CLASS_ID,
      EventSpecialOfferTreasuryNewReward::STATIC_CLASS_ID,
      EventDailyQuestRewardGranted::STATIC_CLASS_ID,
  };
  return std::ranges::find(CLASSES, event.CLASS_ID()) != std::end(CLASSES);
}

}  // namespace

bool SetPaymentsCount(AnalyticsEvent& event, std::uint32_t count) {
  return Set<std::uint32_t>(event, "payments_count", count);
}
bool SetM3AbAudienceTag(AnalyticsEvent& event, std::int32_t tag) {
  return Set<std::int32_t>(event, "m3_ab_audience_tag", tag);
}
bool SetRegTime(AnalyticsEvent& event, std::uint32_t stamp) {
  return Set<std::uint32_t>(event, "reg_time", stamp);
}
bool SetDerbyMarker(AnalyticsEvent& event, EnumRaceMarker marker) {
  return Set<EnumRaceMarker>(event, "derby_marker", marker);
}
bool SetBillingTableGrade(AnalyticsEvent& event, std::uint32_t grade) {
  return Set<std::uint32_t>(event, "billing_table_grade", grade);
}
bool SetAdSegment(AnalyticsEvent& event, std::string_view segment) {
  return Set<std::string>(event, "ad_segment", segment);
}
bool SetSuspicions(AnalyticsEvent& event, std::uint8_t suspicions) {
  return Set<std::uint8_t>(event, "suspicions", suspicions);
}
bool SetPlayerCohort(AnalyticsEvent& event, std::int32_t cohort) {
  return Set<std::int32_t>(event, "player_cohort", cohort);
}
bool SetClubMembers(AnalyticsEvent& event, std::int32_t members) {
  return Set<std::int32_t>(event, "club_members", members);
}
bool SetSysRamSizeMb(AnalyticsEvent& event, std::int32_t size) {
  return Set<std::int32_t>(event, "sys_ram_size_mb", size);
}
bool SetSysVramSizeMb(AnalyticsEvent& event, std::int32_t size) {
  return Set<std::int32_t>(event, "sys_vram_size_mb", size);
}
bool SetSysDeviceModel(AnalyticsEvent& event, std::string_view model) {
  return Set<std::string>(event, "sys_device_model", model);
}
bool SetSysGpuModel(AnalyticsEvent& event, std::string_view model) {
  return Set<std::string>(event, "sys_gpu_model", model);
}
bool SetCountry(AnalyticsEvent& event, std::string_view country) {
  // False can mean two things: the event has no such field, or it is on the list above and was
  // left untouched.
  return !LeavesCountryToSender(event) && Set<std::string>(event, "country", country);
}
bool SetCurrency(AnalyticsEvent& event, std::string_view currency) {
  return !LeavesCountryToSender(event) && Set<std::string>(event, "currency", currency);
}

bool IsExpedited(const AnalyticsEvent& event) {
  const RecordTable& type = event.getTable();
  // Goes by descent, so types derived from either of the two count too.
  return type.DerivesFrom(EventScreenReached::TABLE) || type.DerivesFrom(EventLifetimeReached::TABLE);
}

std::string MsgPackReportSerializer::SerializeAsString(const Events& events) {
  AnalyticsReport report;
  report.events = events;
  std::string line;
  MetaData::SaveText(report, line);
  return line;
}

MsgPackReportSerializer::Events MsgPackReportSerializer::ParseString(std::string_view line) {
  AnalyticsReport report;
  MetaData::LoadText(report, statgen::AutogenBundle::createById, line);
  // The move is written out because a member of a local object is not moved by itself on return;
  // without it the list would be copied.
  return std::move(report.events);
}

Poly<IMetaStruct> statgen::AutogenBundle::createById(std::uint32_t class_id) {
  // Built on the first call and kept, so later calls only search. An id that is not in the list
  // gives an empty Poly, which the caller has to check for.
  static const TableList<RecordTable> rows = RecordsMadeBy("statgen");
  const RecordTable* type = FindById(rows, class_id);
  return Poly<IMetaStruct>(type ? type->create() : nullptr);
}

}  // namespace game
