/*
 * Tests the notifications from a single scheduler up to a whole played game. The Planning fixture
 * gives the manager fixed wishes, a clock that the test sets and a device in memory, and reads the
 * plan after a pause as short strings. The scheduler tests need no manager and ask one scheduler
 * for its time. The tests with PlayedGame read the texts of the sample configuration, and the last
 * ones use fake phones and store plugins. The manager and the schedulers refer to objects that the
 * tests own, so the order in which these are made and dropped matters.
 */
#include "records/settings/notifications.h"

#include <gmock/gmock.h>

#include "core/text/format.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/analytics/app_events.h"
#include "records/net/account_calls.h"
#include "records/save/state.h"
#include "services/notifications/calendar_schedulers.h"
#include "services/notifications/engine_notifications_sdk.h"
#include "services/notifications/notifications_manager.h"
#include "services/notifications/notifications_utility.h"
#include "services/notifications/progress_schedulers.h"
#include "services/notifications/store_push_tokens.h"
#include "shop/offers.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/heard_events.h"
#include "testing/stats_surroundings.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr std::uint32_t HOUR = 3600;

// The 2nd of this June is a Monday.
DateTime June(int day, int hour, int minute = 0, int second = 0) {
  return DateTime(2025, 6, day, hour, minute, second, DateKind::Local);
}

// An empty time means that there is nothing to suggest, so one string can expect either a time or
// none.
std::string Shown(DateTime time) {
  return IsValid(time) ? Format("{0}. {1:00}:{2:00}", {time.Day(), time.Hour(), time.Minute()}) : "none";
}

// Both bounds belong to the range: with 9 and 21 a reminder at 21:00 stays, and one a second later
// moves to the next morning.
ConfLocalTimeRange Hours(int since, int until) {
  ConfLocalTimeRange range;
  range.since_h = since;
  range.until_h = until;
  return range;
}

// Suggests its wish, or the first moment that the delay and min_time allow if that is later. The
// end itself is already too late: with a wish for 22:00 and an end at 23:00, a min_time on the
// next morning gives an empty time.
struct AtAFixedTime final : NotificationScheduler {
  AtAFixedTime(LocalTimeSource time, DateTime wish, DateTime end = June(30, 0))
      : NotificationScheduler(std::move(time)), wish(wish), end(end) {}
  DateTime SuggestNotificationTime(DateTime min_time) const override {
    const DateTime time = Max(wish, AfterTheDelay(min_time));
    return time < end ? time : DateTime();
  }
  DateTime wish, end;
};

struct Planning : testing::Test {
  // Wish makes one reminder for each wish, the most urgent first; its title is its number.
  void Wish(const std::vector<DateTime>& wishes, std::uint32_t min_period = 0) {
    // The old manager goes first: it holds a reference to conf and pointers to its entries, which
    // clear() would leave dangling.
    manager.reset();
    // Nothing here calls SetGlobalCooldown, so the manager has to take this interval from the
    // configuration itself.
    conf.min_interval = HOUR;
    conf.allowed_hours = Hours(9, 21);
    conf.entry_duration_to_be_lured = 600;
    conf.channels.resize(1);
    conf.local_notifications.clear();
    // Counts down, so the configuration lists the least urgent first and the manager has to sort.
    // The smaller schedule_priority is served first.
    for (int i = int(wishes.size()); i > 0; --i) {
      ConfLocalNotification& entry = conf.local_notifications.emplace_back();
      entry.id = EnumLocalNotification(i);
      entry.schedule_priority = i;
      entry.min_period = min_period;
      entry.messages.emplace_back()._title = std::to_string(i);
    }
    // A new manager brings a new device, so a click has to be set again after each Wish.
    manager.emplace(conf, std::make_unique<MockNotificationsSDK>());
    // Each clock reads now when it is asked, so a test moves time by setting that field.
    for (std::size_t i = 0; i < wishes.size(); ++i)
      manager->RegisterScheduler(EnumLocalNotification(i + 1),
                                 std::make_unique<AtAFixedTime>([this] { return now; }, wishes[i]));
    manager->Initialize();
  }
  MockNotificationsSDK& device() { return static_cast<MockNotificationsSDK&>(*manager->sdk); }
  // Lists what the device holds, in the order in which the manager handed it over. The device
  // empties its list only on a return, so a second Leave would show reminders twice if the manager
  // scheduled them again.
  std::vector<std::string> Leave() {
    manager->Pause(true);
    std::vector<std::string> plan;
    for (const auto& each : device().scheduled) plan.push_back(each.title + " at " + Shown(each.when));
    return plan;
  }

