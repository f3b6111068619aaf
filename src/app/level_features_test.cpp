// These plays are about events, offers and competitions in the windows around levels.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "common/object_tree.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/content/layout.h"
#include "events/families/gvnt_attempts_rewards.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/result/ui_m3_banners.h"
#include "match3/mode/result/ui_m3_victory.h"
#include "match3/mode/result/ui_m3_victory_mesa.h"
#include "match3/mode/start/ui_booster_offer.h"
#include "match3/mode/start/ui_free_booster.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/temporary_boosters.h"
#include "match3/sim/rules/boosters.h"
#include "match3/view/panels/ui_buying_boosters.h"
#include "match3/view/ui_m3.h"
#include "minievents/foster_kid/mesa_foster_kid.h"
#include "minievents/mesa_manager.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/inventory/limits.h"
#include "records/battlepass/battle_pass.h"
#include "records/events/currency_events.h"
#include "records/match3/sequences.h"
#include "records/minievents/mini_events.h"
#include "records/offers/multipliers.h"
#include "records/shop/ads.h"
#include "records/shop/shop.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "shop/ads/ad_results.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "shop/offers/windows/events/ui_gvnt_x_multiply.h"
#include "shop/offers/windows/sales/ui_starfall.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/game/stand_in_features.h"
#include "testing/game/test_ads.h"
#include "testing/game/test_events.h"
#include "testing/game/test_season.h"
#include "testing/game/test_tmnts.h"
#include "testing/visits/visits.h"
#include "ui/place.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using testing::ElementsAre;

struct Acorns : TestGvnt, IGvntCollectingCurrency {
  using TestGvnt::TestGvnt;
  std::uint32_t GetCollectionCurrency() const override { return std::uint32_t(EnumStock::M3_STAR); }
  std::int64_t GetPotentialCurrencyAmount() const override { return 0; }
  std::int64_t GetClaimedCurrencyAmount() const override { return 7; }
  std::int64_t ClaimPendingDisplayedScore() override { return 0; }
  std::string GetPotentialCurrencyLossText() const override { return {}; }
  std::int64_t GetGuaranteedCurrencyAmount(const M3GameSession&) const override { return 4; }
  EnumSpecialOfferGroup GetSpecialOfferGroupXMultiply() const override {
    return EnumSpecialOfferGroup::GvntMergeFieldXMultiply;
  }
};

struct BadgedAcorns : Acorns {
  using Acorns::Acorns;
  EnumSpecialOfferGroup GetSpecialOfferGroupXMultiply() const override { return EnumSpecialOfferGroup::GvntXMultiply; }
};

struct SpoiltAcorns : Acorns {
  using Acorns::Acorns;
  std::int64_t GetClaimedCurrencyAmount() const override { throw Error("The acorns are spoilt"); }
};

struct Eggs : GvntAttemptsRewards {
  explicit Eggs(GvntHub& hub)
      : GvntAttemptsRewards(hub, TestGvnt::MakeInfo(EnumGvntType::FlowerFest), TestGvnt::NoConf(), 0) {}
  Items PickNextAttemptReward() const override { return {IInventory::MakeItem(std::uint32_t(EnumStock::M3_STAR), 2)}; }
  bool HasResourcesToSpend() const override { return false; }
  std::string GetSmallBoxStrid() const override { return {}; }
  std::string GetMediumBoxStrid() const override { return {}; }
  std::string GetBigBoxStrid() const override { return {}; }
  void ClaimReward(const Items&, Items&, Items&) override {}
};

std::string TextAt(UIWindowBase& window, const char* path) {
  return window.Part(path).As<Label>().text;
}

