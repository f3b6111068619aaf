// Videos as a desktop has them, from every button that offers one.
#include "records/shop/ads.h"

#include <gtest/gtest.h>

#include "common/l.h"
#include "common/platform.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/sim/board/chip.h"
#include "match3/view/ui_m3.h"
#include "progression/inventory/item_lists.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/lives/ui_add_lives.h"
#include "records/analytics/reward_events.h"
#include "records/offers/base.h"
#include "records/progression/tutorials.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/ads/rewards/ads_surprise_box_reward.h"
#include "shop/ads/rewards/ads_video_chest_reward.h"
#include "shop/ads/video/video_ads_accounting.h"
#include "shop/ads/windows/ui_ads_chest.h"
#include "shop/ads/windows/ui_ads_surprise_box_reward.h"
#include "shop/ads/windows/ui_chest_reward.h"
#include "testing/game/played_game.h"
#include "testing/game/test_ads.h"
#include "testing/heard_events.h"
#include "testing/test_groups.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_message.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using Placement = EnumAdPlacement;
using AdStatus = EnumAdPlacementStatus;

// Starts each test at home. The accessors ask G::self anew on every call, so that a test doesn't
// hold on to objects across a kill.
struct Viewer : PlayedGame {
  explicit Viewer(int level) : PlayedGame({.level = level, .knows_everything = true}) { ComeHome(); }

  static AdStatus StatusOf(Placement placement) { return G::self->rewarded_ads->GetStatus(placement); }
  static AdsVideoChestReward& chest() { return *G::self->idle_mode->ads_video_chest_reward; }
  static AdsSurpriseBoxReward& box() { return *G::self->idle_mode->ads_surprise_box_reward; }
  static std::vector<DataAdsLogItem> Logged() {
    DataGame state;
    G::self->ads_impression_log->Save(state);
    return state.ads_impression_log;
  }
  // Presses the button and then ends the video; with to_the_end false the player leaves it early,
  // and so earns nothing.
  void Watch(std::string_view button, bool to_the_end = true) {
    Press(button);
    EndVideo(*this, to_the_end);
  }
};

TEST(Videos, GiveALifeWhenWatchedToTheEndAndThenRestAlsoOverAKill) {
  Viewer game(17);
  // Takes away all lives, so that playing leads to the window that offers them.
  game.root().player_lives->Add(-game.Has(EnumStock::M3_LIFE));
  game.Press("play_btn");
  game.Await<UIAddLives>();
  game.Press("orange_adv_btn");
  game.Await<UIMessage>();
  // Leaves the video early: no life is given, and the placement doesn't have to rest for it.
  game.PressBack();
  EXPECT_FALSE(G::self->rewarded_ads->IsShowing());
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), 0);
  EXPECT_EQ(game.StatusOf(Placement::ClubsLivesInbox), AdStatus::OK);
  game.Step(1);
  game.Watch("orange_adv_btn");
  game.Step(4);
  EXPECT_FALSE(UI::Exists<UILongLoadingIndicator>());
  // Nothing is closed or confirmed before the kill, so both the life and the rest must already be
  // saved.
  game.Kill();
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), 1);
  EXPECT_EQ(game.StatusOf(Placement::ClubsLivesInbox), AdStatus::CooldownPacing);
  EXPECT_EQ(game.StatusOf(Placement::VictoryScreen), AdStatus::OK);
  EXPECT_EQ(game.StatusOf(Placement::AdChest), AdStatus::LockedByCondition);
  // The rest goes by the calendar: 601 seconds later the placement is open again.
  game.MoveCalendar(601);
  game.Step(1);
  EXPECT_EQ(game.StatusOf(Placement::ClubsLivesInbox), AdStatus::OK);
}

TEST(Videos, DoubleTheCoinsOfALevelOnceFromEitherPlace) {
  Viewer game(17);
  OpenVideos(Placement::DoubleLevelReward);  // which comes after some levels alone
  const auto gain_of = [&game](const auto& action) {
    const std::int64_t before = game.Has(EnumStock::MONEY);
    action();
    return game.Has(EnumStock::MONEY) - before;
  };
  game.OpenLevel();
  std::int64_t won = gain_of([&] { game.WinOnBoard(); });
  EXPECT_EQ(gain_of([&] { game.Watch("btn_double_reward"); }), won);
  game.Step(4);
  game.ComeHome();
  // Doubled on the victory window already, so home has nothing more to offer.
  EXPECT_FALSE(game.IsShown("bottom_message_label_anim/plate/btn"));

  won = gain_of([&] { game.WinLevel(); });
  game.ComeHome();
  EXPECT_EQ(gain_of([&] { game.Watch("bottom_message_label_anim/plate/btn"); }), won);
  game.Step(1);
  EXPECT_EQ(gain_of([&] { game.Kill(); }), 0);
}