  StatsSurroundings surroundings;
  DateTime now = June(2, 8);
  ConfNotifications conf;
  // Declared last to be destroyed first, while the configuration and the clock that it uses still
  // exist.
  std::optional<NotificationsManager> manager;
};

TEST_F(Planning, KeepsToTheAllowedHoursAndLetsTheUrgentChooseFirst) {
  // Reminder 1 gets noon. 2 wants 11:30 to 12:30, runs into it and moves to 13:00, while 6 keeps
  // 11:00, since a stretch that ends at noon only touches the next. 3 waits from 8:30 until nine.
  Wish({June(2, 12), June(2, 11, 30), June(2, 8, 30), June(2, 21), June(3, 21, 0, 1), June(2, 11)});
  const auto plan =
      ElementsAre("3 at 2. 09:00", "6 at 2. 11:00", "1 at 2. 12:00", "2 at 2. 13:00", "4 at 2. 21:00", "5 at 4. 09:00");
  EXPECT_THAT(Leave(), plan);
  EXPECT_THAT(Leave(), plan) << "a game that quits from the background pauses twice";
}

TEST_F(Planning, GivesUpAfterThreeTries) {
  // The third tries 12:00, 13:00 and 14:00. The fourth finds all of these taken and has no try
  // left for 15:00.
  Wish(std::vector(4, June(2, 12)));
  EXPECT_THAT(Leave(), ElementsAre("1 at 2. 12:00", "2 at 2. 13:00", "3 at 2. 14:00"));
}

TEST_F(Planning, ReportsWhatWasDeliveredOnceAndKeepsItsDistanceFromIt) {
  const std::vector wishes{June(2, 10), June(2, 12), June(2, 12)};
  Wish(wishes, 5 * HOUR);
  Leave();
  DataGame state;
  manager->Save(state);

  // The first plan was 10:00, 12:00 and 13:00, so by now two reminders have been delivered and the
  // third has not.
  now = June(2, 12, 9);
  const HeardEvents heard;
  // The second start loads what the first one saved after its report. An event heard twice would
  // mean that the report was not remembered.
  for (int start = 0; start < 2; ++start) {
    Wish(wishes, 5 * HOUR);
    // This opens the game from reminder 1. Reminder 2 came nine minutes ago, within the 600
    // seconds that count as lured.
    device().clicked_notification_id = std::to_string(June(2, 10).Ticks());
    manager->Load(state);
    manager->Save(state);
  }
  const auto of = [](int kind) { return testing::Field(&EventLocalNotification::notificaition_kind, kind); };
  EXPECT_THAT(heard.Of<EventLocalNotificationSent>(), ElementsAre(of(1), of(2)));
  EXPECT_THAT(heard.Of<EventLocalNotificationClicked>(), ElementsAre(of(1)));
  EXPECT_THAT(heard.Of<EventLocalNotificationLured>(), ElementsAre(of(2)));
  // 3 was not delivered, so it only keeps an hour from the last delivery at 12:00. 1 and 2 wait
  // for their own five hours, from 10:00 and from 12:00.
  const auto plan = ElementsAre("3 at 2. 13:00", "1 at 2. 15:00", "2 at 2. 17:00");
  EXPECT_THAT(Leave(), plan);
  EXPECT_THAT(Leave(), plan) << "also the next time";
  manager->Save(state);
  Wish(wishes, 5 * HOUR);
  manager->Load(state);
  EXPECT_THAT(Leave(), plan) << "and after a restart";
}

TEST_F(Planning, LeavesOutWhatIsOverByTheMorning) {
  Wish({June(2, 22), June(2, 22)});
  // Replaces the scheduler that Wish registered. Both reminders move from 22:00 to nine the next
  // morning, but 1 is over at 23:00. It drops out without taking a place, so 2 gets nine o'clock
  // and not ten.
  manager->RegisterScheduler(EnumLocalNotification(1),
                             std::make_unique<AtAFixedTime>([this] { return now; }, June(2, 22), June(2, 23)));
  EXPECT_THAT(Leave(), ElementsAre("2 at 3. 09:00"));
}