TEST(LevelFeatures, ShowWhatALevelMayWin) {
  std::optional<TmntIndividual> medals;  // outlives the game
  std::optional<Acorns> acorns;          // outlives the game
  PlayedGame game({.level = 12, .knows_everything = true, .has_win_streaks = true});
  G& g = *G::self;
  g.win_streak_hub->Find(std::uint32_t(EnumWinStreakType::Bee))->MarkWelcomed();
  g.tmnt_hub->available = {&medals.emplace(*g.tmnt_hub, TestTmnt::MakeInfo(EnumTmntType::Individual))};
  g.limits->Set({EnumLimit::tmnt_level_attempt, medals->Info().id}, 1, G::GetTimeStamp());
  g.gvnt_hub->available = {&acorns.emplace(*g.gvnt_hub)};
  game.ComeHome();
  StagedOffers::Run("gvnt/easter21/double");  // doubles nothing for another event
  game.Tap("play_btn");
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
  auto& start = *UI::Find<UIM3LevelDescription>();
  EXPECT_EQ(TextAt(start, "pivot/card_anchor_left/card_anim/card/icon_layout/icon_group/text_counter"), "4");
  game.Step(1);
  EXPECT_EQ(TextAt(start,
                   "pivot/goals_horizontal_panel_sheep/3hs_backplate/progressbar_anchor/progressbar_anim/progressbar/"
                   "counter_txt"),
            "1/3");
  EXPECT_FALSE(start.Part("pivot/goals_horizontal_panel")->IsActiveSelf());
  EXPECT_TRUE(start.Part("pivot/card_anchor_left").As<Animator>().IsIn("opened"));

  game.Tap("green_btn");
  ASSERT_TRUE(game.StepUntil([] { return UI::Find<UIM3Start>() != nullptr; }, 30));
  game.Step(0.5f);
  EXPECT_EQ(TextAt(*UI::Find<UIM3Start>(), "top_plate/plate/text"),
            "Победите на уровне, чтобы получить серебряную медаль!");
  ASSERT_TRUE(game.StepUntil([] { return UIM3::active && !UI::Exists<UIM3Start>(); }, 30));
  game.WinOnBoard();
  ASSERT_TRUE(game.WaitFor("UIM3SimpleVictorySummary"));
  game.Step(2);
  auto& victory = *UI::Find<UIM3SimpleVictorySummary>();
  EXPECT_EQ(TextAt(victory, "counters_conteiner/seed_counter_anchor/seed_counter_anim/text_counter"), "7");
  EXPECT_TRUE(victory.Part("card_layout")->IsActive());
  game.Tap("continue_btn");
  EXPECT_TRUE(game.WaitFor("UIIdleHud"));
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(LevelFeatures, PromiseAnEventsCurrencyUntilItEnds) {
  std::optional<Acorns> acorns;  // outlives the game
  PlayedGame game({.level = 12, .knows_everything = true});
  G::self->gvnt_hub->available = {&acorns.emplace(*G::self->gvnt_hub)};
  game.ComeHome();
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  EXPECT_TRUE(game.IsShown("card_anchor_left"));
  acorns->info.status = EnumGvntStatus::Finished;
  game.Step(0.1f);
  EXPECT_FALSE(game.IsShown("card_anchor_left"));
}

TEST(LevelFeatures, CostAVictoryNothingWhenTheyFail) {
  std::optional<SpoiltAcorns> acorns;  // outlives the game
  PlayedGame game({.level = 12, .knows_everything = true});
  game.ExpectError("The acorns are spoilt");
  G::self->gvnt_hub->available = {&acorns.emplace(*G::self->gvnt_hub)};
  game.WinLevel();
  EXPECT_EQ(game.level(), 13);
}

TEST(LevelFeatures, PromiseOneThingAtATime) {
  std::optional<Eggs> eggs;  // outlives the game
  PlayedGame game;
  G::self->gvnt_hub->available = {&eggs.emplace(*G::self->gvnt_hub)};
  RunSeason();
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  game.Tap("play_btn");
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
  game.Tap("green_btn");
  ASSERT_TRUE(game.StepUntil([] { return UI::Find<UIM3Start>() != nullptr; }, 30));
  game.Step(0.1f);
  auto& goals = *UI::Find<UIM3Start>();
  EXPECT_EQ(TextAt(goals, "top_plate/plate/text"),
            "Пройдите уровень с первого раза и получите сразу 2 почтовых ящика!");
  EXPECT_TRUE(goals.Part("top_plate/plate")->IsActive());
  EXPECT_FALSE(goals.Part("top_plate/plate_02")->IsActive());
}

TEST(LevelFeatures, CountEachMedalOnceBesideTheMarkThatDoublesThem) {
  PlayedGame game({.level = 15, .knows_everything = true});
  game.ComeHome();
  RunSeason();
  StagedOffers::Run("double_medals");
  game.OpenLevel();
  EXPECT_EQ(game.Text("extra_reward_plate/plate/text_counter"), "5");
}

struct SellingBoosters : PlayedGame {
  SellingBoosters() {
    G::self->m3_levels->FindMainSequence()->SetLevel(20);
    rocket = G::self->conf->Get<M3ConfBooster>("@m3/boosters/rocket").id;
    inventory().SetTotalAmount(rocket, 0);
    inventory().SetTotalAmount(EnumStock::MONEY, 2000);
  }
  void OpenStart() {
    WaitFor("UIIdleHud");
    Tap("play_btn");
    WaitFor("UIM3LevelDescription");
    Step(1);
  }
  std::uint32_t rocket;
};

TEST(LevelFeatures, AskForBoostersOnceThereIsOneToChoose) {
  for (const int level : {1, 25}) {
    PlayedGame game({.level = level, .knows_everything = true});
    game.Press("play_btn");
    game.Await<UIM3LevelDescription>();
    game.Step(1);
    EXPECT_EQ(game.IsShown("text_select_boosters"), level == 25) << level;
  }
}

TEST(LevelFeatures, SellABoosterThatIsMissing) {
  SellingBoosters game;
  ConfShopItemBooster for_others;
  for_others.item = IInventory::MakeItem(game.rocket, 9);
  for_others.item.condition = vexa::Reference("offers", "mail_is_over");
  auto& offers = G::self->conf->Get<ConfShopBooster>("@m3/boosters/shop").items;
  offers.insert(offers.begin(), for_others);
  game.OpenStart();
  game.Tap("slot_base_01/booster_slot/slot");
  game.Tap("slot_base_01/booster_slot/slot");  // the second press opens nothing more
  ASSERT_TRUE(game.WaitFor("UIBuyingBoosters"));
  EXPECT_EQ(TextAt(*UI::Find<UIBuyingBoosters>(), "pivot_anchor/pivot_anim/plate/text_counter"), "x3");
  game.Tap("pivot_anim/green_btn_anchor/green_btn");
  EXPECT_TRUE(game.StepUntil([] { return !UI::Exists<UIBuyingBoosters>() && UI::input_enabled(); }, 1.5f));
  EXPECT_EQ(game.Has(EnumStock::MONEY), 2000 - 1350);
  EXPECT_EQ(game.inventory().GetTotalAmount(game.rocket), 3);
  game.Tap("green_btn_anchor/green_btn");
  EXPECT_THAT(*game.mode().current_game->boosters.selected, ElementsAre(game.rocket));
  ASSERT_TRUE(game.StepUntil([] { return UIM3::active && UI::input_enabled(); }, 30));
  game.Step(5);  // the goals pass by, and the booster lands on the board
  game.MakeMove();
  game.Step(4);
  EXPECT_EQ(game.inventory().GetTotalAmount(game.rocket), 2);
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

// Boosters that are lent or endless come along by themselves.
TEST(LevelFeatures, TakePaymentOnlyForBoostersOfThePlayersOwn) {
  SellingBoosters game;
  game.inventory().SetTotalAmount(game.rocket, 1);
  const std::uint32_t bombs = G::self->conf->Get<M3ConfBooster>("@m3/boosters/hbbomb").id;
  G::self->temporary_boosters->Add(bombs);
  G::self->infinity_stock->Add(std::uint32_t(EnumStock::M3_BOOSTER_RAINBOW), 600);
  game.OpenStart();
  game.Tap("slot_base_01/booster_slot/slot");
  game.Tap("slot_base_02/booster_slot/slot");  // can't be put back
  game.Tap("green_btn_anchor/green_btn");
  const M3GameSession& session = *game.mode().current_game;
  EXPECT_THAT(*session.boosters.selected,
              ElementsAre(game.rocket, bombs, std::uint32_t(EnumStock::M3_BOOSTER_RAINBOW)));
  EXPECT_EQ(session.used_money_total, 450);
}

TEST(LevelFeatures, LeaveABoosterBehindThatWasEndlessUntilNow) {
  SellingBoosters game;
  game.inventory().SetTotalAmount(EnumStock::M3_BOOSTER_RAINBOW, 1);
  G::self->infinity_stock->Add(std::uint32_t(EnumStock::M3_BOOSTER_RAINBOW), 30);
  game.OpenStart();
  const SceneObject& taken = UI::Find<UIM3LevelDescription>()->Part(
      "pivot/boosters_horizontal_panel/slot_base_03/booster_slot/slot/container/frontplate_on");
  EXPECT_TRUE(taken.IsActiveSelf());
  game.Step(31);
  EXPECT_FALSE(taken.IsActiveSelf());
}

TEST(LevelFeatures, OfferHelpAfterFourLosses) {
  SellingBoosters game;
  game.inventory().SetTotalAmount(EnumStock::M3_BOOSTER_RAINBOW, 1);
  for (int i = 0; i < 3; ++i) G::self->m3_levels->FindMainSequence()->IncLossStreak();
  game.OpenStart();
  EXPECT_FALSE(UI::Exists<UIBoosterOffer>());
  UI::Find<UIM3LevelDescription>()->Close();
  game.Step(1);
  G::self->m3_levels->FindMainSequence()->IncLossStreak();
  game.OpenStart();
  ASSERT_TRUE(game.WaitFor("UIBoosterOffer"));
  EXPECT_TRUE(G::self->limits->IsMax(EnumLimit::booster_offer_pause));
  game.Tap("pivot_anim/green_btn_anchor/green_btn");
  game.Step(1);
  game.Tap("green_btn_anchor/green_btn");
  EXPECT_THAT(*game.mode().current_game->boosters.selected, ElementsAre(std::uint32_t(EnumStock::M3_BOOSTER_RAINBOW)));
}

TEST(LevelFeatures, OfferNoHelpWithALevelThatIsLeft) {
  SellingBoosters game;
  for (int i = 0; i < 4; ++i) G::self->m3_levels->FindMainSequence()->IncLossStreak();
  game.WaitFor("UIIdleHud");
  game.Tap("play_btn");
  ASSERT_TRUE(game.StepUntil([] { return UI::Find<UIM3LevelDescription>() != nullptr; }, 10));
  game.Step(0.5f);
  UI::Find<UIM3LevelDescription>()->Close();
  game.Step(3);
  EXPECT_FALSE(UI::Exists<UIBoosterOffer>());
  EXPECT_FALSE(G::self->limits->IsMax(EnumLimit::booster_offer_pause));
}

TEST(LevelFeatures, LendBoostersForAdvertisementsOneAfterAnother) {
  constexpr EnumLimit NEXT = EnumLimit::ads_video_m3_start_free_booster_progress,
                      PAUSE = EnumLimit::ads_video_m3_start_free_booster_cooldown_ABCG,
                      LIVES_SPENT = EnumLimit::ads_video_m3_start_free_booster_m3lives_use;
  PlayedGame game;
  const auto& conf = G::self->conf->Get<ConfRewardedAdsSettings>("@marketing/ads_settings");
  std::vector<std::uint32_t> offered, won;
  for (const ItemAmount& booster : conf.ads_m3_start_free_booster_reward) {
    offered.push_back(booster.proto_id);
    game.inventory().SetTotalAmount(booster.proto_id, 0);
  }
  game.OpenLevel();
  const Place window = MakeLayout("ui/m3_level_description", UI::windows_container.Get());
  const Place card = window["cards_right_layout/card_mini_anchor"];
  OpenVideos(EnumAdPlacement::M3StartFreeBooster);
  Limits& limits = *G::self->limits;
  const auto watch = [&](EnumAdPlacementStatus status, std::uint32_t attempt = 1) {
    UIAdFreeBoosterWidget widget;
    widget.Init(card,
                {.ads = G::self->rewarded_ads.Get(),
                 .limits = &limits,
                 .time_getter = G::GetTimeStamp,
                 .ads_conf = &conf,
                 .on_ad_impression_success = [&](const ItemAmount& booster, auto*) { won.push_back(booster.proto_id); },
                 .m3_boosters = UIM3::active->m3->boosters.get(),
                 .m3_level_attempt = attempt});
    if (!widget.IsShown()) return false;
    widget.OnAdImpressionComplete({.placement = EnumAdPlacement::M3StartFreeBooster, .status = status});
    return true;
  };
  EXPECT_FALSE(watch(EnumAdPlacementStatus::OK, 0));
  limits.Add(LIVES_SPENT, 1, game.now());
  EXPECT_FALSE(watch(EnumAdPlacementStatus::OK));
  limits.Remove(LIVES_SPENT);

  EXPECT_TRUE(watch(EnumAdPlacementStatus::SysSDKNoFill));
  EXPECT_TRUE(card->IsActiveSelf());  // it failed, and may be tried again
  for (std::size_t i = 0; i <= offered.size(); ++i) {
    EXPECT_TRUE(watch(EnumAdPlacementStatus::OK));
    EXPECT_FALSE(card->IsActiveSelf());
    EXPECT_FALSE(watch(EnumAdPlacementStatus::OK));  // not so soon
    limits.Remove(PAUSE);
  }
  offered.push_back(offered.front());
  EXPECT_EQ(won, offered);
  EXPECT_TRUE(watch(EnumAdPlacementStatus::SysSDKCancelled));  // passes over the second
  EXPECT_EQ(won, offered);
  EXPECT_EQ(limits.TryGetValue(NEXT), 2u);
  limits.Remove(PAUSE);
  AdsSettings().ads_m3_start_free_booster_reward.resize(1);  // an update
  EXPECT_TRUE(watch(EnumAdPlacementStatus::OK));
  EXPECT_EQ(won.back(), offered.front());
  window->Destroy();
}

TEST(LevelFeatures, DoWithoutTheBadgeThatALevelsWindowHasNoPlaceFor) {
  std::optional<BadgedAcorns> acorns;  // outlives the game
  PlayedGame game({.level = 12, .knows_everything = true});
  G::self->gvnt_hub->available = {&acorns.emplace(*G::self->gvnt_hub)};
  auto& offer = G::self->conf->Get<ConfSpecialOfferGvntXMultiply>("@marketing/offer/gvnt/easter21/double");
  offer.group = EnumSpecialOfferGroup::GvntXMultiply;
  offer.gvnt_type = acorns->info.type;
  offer.icon_path = "pivot/acorns";
  game.ComeHome();
  StagedOffers::Run("gvnt/easter21/double");
  game.Press("play_btn");
  auto& start = game.Await<UIM3LevelDescription>();
  constexpr const char* COUNTER = "pivot/card_anchor_left/card_anim/card/icon_layout/icon_group/text_counter";
  EXPECT_EQ(TextAt(start, COUNTER), "8");
  game.Await<UIGvntXMultiply>();
  game.MoveCalendar(game.DAY);
  game.Step(3);
  EXPECT_EQ(TextAt(start, COUNTER), "4") << "the offer has ended";
}

TEST(LevelFeatures, AreNotPutOffByAnOfferOverTheirWindow) {
  PlayedGame game(WithEvent(EnumGvntType::Christmas));
  constexpr auto GROUP = EnumSpecialOfferGroup::GvntMergeFieldXMultiply;
  G::self->conf->Get<ConfGvntClaimingCurrency>("@gvnt/lanterns").special_offer_group_x_multiply = GROUP;
  MeetEvent(game, EnumGvntType::Christmas);
  G::self->conf->Get<ConfSpecialOfferGvntXMultiply>("@marketing/offer/gvnt/easter21/double").gvnt_type =
      EnumGvntType::Christmas;
  StagedOffers::Run("gvnt/easter21/double");
  game.Press("play_btn");
  game.Await<UIGvntXMultiply>();
  game.Press("green_btn");
  game.Await<UIM3LevelDescription>();
  game.Press("close_btn");
  EXPECT_TRUE(game.WaitFor("UIIdleHud", 5)) << game.OpenWindows();  // not the event's window, which would have waited
}

TEST(LevelFeatures, CountTheFoundlingsSmilesHoweverManyThereAre) {
  PlayedGame game({.level = 15, .knows_everything = true});
  auto& levels = G::self->conf->Get<ProtoLevelSequence>("@m3/sequences/foster_kid").levels;
  levels.resize(9, levels.front());
  FindVisit("foundling").lead(game);
  LevelSequence& sequence = G::self->m3_levels->GetSequenceById(Configs::ID("@m3/sequences/foster_kid"));
  sequence.SetLevel(8);
  game.ComeHome();
  G::self->idle_mode->PlayM3(sequence);
  game.EnterLevel();
  game.WinOnBoard();
  const Place pictures = UI::Find<UIM3VictoryFosterKid>()->Part("reward_icons");
  EXPECT_TRUE(pictures["08"]->IsActive());
  EXPECT_EQ(pictures["08/number"].As<Label>().text, "9/9");
}

TEST(LevelFeatures, CongratulateOnEveryFoundlingsLastLevel) {
  PlayedGame game({.level = 15, .knows_everything = true});
  game.ComeHome();
  auto& conf = G::self->conf->Get<ConfMesaFosterKid>("@mesa/foster_kid/foster_kid");
  dynamic_cast<ConfMesaGameplayM3Sequence&>(*conf.gameplay).level_sequence = Configs::ID("@m3/sequences/nestling");
  auto& second = dynamic_cast<MesaFosterKid&>(*G::self->mesa_manager->Make(conf.id));
  second.Start(0);
  LevelSequence& sequence = second.m3_gameplay->level_sequence();
  sequence.SetLevel(sequence.GetLevelsCount() - 1);
  G::self->idle_mode->PlayM3(sequence);
  game.EnterLevel();
  game.WinOnBoard();
  EXPECT_TRUE(UI::Find<UIM3VictoryFosterKid>()) << game.OpenWindows();
}

TEST(LevelFeatures, OfferARainbowOnlyWhereItCanBeTakenAlong) {
  PlayedGame game({.level = 25, .knows_everything = true});
  auto& rainbow = G::self->conf->Get<M3ConfBooster>("@m3/boosters/rainbow");
  LevelSequence& levels = *G::self->m3_levels->FindMainSequence();
  while (levels.GetLossStreak() < UIM3LevelDescription::BOOSTER_OFFER_ATTEMPTS) levels.IncLossStreak();
  const auto is_offered = [&] {
    game.ComeHome();
    game.Press("play_btn");
    game.Await<UIM3LevelDescription>();
    return game.StepUntil([] { return UI::Exists<UIBoosterOffer>(); }, 2);
  };
  rainbow.level_unlock = 40;
  EXPECT_FALSE(is_offered());
  rainbow.level_unlock = 9;
  game.inventory().Add(EnumStock::M3_BOOSTER_BURNING_RAINBOW, 1);
  EXPECT_FALSE(is_offered()) << "one comes along for free";
  game.inventory().SetTotalAmount(EnumStock::M3_BOOSTER_BURNING_RAINBOW, 0);
  game.inventory().SetTotalAmount(EnumStock::M3_BOOSTER_RAINBOW, 0);
  auto& for_sale = G::self->conf->Get<ConfShopBooster>("@m3/boosters/shop").items;
  const auto usual = std::exchange(for_sale, {});
  EXPECT_FALSE(is_offered()) << "none can be had";
  for_sale = usual;
  EXPECT_TRUE(is_offered());
}

TEST(LevelFeatures, PromiseTheStarsThatTheLevelPays) {
  PlayedGame game({.level = 16});
  game.ComeHome();
  game.Press("play_btn");
  auto& start = game.Await<UIM3LevelDescription>();
  const Place promise = start.Part("pivot/green_btn_anchor/green_btn/image/stars_icon");
  ASSERT_TRUE(promise->IsActive());
  const std::string& stars = promise["text"].As<Label>().text;
  EXPECT_EQ(stars, "x2");
  StagedOffers::Run("starfall");
  EXPECT_EQ(stars, "x4");
  game.MoveCalendar(game.DAY);
  game.Step(3);
  EXPECT_EQ(stars, "x2") << "the starfall has ended";
  const std::int64_t before = game.Has(EnumStock::M3_STAR);
  game.EnterLevel();
  game.WinOpenLevel();
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), before + 2);
}

