// NotificationSchedulerRiverRumble reminds a player who is away of the river rumble.
#pragma once

#include "services/notifications/notification_scheduler.h"

namespace game {

class RiverRumbleHub;

class NotificationSchedulerRiverRumble final : public NotificationScheduler {
 public:
  using FindMoment = std::uint32_t (*)(const RiverRumbleHub& hub);  // a stamp, or 0 for never

  static std::uint32_t BeforeFinish(const RiverRumbleHub& hub);  // an hour is left
  static std::uint32_t AfterDefeat(const RiverRumbleHub& hub);   // a lost contest can be joined again

  NotificationSchedulerRiverRumble(LocalTimeSource time, const RiverRumbleHub& hub, std::uint32_t delay,
                                   FindMoment find_moment)
      : NotificationScheduler(std::move(time), delay), hub(hub), find_moment(find_moment) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const RiverRumbleHub& hub;
  const FindMoment find_moment;
};

}  // namespace game
