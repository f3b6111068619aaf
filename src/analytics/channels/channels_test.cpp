/*
 * Checks the reporters by handing them made-up events and reading the calls that would have gone
 * to the outside services. The Services fixture puts its own sink and mobile backend into the
 * global slots, passes each event to four reporters in turn and records what they send, and to
 * whom. The last test follows attribution data from the static AppsFlyer listener through a bridge
 * to the campaign provider, with the clock moved by hand. As the sink and the backend are global,
 * only one fixture may live at a time.
 */
#include <gmock/gmock.h>

#include "analytics/channels/appsflyer_bridge.h"
#include "analytics/channels/devtodev_analytics.h"
#include "analytics/channels/engine_reporter.h"
#include "analytics/channels/firebase_reporter.h"
#include "analytics/channels/outside_service.h"
#include "analytics/channels/user_acquisition.h"
#include "analytics/mobile_backend.h"
#include "progression/inventory/limits.h"
#include "testing/stats_surroundings.h"

namespace game {
namespace {

using Names = std::vector<std::string>;
using enum OutsideService;

struct Services : StatsSurroundings {
  struct Sink final : IServiceSink {
    void Send(OutsideService service, const ServiceCall& call) override { calls.emplace_back(service, call); }
    std::vector<std::pair<OutsideService, ServiceCall>> calls;
  };
  // This backend never calls back and throws when asked for its configuration. Whether Firebase
  // counts as ready is decided by is_backend_ready alone.
  struct Backend final : IMobileBackend {
    void CheckAndFixDependencies(std::function<void(const std::string&)>) override {}
    IRemoteConfig& RemoteConfig() override { throw Error("not asked for here"); }
  };

  Services() {
    ConfLimits once;
    std::string error;
    FromJson(
        once,
        R"({"items": [{"id": "af_analytics_event_sent", "max": 1}, {"id": "fbs_analytics_event_sent", "max": 1}]})",
        error);
    limits.Init(once);
    attribution.Init({EnumLimit::af_analytics_event_sent, limits, G::GetTimeStamp});
    MobileBackend::sdk = std::make_unique<Backend>();
    // OutsideServices owns the sink; the raw pointer is kept only to read the recorded calls and
    // is good until the destructor clears the slot.
    OutsideServices::sink.reset(sink = new Sink);
  }
  ~Services() {
    OutsideServices::sink = nullptr;
    MobileBackend::sdk = nullptr;
  }

  // The record is emptied first, so Told and Parameter see only what was sent since the latest
  // Report began. The reporters share one event object, so a change made by one would reach the
  // next.
  void Report(std::string_view type, const std::string& fields) {
    sink->calls.clear();
    const auto event = EventFrom(type, "{" + fields + "}");
    for (auto* reporter : std::initializer_list<AnalyticsReporter*>{&attribution, &second, &backend, &engine})
      reporter->ReportEvent(*event);
  }
  // Told lists events by their names, other calls by their operations; properties are left out.
  Names Told(OutsideService service) const {
    Names names;
    for (const auto& [to, call] : sink->calls)
      if (to == service && call.operation != "user_property")
        names.push_back(call.operation == "event" ? call.name : call.operation);
    return names;
  }
  // The first call of that name counts, whichever service it went to. For a user property the name
  // is the property's key and its value lies under "value". A missing call gives a text that makes
  // the comparison fail legibly.
  ServiceValue Parameter(std::string_view name, std::string_view key) const {
    for (auto& [to, call] : sink->calls)
      if (call.name == name) return call.parameters[key];
    return "no such call";
  }

