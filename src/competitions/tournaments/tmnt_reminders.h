// Reminders of tournaments, for players who are away.
#pragma once

#include <cstdint>

#include "records/competitions/tournaments_enums.h"
#include "services/notifications/notification_scheduler.h"

namespace game {

class ITmnt;
class TmntHub;

class NotificationSchedulerOfTmnt : public NotificationScheduler {
 public:
  NotificationSchedulerOfTmnt(LocalTimeSource time, const TmntHub& hub, EnumTmntType type, std::uint32_t delay)
      : NotificationScheduler(std::move(time), delay), tmnt_hub(hub), tmnt_type(type) {}

 protected:
  const ITmnt* FindRunningAt(DateTime time) const;

  const TmntHub& tmnt_hub;
  const EnumTmntType tmnt_type;
};

// NotificationSchedulerTmntFinished says to who has taken part that a tournament has ended, or will have by then.
class NotificationSchedulerTmntFinished final : public NotificationSchedulerOfTmnt {
 public:
  using NotificationSchedulerOfTmnt::NotificationSchedulerOfTmnt;
  DateTime SuggestNotificationTime(DateTime min_time) const override;
};

// NotificationSchedulerTmntContinues says that a tournament goes on.
class NotificationSchedulerTmntContinues final : public NotificationSchedulerOfTmnt {
 public:
  enum Day : std::int32_t { LAST_DAY = -2, ANY_DAY = -1 };  // or so many after its first

  NotificationSchedulerTmntContinues(LocalTimeSource time, const TmntHub& hub, EnumTmntType type, std::uint32_t delay,
                                     std::int32_t day)
      : NotificationSchedulerOfTmnt(std::move(time), hub, type, delay), tmnt_day(day) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const std::int32_t tmnt_day;
};

// NotificationSchedulerTmntIndividualInterimReward says that a goal for golden medals is near.
class NotificationSchedulerTmntIndividualInterimReward final : public NotificationSchedulerOfTmnt {
 public:
  NotificationSchedulerTmntIndividualInterimReward(LocalTimeSource time, const TmntHub& hub, std::uint32_t delay,
                                                   std::int32_t reward_index, std::int32_t medals_left)
      : NotificationSchedulerOfTmnt(std::move(time), hub, EnumTmntType::Individual, delay),
        reward_index(reward_index),
        medals_left(medals_left) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const std::int32_t reward_index, medals_left;
};

}  // namespace game
