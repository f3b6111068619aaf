// Reminders of what the player has, or has left undone: lives, rewards, offers and tasks.
#pragma once

#include <functional>
#include <vector>

#include "services/notifications/notification_scheduler.h"

namespace game {

class AbsenceRewards;
class DailyRewards;
class IQuestsRegistry;
class LevelSequenceManager;
class MesaBase;
class MesaManager;
class PeriodicRegenerator;
class SpecialOffer;

// NotificationSchedulerLives is for players who have left without a life.
class NotificationSchedulerLives final : public NotificationScheduler {
 public:
  NotificationSchedulerLives(LocalTimeSource time, const PeriodicRegenerator& lives, std::uint32_t delay)
      : NotificationScheduler(std::move(time), delay), lives(lives) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const PeriodicRegenerator& lives;
};

// NotificationSchedulerEndlessLivesEnd reminds before unlimited lives end: by the first of the lead times that falls
// into the allowed hours.
class NotificationSchedulerEndlessLivesEnd final : public NotificationScheduler {
 public:
  NotificationSchedulerEndlessLivesEnd(LocalTimeSource time, const PeriodicRegenerator& lives, std::uint32_t delay,
                                       std::vector<std::uint32_t> end_times, const ConfLocalTimeRange& span)
      : NotificationScheduler(std::move(time), delay), lives(lives), end_times(std::move(end_times)), span(span) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const PeriodicRegenerator& lives;
  const std::vector<std::uint32_t> end_times;
  const ConfLocalTimeRange& span;
};

class NotificationSchedulerDailyRewards final : public NotificationScheduler {
 public:
  NotificationSchedulerDailyRewards(LocalTimeSource time, DailyRewards& daily_rewards, std::uint32_t delay)
      : NotificationScheduler(std::move(time), delay), daily_rewards(daily_rewards) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  DailyRewards& daily_rewards;
};

// NotificationSchedulerShortFirstSession is for players who have left during the first levels.
class NotificationSchedulerShortFirstSession final : public NotificationScheduler {
 public:
  NotificationSchedulerShortFirstSession(LocalTimeSource time, LevelSequenceManager& levels, std::uint32_t delay,
                                         std::int32_t last_level_index)
      : NotificationScheduler(std::move(time), delay),
        level_sequence_manager(levels),
        first_session_end_after_level_index(last_level_index) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  LevelSequenceManager& level_sequence_manager;
  const std::int32_t first_session_end_after_level_index;
};

// NotificationSchedulerAbsenceReward reminds if an absence that long is rewarded.
class NotificationSchedulerAbsenceReward final : public NotificationScheduler {
 public:
  NotificationSchedulerAbsenceReward(LocalTimeSource time, AbsenceRewards& absence_rewards, std::uint32_t delay)
      : NotificationScheduler(std::move(time), delay), absence_rewards(absence_rewards) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  AbsenceRewards& absence_rewards;
};

// NotificationSchedulerSpecialOfferEnds reminds an hour before the next offer ends.
class NotificationSchedulerSpecialOfferEnds final : public NotificationScheduler {
 public:
  using OffersGetter = std::function<std::vector<SpecialOffer*>()>;

  NotificationSchedulerSpecialOfferEnds(LocalTimeSource time, OffersGetter special_offers_getter, std::uint32_t delay)
      : NotificationScheduler(std::move(time), delay), special_offers_getter(std::move(special_offers_getter)) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const OffersGetter special_offers_getter;
};

// NotificationSchedulerQuestNotFinished reminds of a quest that is open, once those before it are done.
class NotificationSchedulerQuestNotFinished final : public NotificationScheduler {
 public:
  NotificationSchedulerQuestNotFinished(LocalTimeSource time, const IQuestsRegistry& quests, std::uint32_t delay,
                                        std::uint32_t quest_id, std::vector<std::uint32_t> required_finished_quest_ids)
      : NotificationScheduler(std::move(time), delay),
        quests(quests),
        quest_id(quest_id),
        required_finished_quest_ids(std::move(required_finished_quest_ids)) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const IQuestsRegistry& quests;
  const std::uint32_t quest_id;
  const std::vector<std::uint32_t> required_finished_quest_ids;
};

// NotificationSchedulerMesaTimePassed reminds of a mini-event that runs, while the part of its time that has passed
// lies between the two fractions.
class NotificationSchedulerMesaTimePassed final : public NotificationScheduler {
 public:
  using Match = std::function<bool(const MesaBase&)>;

  NotificationSchedulerMesaTimePassed(LocalTimeSource time, const MesaManager& mesa_mgr, std::uint32_t delay,
                                      Match is_match, float duration_fraction_min, float duration_fraction_max)
      : NotificationScheduler(std::move(time), delay),
        mesa_mgr(mesa_mgr),
        IsMatch(std::move(is_match)),
        duration_fraction_min(duration_fraction_min),
        duration_fraction_max(duration_fraction_max) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override;

 private:
  const MesaManager& mesa_mgr;
  const Match IsMatch;
  const float duration_fraction_min, duration_fraction_max;
};

}  // namespace game