// The last stars of a starfall are fewer than it promises.
TEST(LevelFeatures, ShowAsManyStarsAsTheLevelPays) {
  PlayedGame game({.level = 16, .knows_everything = true});
  game.ComeHome();
  auto& starfall = dynamic_cast<SpecialOfferStarfall&>(StagedOffers::Run("starfall"));
  starfall.AddStars(starfall.available_stars() - 3);
  game.Press("play_btn");
  game.Await<UIStarfall>();
  game.Press("green_btn");
  game.EnterLevel();
  game.WinOnBoard();
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), 3);
  const Place stars = UI::Find<UIM3VictorySummaryBase>()->Part("star_icon_anchor/star_icon_anim");
  EXPECT_TRUE(stars["star_icon"]->IsActive() && stars["star_icon2"]->IsActive() && stars["star_icon3"]->IsActive());
  EXPECT_FALSE(stars["star_icon4"]->IsActive());
}

// The player may leave the game for good while the board celebrates.
TEST(LevelFeatures, PayTheStarsOfAStarfallWithTheLevel) {
  PlayedGame game({.level = 16, .knows_everything = true});
  game.ComeHome();
  StagedOffers::Run("starfall");
  std::int64_t stars = 0;
  const Subscription level_events = game.mode().events.OnEvent.Subscribe([&](const GameModeM3::EventData& event) {
    if (event.e == GameModeM3::Event::SessionEnd) stars = game.Has(EnumStock::M3_STAR);
  });
  game.WinLevel();
  EXPECT_EQ(stars, 4);
}

