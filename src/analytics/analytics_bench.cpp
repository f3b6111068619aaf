// This bench measures what one event costs the main thread on its way through all channels, with both of the maker's
// services in use, for a player of a hundred tests.
#include "analytics/channels/devtodev_analytics.h"
#include "analytics/channels/engine_reporter.h"
#include "analytics/combined_analytics.h"
#include "analytics/game_analytics.h"
#include "analytics/in_house/in_house_reporter.h"
#include "analytics/lines/nstats_reporter.h"
#include "engine/base/log.h"
#include "records/analytics/settings.h"
#include "records/save/state.h"
#include "testing/test_groups.h"
#include "tools/bench/bench.h"

namespace {

using namespace game;

// Reports success on the spot and is never busy, so no batch waits for a network and the bench
// measures the reporters' own work.
struct InstantSender final : IReportsSender {
  void SendReport(EventBatch, const UserProperties&, ReportSentDelegate done) override { done(true); }
  bool IsSending() const override { return false; }
};

// Copies the name and fields of the last event, so that the cost of handing them over is part of
// the measure. Resources and payments are dropped.
struct KeptLines final : IEventWriter {
  void Write(const std::string& path, const Resources&, const Resources&, std::int64_t,
             const oakstats::Fields& properties) override {
    last.name = path;
    last.data_filters = oakstats::Fields(properties);
  }
  void Write(const oakstats::Payment&) override {}
  oakstats::Feature last;
};

Bench reporting("report 1,000 events (the goal: 20 ms)", [](Bench& bench) {
  bench.ours([] {
    const auto quiet = engine::ListenToLog([](const engine::LogEvent&) {});
    KeptLines lines;
    const ConfNStatsAnalyticsReporter conf;
    NStatsAnalyticsReporter nstats(lines, conf);
    InHouseAnalyticsReporter in_house({}, std::make_unique<InstantSender>(), false);
    DevToDevAnalytics second;
    EngineAnalyticsReporter engine;
    // The reporters are passed by pointer. They are declared earlier and so destroyed later than
    // the object that uses them.
    CombinedAnalytics all({&nstats, &in_house, &second, &engine});
    TestGroups groups;
    DataGame save;
    for (std::uint32_t i = 1; i <= 100; ++i) {
      DataABTest& test = save.ab_tests.emplace_back();
      // Ids start at 1 because ABTesting::IsValid takes a row with id 0 for an empty one.
      test.id = i;
      test.strid = "M3_MAIN_L" + std::to_string(i);
      test.group_index = 1;
    }
    groups.Load(save);
    all.ProvideABTesting(groups);
    GameAnalytics::SetReporter(&all);
    for (int i = 0; i < 1000; ++i) GameAnalytics::Event(GameAnalytics::MakeButtonPressedEvent("play", 1));
    // SetReporter was given the address of a local, so this has to run before the scope ends.
    GameAnalytics::Clear();
  });
});

}  // namespace
