/*
 * Keeps the state behind the game's event reporting and moves each event from creation to the
 * reporter. InitEvent fills in the common facts; Fire runs the validators and then reports or
 * queues. EventBegin and EventCommit put an exchange log around an action and add its resources to
 * the one pending event. SetReporter hands over what was waiting, and SetupEconomics supplies the
 * log, without which brackets still work but record no exchanges.
 */
#include "analytics/game_analytics.h"

#include <vector>

#include "analytics/exchange_log.h"
#include "analytics/stats_util.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/device/device_facts.h"
#include "core/log.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "progression/inventory/inventory_hooks.h"
#include "records/analytics/report_ops.h"
#include "save/auto_increment_id_factory.h"

namespace game {
namespace {

// All the state of the static GameAnalytics interface, kept together so that Clear can reset it by
// one assignment. The reporter is not owned; the log is.
struct FacadeState {
  AnalyticsReporter* shared_reporter = nullptr;
  std::unique_ptr<AnalyticsExchangeLog> exchange_log;
  Poly<AnalyticsEvent> pending_event;
  UserProperties pending_user_properties;
  std::vector<Poly<AnalyticsEvent>> queued_events;
  std::vector<GameAnalytics::EventValidation> validators;
  bool initialized = false;
  AutoIncrementIdFactory ids;
};

FacadeState facade;

// Runs when the event is made, so the id and the time are those of its creation, even if it is
// queued or committed later.
void FillHeader(AnalyticsEvent& event) {
  event.id = facade.ids.NextId();
  event.p = std::uint8_t(Platform::Get());
  event.test = GameAnalytics::IsTestMode();
  event.plr = StatsUtil::GetInGamePlayerId();
  event.t = StatsUtil::GetTimeStamp();
  event.ltv_usd = StatsUtil::GetMetricUint(EnumAnalyticsUserMetric::LTV);
  event.day_since_payment = StatsUtil::GetMetric(EnumAnalyticsUserMetric::DaySincePayment);
  event.m3_levels_complete = StatsUtil::GetMetricUint(EnumAnalyticsUserMetric::M3LevelsComplete);
  event.client_version = StatsUtil::conf_bundle_version.Get();
  event.ad_traffic_source = std::int32_t(StatsUtil::GetUserAcquisitionCohort());
  event.ad_traffic_kind = std::int32_t(StatsUtil::GetUserAcquisitionKind());
  event.executable_info = StatsUtil::GetExecutableInfo();
}

void FillPlayerFacts(AnalyticsEvent& event) {
  SetM3AbAudienceTag(event, StatsUtil::GetM3ABTestAudienceTag());
  SetPlayerCohort(event, StatsUtil::GetPlayerCohort());
  SetDerbyMarker(event, StatsUtil::GetPlayerDerbyRaceMarker());
  SetClubMembers(event, StatsUtil::GetPlayerClubMembers());
  SetRegTime(event, StatsUtil::GetRegTime());
  SetBillingTableGrade(event, StatsUtil::GetBillingTableGrade());
  SetPaymentsCount(event, StatsUtil::GetMetricUint(EnumAnalyticsUserMetric::PaymentsCount));
  SetCountry(event, StatsUtil::GetCountryCode());
  SetCurrency(event, StatsUtil::GetCurrencyCode());
  // The result of the first setter decides for the whole group, so the other device facts are not
  // read for an event that doesn't take the memory size.
  if (SetSysRamSizeMb(event, DeviceFacts::SystemMemoryMb())) {
    SetSysVramSizeMb(event, DeviceFacts::GraphicsMemoryMb());
    SetSysDeviceModel(event, Truncate(Platform::DeviceModel(), 32));
    SetSysGpuModel(event, Truncate(DeviceFacts::GraphicsDeviceName(), 32));
  }
  SetAdSegment(event, StatsUtil::GetPlayerAdSegment());
}

void AppendResources(std::vector<AnalyticsResource>& list, const std::vector<AnalyticsResource>& more) {
  list.insert(list.end(), more.begin(), more.end());
}

}  // namespace

void GameAnalytics::InitEvent(AnalyticsEvent& event) {
  FillHeader(event);
  FillPlayerFacts(event);
}

// Validators see the event before it is queued or reported, and not again when SetReporter empties
// the queue.
void GameAnalytics::Fire(Poly<AnalyticsEvent> event) {
  for (const EventValidation& validate : facade.validators) validate(*event);
  if (facade.shared_reporter)
    facade.shared_reporter->ReportEvent(*event);
  else
    facade.queued_events.push_back(std::move(event));
}

// The old event goes first, because discarding it ends the log's measurement; after Begin that
// would end the new one.
void GameAnalytics::EventBegin(Poly<AnalyticsEvent> event) {
  DiscardPendingEvent();
  facade.pending_event = std::move(event);
  if (facade.exchange_log) facade.exchange_log->Begin();
}

void GameAnalytics::EventCommit() {
  if (!HasPendingEvent()) return Log::Error("Calling EventCommit without corresponding EventBegin does nothing!");
  Poly<AnalyticsEvent> event = std::move(facade.pending_event);
  if (AnalyticsExchangeLog* const log = facade.exchange_log.get()) {
    log->End();
    // The lists are appended to, so resources that the event already carried remain.
    AppendResources(event->res_received, log->reward);
    AppendResources(event->res_spent, log->spending);
  }
  Fire(std::move(event));
}

void GameAnalytics::DiscardPendingEvent() {
  // The result of End is thrown away here, but the call is still needed to take the log's hook off
  // the inventory.
  if (HasPendingEvent() && facade.exchange_log) facade.exchange_log->End();
  facade.pending_event = {};
}

bool GameAnalytics::HasPendingEvent() {
  return bool(facade.pending_event);
}

// Without a reporter only the latest value for each key is kept. With one, a standard exception
// becomes a message and doesn't reach the caller.
void GameAnalytics::SetCustomUserProperty(std::string_view key, const PropertyValue& value) {
  if (!facade.shared_reporter) {
    facade.pending_user_properties[key] = value;
    return;
  }
  try {
    facade.shared_reporter->SetCustomUserProperty(key, value);
  } catch (const std::exception& error) {
    StatsUtil::Msg(
        Format("Failed to set custom user property {0} -> {1}: {2}", {key, PropertyText(value), error.what()}));
  }
}

void GameAnalytics::DiagnosticMessage(std::string_view text) {
  auto event = MakeEvent<EventDiagnosticMessage>();
  event.message = text;
  Event(std::move(event));
}

void GameAnalytics::SetReporter(AnalyticsReporter* reporter) {
  facade.shared_reporter = reporter;
  if (!reporter) return;
  // Properties go before events, so that the reporter knows them when the queued events arrive.
  // Passing null leaves both waiting for the next reporter.
  for (const auto& [key, value] : std::exchange(facade.pending_user_properties, {}))
    reporter->SetCustomUserProperty(key, value);
  for (const Poly<AnalyticsEvent>& event : std::exchange(facade.queued_events, {})) reporter->ReportEvent(*event);
}

AnalyticsReporter* GameAnalytics::GetReporter() {
  return facade.shared_reporter;
}

void GameAnalytics::SetupEconomics(std::unique_ptr<AnalyticsExchangeLog> log) {
  DiscardPendingEvent();  // its measurement belongs to the log that goes
  facade.exchange_log = std::move(log);
}

void GameAnalytics::AddValidation(EventValidation validation) {
  facade.validators.push_back(std::move(validation));
}

void GameAnalytics::ResetValidation() {
  facade.validators.clear();
}

void GameAnalytics::MarkAsInitialized() {
  facade.initialized = true;
}

bool GameAnalytics::IsInitialized() {
  return facade.initialized;
}

void GameAnalytics::Clear() {
  // The hook has to leave the inventory while the log still exists, and the next assignment
  // destroys the log.
  DiscardPendingEvent();
  facade = {};
}

bool GameAnalytics::IsTestMode() {
  return Settings::STATIST_TEST_MODE || Platform::IsEditor();
}

// With a pair of paid id 7 and base id 3, 7 becomes 3. Other ids, and any id while there is no
// log, come back unchanged.
std::uint32_t GameAnalytics::ConvertPaidResourceId(std::uint32_t id) {
  if (facade.exchange_log)
    for (const InventoryPaidStockPair* pair : facade.exchange_log->paid_stocks)
      if (pair->paid_proto_id == id) return pair->base_proto_id;
  return id;
}

std::int64_t GameAnalytics::GetTotalAmount(std::uint32_t id) {
  // Here a missing log is an error, since there is no inventory to ask.
  if (!facade.exchange_log) throw Error("The analytics have no inventory: SetupEconomics comes first");
  return facade.exchange_log->inventory.GetTotalAmount(id);
}

}  // namespace game