TEST(Schedulers, FindTheEveningAndTheWeekend) {
  DateTime now;
  const ConfLocalTimeRange couch = Hours(18, 23), friday = Hours(17, 21), saturday = Hours(11, 18);
  // Leaving at 19:01, when the evening hours have begun, is expected to give the next evening,
  // although 21:01 would still lie within them.
  const NotificationSchedulerCouchPotato evening([&] { return now; }, couch, 2 * HOUR);
  const NotificationSchedulerUnderTheWeekend weekend([&] { return now; }, 2 * HOUR, friday, saturday);
  // The 6th is a Friday. Leaving at 17:00 plus two hours of delay gives 19:00, which suits the
  // Friday but is too late on Saturday, so the weekend reminder then waits for the 13th. Leaving
  // on Saturday at 16:00 gives exactly 18:00, which still counts.
  for (const auto& [time, in_the_evening, at_the_weekend] : {std::tuple(June(4, 10), "4. 18:00", "6. 17:00"),
                                                             {June(6, 10), "6. 18:00", "6. 17:00"},
                                                             {June(6, 17), "6. 19:00", "6. 19:00"},
                                                             {June(6, 19, 1), "7. 18:00", "7. 11:00"},
                                                             {June(7, 8), "7. 18:00", "7. 11:00"},
                                                             {June(7, 16), "7. 18:00", "7. 18:00"},
                                                             {June(7, 17), "7. 19:00", "13. 17:00"},
                                                             {June(8, 23), "9. 18:00", "13. 17:00"}}) {
    now = time;
    EXPECT_EQ(Shown(evening.SuggestNotificationTime({})), in_the_evening) << Shown(now);
    EXPECT_EQ(Shown(weekend.SuggestNotificationTime({})), at_the_weekend) << Shown(now);
  }
  now = June(6, 20);
  EXPECT_EQ(Shown(weekend.SuggestNotificationTime(June(11, 17))), "13. 17:00") << "not in the middle of the week";
}

struct NoLives final : PeriodicRegenerator {
  // The clock stands still, so no time passes between adding unlimited seconds and asking the
  // scheduler.
  NoLives() : PeriodicRegenerator(1800, 5, [] { return 1000u; }) {}
  std::int64_t GetCurrentValue() const override { return 0; }
  void OnNewValue(std::int64_t) override {}
};

TEST(Schedulers, WarnBeforeUnlimitedLivesEnd) {
  const ConfLocalTimeRange allowed = Hours(9, 21);
  // From noon, 300 minutes end at 17:00, and an hour before is 16:00. 630 end at 22:30: one hour
  // before is outside the allowed hours, two give 20:30. 800 end at 1:20 at night, where both
  // warnings fall too late. 80 end at 13:20, but 12:20 comes before the half hour of delay is
  // over.
  for (const auto& [minutes_left, when] :
       {std::pair(300u, "2. 16:00"), {630, "2. 20:30"}, {800, "none"}, {80, "none"}, {20, "none"}, {0, "none"}}) {
    NoLives lives;
    if (minutes_left > 0) lives.AddUnlimitedSeconds(minutes_left * 60);
    const NotificationSchedulerEndlessLivesEnd scheduler([] { return June(2, 12); }, lives, 1800, {HOUR, 2 * HOUR},
                                                         allowed);
    EXPECT_EQ(Shown(scheduler.SuggestNotificationTime({})), when) << minutes_left;
    EXPECT_EQ(Shown(scheduler.SuggestNotificationTime(June(2, 23))), "none") << "it is over by then";
  }
}

struct EndingOffer final : SpecialOffer {
  EndingOffer(std::uint32_t minutes, bool runs, std::string icon = "icon")
      : SpecialOffer(RECORD), minutes(minutes), runs(runs), icon(std::move(icon)) {}
  std::string GetIcon() const override { return icon; }
  bool IsRunning() const override { return runs; }
  std::uint32_t GetOfferTimeLeft() const override { return minutes * 60; }
  // Static, so that it exists when the base class is constructed, which happens before this
  // class's own members.
  static inline const ConfSpecialOffer RECORD{};
  std::uint32_t minutes;
  bool runs;
  std::string icon;
};

TEST(Schedulers, WarnOfTheOfferThatEndsNext) {
  // At 12:30, the first moment after the delay, soon still has until 13:20, while too_soon is
  // over. The offer that does not run and the one without an icon are passed over.
  EndingOffer late(600, true), soon(80, true), too_soon(30, true), over(200, false), of_a_level(180, true, "");
  const NotificationSchedulerSpecialOfferEnds scheduler(
      [] { return June(2, 12); },
      [&] {
        return std::vector<SpecialOffer*>{&late, &over, &soon, &too_soon, &of_a_level};
      },
      1800);
  EXPECT_EQ(Shown(scheduler.SuggestNotificationTime({})), "2. 12:30");
  // By 14:00 soon has ended, and late ends at 22:00, so its warning comes an hour before. If an
  // offer without an icon counted, of_a_level would come first with its end at 15:00.
  EXPECT_EQ(Shown(scheduler.SuggestNotificationTime(June(2, 14))), "2. 21:00");
  EXPECT_EQ(Shown(scheduler.SuggestNotificationTime(June(2, 22))), "none");
}