TEST(LevelFeatures, OfferNoOtherTryAtALevelThatHasOne) {
  PlayedGame game({.level = 15, .knows_everything = true});
  G::self->conf->Get<ProtoLevelSequence>("@m3/sequences/horoscope").show_retry_dialog = true;
  FindVisit("one_try").lead(game);
  game.EnterLevel();
  game.MakeMove();
  game.Step(3);
  UIM3::active->EndGame({.is_win = false});
  EXPECT_TRUE(game.WaitFor("UIMesaHoroscope")) << game.OpenWindows();
}

TEST(LevelFeatures, LendABoosterForAVideoBeforeAnotherTry) {
  PlayedGame game("free_booster");
  FindVisit("free_booster").lead(game);
  game.Step(0.5f);
  EXPECT_EQ(UI::Find<UIM3LevelDescription>()->Part("cards_right_layout/card_mini_anchor").As<CanvasGroup>().alpha, 1);
  game.Press("card_mini_anchor/card_anim/card03/receive_btn");
  EndVideo(game, true);
  game.EnterLevel();
  EXPECT_THAT(*game.mode().current_game->boosters.selected,
              ElementsAre(std::uint32_t(EnumStock::M3_BOOSTER_DOUBLE_ROCKET)));
}

TEST(LevelFeatures, OfferNoVideoForABoosterThatComesAnyway) {
  PlayedGame game({.level = 27, .knows_everything = true});
  OpenVideos(EnumAdPlacement::M3StartFreeBooster);
  for (const ItemAmount& booster : AdsSettings().ads_m3_start_free_booster_reward)
    game.inventory().SetTotalAmount(booster.proto_id, 0);
  G::self->m3_levels->FindMainSequence()->IncCurrentLevelAttempt();
  for (const int burning : {1, 0}) {
    game.inventory().SetTotalAmount(EnumStock::M3_BOOSTER_BURNING_ROCKET, burning);
    game.ComeHome();
    game.Press("play_btn");
    game.Await<UIM3LevelDescription>();
    EXPECT_EQ(game.IsShown("card_mini_anchor"), burning == 0);
  }
}

