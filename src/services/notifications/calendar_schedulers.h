// These reminders go by the hour and the day of the week alone.
#pragma once

#include "services/notifications/notification_scheduler.h"

namespace game {

// NotificationSchedulerCouchPotato reminds in the evening, when people have time to play.
class NotificationSchedulerCouchPotato final : public NotificationScheduler {
 public:
  NotificationSchedulerCouchPotato(LocalTimeSource time, const ConfLocalTimeRange& span, std::uint32_t min_delay)
      : NotificationScheduler(std::move(time), min_delay), span(span) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const ConfLocalTimeRange& span;
};

// NotificationSchedulerUnderTheWeekend reminds on Friday, or failing that on Saturday, and never in the middle of the
// week.
class NotificationSchedulerUnderTheWeekend final : public NotificationScheduler {
 public:
  NotificationSchedulerUnderTheWeekend(LocalTimeSource time, std::uint32_t delay, const ConfLocalTimeRange& friday_time,
                                       const ConfLocalTimeRange& saturday_time)
      : NotificationScheduler(std::move(time), delay), friday_time(friday_time), saturday_time(saturday_time) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  DateTime FindTime(DateTime min_time) const;

  const ConfLocalTimeRange &friday_time, &saturday_time;
};

}  // namespace game
