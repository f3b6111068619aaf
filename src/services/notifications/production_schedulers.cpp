// Each reason for a reminder gets its scheduler here.
#include <algorithm>
#include <ranges>

#include "common/g.h"
#include "common/side_activities.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/progression/stories.h"
#include "records/settings/notifications.h"
#include "save/configs.h"
#include "services/notifications/calendar_schedulers.h"
#include "services/notifications/notifications_manager.h"
#include "services/notifications/notifications_utility.h"
#include "services/notifications/progress_schedulers.h"
#include "shop/offers.h"

namespace game {
namespace {

using SchedulerPtr = std::unique_ptr<NotificationScheduler>;

// Makes a scheduler with the device's local clock as its first argument and passes the others on
// as they came. A scheduler that takes a reference therefore gets the caller's own object and not
// a copy, and that object has to outlive it.
template <class Scheduler, class... Args>
SchedulerPtr MakeScheduler(Args&&... args) {
  return SchedulerPtr(new Scheduler(NotificationsUtility::LocalTime, std::forward<Args>(args)...));
}

// One reminder of the story: it is due while the quest is unfinished and the required one is
// complete.
struct QuestReminder {
  EnumLocalNotification reason;
  const char* quest;
  const char* required;  // must be complete first
};

// Looks the reason up in the table and gives a scheduler for its quest. Null means that the reason
// has no row, or that the configuration no longer has the quest.
SchedulerPtr MakeQuestScheduler(EnumLocalNotification reason, std::uint32_t delay) {
  using enum EnumLocalNotification;
  // The rows form two chains, in which each row after the first requires the quest of the row
  // above. So one reminder hands over to the next: when 0021_change_dress is complete, its own
  // reminder ends and the one for 0050_dress_for_tea can begin. A quest put into the middle of a
  // chain needs its own row, and the row below has to require it.
  static constexpr QuestReminder REMINDERS[] = {
      {QuestNotFinished_01_part_01_01_0021_change_dress, "@quest/01/part_01/01/0021_change_dress",
       "@quest/01/part_01/01/0000_new_chapter"},
      {QuestNotFinished_01_part_01_01_0050_dress_for_tea, "@quest/01/part_01/01/0050_dress_for_tea",
       "@quest/01/part_01/01/0021_change_dress"},
      {QuestNotFinished_01_part_01_01_0060_clean_table, "@quest/01/part_01/01/0060_clean_table",
       "@quest/01/part_01/01/0050_dress_for_tea"},
      {QuestNotFinished_01_part_01_02_0090_meet_papaman, "@quest/01/part_01/02/0090_meet_papaman",
       "@quest/01/part_01/01/0060_clean_table"},
      {QuestNotFinished_01_part_01_02_0112_give_papers, "@quest/01/part_01/02/0112_give_papers",
       "@quest/01/part_01/02/0090_meet_papaman"},
      {QuestNotFinished_01_part_01_02_0140_read_letter, "@quest/01/part_01/02/0140_read_letter",
       "@quest/01/part_01/02/0112_give_papers"},
      {QuestNotFinished_01_part_01_03_0150_meet_slagger, "@quest/01/part_01/03/0150_meet_slagger",
       "@quest/01/part_01/02/0140_read_letter"},
      {QuestNotFinished_01_part_01_03_0170_put_bisquits, "@quest/01/part_01/03/0170_put_bisquits",
       "@quest/01/part_01/03/0150_meet_slagger"},
      {QuestNotFinished_01_part_01_03_0180_clean_fireplace, "@quest/01/part_01/03/0180_clean_fireplace",
       "@quest/01/part_01/03/0170_put_bisquits"},
      {QuestNotFinished_beginning_2_0_intro_intro_010_bring_books, "@quest/beginning_2_0/intro/intro/010_bring_books",
       "@quest/beginning_2_0/intro/intro/000_fake_dress_up"},
      {QuestNotFinished_beginning_2_0_intro_intro_020_enter_mansion,
       "@quest/beginning_2_0/intro/intro/020_enter_mansion", "@quest/beginning_2_0/intro/intro/010_bring_books"},
      {QuestNotFinished_beginning_2_0_part_01_01_01_01_000_new_chapter,
       "@quest/beginning_2_0/part_01/01/01_01_000_new_chapter", "@quest/beginning_2_0/intro/intro/020_enter_mansion"},
      {QuestNotFinished_beginning_2_0_part_01_01_01_01_030_take_papers,
       "@quest/beginning_2_0/part_01/01/01_01_030_take_papers",
       "@quest/beginning_2_0/part_01/01/01_01_000_new_chapter"},
      {QuestNotFinished_beginning_2_0_part_01_01_01_01_070_add_flowers,
       "@quest/beginning_2_0/part_01/01/01_01_070_add_flowers",
       "@quest/beginning_2_0/part_01/01/01_01_030_take_papers"},
      {QuestNotFinished_beginning_2_0_part_01_01_01_01_080_try_on_dress,
       "@quest/beginning_2_0/part_01/01/01_01_080_try_on_dress",
       "@quest/beginning_2_0/part_01/01/01_01_070_add_flowers"},
      {QuestNotFinished_beginning_2_0_part_01_01_01_01_090_add_chairs,
       "@quest/beginning_2_0/part_01/01/01_01_090_add_chairs",
       "@quest/beginning_2_0/part_01/01/01_01_080_try_on_dress"},
      {QuestNotFinished_beginning_2_0_part_01_01_01_01_110_read_letter,
       "@quest/beginning_2_0/part_01/01/01_01_110_read_letter", "@quest/beginning_2_0/part_01/01/01_01_090_add_chairs"},
      {QuestNotFinished_beginning_2_0_part_01_01_01_01_120_change_dress,
       "@quest/beginning_2_0/part_01/01/01_01_120_change_dress",
       "@quest/beginning_2_0/part_01/01/01_01_110_read_letter"},
      {QuestNotFinished_beginning_2_0_part_01_02_01_02_000_new_chapter,
       "@quest/beginning_2_0/part_01/02/01_02_000_new_chapter",
       "@quest/beginning_2_0/part_01/01/01_01_120_change_dress"},
      {QuestNotFinished_beginning_2_0_part_01_02_01_02_020_set_table,
       "@quest/beginning_2_0/part_01/02/01_02_020_set_table", "@quest/beginning_2_0/part_01/02/01_02_000_new_chapter"},
      {QuestNotFinished_beginning_2_0_part_01_02_01_02_040_change_vase,
       "@quest/beginning_2_0/part_01/02/01_02_040_change_vase", "@quest/beginning_2_0/part_01/02/01_02_020_set_table"},
      {QuestNotFinished_beginning_2_0_part_01_02_01_02_070_put_table,
       "@quest/beginning_2_0/part_01/02/01_02_070_put_table", "@quest/beginning_2_0/part_01/02/01_02_040_change_vase"},
      {QuestNotFinished_beginning_2_0_part_01_02_01_02_100_repair_clock,
       "@quest/beginning_2_0/part_01/02/01_02_100_repair_clock", "@quest/beginning_2_0/part_01/02/01_02_070_put_table"},
      {QuestNotFinished_beginning_2_0_part_01_02_01_02_140_put_muse,
       "@quest/beginning_2_0/part_01/02/01_02_140_put_muse", "@quest/beginning_2_0/part_01/02/01_02_100_repair_clock"},
      {QuestNotFinished_01_part_01_05_0350_meet_ferret, "@quest/01/part_01/05/0350_meet_ferret",
       "@quest/beginning_2_0/part_01/02/01_02_140_put_muse"},
  };
  // The rows stand in the order of the story and not of the enum, so the search goes through them
  // one by one.
  const auto row = std::ranges::find(REMINDERS, reason, &QuestReminder::reason);
  if (row == std::end(REMINDERS)) return nullptr;
  // Only the quest itself is looked up here. If the required one is missing, a scheduler is still
  // made, but it suggests no time.
  if (!G::self->conf->Find<ProtoQuest>(row->quest)) return nullptr;  // the story goes another way now
  return MakeScheduler<NotificationSchedulerQuestNotFinished>(*G::self->all_quests(), delay, Configs::ID(row->quest),
                                                              std::vector{Configs::ID(row->required)});
}

// MakeProductionScheduler gives none for a reason that is never planned.
SchedulerPtr MakeProductionScheduler(const ConfNotifications& conf, EnumLocalNotification reason, std::uint32_t delay) {
  // The schedulers below are given managers out of G by reference. These managers must exist by
  // now and stay until the notifications manager is gone.
  const G& g = *G::self;
  switch (reason) {
    using enum EnumLocalNotification;
    case LivesRestored: return MakeScheduler<NotificationSchedulerLives>(*g.player_lives, delay);
    case CouchPotato: return MakeScheduler<NotificationSchedulerCouchPotato>(conf.couch_time, delay);
    case DailyRewards: return MakeScheduler<NotificationSchedulerDailyRewards>(*g.daily_rewards, delay);
    // This reminder cannot simply wait for the morning, because the lives may have run out by
    // then. So the scheduler is given the allowed hours and several lead times: for an end at
    // 22:30, leads of one and two hours and hours until 21:00, it takes 20:30.
    case EndlessLivesEnd:
      return MakeScheduler<NotificationSchedulerEndlessLivesEnd>(
          *g.player_lives, delay, conf.endless_lives_end_notification_times, conf.allowed_hours);
    // The level index comes from the configuration, so how far a first session may go is tuned
    // there and not here.
    case ShortFirstSession:
      return MakeScheduler<NotificationSchedulerShortFirstSession>(*g.m3_levels, delay,
                                                                   conf.first_session_end_after_level_index);
    case UnderTheWeekend:
      return MakeScheduler<NotificationSchedulerUnderTheWeekend>(delay, conf.friday_time, conf.saturday_time);
    // The scheduler is not told which of the two reasons it serves. What sets them apart here is
    // the delay of their own entries.
    case OneWeekAbsenceReward:
    case TwoWeeksAbsenceReward: return MakeScheduler<NotificationSchedulerAbsenceReward>(*g.absence_rewards, delay);
    case SpecialOfferEnds:
      // The offers are asked for each time the scheduler needs them, and not once here, so offers
      // that start or end during the game are taken into account.
      return MakeScheduler<NotificationSchedulerSpecialOfferEnds>([] { return G::self->special_offers->GetOffers(); },
                                                                  delay);
    // The reasons of events and quests are not listed in this switch; they are looked for below.
    default: break;
  }
  // The side activities are asked before the quest table, so if one of them answers for a reason,
  // a row for the same reason has no effect.
  SchedulerPtr of_entry = SideActivities::FirstAnswer(&SideActivity::notification, "a notification", reason, delay);
  if (of_entry) return of_entry;
  // The last place to look. A null from here is passed on to the manager, and the reason then
  // stays unplanned.
  return MakeQuestScheduler(reason, delay);
}

}  // namespace

// Only reasons that the configuration lists get a scheduler, so it needs no quests or events for the others.
void NotificationsUtility::RegisterProductionSchedulers(const ConfNotifications& conf, NotificationsManager& manager) {
  // In seconds, and kept between reminders of different reasons too, unlike the min_period of a
  // single entry.
  manager.SetGlobalCooldown(conf.min_interval);
  // A later registration replaces an earlier one. If a reason is listed twice, first with a delay
  // of 60 and then of 600, going backwards registers 600 first and 60 last, so 60 stays.
  for (const ConfLocalNotification& entry : conf.local_notifications | std::views::reverse)  // of two the first counts
    manager.RegisterScheduler(entry.id, MakeProductionScheduler(conf, entry.id, entry.min_delay_since_session));
}

}  // namespace game
