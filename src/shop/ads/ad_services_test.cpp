// The game with the outside services of a phone, which answer late, twice, out of order or never.
#include "shop/ads/ad_services.h"

#include <gtest/gtest.h>

#include <thread>

#include "records/analytics/app_events.h"
#include "records/shop/ads.h"
#include "services/publisher/ccpa.h"
#include "shop/ads/offerwall/offerwall_rewards_storage.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/ads/video/iron_source_ads_sdk.h"
#include "shop/ads/windows/ui_offerwall_reward.h"
#include "shop/bank/ui_bank.h"
#include "testing/game/played_game.h"
#include "testing/game/test_ads.h"
#include "testing/game/test_publisher.h"
#include "testing/heard_events.h"
#include "ui/dialogs/ui_maintenance.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// Shows nothing and raises no event by itself, so a video stays open until the test says how it
// ends.
struct FakeMediation final : IAdMediation {
  void Init(const std::string&) override { ++starts; }
  void SetUserId(const std::string&) override {}
  void SetConsent(bool) override {}
  void SetMetaData(const std::string& key, const std::string& value) override { metadata[key] = value; }
  void SetSegment(const Segment& told) override { segment = told; }
  void OnApplicationPause(bool) override {}
  bool IsRewardedVideoAvailable() override { return has_video; }
  bool HasPlacement(const std::string&) override { return true; }
  void ShowRewardedVideo(const std::string&) override { ++shows; }
  bool IsOfferwallAvailable() override { return true; }
  void ShowOfferwall(const std::string&) override {}
  void SetClientSideCallbacks(bool) override {}

  int starts = 0, shows = 0;
  bool has_video = true;
  std::map<std::string, std::string> metadata;
  Segment segment;
};

// Plays two services at once, and is therefore passed twice to AdServices.
struct FakeAddOns final : IAdNetworkPrivacy, IAdQuality {
  void SetHasUserConsent(bool) override {}
  void SetIsAgeRestrictedUser(bool) override {}
  void SetDoNotSell(bool told) override { do_not_sell = told; }
  void SetUserConsent(bool) override {}
  void Initialize(const std::string&, Config) override { ++quality_starts; }

  bool do_not_sell = false;
  int quality_starts = 0;
};

// Keeps the listener so that a test can answer in the publisher's place, as late as it likes.
struct FakePublisherVideo final : IPublisherVideo {
  void SetListener(Listener* its) override { listener = its; }
  void StartLoadingContent() override {}
  bool CanShowContent() override { return has_video; }
  void ShowContent(const std::string&) override { ++shows; }

  Listener* listener = nullptr;
  bool has_video = false;
  int shows = 0;
};

// ShowContent raises its event before it returns, unlike the videos above, which wait for the
// test.
struct FakeOfferwall final : IOfferwallService {
  void Connect(const std::string&) override { ++connects; }
  void CreatePlacement(const std::string& name) override { prepared = name; }
  void RequestContent(const std::string&) override {}
  bool IsContentReady(const std::string&) override { return true; }
  bool IsContentAvailable(const std::string&) override { return true; }
  void ShowContent(const std::string&) override { OnContentShow(); }
  void GetCurrencyBalance() override {}

  int connects = 0;
  std::string prepared;
};

// The fakes, the services and the results are declared before the game, so they are built when
// before_start uses them and outlive the game that refers to them.
struct OnAPhone : testing::Test {
  static constexpr EnumAdPlacement PLACEMENT = EnumAdPlacement::M3StartFreeBooster;  // it needs no rest

  OnAPhone() { game.ComeHome(); }
  static RewardedAdsProvider& ads() { return *G::self->rewarded_ads; }
  void Show() {
    // Emptied first, so one entry later means one answer to this very show.
    results.clear();
    ads().ShowAd(PLACEMENT, [this](const AdShowResult& result) { results.push_back(result); });
  }

  TestPublisher consents;
  FakeMediation mediation;
  FakeAddOns add_ons;
  FakePublisherVideo publisher;
  FakeOfferwall offerwall;
  const AdServices services{mediation, add_ons, add_ons, publisher, offerwall};
  std::vector<AdShowResult> results;
  PlayedGame game{{.level = 17, .knows_everything = true, .before_start = [this](PlayedGame& rig) {
                     rig.Set(AdServices::device, &services);
                     // The flag is static and would carry over from a test that ran before in the
                     // same process.
                     rig.Set(IronSourceAdsSDK::agent_initialized, false);
                   }}};
};