  Sink* sink;
  // Declared ahead of backend, whose initializer uses it.
  Limits limits;
  bool is_backend_ready = true;
  AppsFlyerBridge attribution;
  DevToDevAnalytics second;
  FirebaseAnalyticsReporter backend{{EnumLimit::fbs_analytics_event_sent, limits, G::GetTimeStamp},
                                    [this] { return is_backend_ready; }};
  EngineAnalyticsReporter engine;
};

TEST(OutsideServices, EachHearsOfItsOwnEvents) {
  // The ad segment rows change one thing at a time: promotion_up with a reg_time of 9000000 gives
  // nothing, a reg_time of 9999000 without promotion_up gives nothing, and both together give the
  // same milestone to AppsFlyer and Firebase.
  const std::string main = R"("sequence": 216969754, )", recently = R"("promotion_up": true, "reg_time": 9999000, )";
  const struct {
    const char* type;
    std::string fields;
    Names attribution, second, backend, engine;
  } cases[] = {
      {"EventBillingPayment",
       R"("payments_count": 1)",
       {"af_purchase"},
       {"real_payment", "PaymentByM3Level"},
       {"FirstPurchase", "total_monetization"},
       {}},
      {"EventOnboardingComplete",
       "",
       {"af_tutorial_completion"},
       {"tutorial"},
       {"tutorial_complete"},
       {"TutorialComplete"}},
      {"EventM3LevelStarted",
       R"("level_num": 1, "attempt": 1)",
       {},
       {"tutorial", "start_progression"},
       {"level_start"},
       {}},
      {"EventM3LevelFinished",
       main + R"("level_num": 21, "won": 1)",
       {"lvl21"},
       {"end_progression", "M3LevelFinished", "level_up"},
       {"level_end", "level_up", "lvl21"},
       {}},
      {"EventM3LevelFinished",
       main + R"("level_num": 21)",
       {},
       {"end_progression", "M3LevelFinished"},
       {"level_end"},
       {}},
      {"EventRewardedAdImpression", R"("status": 205)", {}, {}, {}, {}},
      {"EventRewardedAdImpression", R"("status": 204)", {}, {"RewardedAdError"}, {}, {"RewardedAdError"}},
      {"EventRewardedAdImpression",
       R"("ad_platform": "p", "revenue_currency": "USD")",
       {},
       {"RewardedAdImpression"},
       {"RewardedAdReward", "ad_revenue", "ad_impression", "total_monetization"},
       {"RewardedAdImpression"}},
      {"EventPurchaseLives",
       R"("res_spent": [{"id": "@item/stock/money"}], "res_received": [{"id": 1}])",
       {},
       {"currency_accrual", "in_app_purchase"},
       {},
       {}},
      {"EventAdSegmentChange", R"("promotion_up": true, "reg_time": 9000000, "new_segment": "High1")", {}, {}, {}, {}},
      {"EventAdSegmentChange", R"("reg_time": 9999000, "new_segment": "High1")", {}, {}, {}, {}},
      {"EventAdSegmentChange", recently + R"("new_segment": "Med2")", {"Adtop25"}, {}, {"Adtop25"}, {}},
      {"EventAdSegmentChange", recently + R"("new_segment": "High1")", {"Adtop10"}, {}, {"Adtop10"}, {}},
  };
  // One fixture serves all rows, so what the limits and storages remember carries over from row to
  // row.
  Services services;
  for (const auto& each : cases) {
    SCOPED_TRACE(each.type + each.fields);
    services.Report(each.type, each.fields);
    EXPECT_EQ(services.Told(AppsFlyer), each.attribution);
    EXPECT_EQ(services.Told(DevToDev), each.second);
    EXPECT_EQ(services.Told(Firebase), each.backend);
    EXPECT_EQ(services.Told(EngineAnalytics), each.engine);
  }

  services.Report("EventBillingPayment", R"("revenue": 5)");
  EXPECT_EQ(services.Parameter("af_purchase", "af_revenue"), ServiceValue("5"));
  services.Report("EventM3LevelFinished", main + R"("level_num": 7, "turns_taken": 9,
      "used_boosters": [{"id": "@m3/boosters/hammer", "amount": 2}])");
  // Only these four are compared; the call may hold more. Level 7 is padded to five digits in the
  // name, and turns and boosters both become spent_ parameters. The name "level_end" is
  // Firebase's; DevToDev says "end_progression".
  const ServiceParameters expected{
      {"level_name", "M3_MAIN_00007"}, {"spent_TURNS", 9}, {"spent_hammer", 2}, {"level_used_boosters", "true"}};
  for (const auto& [key, value] : expected) EXPECT_EQ(services.Parameter("level_end", key), value) << key;
}

// The screen change is queued because a backend exists but is not ready. The level start comes
// while there is no backend at all and is dropped. Once ready, the onboarding event first lets the
// queue out, so screen_view precedes tutorial_complete and no level_start appears. The Country
// property, held back since the beginning, goes out along with the first event.
TEST(OutsideServices, EventsWaitForTheBackendOnlyWhereThereIsOne) {
  Services services;
  services.is_backend_ready = false;
  services.backend.SetCustomUserProperty("Country", "XX");
  services.Report("EventScreenChanged", "");
  EXPECT_EQ(services.Told(Firebase), Names{});
  MobileBackend::sdk = nullptr;
  services.Report("EventM3LevelStarted", "");
  services.is_backend_ready = true;
  services.Report("EventOnboardingComplete", "");
  EXPECT_EQ(services.Parameter("Country", "value"), ServiceValue("XX"));
  EXPECT_EQ(services.Told(Firebase), (Names{"screen_view", "tutorial_complete"}));
}

// Where a mark stands matters: "us_Ret_MAI" is Installs_paid but "MAI_summer" is Other_paid. The
// start of the name can outweigh a mark, as "Search: x_AEO" is Organic while "Spring_AEO_fb" is
// Purchase_paid.
TEST(UserAcquisition, KnowsACohortByItsCampaignsName) {
  using enum EnumUserAcquisitionCohort;
  const std::pair<const char*, EnumUserAcquisitionCohort> cases[] = {{"", Organic},
                                                                     {"Search: x_AEO", Organic},
                                                                     {"[AppsFyer Facebook] x_AEO", Other_paid},
                                                                     {"Spring_AEO_fb", Purchase_paid},
                                                                     {"us_Ret_MAI", Installs_paid},
                                                                     {"summer_value_video", Other_paid},
                                                                     {"MAI_summer", Other_paid}};
  for (const auto& [name, cohort] : cases) EXPECT_EQ(UserAcquisitionUtils::GetCohortByAdCampaign(name), cohort) << name;
}

// Answers at once that it knows nothing. It counts in the caller's variable because the provider
// takes ownership of the server, leaving the test no other way to look.
struct SilentServer final : IUACampaignRequest {
  explicit SilentServer(int& questions) : questions(questions) {}
  Task<std::optional<UACampaign>> RequestUACampaign() override {
    ++questions;
    co_return std::nullopt;
  }
  int& questions;
};

TEST(UserAcquisition, AsksEveryHalfMinuteUntilSomebodyKnows) {
  Services services;
  int questions = 0;
  UAInfoProvider provider(
      std::make_unique<UAAttributionAppsFlyer>(services.attribution, std::make_unique<SilentServer>(questions)),
      G::GetTimeStamp);
  // One tick per second of game time, with the clock moved on after each tick.
  const auto wait = [&](int seconds) {
    for (int i = 0; i < seconds; ++i, ++G::time_stamp_cached) provider.Tick();
  };
  // The bridge passes on all four unchecked, and none may end the asking: broken JSON, an empty
  // campaign, a campaign that is a number, and a list in place of an object.
  for (const char* useless : {"{broken", R"({"campaign": ""})", R"({"campaign": 5})", "[]"})
    AFConversionDataListener::onConversionDataSuccess(useless);
  wait(40);
  // Forty seconds hold two questions, one at the start and one 30 seconds later. After the
  // campaign is known, another hundred seconds add none.
  EXPECT_EQ(questions, 2);
  AFConversionDataListener::onAppOpenAttribution(R"({"campaign": "us_Retention"})");
  wait(100);
  EXPECT_EQ(questions, 2);
  // Events made from now on carry the cohort and kind derived from the campaign's name.
  const auto event = GameAnalytics::MakeEvent<EventJoinClub>();
  EXPECT_EQ(event.ad_traffic_source, int(EnumUserAcquisitionCohort::Retention_paid));
  EXPECT_EQ(event.ad_traffic_kind, int(EnumUserAcquisitionKind::Paid));
  EXPECT_EQ(StatsUtil::GetUserAcquisitionCampaign(), "us_Retention");
}

}  // namespace
}  // namespace game
