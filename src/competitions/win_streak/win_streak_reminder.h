// NotificationSchedulerWinStreak reminds a player who is away that a streak waits for its next level.
#pragma once

#include <cstdint>

#include "records/events/kinds_enums.h"
#include "services/notifications/notification_scheduler.h"

namespace game {

class WinStreakHub;

class NotificationSchedulerWinStreak final : public NotificationScheduler {
 public:
  enum class Bonus { Any, Won, None };  // that the next level begins with

  NotificationSchedulerWinStreak(LocalTimeSource time, const WinStreakHub& hub, EnumWinStreakType type,
                                 std::uint32_t delay, Bonus need_bonus, bool counts_from_end = false)
      : NotificationScheduler(std::move(time), delay),
        ws_hub(hub),
        ws_type(type),
        need_bonus(need_bonus),
        counts_from_end(counts_from_end) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const WinStreakHub& ws_hub;
  const EnumWinStreakType ws_type;
  const Bonus need_bonus;
  const bool counts_from_end;
};

}  // namespace game