// Each case is one show: its events are played in order, then there must be a single result, even
// for doubled events such as RCCR.
TEST_F(OnAPhone, EveryVideoEndsOnceWhateverTheMediationSays) {
  using enum EnumAdPlacementStatus;
  // Ended, Rewarded, Closed, Impression, a Known failure, another Failure; a dot is a second.
  const struct {
    std::string_view events;
    EnumAdPlacementStatus status;
    // Calls to the mediation's show: 2 means that a failed video was tried once more.
    int shows;
  } cases[] = {{"IERC", OK, 1},
               {"EC.R", OK, 1},
               {"RCCR", OK, 1},
               {"C", SysSDKCancelled, 1},
               {"EC...R", SysSDKCancelled, 1},
               {"C", SysSDKCancelled, 1},  // the last one's reward is not this one's
               {"FF", SysSDKError, 1},
               {"K......RC", OK, 2},
               {"K......K", SysSDKError, 2},
               {"KC......", SysSDKCancelled, 1}};
  const std::map<char, std::function<void()>> events{
      {'E', [&] { mediation.OnVideoEnded(); }},
      {'R', [&] { mediation.OnVideoRewarded(); }},
      {'C', [&] { mediation.OnVideoClosed(); }},
      {'I', [&] { mediation.OnImpressionSuccess({.ad_network = "net", .revenue = 0.25}); }},
      {'K',
       [&] {
         // This failure gets a second try after some seconds, unless a close comes first; the one
         // with "broken" gets none.
         mediation.OnVideoShowFailed({1, "Rewarded Video - finishState as ERROR"});
       }},
      {'F', [&] {
         mediation.OnVideoShowFailed({2, "broken"});
       }}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.events);
    mediation.shows = 0;
    Show();
    EXPECT_EQ(ads().GetStatus(EnumAdPlacement::None), SysBusy);
    for (const char event : c.events) {
      // Each event comes from a thread of its own, joined so that the order stays fixed. In "EC.R"
      // the reward follows the close by 1.1 seconds and still counts; in "EC...R" it comes after
      // 3.1 seconds, too late.
      if (event != '.') std::thread(events.at(event)).join();
      game.Step(event == '.' ? 1 : 0.1f);
    }
    ASSERT_EQ(results.size(), 1u);
    EXPECT_EQ(results[0].status, c.status);
    // Revenue must come from this show's own impression, not stay from the case before.
    EXPECT_EQ(results[0].revenue_data.IsValid(), c.events[0] == 'I');
    EXPECT_EQ(mediation.shows, c.shows);
  }
}

TEST_F(OnAPhone, AVideoIsPaidWhenItsRewardComesOnAnotherThreadThanItsEnd) {
  Show();
  std::thread([&] { mediation.OnVideoRewarded(); }).join();
  // No step lies between the two events, so the reward must be on record before the close is
  // handled.
  mediation.OnVideoClosed();
  game.Step(0.1f);
  ASSERT_EQ(results.size(), 1u);
  EXPECT_TRUE(results[0].IsSuccess());
}

TEST_F(OnAPhone, AShowWaitsFiveSecondsForAVideoAndThePublisherGetsOneTurn) {
  mediation.has_video = false;
  Show();
  game.Step(5.5f);
  ASSERT_EQ(results.size(), 1u);
  EXPECT_EQ(results[0].status, EnumAdPlacementStatus::SysSDKNoFill);
  Show();
  game.Step(1);
  mediation.has_video = publisher.has_video = true;
  game.Step(3);
  // The waiting show takes the mediation's video, though the publisher has one by now too.
  EXPECT_EQ(mediation.shows, 1);
  mediation.OnVideoClosed();
  game.Step(31);  // the publisher is asked again
  Show();
  mediation.OnVideoClosed();
  game.Step(0.1f);

  Show();
  EXPECT_EQ(publisher.shows, 1);
  game.Step(61);  // it never tells
  // A late word that the video was skipped changes nothing: there is still one result, a success.
  publisher.listener->OnAdvertisingFinished(true);
  ASSERT_EQ(results.size(), 1u);
  EXPECT_TRUE(results[0].IsSuccess());
  Show();
  // The second, third and fifth shows; the fourth was the publisher's.
  EXPECT_EQ(mediation.shows, 3);
}

TEST_F(OnAPhone, TheSegmentFollowsTheRevenueAndOutlivesARestart) {
  EXPECT_EQ(add_ons.quality_starts, 0);
  mediation.OnInitializationCompleted();
  // Completion told twice must start the quality watch once.
  mediation.OnInitializationCompleted();
  game.Step(0.1f);
  EXPECT_EQ(add_ons.quality_starts, 1);
  {
    const HeardEvents heard;
    // 4.99 is low, 4.0 changes nothing, 20.0 is high and 5.0 already middle, so four offers make
    // three changes.
    for (const double revenue : {4.99, 4.0, 20.0, 5.0}) {
      mediation.OnAdAvailable(revenue);
      game.Step(1);
    }
    std::string changes;
    for (const auto& event : heard.Of<EventAdSegmentChange>())
      changes += event.old_segment + (event.promotion_up ? "<" : ">") + event.new_segment + " ";
    EXPECT_EQ(changes, "<low low<high high>middle ");
  }
  const int starts = mediation.starts;
  // Emptied, so that the name below can only come from the restarted game, which tells the segment
  // again without a second Init.
  mediation.segment = {};
  game.Restart();
  EXPECT_EQ(mediation.starts, starts);
  EXPECT_EQ(mediation.segment.name, "middle");
  EXPECT_EQ(mediation.segment.customs["playerecpm"], "5");
}

