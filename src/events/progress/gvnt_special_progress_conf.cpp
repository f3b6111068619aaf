/*
 * Keeps the progress of an event's special shop and starts it anew when the shop's calendar period
 * has changed. The currency source takes its first value from the inventory and then, while the
 * shop is open, follows inventory events, testing for a due reset before it counts. A due reset is
 * asked of the tracker; the source's own share of it, ResetProgress, notes the time, spends the
 * counted currency and counts what is left.
 */
#include "events/progress/gvnt_special_progress_conf.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "core/time/date_time.h"
#include "core/time/time_utils.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_special_progress.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/live_event_events.h"

namespace game {

bool IGvntSpecialProgressConf::IsResetDue(std::uint32_t now) {
  // Writes as well as tests: a time of 0 becomes now, so that first call returns false. Later the
  // calendar unit decides and not the time elapsed: by the hour, 10:59 and 11:01 are already
  // apart.
  if (last_reset_time == 0) last_reset_time = now;
  return !TimeUtils::IsSameTimeUnit(ToDateTime(now), ToDateTime(last_reset_time), reset_time_unit());
}

GvntSpecialProgressOfShop::GvntSpecialProgressOfShop(GvntSpecialProgressTracker& tracker, const GvntBase& event,
                                                     const ConfGvntDecorShop& shop, std::uint32_t last_reset)
    : tracker(tracker), event(event), shop(shop) {
  last_reset_time = last_reset;
}

bool GvntSpecialProgressOfShop::IsOpen() const {
  return tracker.HasSeenComplete(event);
}

void GvntSpecialProgressExchange::ResetProgress() {
  last_reset_time = event.hub.GetTime();
}

GvntSpecialProgressCurrency::GvntSpecialProgressCurrency(GvntSpecialProgressTracker& tracker, const GvntBase& event,
                                                         const ConfGvntDecorShop& shop, std::uint32_t last_reset,
                                                         std::vector<std::uint32_t> accepted)
    : GvntSpecialProgressOfShop(tracker, event, shop, last_reset), accepted_currencies(std::move(accepted)) {
  progress = CalcProgress();
  ResetProgressIfNecessary();
  on_inventory = event.hub.inventory->GetEventsHandler().OnEvent.Subscribe([this](const auto& change) {
    OnInventoryEvent(change.e.op == InventoryOp::Added, change.e.proto_id, change.e.amount);
  });
}

std::int32_t GvntSpecialProgressCurrency::GetProgressForReward(std::int32_t reward_index) const {
  // An index outside the milestones makes at() throw std::out_of_range, a negative one too, as it
  // turns into a huge std::size_t.
  return shop.milestones.at(std::size_t(reward_index)).progress_required;
}

const IGvntProgressConf::Rewards& GvntSpecialProgressCurrency::GetRewardAt(std::int32_t reward_index) const {
  return shop.milestones.at(std::size_t(reward_index)).reward;
}

std::int32_t GvntSpecialProgressCurrency::CalcProgress() const {
  if (!IsOpen()) return 0;
  std::int64_t sum = 0;
  for (const std::uint32_t currency : accepted_currencies) sum += event.hub.inventory->GetTotalAmount(currency);
  return std::int32_t(sum);
}

// TryReset reports as spent what a new start takes away.
bool GvntSpecialProgressCurrency::TryReset() {
  // IsOpen comes first because IsResetDue may write last_reset_time; a closed shop must not begin
  // its first period.
  if (!IsOpen() || !IsResetDue(event.hub.GetTime())) return false;
  GameAnalytics::SafeguardTracking(GameAnalytics::MakeEventGvnt<EventGvntForceRemoved>(event),
                                   [this] { tracker.ResetProgress(event.info.id); });
  return true;
}

// After a reset the progress has counted already what has just come.
void GvntSpecialProgressCurrency::OnInventoryEvent(bool is_added, std::uint32_t item, std::int64_t amount) {
  if (!IsOpen() || TryReset()) return;
  if (std::ranges::count(accepted_currencies, item) > 0) progress += std::int32_t(is_added ? amount : -amount);
}

void GvntSpecialProgressCurrency::ResetProgress() {
  // Noted before the spending: if Spend raises an inventory event at once, OnInventoryEvent must
  // not find the reset still due.
  last_reset_time = event.hub.GetTime();
  ResetPeriodic();
  progress = CalcProgress();
}

void GvntSpecialProgressCurrency::ResetPeriodic() {
  // Takes at most what the last milestone asks. With a maximum of 100, a progress of 130 and
  // holdings of 70 and 60, it spends 70 and 30; the 30 left over become the new progress.
  std::int64_t remaining = std::min(GetMaxProgress(), progress);
  for (const std::uint32_t currency : accepted_currencies) {
    const std::int64_t amount = std::min(remaining, event.hub.inventory->GetTotalAmount(currency));
    if (amount <= 0) continue;
    event.hub.inventory->Spend(currency, amount);
    remaining -= amount;
  }
}

}  // namespace game
