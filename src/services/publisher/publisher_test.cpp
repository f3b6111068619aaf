/*
 * The consents, the bonuses, the Californian choice and the country lookup are tried here, partly
 * in a whole running game and partly on their own. Where a `TestPublisher` is used, it is made
 * before the game, because the game takes the publisher's modules as they are when it starts. Time
 * passes by calls of `Step` and `StepUntil`, so the order of steps, answers and expectations is
 * part of each test. The lookups get their replies from `GeoServer`, or from the gateway of a
 * `PlayedGame`.
 */
#include <gmock/gmock.h>

#include "account/consent/ui_sign_up_dialog.h"
#include "analytics/channels/outside_service.h"
#include "common/feature_list.h"
#include "core/time/wall_clock.h"
#include "save/configs.h"
#include "services/publisher/ccpa.h"
#include "services/publisher/geo_info_request.h"
#include "services/publisher/pkit_bridge.h"
#include "services/publisher/pkit_load_handler.h"
#include "shop/ads/offerwall/offerwall_rewards_storage.h"
#include "testing/game/played_game.h"
#include "testing/game/test_publisher.h"
#include "testing/save_files.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

using testing::ElementsAre;

TEST(Publisher, StartsOnceAndSignsThePlayerInEveryTime) {
  TestPublisher publisher;
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  PKITBridge& pkit = *game.root().pkit;
  EXPECT_TRUE(pkit.IsInitializedAndLoggedIn());
  EXPECT_TRUE(pkit.HasAcceptedAdvertisingTCF()) << "nobody is asked while the feature is off";
  EXPECT_FALSE(pkit.IsConsentRequiredTCF());

  // From here on the sign-in fails. The second `Init` tries it again, which the one line in the
  // log shows, but the services are not started a second time.
  publisher.refuses_users = true;
  pkit.Init();
  EXPECT_EQ(publisher.starts.size(), 1u);
  ASSERT_EQ(game.log.size(), 1u);
  EXPECT_THAT(game.log[0].text, testing::HasSubstr("Failed to authorize user in PKIT: no users today"));

  // The kind of billing decides who runs the bank: this bridge reports `PKITWeb` and substitutes
  // its own bank at the second start, while the game's bridge did not at the first.
  PKITBridge on_the_web([] { return EnumBillingAPI::PKITWeb; });
  publisher.show_reason = PKITGDPR::ShowReason::Initial;
  on_the_web.Init();
  EXPECT_FALSE(on_the_web.IsInitialized()) << "not before the agreement";
  // Called directly, this does not wait for the agreement, so the parameters can be looked at
  // although nobody has agreed.
  on_the_web.InitService();
  EXPECT_FALSE(publisher.starts.at(0).substitutes_own_bank);
  EXPECT_TRUE(publisher.starts.at(1).substitutes_own_bank);
}

TEST(Publisher, LetsOnlyThosePlayWhoAcceptTheAgreement) {
  using enum PKITGDPR::ShowReason;
  // A new version asks with the same dialog as the first start; only an update by the publisher
  // brings the one for `OLDIES`.
  for (const auto& [reason, dialog, accepts] : {std::tuple(Initial, UISignUpDialog::NEWBIES, true),
                                                {PublisherUpdate, UISignUpDialog::OLDIES, true},
                                                {VersionUpdate, UISignUpDialog::NEWBIES, false}}) {
    TestPublisher publisher;
    publisher.show_reason = reason;
    RunningGame game;
    const WindowClass& type = WindowClass::Named(dialog);
    ASSERT_TRUE(game.StepUntil([&] { return UI::Find(type) != nullptr; })) << dialog;
    game.Step(1);
    EXPECT_TRUE(publisher.starts.empty());
    if (accepts) {
      game.Tap(Harness::ScreenPoint(*UI::Find(type)->Owner().FindDeep("green_btn")));
      EXPECT_TRUE(game.ReachTitleScreen());
    } else {
      // Closing the dialog without the green button counts as a refusal: the services stay off and
      // the game quits.
      UI::Find(type)->CloseSelfImmediately();
      game.Step();
    }
    EXPECT_EQ(publisher.starts.size(), accepts ? 1u : 0u);
    EXPECT_EQ(game.scenes.HasQuit(), !accepts);
  }
}