TEST(Videos, GiveAMoveOnceInALevelAndLendABoosterForTheNextTry) {
  Viewer game(17);
  game.OpenLevel();
  const auto run_out_of_moves = [&game] {
    game.MakeMove();
    // Waits until the board is idle, so the level isn't ended in the middle of what the move set
    // off.
    game.StepUntil([] { return UIM3::active->m3->IsIdle({.check_tasks = true}); });
    UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
    game.Await<UIM3LossBuyMoves>();
  };
  run_out_of_moves();
  game.Watch("btn_adv");
  ASSERT_TRUE(game.StepUntil([] { return !UI::Exists<UIM3LossBuyMoves>() && UI::input_enabled(); }, 20));
  game.Step(3);
  ASSERT_TRUE(UIM3::active);
  // Takes away the rest between videos, so that only the rule of one move per level can hide the
  // button.
  G::self->limits->RemoveAllRelated(EnumLimit::ads_video_loose_cooldown);
  run_out_of_moves();
  EXPECT_FALSE(game.IsShown("btn_adv"));

  game.ComeHome();
  // Clears the offer's own limit and then takes the boosters away, so that nothing but the video
  // supplies one.
  G::self->limits->Remove(EnumLimit::ads_video_m3_start_free_booster_m3lives_use);
  for (const ItemAmount& booster : AdsSettings().ads_m3_start_free_booster_reward)
    game.inventory().SetTotalAmount(booster.proto_id, 0);
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  game.Watch("receive_btn");
  game.Step(2);
  game.Press("close_btn");
  game.Step(1);
  EXPECT_TRUE(game.IsShown("message_bubble/bubble"));  // it would burn
}

TEST(Videos, AreNotForTheTestGroupWithoutThem) {
  Viewer game(17);
  auto& test = const_cast<ConfABTest&>(G::self->conf->Get<ConfABTest>("@ab_tests/ad_monetization"));
  test.grouping_pattern = "ABC";
  // Pattern letters go by index: group 1 is B, which is told that there is no fill, while A and C
  // get videos.
  for (const auto& [group, status] : {std::pair{0, AdStatus::OK}, {1, AdStatus::SysSDKNoFill}, {2, AdStatus::OK}}) {
    test.force_group_index = group;
    EXPECT_EQ(game.StatusOf(Placement::VictoryScreen), status) << group;
  }
}

TEST(Videos, SayWhyThereIsNone) {
  Viewer game(17);
  const HeardEvents heard;
  const struct {
    AdStatus status;
    // The second and third case share a status; the text alone decides whether it is told as a
    // lack of ads or as a problem.
    const char *sdk_error, *title;
  } cases[] = {{AdStatus::SysSDKNoFill, "", "Нет доступной рекламы"},
               {AdStatus::SysSDKError, "showRewardedVideo error: show called while no ads are available",
                "Нет доступной рекламы"},
               {AdStatus::SysSDKError, "broken", "Проблема с рекламой"},
               {AdStatus::SysBusy, "", "Терпение, дорогая!"}};
  for (const auto& c : cases) {
    // The 2 is the test group, which must arrive in the analytics event.
    RewardedAdsUtil::HandleImpressionError(
        {.placement = Placement::AdChest, .status = c.status, .sdk_error = c.sdk_error}, 2);
    game.Step(1);
    const auto* const dialog = UI::Find<UIMaintenance>();
    EXPECT_EQ(dialog ? dialog->title : game.Await<UIMessage>().title, L::T(c.title));
    EXPECT_EQ(heard.Of<EventRewardedAdImpression>().back().ab_group_index, 2);
    // Closes the window, or the next round could find this one.
    game.ComeHome();
  }

  UI::OpenSync<UIAdsChest>();
  OpenVideos(Placement::AdChest);
  // With a server in use and no network, pressing starts no video and logs no impression.
  game.Set(Settings::USE_SERVER, true);
  game.Set(Platform::reachability, [] { return Platform::Reachability::NotReachable; });
  game.Press("green_btn");
  game.Step(2);
  EXPECT_FALSE(UI::Exists<UIMessage>());
  EXPECT_TRUE(game.Logged().empty());
  game.ComeHome();
  OpenVideos(Placement::AdSurpriseBox);
  game.box().IncProgress(game.box().GetTotalAmount());
  UI::OpenAsync<UIAdsSurpriseBoxReward>({.init = [&](auto& window) {
    window.Init(game.box(), game.inventory());
  }}).Forget();
  game.Await<UIAdsSurpriseBoxReward>();
  game.Press("open_btn");
  game.Press("close_btn");
  game.ComeHome();
  EXPECT_TRUE(game.box().ProgressIsReached()) << "it waits for the connection";
}

