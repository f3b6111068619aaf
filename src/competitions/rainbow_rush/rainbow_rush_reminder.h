// Tells a player who is away that their race for rainbows is over.
#pragma once

#include "services/notifications/notification_scheduler.h"

namespace game {

class RainbowRushHub;

class NotificationSchedulerRainbowRushFinished final : public NotificationScheduler {
 public:
  NotificationSchedulerRainbowRushFinished(LocalTimeSource time, const RainbowRushHub& hub, std::uint32_t delay)
      : NotificationScheduler(std::move(time), delay), hub(hub) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const RainbowRushHub& hub;
};

}  // namespace game