TEST(Publisher, AsksAnewWhenTheGameRestartsMeanwhile) {
  TestPublisher publisher;
  publisher.show_reason = PKITGDPR::ShowReason::Initial;
  RunningGame game;
  const auto asks = [] { return UI::Find(WindowClass::Named(UISignUpDialog::NEWBIES)) != nullptr; };
  ASSERT_TRUE(game.StepUntil(asks));
  game.Step(1);
  // A restart while the question is still open must not count as a refusal, which would end the
  // program. The question has to come up again instead.
  game.root().RestartGame();
  EXPECT_TRUE(game.StepUntil(asks));
  EXPECT_FALSE(game.scenes.HasQuit());
}

TEST(Publisher, HoldsTheLoadingUntilAdvertisingIsDecided) {
  TestPublisher publisher;
  RunningGame game;
  game.Set(Platform::reachability, [] { return Platform::Reachability::ViaLocalNetwork; });
  // The feature is switched on before the loading is stepped forward; while it is off, everything
  // counts as accepted and there would be nothing to wait for.
  ConfFeatureList& tcf = game.root().conf->Get<ConfGlobalFeatureList>("@global/feature_list").features.emplace_back();
  tcf.feature = EnumFeature::TCF;
  tcf.state = EnumFeatureState::ON;
  ASSERT_TRUE(game.StepUntil([&] { return game.root().pkit->IsInitialized(); }));
  // The services run by now, yet three more steps do not end the loading, because the notice has
  // no answer.
  game.Step(3);
  EXPECT_EQ(game.game_mode(), GameMode::Loading);
  // A refusal is a decision too: the loading goes on, and only the consent to advertising is
  // missing.
  publisher.AnswerNotice(false);
  EXPECT_TRUE(game.ReachTitleScreen());
  EXPECT_FALSE(game.root().pkit->HasAcceptedAdvertisingTCF());
  EXPECT_TRUE(game.root().pkit->IsConsentRequiredTCF());
}

TEST(PublisherBonuses, WaitForThePlayerAndAreConfirmedEvenWhenUnreadable) {
  TestPublisher publisher;
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  // The keys are out of alphabetical order on purpose, and the ids are confirmed as 7, 8, 9, in
  // the order of the text. Of the amounts, "12.9" is cut to 12, "many" gives a reward with an
  // error, and "-5" is confirmed but leaves nothing to claim.
  publisher.server->OnServerDataLoaded(R"({"Bonuses": {
    "b": {"id": "7", "cnt": "12.9", "code": "coins", "object_id": "0"},
    "a": {"id": "8", "cnt": "many", "code": "coins", "object_id": "0"},
    "c": {"id": "9", "cnt": "-5", "code": "coins", "object_id": "0"}}})");
  EXPECT_THAT(publisher.confirmed_bonuses, ElementsAre("7", "8", "9"));
  OfferwallRewardsStorage& rewards = *game.root().offerwall_rewards;
  EXPECT_THAT(rewards.ClaimPendingReward().granted_reward, ElementsAre(testing::Field(&ItemAmount::amount, 12)));
  EXPECT_THAT(rewards.ClaimPendingReward().sdk_error, testing::HasSubstr("Failed to parse PKIT Bonus 8: "));
  EXPECT_FALSE(rewards.HasPendingReward());
}

TEST(PublisherBonuses, AreReadUpToTheFirstMistake) {
  const std::string good = R"({"id": "1", "cnt": "5", "code": "coins", "object_id": "0"})";
  // In the first text the faulty "b" stops the reading, so "a" counts and the good "c" does not.
  // The others give none: a list in place of an object, a text that breaks off, and valid JSON
  // that is a bare number.
  for (const auto& [json, count] :
       {std::pair(R"({"Bonuses": {"a": )" + good + R"(, "b": {"id": 2}, "c": )" + good + "}}", 1u),
        {R"({"Bonuses": [)" + good + "]}", 0},
        {R"({"Bonuses": {"a": )" + good, 0},
        {"7", 0}})
    EXPECT_EQ(PKITLoadHandler::ExtractBonuses(json).size(), count) << json;
}

// This sink keeps the last value sent to each service by an operation whose name starts with
// "tracking". Such a call needs at least one parameter, and the first has to hold an
// `std::int64_t`, or `std::get` throws.
struct TrackingSwitches final : IServiceSink {
  void Send(OutsideService service, const ServiceCall& call) override {
    if (call.operation.starts_with("tracking"))
      enabled[service] = std::get<std::int64_t>(call.parameters.begin()->second);
  }
  std::map<OutsideService, std::int64_t> enabled;
};

