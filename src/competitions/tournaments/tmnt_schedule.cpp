/*
 * Fetches tournaments and their tables from the servers in coroutines, and chooses between this
 * source and the demo one anew whenever it is asked. Init has to come before Sync, which calls
 * both callbacks. A failed call returns a status whose success is false.
 */
#include "competitions/tournaments/tmnt_schedule.h"

#include "common/partnership_features.h"
#include "competitions/tournaments/tmnt_rainbow_rush.h"
#include "records/net/tournament_calls.h"

namespace game {

void TmntScheduleProd::Init(GetMetrics get_unsent_metrics, MarkMetrics mark_sent_metrics) {
  get_unsent_metrics_cb = std::move(get_unsent_metrics);
  mark_sent_metrics_cb = std::move(mark_sent_metrics);
}

// A call fails when the hub goes while it is under way, so nothing is touched then.
Task<TmntSyncStatus> TmntScheduleProd::Sync() {
  TmntSyncStatus status;
  RPC_TMNT_SYNC call;
  get_unsent_metrics_cb(call.req.metrics);
  // After a failure the metrics are not marked, so the hub is never told that they arrived.
  if (!co_await api.Call(call)) co_return status;
  mark_sent_metrics_cb(call.req.metrics);
  status.success = true;
  status.stamp = call.rsp.stamp;
  status.available_tmnt = std::move(call.rsp.available);
  status.places = std::move(call.rsp.places);
  status.rewards = std::move(call.rsp.rewards);
  co_return status;
}

Task<TmntRatingsStatus> TmntScheduleProd::GetRatings(const ITmnt& tmnt) {
  TmntRatingsStatus status;
  RPC_TMNT_GET_RATINGS call;
  call.req.tmnt_id = tmnt.Info().id;
  // A race's table depends on the time since its start, so that goes along.
  if (const auto* rush = dynamic_cast<const TmntRainbowRush*>(&tmnt)) call.req.arg = rush->GetTimeAfterStart();
  if (!co_await api.Call(call)) co_return status;
  status.success = true;
  status.ratings = std::move(call.rsp.ratings);
  co_return status;
}

ITmntSchedule& TmntSchedule::GetImpl() const {
  return PartnershipFeatures::IsTmntDemoMode() ? *demo : *prod;
}

}  // namespace game
