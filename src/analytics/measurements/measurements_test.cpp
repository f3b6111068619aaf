#include <gmock/gmock.h>

#include "analytics/measurements/app_install_tracker.h"
#include "analytics/measurements/download_measurement.h"
#include "analytics/measurements/frame_time_stats.h"
#include "analytics/measurements/lifetime_tracker.h"
#include "analytics/measurements/loading_time_measurement.h"
#include "analytics/measurements/perf_stats.h"
#include "engine/scene/scene_object.h"
#include "records/save/state.h"
#include "testing/heard_events.h"
#include "testing/stats_surroundings.h"

namespace game {
namespace {

using testing::ElementsAre;

// Session is one run of the program.
struct Session : PlayerLifetimeTrackerInfo {
  explicit Session(DataGame& save) { tracker.Load(save); }
  double AppUptime() const override { return uptime; }

  std::vector<double> MilestonesAt(double seconds) {
    const HeardEvents heard;
    uptime = seconds;
    tracker.Tick();
    std::vector<double> milestones;
    for (const auto& event : heard.Of<EventLifetimeReached>()) milestones.push_back(event.lifetime_milestone);
    return milestones;
  }

  double uptime = 0;
  PlayerLifetimeTracker tracker{*this, 5, 302};
};

TEST(LifetimeTracker, ReportsEachMilestoneOnceOverAllSessions) {
  StatsSurroundings world;
  DataGame save;
  Session first(save);
  EXPECT_THAT(first.MilestonesAt(15), ElementsAre(5, 10));
  first.tracker.Save(save);
  first.tracker.Load(save);
  EXPECT_EQ(first.SessionNumber, 1) << "a restart within the run is no session";
  EXPECT_EQ(first.MilestonesAt(298).size(), 57u);
  first.tracker.Save(save);

  Session second(save);
  second.tracker.Load(save);
  EXPECT_EQ(second.SessionNumber, 2);
  EXPECT_THAT(second.MilestonesAt(1000), ElementsAre(300));
}

TEST(LifetimeTracker, CountsTheSessionsOfEachPlayerApart) {
  StatsSurroundings world;
  const auto save_of = [](const char* account, std::int32_t sessions) {
    DataGame save;
    save.ext_id = account;
    save.lifetime_stats.emplace_back().count_sessions = sessions;
    return save;
  };
  DataGame newcomer = save_of("", 40), registered = save_of("a", 40), other = save_of("b", 3);
  Session session(newcomer);
  for (const auto& [save, number] : {std::pair{&registered, 41}, {&other, 4}, {&other, 4}, {&registered, 41}}) {
    session.tracker.Load(*save);
    EXPECT_EQ(session.SessionNumber, number) << save->ext_id;
  }
}

TEST(LifetimeTracker, TellsOfFirstScreensOnlyForPlayersWhoBeganLately) {
  StatsSurroundings world;
  for (const auto& [version, first_screens] : {std::pair{"54.0.0", 2u}, {"53.9.0", 0u}, {"", 0u}}) {
    DataGame save;
    save.player.client_version = "60.0.0";
    save.player.reg_version = version;
    Session session(save);
    const HeardEvents heard;
    using enum EnumScreenFunnel;
    for (const auto screen : {Idle, Idle, M3Level, Idle}) session.tracker.SetScreen(screen);
    session.tracker.Save(save);
    EXPECT_EQ(heard.Of<EventScreenChanged>().size(), 3u);
    EXPECT_EQ(heard.Of<EventScreenReached>().size(), first_screens) << version;
    EXPECT_EQ(save.screen_stats.size(), 2u);
  }
}

TEST(FrameTimeStats, ReportsAfterARestartWhatWasCountedBefore) {
  StatsSurroundings world;
  const HeardEvents heard;
  float time = 0;
  const auto start = [&] {
    FrameTimeStatsReporting stats([&] { return time; }, [] { return EnumScreenFunnel::TitleScreen; }, false);
    stats.Load();
    return stats;
  };
  auto before = start();
  for (const float seconds : {0.04f, 0.0401f, 0.3f, 1.5f}) before.CountFrame(seconds, EnumScreenFunnel::M3Level);
  before.Save();
  Preferences::Get().Flush();

  auto after = start();
  for (const float now : {180.f, 181.f, 182.f}) time = now, after.Tick();
  const auto events = heard.Of<EventFrameTimeStats>();
  ASSERT_EQ(events.size(), 2u);
  EXPECT_EQ(events[0].frames_total, 2);
  EXPECT_THAT((std::vector{events[1].screen, events[1].frames_total, events[1].frames_slow, events[1].frames_frozen,
                           events[1].frames_anr}),
              ElementsAre(1300, 4, 3, 2, 1));
  EXPECT_NEAR(events[1].frames_accum_time_sec, 1.8801, 1e-4);
  Preferences::Get().Open(world.folder / "preferences.json");  // as a kill leaves them
  EXPECT_TRUE(start().ExtractEvents().empty());

  Preferences::Get().SetString(FrameTimeStatsReporting::PREF_KEY_SAVED_DATA, "{\"stats\": [");
  start();
  start();
  EXPECT_EQ(world.log.size(), 1u);
}

TEST(Measurements, LeaveOutWhatNobodyWaitedFor) {
  StatsSurroundings world;
  const HeardEvents heard;
  for (const double seconds : {0.049, 0.05})
    LoadingTimeMeasurement::Report(EnumGameLoadingInterval::M3LevelEnter, seconds);
  EXPECT_EQ(heard.Of<EventLoadingTime>().size(), 1u);

  const auto download = [] { return DownloadMeasurement::Start(EnumDownloadType::BackgroundSyncDLC); };
  download().Commit({});
  download().Commit({.error = "request: ConnectionTimedOut"});
  download().Commit(EnumDownloadResult::Success, 60, 600, 600);
  const auto events = heard.Of<EventDownloadResult>();
  ASSERT_EQ(events.size(), 2u);
  EXPECT_EQ(events[0].result, int(EnumDownloadResult::Timeout));
  EXPECT_EQ(events[0].avg_speed_bytes_per_sec, 0) << "it took no time";
  EXPECT_EQ(events[1].duration_bucket, 20);
  EXPECT_EQ(events[1].avg_speed_bytes_per_sec, 10);
}

TEST(AppInstallTracker, WaitsForTheAnalyticsAndReportsOnce) {
  StatsSurroundings world;
  const HeardEvents heard;
  AppInstallTracker::TrackIfNecessary().Forget();
  world.Step();
  EXPECT_TRUE(heard.events.empty());
  GameAnalytics::MarkAsInitialized();
  world.Step();
  AppInstallTracker::TrackIfNecessary().Forget();
  EXPECT_EQ(heard.Of<EventSysAppInstall>().size(), 1u);
}

TEST(PerfStats, MeasuresTheFirstWholeIntervalAfterTheDelay) {
  Harness world;
  auto& meter = SceneObject::Create("meter").Add<PerfStats>();
  std::vector<float> rates;
  meter.MeasureFPS([&](const PerfStats& stats) { rates.push_back(stats.FPS); }, 2);
  world.Step(5.9f);
  EXPECT_TRUE(rates.empty());
  world.Step(7);
  EXPECT_THAT(rates, ElementsAre(testing::FloatNear(60, 0.1f)));
}

}  // namespace
}  // namespace game