TEST_F(Planning, LeavesOutOffersThatEndInOneNightAfterTheOther) {
  Wish({June(2, 22)});
  // The warning for today would fall at 22:30, outside the allowed hours, and by nine the next
  // morning the offer is over. From there the search reaches tomorrow, which fails in the same
  // way.
  EndingOffer today(930, true), tomorrow(930 + 24 * 60, true);  // each at half past eleven
  const auto offers = [&] { return std::vector<SpecialOffer*>{&today, &tomorrow}; };
  manager->RegisterScheduler(EnumLocalNotification(1), std::make_unique<NotificationSchedulerSpecialOfferEnds>(
                                                           [this] { return now; }, offers, 0));
  EXPECT_THAT(Leave(), ElementsAre());
}

std::vector<std::string> PlanOnLeaving(PlayedGame& game) {
  // The cast needs a game without NotificationsUtility::phone, since only then is the device the
  // mock. The return at the end empties it, so the same game can be asked again.
  NotificationsManager& manager = *game.root().notifications;
  manager.Pause(true);
  std::vector<std::string> texts;
  for (const auto& each : static_cast<MockNotificationsSDK&>(*manager.sdk).scheduled) texts.push_back(each.text);
  manager.Pause(false);
  return texts;
}

TEST(SampleNotifications, FitHowThePlayerHasLeft) {
  using testing::Contains, testing::HasSubstr, testing::Not;
  const auto lives = Contains(HasSubstr("Time to play")), newcomer = Contains(HasSubstr("unpacked")),
             absence = Contains(HasSubstr("missed you")), parcel = Contains(HasSubstr("porch"));
  {
    PlayedGame game({.level = 4, .gets_gifts = true, .language = EnumLanguage::en});
    EXPECT_THAT(PlanOnLeaving(game), testing::AllOf(newcomer, Not(lives), Not(absence), Not(parcel)));
  }
  PlayedGame game({.level = 20, .knows_everything = true, .gets_gifts = true, .language = EnumLanguage::en});
  // With full lives there would be nothing to restore, and so no reminder of it.
  game.root().player_lives->Add(-game.root().player_lives->max_value());
  EXPECT_THAT(PlanOnLeaving(game), testing::AllOf(Not(newcomer), lives, absence, parcel));

  // A reminder needs its quest unfinished and the required one complete. A quest that is done
  // fails the first condition, and a required one that does not exist fails the second.
  const auto quest = [&](const char* name, const char* required) {
    return NotificationSchedulerQuestNotFinished(DateTime::Now, *game.root().all_quests(), 0, Configs::ID(name),
                                                 {Configs::ID(required)})
        .SuggestNotificationTime({});
  };
  const char* const done = "@quest/01/intro/0080_remove_web";
  EXPECT_TRUE(IsValid(quest("@quest/later", done)));
  EXPECT_FALSE(IsValid(quest(done, done)));
  EXPECT_FALSE(IsValid(quest("@quest/later", "@quest/missing")));
}

TEST(SampleNotifications, RemindOfTheWinStreak) {
  using testing::Contains, testing::HasSubstr;
  const auto play = [](int level) {
    return GameState{.level = level, .knows_everything = true, .has_win_streaks = true, .language = EnumLanguage::en};
  };
  {
    PlayedGame game(play(12));
    game.ComeHome();
    EXPECT_THAT(PlanOnLeaving(game), Contains(HasSubstr("streak is still going")));
    game.LoseLevel();
    game.ComeHome();
    EXPECT_THAT(PlanOnLeaving(game), Contains(HasSubstr("Win on the first try")));
  }
  {
    PlayedGame game(play(25));
    game.ComeHome();
    game.WinLevel();  // the last one of the bee
    game.ComeHome();
    EXPECT_THAT(PlanOnLeaving(game), testing::Not(Contains(HasSubstr("streak is still going"))));
  }
  PlayedGame game(play(50));
  game.ComeHome();
  EXPECT_THAT(PlanOnLeaving(game), testing::AllOf(Contains(HasSubstr("waiting with your bonuses")),
                                                  Contains(HasSubstr("waiting in it is warmer")),
                                                  Contains(HasSubstr("gives the fleece back soon"))));
}