TEST(LevelFeatures, OfferNoVideoBeforeABonusLevel) {
  PlayedGame game("bonus_level");
  OpenVideos(EnumAdPlacement::M3StartFreeBooster);
  for (const ItemAmount& booster : AdsSettings().ads_m3_start_free_booster_reward)
    game.inventory().SetTotalAmount(booster.proto_id, 0);
  G::self->m3_levels->GetBonusLevels()->sequence->IncCurrentLevelAttempt();
  game.ComeHome();
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  EXPECT_FALSE(game.IsShown("card_mini_anchor"));
}

TEST(LevelFeatures, WarnBeforeALentBoosterIsLost) {
  SellingBoosters game;
  game.OpenStart();
  G::self->temporary_boosters->Add(game.rocket);
  game.Step(0.1f);
  auto& start = *UI::Find<UIM3LevelDescription>();
  start.OnBackgroundClick();
  game.Step(0.5f);
  EXPECT_TRUE(start.Part("message_bubble")->IsActive());
  start.OnBackgroundClick();
  game.Step(0.5f);
  ASSERT_TRUE(UI::Exists<UIM3LevelDescription>());
  game.Tap("message_bubble");
  game.Step(0.5f);
  game.Press("close_btn");  // the faded bubble is out of the way, and comes again
  game.Step(0.5f);
  EXPECT_EQ(start.Part("message_bubble").As<CanvasGroup>().alpha, 1);
  game.Press("close_btn");
  EXPECT_FALSE(G::self->temporary_boosters->Has(game.rocket));
  EXPECT_TRUE(game.WaitFor("UIIdleHud"));
}

}  // namespace
}  // namespace game
