// Each reason for a reminder gets its scheduler here.
#include <algorithm>
#include <ranges>

#include "common/g.h"
#include "common/side_activities.h"
#include "competitions/rainbow_rush/rainbow_rush_reminder.h"
#include "competitions/regatta/round_notification.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/river_rumble/river_rumble_reminders.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/tournaments/tmnt_reminders.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "competitions/win_streak/win_streak_reminder.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/mesa_manager.h"
#include "minievents/serial/mesa_serial.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/events/kinds_enums.h"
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

template <class Scheduler, class... Args>
SchedulerPtr MakeScheduler(Args&&... args) {
  return SchedulerPtr(new Scheduler(NotificationsUtility::LocalTime, std::forward<Args>(args)...));
}

template <class Kind>
bool IsOfKind(const MesaBase& mesa) {
  return dynamic_cast<const Kind*>(&mesa) != nullptr;
}

template <EnumMesaType ID>
bool IsMesa(const MesaBase& mesa) {
  return mesa.id == std::uint32_t(ID);
}

struct QuestReminder {
  EnumLocalNotification reason;
  const char* quest;
  const char* required;  // must be complete first
};

SchedulerPtr MakeQuestScheduler(EnumLocalNotification reason, std::uint32_t delay) {
  using enum EnumLocalNotification;
  static constexpr QuestReminder kReminders[] = {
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
  const auto row = std::ranges::find(kReminders, reason, &QuestReminder::reason);
  if (row == std::end(kReminders)) return nullptr;
  if (!G::self->conf->Find<ProtoQuest>(row->quest)) return nullptr;  // the story goes another way now
  return MakeScheduler<NotificationSchedulerQuestNotFinished>(*G::self->all_quests(), delay, Configs::ID(row->quest),
                                                              std::vector{Configs::ID(row->required)});
}

// Each mini-event has one reason for the first two thirds of its time and another for the last.
SchedulerPtr MakeMesaScheduler(EnumLocalNotification reason, std::uint32_t delay) {
  using enum EnumLocalNotification;
  constexpr float TWO_THIRDS = 0.66f;
  struct Row {
    EnumLocalNotification early, late;
    bool (*is_match)(const MesaBase&);
  };
  static constexpr Row kRows[] = {
      {MesaJigsawRegular, MesaJigsawLastChance, IsOfKind<MesaJigsaw>},
      {MesaSerialPassedLessThenTwoThird, MesaSerialPassedMoreThenTwoThird, IsOfKind<MesaSerial>},
      {MesaFosterKidPassedLessThenTwoThird, MesaFosterKidPassedMoreThenTwoThird, IsMesa<EnumMesaType::FosterKid>},
      {MesaNestlingPassedLessThenTwoThird, MesaNestlingPassedMoreThenTwoThird, IsMesa<EnumMesaType::Nestling21>},
  };
  const auto row = std::ranges::find_if(kRows, [&](const Row& r) { return r.early == reason || r.late == reason; });
  const bool is_early = row->early == reason;
  return MakeScheduler<NotificationSchedulerMesaTimePassed>(*G::self->mesa_manager, delay, row->is_match,
                                                            is_early ? 0 : TWO_THIRDS, is_early ? TWO_THIRDS : 1);
}

SchedulerPtr MakeTmntContinuesScheduler(EnumLocalNotification reason, std::uint32_t delay) {
  using enum EnumLocalNotification;
  using Scheduler = NotificationSchedulerTmntContinues;
  const TmntHub& hub = *G::self->tmnt_hub;
  if (reason == TmntIndividualContinues)
    return MakeScheduler<Scheduler>(hub, EnumTmntType::Individual, delay, Scheduler::ANY_DAY);
  return MakeScheduler<Scheduler>(hub, EnumTmntType::Clubs, delay,
                                  reason == TmntClubContinuesSecondDay ? 1 : Scheduler::LAST_DAY);
}

SchedulerPtr MakeWinStreakScheduler(EnumLocalNotification reason, std::uint32_t delay) {
  using enum EnumLocalNotification;
  using enum EnumWinStreakType;
  using Bonus = NotificationSchedulerWinStreak::Bonus;
  const WinStreakHub& hub = *G::self->win_streak_hub;
  if (reason == WinStreakBeeWithActiveBonus || reason == WinStreakBeeWithoutActiveBonus)
    return MakeScheduler<NotificationSchedulerWinStreak>(
        hub, Bee, delay, reason == WinStreakBeeWithActiveBonus ? Bonus::Won : Bonus::None);
  return MakeScheduler<NotificationSchedulerWinStreak>(hub, BeeInSheepsClothing, delay, Bonus::Any,
                                                       reason == WinStreakSheep4HoursBeforeEnd);
}

// MakeProductionScheduler gives none for a reason that is never planned.
SchedulerPtr MakeProductionScheduler(const ConfNotifications& conf, EnumLocalNotification reason, std::uint32_t delay) {
  const G& g = *G::self;
  switch (reason) {
    using enum EnumLocalNotification;
    case LivesRestored: return MakeScheduler<NotificationSchedulerLives>(*g.player_lives, delay);
    case CouchPotato: return MakeScheduler<NotificationSchedulerCouchPotato>(conf.couch_time, delay);
    case DailyRewards: return MakeScheduler<NotificationSchedulerDailyRewards>(*g.daily_rewards, delay);
    case EndlessLivesEnd:
      return MakeScheduler<NotificationSchedulerEndlessLivesEnd>(
          *g.player_lives, delay, conf.endless_lives_end_notification_times, conf.allowed_hours);
    case ShortFirstSession:
      return MakeScheduler<NotificationSchedulerShortFirstSession>(*g.m3_levels, delay,
                                                                   conf.first_session_end_after_level_index);
    case UnderTheWeekend:
      return MakeScheduler<NotificationSchedulerUnderTheWeekend>(delay, conf.friday_time, conf.saturday_time);
    case OneWeekAbsenceReward:
    case TwoWeeksAbsenceReward: return MakeScheduler<NotificationSchedulerAbsenceReward>(*g.absence_rewards, delay);
    case SpecialOfferEnds:
      return MakeScheduler<NotificationSchedulerSpecialOfferEnds>([] { return G::self->special_offers->GetOffers(); },
                                                                  delay);
    case MesaJigsawRegular:
    case MesaJigsawLastChance:
    case MesaSerialPassedLessThenTwoThird:
    case MesaSerialPassedMoreThenTwoThird:
    case MesaFosterKidPassedLessThenTwoThird:
    case MesaFosterKidPassedMoreThenTwoThird:
    case MesaNestlingPassedLessThenTwoThird:
    case MesaNestlingPassedMoreThenTwoThird: return MakeMesaScheduler(reason, delay);
    case RoyalRegattaSecondRoundStart:
      return MakeScheduler<NotificationSchedulerRegattaRoundStart>(*g.regatta_hub, delay, 2);
    case RoyalRegattaFinalRoundStart:
      return MakeScheduler<NotificationSchedulerRegattaRoundStart>(*g.regatta_hub, delay, 3);
    case TmntRainbowRushFinished:
      return MakeScheduler<NotificationSchedulerRainbowRushFinished>(*g.rainbow_rush_hub, delay);
    case NotificationSchedulerRiverRumbleStart: return nullptr;  // only the servers know when one starts
    case NotificationSchedulerRiverRumbleBeforeFinish:
      return MakeScheduler<NotificationSchedulerRiverRumble>(*g.river_rumble_hub, delay,
                                                             NotificationSchedulerRiverRumble::BeforeFinish);
    case NotificationSchedulerRiverRumbleAfterDefeat:
      return MakeScheduler<NotificationSchedulerRiverRumble>(*g.river_rumble_hub, delay,
                                                             NotificationSchedulerRiverRumble::AfterDefeat);

    case TmntIndividualFinished:
      return MakeScheduler<NotificationSchedulerTmntFinished>(*g.tmnt_hub, EnumTmntType::Individual, delay);
    case TmntIndividualContinues:
    case TmntClubContinuesSecondDay:
    case TmntClubContinuesLastDay: return MakeTmntContinuesScheduler(reason, delay);
    case TmntIndividualFirstInterimRewardMedalsLeft:
      return MakeScheduler<NotificationSchedulerTmntIndividualInterimReward>(*g.tmnt_hub, delay, 0, 1);
    case TmntIndividualSecondInterimRewardMedalsLeft:
      return MakeScheduler<NotificationSchedulerTmntIndividualInterimReward>(*g.tmnt_hub, delay, 1, 5);
    case TmntIndividualThirdInterimRewardMedalsLeft:
      return MakeScheduler<NotificationSchedulerTmntIndividualInterimReward>(*g.tmnt_hub, delay, 2, 10);
    case WinStreakBeeWithActiveBonus:
    case WinStreakBeeWithoutActiveBonus:
    case WinStreakSheepAfter30Minutes:
    case WinStreakSheepAfter2Hours:
    case WinStreakSheep4HoursBeforeEnd: return MakeWinStreakScheduler(reason, delay);

    default: break;
  }
  for (const auto& activity : SideActivities::OfGame())
    if (activity->notification)
      if (SchedulerPtr scheduler = activity->notification(reason, delay)) return scheduler;
  return MakeQuestScheduler(reason, delay);
}

}  // namespace

// Only reasons that the configuration lists get a scheduler, so it needs no quests or events for the others.
void NotificationsUtility::RegisterProductionSchedulers(const ConfNotifications& conf, NotificationsManager& manager) {
  manager.SetGlobalCooldown(conf.min_interval);
  for (const ConfLocalNotification& entry : conf.local_notifications | std::views::reverse)  // of two the first counts
    manager.RegisterScheduler(entry.id, MakeProductionScheduler(conf, entry.id, entry.min_delay_since_session));
}

}  // namespace game
