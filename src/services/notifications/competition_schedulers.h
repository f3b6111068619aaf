// Reminders of tournaments and win streaks.
#pragma once

#include <cstdint>

#include "records/competitions/tournaments_enums.h"
#include "records/competitions/win_streak_enums.h"
#include "services/notifications/notification_scheduler.h"

namespace game {

class ITmnt;
class TmntHub;
class WinStreakHub;

class NotificationSchedulerOfTmnt : public NotificationScheduler {
 public:
  NotificationSchedulerOfTmnt(LocalTimeSource time, const TmntHub& hub, EnumTmntType type, std::uint32_t delay)
      : NotificationScheduler(std::move(time), delay), tmnt_hub(hub), tmnt_type(type) {}

 protected:
  const ITmnt* FindRunningAt(DateTime time) const;

  const TmntHub& tmnt_hub;
  const EnumTmntType tmnt_type;
};

// NotificationSchedulerTmntFinished says that a tournament has ended, or will have by then.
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

// NotificationSchedulerWinStreak says that a streak waits for its next level.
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
