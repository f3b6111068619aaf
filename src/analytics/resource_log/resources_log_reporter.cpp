/*
 * Turns what an event gave and took into rows of a log that lives in the save. ReportEvent settles
 * the action, order id and path that the rows of one event share, and passes each resource on to
 * AddEntry. AddEntry works out the amounts before and after from the current balance, stores the
 * row and then calls the OnNewEntry listeners. Since login_mode is read at each event, it has to
 * be set before the events that it concerns are reported.
 */
#include "analytics/resource_log/resources_log_reporter.h"

#include <algorithm>

#include "analytics/analytics_extensions.h"
#include "analytics/event_paths.h"
#include "analytics/game_analytics.h"
#include "analytics/resource_log/resource_actions.h"
#include "analytics/stats_util.h"
#include "records/save/state.h"

namespace game {
namespace {

// The entries matter more than their paths.
std::string CreatePathByEvent(const AnalyticsEvent& event) {
  // An empty path isn't an error: the row is still stored and the listeners still get the entry,
  // just without a path.
  if (!StatsUtil::MetricsAreReady()) return {};
  try {
    const auto path = EventPaths::Find(event);
    return EventPaths::WithoutLeadingSlashes(path ? *path : EventPaths::Misc(event));
  } catch (const std::exception& error) {
    StatsUtil::Msg(error.what());
    return {};
  }
}

}  // namespace

// The configuration is held by reference and must outlive the reporter. Its untracked type names
// are resolved once, here, while the tracked ids are read again for each resource.
ResourcesLogReporter::ResourcesLogReporter(std::uint32_t ttl, std::function<std::uint32_t()> GetTimeStamp,
                                           const ConfResourceLogReporter& conf)
    : conf(conf),
      untracked_types(StatsUtil::TypeNameListToTypeCheck(conf.untracked_resources_types)),
      log(ttl, std::move(GetTimeStamp)) {}

void ResourcesLogReporter::ReportEvent(AnalyticsEvent& event) {
  if (!AnalyticsExtensions::HasResources(event)) return;
  const EnumResourceGameAction action = MapToAction(event, login_mode);
  if (action == EnumResourceGameAction::Unknown) return;
  const auto* const payment = EventAs<EventBillingPayment>(event);
  // Payments are the one kind of event with an order id; the rows of others keep it empty.
  const std::string order = payment ? payment->tx_id : "";
  const std::string path = CreatePathByEvent(event);
  for (const AnalyticsResource& resource : event.res_received)
    AddEntry({action, resource.id, resource.amount, order, ResourcePath("received", resource, path)});
  // Spending is a negative change: 30 coins spent become -30, which AddEntry relies on to find the
  // old amount.
  for (const AnalyticsResource& resource : event.res_spent)
    AddEntry({action, resource.id, -resource.amount, order, ResourcePath("spent", resource, path)});
}

std::string ResourcesLogReporter::ResourcePath(const char* direction, const AnalyticsResource& resource,
                                               const std::string& path) const {
  // Being listed by id isn't enough: an item of an untracked type stays without a path even when
  // its id is listed.
  const bool is_tracked = std::ranges::count(conf.tracked_resources_ids, resource.id) > 0 &&
                          !AnalyticsExtensions::IsOfTypes(resource.id, untracked_types);
  if (path.empty() || !is_tracked) return {};
  const std::string cohort = StatsUtil::GetCohortLabel(EnumAnalyticsUserMetric::M3LevelsComplete_Resources);
  return EventPaths::Path("resources/{0}/{1}/{2}/{3}", direction, cohort, StatsUtil::GetResourceName(resource.id),
                          path);
}

// Events are reported after their change, so the inventory tells the new amount.
void ResourcesLogReporter::AddEntry(const ResourceLogEntry& entry) {
  // Paid coins are counted under the common coin id in the row, while the listeners get the entry
  // with the id that the event named.
  const std::uint32_t item_id = GameAnalytics::ConvertPaidResourceId(entry.item_id);
  const std::int64_t balance = GameAnalytics::GetTotalAmount(item_id);
  DataResourceLogItem row;
  row.action = entry.action;
  row.proto_id = item_id;
  // The old amount is reckoned backwards: with 700 now, a gain of 500 gives 200 and a loss of 30
  // gives 730. If the inventory holds less than was gained, say 300 after 500, the old amount is 0
  // instead of -200.
  row.old_amount = std::max<std::int64_t>(balance - entry.change, 0);
  row.new_amount = std::max<std::int64_t>(balance, 0);
  row.iap_order_id = entry.order_id;
  log.Add(std::move(row));
  OnNewEntry(entry);
}

void ResourcesLogReporter::Load(DataGame& state) {
  log.Load(state.resource_log);
}

void ResourcesLogReporter::Save(DataGame& state) {
  state.resource_log = log.Save();
}

}  // namespace game