TEST(CCPA, PassesTheChoiceOfThoseItAppliesToOnToThePartners) {
  TestPublisher publisher;
  const RunningGame with_preferences;
  OutsideServices::sink = std::make_unique<TrackingSwitches>();
  // This reference points into the sink, so it must not be used once the sink is reset below.
  const auto& enabled = static_cast<TrackingSwitches&>(*OutsideServices::sink).enabled;
  using testing::Pair;

  publisher.is_in_california = publisher.prefers_not_sharing = true;
  CCPAUtils::Create()->Init();
  EXPECT_THAT(enabled, ElementsAre(Pair(OutsideService::DevToDev, 0), Pair(OutsideService::EngineAnalytics, 0)));
  // Lifting the block has two effects: the partners are switched from 0 to 1, and the publisher's
  // stored preference changes with them.
  CCPAUtils::Create()->DataSharingBlock(false);
  EXPECT_THAT(enabled, ElementsAre(Pair(OutsideService::DevToDev, 1), Pair(OutsideService::EngineAnalytics, 1)));
  EXPECT_FALSE(publisher.prefers_not_sharing);
  OutsideServices::sink.reset();

  // A preference of 0 leaves the eligibility to the publisher's answer, 1 forces it on, and 2 or 7
  // turns it off. The block ignores the preference: with 2 in California the player is not
  // eligible, but sharing is still blocked.
  for (const auto& [forced, in_california, is_eligible] :
       {std::tuple(0, false, false), {0, true, true}, {1, false, true}, {2, true, false}, {7, true, false}}) {
    Preferences::Get().SetInt("CCPAManagerEditor_UserIsCA", forced);
    publisher.is_in_california = in_california;
    publisher.prefers_not_sharing = true;
    EXPECT_EQ(CCPAUtils::Create()->UserIsEligible(), is_eligible) << forced;
    EXPECT_EQ(CCPAUtils::Create()->DataSharingIsBlocked(), in_california) << forced;
  }
}

// GeoServer answers every request with one text, when the test says so.
struct GeoServer final : Network {
  // `stand_in` is cleared by whichever server goes first, so only one may live at a time.
  GeoServer() { stand_in = this; }
  ~GeoServer() override { stand_in = nullptr; }
  std::shared_ptr<const Exchange> Send(const HttpRequest& request) override {
    url = request.url;
    // All requests share one exchange; once it is answered, later requests find it ended as well.
    return exchange;
  }
  std::shared_ptr<Socket> Connect(const std::string&) override { return nullptr; }
  void Answer(std::string body) {
    exchange->result.state = HttpState::Finished;
    exchange->result.response = {.status = 200, .body = std::move(body)};
    exchange->has_ended = true;
  }

  std::string url;
  const std::shared_ptr<Exchange> exchange = std::make_shared<Exchange>();
};

// A lookup succeeds only with a country and a usable time: "noon" is no number, and 1e300 is one
// that is far too large. Good or bad, it has to report its end exactly once.
TEST(GeoLookup, EndsOnceWhateverTheReplyIs) {
  const TemporaryFolder device;
  for (const auto& [reply, succeeds] : {std::pair(R"({"country": "DE", "ts": "100.5"})", true),
                                        {R"({"country": "DE", "ts": "noon"})", false},
                                        {R"({"country": "DE", "ts": "1e300"})", false},
                                        {R"({"ts": "100.5"})", false},
                                        {"<html>", false},
                                        {"", false}}) {
    Harness game;
    GeoServer server;
    Http http;
    GeoInfoRequestPKIT geo;
    int completions = 0;
    geo.OnComplete.Add([&] { ++completions; });
    geo.Perform(http, "https://geo.test");
    http.Pump();
    game.Step(0.4f);
    // An empty reply is not sent at all, so that lookup ends by its patience of five seconds: 0.4
    // + 4.5 = 4.9 is still too early, and another 0.3 makes 5.2.
    if (*reply) server.Answer(reply);
    http.Pump();
    game.Step(4.5f);
    EXPECT_EQ(completions, *reply ? 1 : 0) << reply;
    game.Step(0.3f);
    EXPECT_EQ(completions, 1) << reply;
    EXPECT_EQ(server.url, "https://geo.test/country");
    EXPECT_EQ(geo.IsSuccess(), succeeds) << reply;
    EXPECT_EQ(geo.country_code, succeeds ? "DE" : "");
    // The expected 100.7 is the 100.5 of the reply plus 0.2, half of the 0.4 seconds that the
    // answer took.
    EXPECT_NEAR(geo.server_stamp, succeeds ? 100.7 : 0, 0.02);
  }
}