TEST(AdsChest, ComesAfterALevelPaysEveryVideoAndOpensWithTheFifth) {
  Viewer game(23);
  game.WinLevel();
  game.Await<UIAdsChest>();
  // Coins of the five videos in order, 335 in all; the last also opens the chest.
  for (const std::int64_t coins : {25, 35, 50, 75, 150}) {
    const std::int64_t before = game.Has(EnumStock::MONEY);
    const bool is_last = coins == 150;
    EXPECT_EQ(game.IsShown("text_bottom_container/text_counter"), !is_last);
    game.Watch("green_btn");
    EXPECT_EQ(game.Has(EnumStock::MONEY), before + coins);
    EXPECT_EQ(UI::Exists<UIOpenChest>(), is_last);
    game.ComeHome();

    UI::OpenSync<UIAdsChest>();
    game.Step(1);
    EXPECT_TRUE(game.IsShown("time_counter_container/plate"));
    // Stops one second short of the end, so that the open window itself must notice, during the
    // next step, that the time is over.
    game.MoveCalendar(game.chest().GetRemainingLimitsTime() - 1);
    game.Step(3);
    EXPECT_FALSE(game.IsShown("time_counter_container/plate"));
  }
  EXPECT_EQ(game.Text("scrolling_steps_counter"), "0/5");
  const auto log = game.Logged();
  ASSERT_EQ(log.size(), 5u);
  // No row breaks the combo: it grows with each entry just as the id does.
  for (const DataAdsLogItem& row : log) EXPECT_EQ(row.combo_current, row.id);
}

TEST(AdsChest, LeavesTheOtherVideosAloneWhenItCantPay) {
  Viewer game(23);
  game.WinLevel();
  game.Await<UIAdsChest>();
  AdsSettings().ads_chest_reward.rewards.items.clear();
  // Has to stand before the video, since paying for it is what raises the error.
  game.ExpectError("pays nothing");
  game.Watch("green_btn");
  // A payment that fails must still end the show, or other placements would stay busy.
  EXPECT_NE(game.StatusOf(Placement::VictoryScreen), AdStatus::SysBusy);
}

// The dress is for players who lack it, so there is nothing more to win.
TEST(AdsChest, ShowsWhatItPaysInPlaceOfCoins) {
  Viewer game(23);
  ItemAmount dress;
  dress.proto_id = Configs::ID("@item/dress/rire/postmistress");
  dress.condition = vexa::Reference("battle_pass", "lacks_uniform");
  // The dress takes the place of the coins; its condition sends it to the window for conditional
  // rewards.
  AdsSettings().ads_chest_reward.rewards.items = {dress};
  game.WinLevel();
  game.Await<UIAdsChest>();
  game.Watch("green_btn");
  EXPECT_EQ(game.Await<UIConditionalReward>().rewards.front().proto_id, dress.proto_id);
}

TEST(AdsChest, PaysItsCoinsAlsoWithoutAPrize) {
  Viewer game(23);
  AdsSettings().ads_chest_last_reward.rewards.items.clear();
  // Four of five are done, so the next video is the last.
  game.chest().IncProgress(4);
  game.WinLevel();
  game.Await<UIAdsChest>();
  const std::int64_t before = game.Has(EnumStock::MONEY);
  game.Watch("green_btn");
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + 150);
  EXPECT_EQ(game.chest().GetAmount(), 0u);

  game.chest().IncProgress(1);
  // A stored count of 6 against a total of 5 reads as 5.
  G::self->limits->Replace({EnumLimit::ads_video_chest_total, game.chest().GetTotalAmount() + 1, game.now()});
  EXPECT_EQ(game.chest().GetAmount(), game.chest().GetTotalAmount()) << "an update has lowered the total";

  AdsSettings().ads_chest_reward.rewards.items.clear();
  EXPECT_FALSE(game.chest().IsAllowedByVideoService()) << "nobody watches for nothing";
}