TEST(SampleNotifications, PromiseASeasonsRewardOnlyWhileItRuns) {
  PlayedGame game({.level = 20, .knows_everything = true, .language = EnumLanguage::en});
  BattlePass& season = RunSeason();
  BattlePassReward& reward = season.GetProgress().rewards.regular_rewards.at(4);
  reward.state = EnumBattlePassRewardState::UNLOCKED;
  reward.unlock_time = game.now() + HOUR;
  const auto promise = testing::Contains(testing::HasSubstr("next reward"));
  EXPECT_THAT(PlanOnLeaving(game), promise);
  // The season now ends half an hour before the reward would unlock, so the promise could not be
  // kept.
  season.Info.ftime = game.now() + HOUR / 2;
  EXPECT_THAT(PlanOnLeaving(game), testing::Not(promise));
}

struct AndroidPhone final : INotifyingPhone {
  struct Manager final : IPlatformNotifications {
    std::optional<std::int32_t> Schedule(const Notification&) override { return 41; }
    void OnPause(bool) override {}
    void DismissAllDelivered() override {}
  };

  std::int32_t AndroidApiLevel() const override { return api_level; }
  std::string IOSVersion() const override { return {}; }
  std::unique_ptr<IPlatformNotifications> CreateManager() override { return std::make_unique<Manager>(); }
  void CreateNotificationsChannel(const std::string&, const std::string&, const std::string&,
                                  const std::string&) override {
    ++channels;
  }
  std::optional<std::int32_t> LastOpenedNotification() const override { return 41; }

  std::int32_t api_level = 0, channels = 0;
};

TEST(PhoneNotifications, UseWhatTheSystemHas) {
  // At level 18 nothing is scheduled. At 19 scheduling works, but Android has notification
  // channels only from level 26, so the two configured ones are made just in the last row.
  for (const auto& [api_level, channels, id] : {std::tuple(18, 0, "none"), {19, 0, "41"}, {26, 2, "41"}}) {
    const auto phone = std::make_shared<AndroidPhone>();
    phone->api_level = api_level;
    EngineNotificationsSDK sdk(phone);
    sdk.Init(std::vector<ConfNotificationChannel>(2));
    EXPECT_EQ(phone->channels, channels);
    EXPECT_EQ(sdk.ScheduleNotification("news", "", "", June(2, 12)).value_or("none"), id);
    EXPECT_TRUE(sdk.HasBeenClicked("41"));
    // The whole id has to match, not only its beginning.
    EXPECT_FALSE(sdk.HasBeenClicked("4"));
  }
}

// One token is the answer to getToken, the other arrives through the callback of ADMClient, so
// this one object serves both ways.
struct StorePlugins final : ADMPlugin, HMSPushService {
  void Register(const std::string&, bool) override {}
  void InitSettings(const ADMPlugin::Settings&) override {}
  std::string getToken() override { return "secret-of-huawei"; }
  void registerPushTokenCallback(std::function<void(const std::string&)>) override {}
};

TEST(PushTokens, ReachTheGatewayOnceThereIsAnAccountAndNeverTheLog) {
  // The handler and the plugins have to be in place before the start, because setting up the
  // notifications already turns to the stores.
  PlayedGame game({.is_new_game = true, .with_server = true, .before_start = [](PlayedGame& game) {
                     game.gateway.On<RPC_REGISTER_PUSH_TOKEN>([](RPC_REGISTER_PUSH_TOKEN&) {});
                     const auto plugins = std::make_shared<StorePlugins>();
                     game.Set(StorePushTokens::amazon, plugins);
                     game.Set(StorePushTokens::huawei, plugins);
                   }});
  // Only the last status brings a token, the part between its two colons. "OKAY:no" makes sure
  // that the first part is compared as a whole.
  for (const char* status : {"OK", "", "FAILED:busy", "OKAY:no", "OK:secret-of-amazon:more"})
    game.root().Owner().Get<ADMClient>()->_ADMRegistrationCallback(status);
  // The calls are sent by routines that wait for an account, so the game has to run on before they
  // can be counted.
  game.Step(1);

  std::vector<std::string> tokens;
  for (const auto* call : game.gateway.Received<RPC_REGISTER_PUSH_TOKEN>()) {
    tokens.push_back(call->req.device_token);
    EXPECT_EQ(call->req.language, EnumLanguage::ru);
    EXPECT_FALSE(call->req.ticket.empty());
  }
  EXPECT_THAT(tokens, ElementsAre("secret-of-huawei", "secret-of-amazon"));
  // Both tokens begin like this, so one search covers the two.
  EXPECT_EQ(Log::History().find("secret-of"), std::string::npos);
}

}  // namespace
}  // namespace game