TEST(GeoLookup, HasLessPatienceWithANetworkThatWasSilentAtTheLastStart) {
  const TemporaryFolder device;
  Harness game;
  GeoServer server;
  Http http;
  // The first lookup waits five seconds, and its silence shortens the next ones to two. Each is
  // looked at 0.2 seconds before and after its limit, so at 4.8 and 5.2, then at 1.8 and 2.2.
  for (const float patience : {5.f, 2.f, 2.f}) {
    GeoInfoRequestPKIT geo;
    bool has_ended = false;
    geo.OnComplete.Add([&] { has_ended = true; });
    geo.Perform(http, "https://geo.test");
    game.Step(patience - 0.2f);
    EXPECT_FALSE(has_ended);
    game.Step(0.4f);
    EXPECT_TRUE(has_ended) << patience;
  }
  GeoInfoRequestPKIT geo;
  geo.Perform(http, "https://geo.test");
  http.Pump();
  // Three seconds are more than the two it waits, so the answer comes after the lookup has given
  // up. It still removes the mark of silence.
  game.Step(3);
  server.Answer("");
  http.Pump();
  game.Step();
  EXPECT_FALSE(Preferences::Get().Has(geo.SILENCE_PREF_KEY)) << "a slow answer is one";
}

void ServeTime(PlayedGame& game, std::int64_t ahead) {
  game.Set(Settings::PKIT_GEO_HOST, Gateway::Url("/geo"));
  // The stamp is worked out at each request, so it is current however late the lookup comes.
  // `ahead` is captured by value because the handler outlives this call.
  game.gateway.OnWeb("/geo/country", [ahead](const HttpRequest&) {
    const std::string stamp = std::to_string(RunningGame::now() + ahead);
    return HttpResponse{.status = 200, .body = R"({"country": "DE", "ts": ")" + stamp + "\"}"};
  });
}

TEST(GeoLookup, SetsTheGamesClock) {
  PlayedGame game({.with_server = true, .before_start = [](auto& game) { ServeTime(game, RunningGame::HOUR); }});
  EXPECT_EQ(game.root().clock->mode, WallClock::Mode::RemoteSyncedMonotonic);
  EXPECT_NEAR(G::GetTimeStamp(), game.now() + game.HOUR, 2);
}

// What is loaded with a wrong clock takes what has begun for yet to come. Without a connection an earlier run may have
// believed that clock.
TEST(GeoLookup, HoldsUpTheStartOnlyWhenTheDevicesClockMayBeWrong) {
  enum Clock { RIGHT, WRONG, WRONG_AND_BELIEVED };
  for (const Clock clock : {RIGHT, WRONG, WRONG_AND_BELIEVED}) {
    PlayedGame game({.with_server = true, .before_start = [](auto& game) { ServeTime(game, 0); }});
    game.Quit();
    // The device's clock is put four days back; it counts in millionths of a second, hence the
    // factor.
    if (clock != RIGHT) game.Set(device_clock, [] { return (RunningGame::now() - 4 * RunningGame::DAY) * 1'000'000; });
    if (clock == WRONG_AND_BELIEVED) {
      game.Set(device_boot_id, [] { return std::string("another"); });
      // With the gateway away, nothing corrects the wrong clock during this run, so the next
      // launch finds what was kept under it.
      game.gateway.is_away = true;
      game.Launch();
      ASSERT_TRUE(game.ReachTitleScreen());
      game.Quit();
      game.gateway.is_away = false;
    }
    // Replies are late by 4 and the wait below ends at 3, so leaving `Connecting` in time proves
    // that the start did not wait for the lookup. That is expected only with the right clock.
    game.gateway.otherwise = Mishap::Late(4);
    game.Launch();
    EXPECT_EQ(game.StepUntil([&] { return game.game_mode() != GameMode::Connecting; }, 3), clock == RIGHT) << clock;
    game.gateway.otherwise = {};
    ASSERT_TRUE(game.ReachTitleScreen());
    EXPECT_NEAR(G::GetTimeStamp(), game.now(), 5);
  }
}

}  // namespace
}  // namespace game