TEST(SurpriseBox, FillsWithBombsThatThePlayerMakesAndIsLostWhenDeclined) {
  Viewer game(26);
  const M3Chip bomb(G::self->conf->Get<M3ConfChip>("@m3/chips/bbomb")),
      red(G::self->conf->Get<M3ConfChip>("@m3/chips/red"));
  // A bomb counts when it comes from a replacement, but not when it comes from the spawner; a red
  // chip doesn't count even then.
  EXPECT_FALSE(game.box().TryConsiderNewChip(bomb, M3SourceSpawn::from_spawner));
  EXPECT_FALSE(game.box().TryConsiderNewChip(red, M3SourceSpawn::from_replace));
  const auto bring_a_full_one = [&] {
    // Twenty-five are enough to fill the box, and one that is full already takes no harm from
    // more.
    for (int i = 0; i < 25; ++i) game.box().TryConsiderNewChip(bomb, M3SourceSpawn::from_replace);
    game.WinLevel();
    game.Await<UIAdsSurpriseBoxReward>();
  };
  bring_a_full_one();
  game.Tap(Vec2{667, 440});  // the box itself
  game.Step(1);
  auto& test = const_cast<ConfABTest&>(G::self->conf->Get<ConfABTest>("@ab_tests/ad_monetization"));
  const ConfABTest usual = test;
  test.grouping_pattern = "AB";
  test.force_group_index = 1;  // has no videos
  const Vec2 button = game.ScreenPoint(game.Await<UIAdsSurpriseBoxReward>().Part("open_btn_anchor/open_btn"));
  // The second tap comes before the first has been answered, and must not keep the window from
  // being left afterwards.
  for (int impatient = 0; impatient < 2; ++impatient) game.Tap(button);
  game.Await<UIMaintenance>().CloseSelf();
  // No video could be had, so leaving doesn't count as declining and the box stays full.
  game.Press("close_btn");
  game.ComeHome();
  test = usual;
  EXPECT_TRUE(game.box().ProgressIsReached()) << "it waits until there are videos again";
  bring_a_full_one();
  // Leaving a video early does count, and empties the box.
  game.Watch("open_btn", false);
  game.ComeHome();
  EXPECT_EQ(game.box().GetAmount(), 0u);

  bring_a_full_one();
  const std::int64_t before = game.Has(EnumStock::MONEY);
  game.Watch("open_btn");
  game.Step(1);
  EXPECT_TRUE(game.IsShown("fire_booster"));
  // The coins are booked right after the video, before the box is tapped open; the tap below only
  // makes the reward fly.
  const std::int64_t granted = game.Has(EnumStock::MONEY);
  EXPECT_GT(granted, before);
  game.Tap(Vec2{667, 440});
  EXPECT_TRUE(game.StepUntil([] { return UI::flight_reward->ChildCount() != 0; }, 2));
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::MONEY), granted);
  EXPECT_FALSE(game.box().IsUnlocked());
}

TEST(Videos, ArePaidWithWhatTheMakerHasLeft) {
  Viewer game(26);
  // Id 0 makes every prize but the first unusable.
  for (std::size_t i = 1; i < AdsSettings().ads_chest_last_reward.rewards.items.size(); ++i)
    AdsSettings().ads_chest_last_reward.rewards.items[i].proto_id = 0;
  // Draws the rewards of the first four videos, so that the next is the fifth, with a prize at
  // index 1.
  for (std::uint32_t video = 1; video < game.chest().GetTotalAmount(); ++video) game.chest().GenerateReward();
  EXPECT_NE(game.chest().GenerateReward().at(1).proto_id, 0u);

  OpenVideos(Placement::AdSurpriseBox);
  auto& reward = const_cast<ConfAdSurpriseBoxSettings&>(game.box().ad_conf).reward;
  reward = {};
  // Three choices without an item: there is nothing to give, so the box isn't offered.
  reward.one_of.resize(3);
  EXPECT_FALSE(game.box().IsAvailable());
  reward.one_of.back().proto_id = MONEY_ITEM;
  EXPECT_TRUE(game.box().IsAvailable());
  // One draw could hit the usable choice by luck; with even odds among three, nine in a row would
  // happen once in 19683.
  for (int i = 0; i < 9; ++i) EXPECT_EQ(game.box().GenerateReward().size(), 1u);
}

