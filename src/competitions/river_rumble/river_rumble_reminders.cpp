#include "competitions/river_rumble/river_rumble_reminders.h"

#include <algorithm>

#include "common/g.h"
#include "competitions/river_rumble/river_rumble_hub.h"

namespace game {

DateTime NotificationSchedulerRiverRumble::SuggestNotificationTime(DateTime min_time) const {
  const std::uint32_t stamp = find_moment(hub), now = G::time_stamp();
  if (stamp <= now) return {};
  const DateTime moment = FromNow(stamp - now);
  return AfterTheDelay(min_time) <= moment ? moment : DateTime();
}

std::uint32_t NotificationSchedulerRiverRumble::BeforeFinish(const RiverRumbleHub& hub) {
  constexpr std::uint32_t LEAD_TIME = 3600;
  const RiverRumble* const rumble = hub.FindFirstActive();
  if (!rumble || !rumble->IsUndecided() || rumble->GetFinishTime() <= LEAD_TIME) return 0;
  return rumble->GetFinishTime() - LEAD_TIME;
}

// A player who leaves right after the defeat has not been home yet, where the contest gets its new status.
std::uint32_t NotificationSchedulerRiverRumble::AfterDefeat(const RiverRumbleHub& hub) {
  using enum EnumRiverRumbleStatus;
  const auto found = std::ranges::find_if(hub.joined, [&hub](const RiverRumble* rumble) {
    const bool is_lost = rumble->status == LoseFinished || (rumble->status == Active && rumble->lose);
    return is_lost && rumble->SecondsLeft() > 0 && hub.IsAvailable(*rumble);
  });
  return found == hub.joined.end() ? 0 : (*found)->CooldownEnd();
}

}  // namespace game