TEST_F(OnAPhone, TheServicesHearAtOnceAndAtEveryStartThatThePlayerForbidsSelling) {
  EXPECT_EQ(mediation.metadata["do_not_sell"], "False");
  consents.is_in_california = true;
  // Nothing steps the game between this call and the checks, so the services must be told within
  // it.
  G::self->ccpa->DataSharingBlock(true);
  EXPECT_EQ(mediation.metadata["do_not_sell"], "True");
  EXPECT_TRUE(add_ons.do_not_sell);
  // Without this the answer from before the restart would satisfy the last check.
  mediation.metadata.clear();
  game.Restart();
  EXPECT_EQ(mediation.metadata["do_not_sell"], "True");
}

TEST_F(OnAPhone, TheOfferwallConnectsAtTheThirdAttemptAndOpensFromTheBank) {
  ConfAdOfferwallBehaviour& wall = AdsSettings().offerwalls.emplace_back();
  wall.placement = EnumAdPlacement::OfferwallBankScreenTapjoy;
  wall.fallback_sdk_placement = "nobody's";
  // Both segments list the same grades, so the sum paid decides: from 1000 on payers, below it
  // others.
  for (const auto& [least, name] : {std::pair{1000u, "payers"}, {0u, "others"}}) {
    ConfAdOfferwallSegment& segment = wall.segments.emplace_back();
    using enum EnumBillingTableGrade;
    segment.billing_grades = {UNKNOWN, POOR, MIDDLE, RICH};
    segment.payments_sum_min = least;
    segment.sdk_placement = name;
  }
  // Leaves the attempts of the start out of the count.
  offerwall.connects = 0;
  for (const float pause : {10.f, 20.f}) {
    const int before = offerwall.connects;
    // Two failures in a row count as one, and the pause grows: no attempt at 9 seconds but one at
    // 11, then none at 19 but one at 21.
    offerwall.OnConnectFailure();
    offerwall.OnConnectFailure();
    game.Step(pause - 1);
    EXPECT_EQ(offerwall.connects, before);
    game.Step(2);
    EXPECT_EQ(offerwall.connects, before + 1);
  }
  EXPECT_FALSE(G::self->offerwall_ads->IsReady(wall.placement));
  offerwall.OnConnectSuccess();
  EXPECT_EQ(offerwall.prepared, "others");

  int shown = 0;
  const Subscription listening = G::self->offerwall_ads->OnAdCompleted.Subscribe([&](auto) { ++shown; });
  G::self->idle_mode->ShowBank();
  RewardedAdsUtil::HandleAdButton(game.Await<UIBankWithOfferwall>().Owner(), *G::self->offerwall_ads, wall.placement,
                                  [](const AdShowResult& result) { EXPECT_TRUE(result.IsSuccess()); });
  // The fake has raised this event already on showing; the repeat must not complete the ad twice.
  offerwall.OnContentShow();
  EXPECT_EQ(shown, 1);
  game.Set(Platform::store, EnumPlatform::AMAZON);
  EXPECT_EQ(G::self->offerwall_ads->GetStatus(wall.placement), EnumAdPlacementStatus::LockedByCondition);
}

TEST_F(OnAPhone, WhatTheOfferwallPaysArrivesOnceWhereverTheGameIsKilled) {
  const std::int64_t before = game.Has(EnumStock::MONEY);
  // Only the 300 counts; zero and negative amounts pay nothing.
  for (const std::int32_t earned : {0, -20, 300}) offerwall.OnEarnedCurrency("gems", earned);
  // Credits that are no number are dropped, whatever the total says.
  mediation.OnOfferwallCredited({{"credits", "many"}, {"totalCredits", "1"}});
  // The 45 is paid and not the total, or the gain at the end would be 645 instead of 345.
  mediation.OnOfferwallCredited({{"credits", "45"}, {"totalCredits", "345"}});
  // Killed before any window is awaited, so the earnings must be saved as soon as they are told.
  game.Kill();
  game.Await<UIOfferwallReward>();
  EXPECT_EQ(game.Text("offer_coins/plate/text"), "300");
  game.Kill();
  EXPECT_EQ(game.Await<UIMaintenance>().message, "Не удалось загрузить награду за задание");
  game.ComeHome();
  EXPECT_FALSE(G::self->offerwall_rewards->HasPendingReward());
  // One more start shows that nothing is paid again.
  game.Kill();
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + 345);
}

}  // namespace
}  // namespace game
