// Calls the player back for the next round of a regatta.
#pragma once

#include "services/notifications/notification_scheduler.h"

namespace game {

class RegattaHub;

class NotificationSchedulerRegattaRoundStart final : public NotificationScheduler {
 public:
  static constexpr std::uint32_t MIN_DELAY_AFTER_ROUND_FINISH = 7200;

  NotificationSchedulerRegattaRoundStart(LocalTimeSource time, const RegattaHub& hub, std::uint32_t delay,
                                         std::uint32_t stage_id)
      : NotificationScheduler(std::move(time), delay), hub(hub), stage_id(stage_id) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const RegattaHub& hub;
  const std::uint32_t stage_id;  // for those who have come so far
};

}  // namespace game