TEST(SurpriseBox, IsExplainedWithTheFirstBombOfALevel) {
  Viewer game(26);
  Tutorial& lessons = *G::self->tutorial;
  const std::uint32_t lesson = game.box().tutorial_conf->id;
  game.OpenLevel();
  // Lessons may start only from here on, once the level is open.
  Tutorial::debug_skip_all.Set(false);
  for (int move = 0; move < 15 && game.box().GetAmount() == 0; ++move) {
    game.MakeMove();
    game.Step(3);
  }
  EXPECT_GT(game.box().GetAmount(), 0u);
  EXPECT_TRUE(game.StepUntil([&] { return lessons.GetTutorialState(lesson) == EnumTutorialState::Active; }, 10));
}

TEST(VideoAdsAccounting, SharesCapsAndTakesWhatATestGroupLeavesOpenFromTheDefault) {
  constexpr EnumLimit PACE = EnumLimit::ads_video_placement_cooldown, CAP = EnumLimit::ads_video_daily_total;
  ConfLimits kinds;
  // Two impressions in 120 seconds for a placement, three in 3600 for all that share the cap.
  for (const auto& [id, max, ttl] : {std::tuple{PACE, 2u, 120}, {CAP, 3u, 3600}}) {
    ConfLimit& kind = kinds.items.emplace_back();
    kind.id = id, kind.max = max, kind.ttl = ttl;
  }
  ConfRewardedAdsSettings conf;
  for (const Placement placement : {Placement::AdChest, Placement::LostScreen}) {
    ConfRewardedAdBehaviour& behaviour = conf.placements.emplace_back();
    behaviour.placement = placement;
    behaviour.spec.sdk_placement = "usual";
    behaviour.spec.pacing_limit = PACE;
    behaviour.spec.capping_limit = CAP;
    behaviour.ab_test = 1;
    // The first variant names a placement but no limits, which it takes from the default; the
    // second stays empty.
    behaviour.ab_specs.resize(2);
    behaviour.ab_specs[0].sdk_placement = "variant";
  }
  // Group -1 is outside the test and 2 has no variant, so both use the default; in group 1 the
  // empty placement stays empty and is refused.
  for (const auto& [group, name] : {std::pair{-1, "usual"}, {0, "variant"}, {1, ""}, {2, "usual"}}) {
    TestGroups groups(group);
    Limits limits(kinds);
    VideoAdsAccounting accounting(
        conf, limits, [] { return 1000u; }, groups);
    EXPECT_EQ(accounting.GetSDKPlacement(Placement::AdChest), name);
    for (int i = 0; i < 2; ++i) accounting.TrackImpression(Placement::AdChest);
    EXPECT_EQ(accounting.CheckLimitations(Placement::AdChest),
              *name ? AdStatus::CooldownPacing : AdStatus::SysBadPlacement);
    if (!*name) continue;
    EXPECT_EQ(accounting.GetRemainingLimitsTime(Placement::AdChest), 120u);
    // Pacing is counted per placement, so the chest's two don't hold this one back; the shared cap
    // stands at 2 of 3.
    EXPECT_EQ(accounting.CheckLimitations(Placement::LostScreen), AdStatus::OK);
    accounting.TrackImpression(Placement::LostScreen);
    EXPECT_EQ(accounting.CheckLimitations(Placement::LostScreen), AdStatus::CooldownCapping);
    // Both limits hold the chest now, and the longer wait is the one given.
    EXPECT_EQ(accounting.GetRemainingLimitsTime(Placement::AdChest), 3600u);
  }
}

TEST(AdImpressionLog, ForgetsOldRowsButTheNewestAndGoesOnNumbering) {
  DataGame state;
  for (const std::uint32_t id : {56u, 57u}) state.ads_impression_log.emplace_back().id = id;
  // Rows live for 100 seconds, and by this clock the two without a time are long past it.
  AdImpressionLog log(100, [] { return 1000u; });
  log.Load(state);
  // Loading trims the passed state itself; 57 stays despite its age, so that numbering can go on
  // from it.
  EXPECT_EQ(state.ads_impression_log.size(), 1u);
  log.AddEntry({.placement = Placement::AdChest, .status = AdStatus::SysSDKError, .sdk_error = std::string(300, 'x')});
  log.Save(state);
  // With 58 added, 57 isn't the newest any more and goes.
  ASSERT_EQ(state.ads_impression_log.size(), 1u);
  EXPECT_EQ(state.ads_impression_log[0].id, 58u);
  EXPECT_EQ(state.ads_impression_log[0].error_msg.size(), 255u);
}

}  // namespace
}  // namespace game
