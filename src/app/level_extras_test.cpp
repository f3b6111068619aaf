// These plays are about what comes beside the main levels and onto their boards: bonus levels, levels on trial, burning
// boosters, the super rainbow, and the warnings before a level is left.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "common/object_tree.h"
#include "engine/canvas/label.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/result/failed_bubble_designs.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/result/ui_m3_victory_with_rewards.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/nodes/vexa_hooks.h"
#include "match3/sim/replay/replay.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/setup/creator.h"
#include "match3/view/panels/surprise_box_widget.h"
#include "match3/view/panels/ui_buying_boosters.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/inventory/limits.h"
#include "records/match3/failed_bubble.h"
#include "records/match3/sequences.h"
#include "records/progression/tutorials.h"
#include "records/shared/contextual_tutorials.h"
#include "records/shared/limits.h"
#include "save/configs.h"
#include "script/modules/environment.h"
#include "shop/bank/ui_bank.h"
#include "shop/results/billing_result_base.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "testing/game/updates.h"
#include "testing/gateway/level_testing_service.h"
#include "testing/visits/visits.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/place.h"
#include "ui/widgets/ui_standalone_f_text.h"

namespace game {
namespace {

LevelSequence& MainLevels() {
  return *G::self->m3_levels->FindMainSequence();
}

std::uint32_t IdOf(const char* record) {
  return G::self->conf->Get<ConfBase>(record).id;
}

TEST(LevelExtras, ABonusLevelComesUntilItIsWonAndCostsNoLife) {
  PlayedGame game("bonus_level");
  game.OpenLevel();
  EXPECT_EQ(UIM3::active->conf->strid, "@m3/levels/bonus/heart");
  game.MakeMove();
  game.Step(3);
  game.Kill();
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), 5);

  const std::int64_t coins = game.Has(EnumStock::MONEY), stars = game.Has(EnumStock::M3_STAR);
  game.WinLevel();
  EXPECT_GE(game.Has(EnumStock::MONEY), coins + 100);
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), stars);
  game.Kill();
  game.OpenLevel();
  EXPECT_EQ(UIM3::active->conf->strid, "@m3/levels/031");
}

TEST(LevelExtras, TheCoinsThatTheLastBombsBurstArePaidToo) {
  PlayedGame game("bonus_level");
  game.OpenLevel();
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  M3Sim& board = *UIM3::active->m3;
  board.AddTurns(-board.turns_left());
  ASSERT_TRUE(game.WaitFor("UIM3SimpleVictorySummary", 30));
  const std::int32_t burst = board.goals.summed_goals.front().collected_num;
  EXPECT_GT(burst, 0);
  const std::int64_t reward = game.mode().last_game->displayed_money_reward;
  EXPECT_EQ(reward, 100 + burst);
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + reward);
  game.Kill();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + reward) << "nor are they lost with the victory's window";
}

TEST(LevelExtras, ALevelOnTrialTakesAMainOnesPlaceUnlessItHasBeenHandedOutEnough) {
  PlayedGame game({.level = 53, .knows_everything = true, .with_server = true});
  auto& uses = game.gateway.Get<LevelTestingService>().uses;
  const std::uint32_t test = IdOf("@m3/tests/new_boards"), crates = IdOf("@m3/levels/test/crates");
  uses[{test, IdOf("@m3/levels/test/hourglass")}] = 100;
  game.ComeHome();
  game.Step(21);

  int ordinary = 0;
  for (int i = 0; i < 20 && MainLevels().GetCurrentLevelId() != crates; ++i) {
    MainLevels().NextLevel();
    const auto& original = G::self->conf->Get<M3ConfLevel>(MainLevels().GetOriginalCurrentLevelId());
    ordinary += original.difficulty == M3LevelOfDifficulty::Normal && original.tutorial.empty();
  }
  EXPECT_EQ(ordinary, 3);
  EXPECT_EQ(MainLevels().GetCurrentRealLevelProfile().num, 1u);
  EXPECT_EQ(MainLevels().GetCurrentRealLevelProfile().sequence, IdOf("@m3/sequences/tests"));
  game.Step(1);
  EXPECT_EQ((uses[{test, crates}]), 1u);

  game.gateway.is_away = true;
  game.Restart();
  game.OpenLevel();
  EXPECT_EQ(UIM3::active->conf->id, crates);
  for (int i = 0; i < 20; ++i) {
    MainLevels().NextLevel();
    EXPECT_EQ(MainLevels().GetCurrentLevelId(), MainLevels().GetOriginalCurrentLevelId()) << "the counts are kept";
  }
}

TEST(LevelExtras, ALevelOnTrialGoesWithItsTest) {
  PlayedGame game({.level = 53, .knows_everything = true});
  const auto is_on_trial = [] { return MainLevels().GetCurrentLevelId() != MainLevels().GetOriginalCurrentLevelId(); };
  for (int i = 0; i < 20 && !is_on_trial(); ++i) MainLevels().NextLevel();
  EXPECT_TRUE(is_on_trial());
  game.update = TakeAway<ConfM3TestingChunk>;
  game.Restart();
  EXPECT_FALSE(is_on_trial());
  game.WinLevel();
}

TEST(LevelExtras, AMainLevelThatComesAgainTakesThePresentTrial) {
  PlayedGame game({.level = 53, .knows_everything = true});
  LevelSequence& levels = MainLevels();
  while (levels.GetCurrentLevelId() == levels.GetOriginalCurrentLevelId()) levels.NextLevel();
  const std::uint32_t replaced = levels.GetOriginalCurrentLevelId(), first_trial = levels.GetCurrentLevelId();
  std::int32_t again = levels.GetCurrentLevelIndex() + 1;
  while (levels.GetLevelIdAt(again) != replaced) ++again;
  levels.SetLevel(again - 1);
  G::self->limits->Add(EnumLimit::m3_testing_system_lvl_change, 10, G::GetTimeStamp());
  levels.NextLevel();
  EXPECT_EQ(levels.GetOriginalCurrentLevelId(), replaced);
  EXPECT_NE(levels.GetCurrentLevelId(), replaced);
  EXPECT_NE(levels.GetCurrentLevelId(), first_trial);
}

TEST(LevelExtras, ALevelOnTrialWaitsUntilThePlayerKnowsItsPieces) {
  PlayedGame game({.level = 40, .knows_everything = true});
  Configs& configs = *G::self->conf;
  configs.Get<ConfM3TestingSystem>("@m3/tests/testing_system").items[0].tests[0].min_level = 0;
  configs.Get<ConfM3TestingChunk>("@m3/tests/new_boards").random_levels = {IdOf("@m3/levels/045")};  // with umbrellas
  for (int i = 0; i < 15 && MainLevels().GetCurrentLevelId() == MainLevels().GetOriginalCurrentLevelId(); ++i)
    MainLevels().NextLevel();
  EXPECT_EQ(MainLevels().GetCurrentLevel()->strid, "@m3/levels/045");
  EXPECT_GT(game.level(), 45);
}

TEST(LevelExtras, ARowOfLevelsOnTrialComesWithoutAGap) {
  PlayedGame game({.level = 53, .knows_everything = true});
  const_cast<ConfM3TestingChunk&>(G::self->conf->Get<ConfM3TestingChunk>("@m3/tests/new_boards")).is_continuous = true;
  for (int i = 0; i < 20 && MainLevels().GetCurrentLevelId() == MainLevels().GetOriginalCurrentLevelId(); ++i)
    MainLevels().NextLevel();
  EXPECT_EQ(MainLevels().GetCurrentLevel()->strid, "@m3/levels/test/crates");
  MainLevels().NextLevel();
  EXPECT_EQ(MainLevels().GetCurrentLevel()->strid, "@m3/levels/test/hourglass");
  MainLevels().NextLevel();
  EXPECT_EQ(MainLevels().GetCurrentLevelId(), MainLevels().GetOriginalCurrentLevelId());
}

TEST(LevelExtras, ALevelsBurningHammerIsNeitherHoardedNorKept) {
  PlayedGame game({.level = 17, .knows_everything = true});
  game.OpenLevel();
  game.Restart();  // before the first move, which costs nothing
  game.OpenLevel();
  game.Step(3);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_BURNING_HAMMER), 1);
  game.MakeMove();
  game.Step(3);
  game.Kill();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_BURNING_HAMMER), 0);
  game.LoseLevel();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_BURNING_HAMMER), 0);
  game.WinLevel();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_BURNING_HAMMER), 0);
}

class BurningStartBooster : public testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(ThatTheStartWindowHasWaitedFor, BurningStartBooster, testing::Bool());

TEST_P(BurningStartBooster, ComesUnaskedAndSparesThePlayersOwn) {
  PlayedGame game({.level = 13, .stock = {{EnumStock::M3_BOOSTER_RAINBOW, 2}}, .knows_everything = true});
  game.ComeHome();
  if (!GetParam()) game.inventory().Add(EnumStock::M3_BOOSTER_BURNING_RAINBOW, 1);
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  if (GetParam()) game.inventory().Add(EnumStock::M3_BOOSTER_BURNING_RAINBOW, 1);
  game.EnterLevel();
  game.Step(3);
  const auto is_rainbow = [](const M3Cell& cell) {
    return cell.chip && M3Chips(cell.chip->type()) == M3Chips::rainbow;
  };
  EXPECT_EQ(std::ranges::count_if(UIM3::active->m3->field->all_cells(), is_rainbow), 1);
  game.MakeMove();
  game.Step(3);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_BURNING_RAINBOW), 0);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_RAINBOW), 2);
}

TEST(LevelExtras, ARainbowThatCameAsAnEndlessOneStaysFree) {
  PlayedGame game({.level = 13, .stock = {{EnumStock::M3_BOOSTER_RAINBOW, 2}}, .knows_everything = true});
  game.ComeHome();
  G::self->infinity_stock->Add(std::uint32_t(EnumStock::M3_BOOSTER_RAINBOW), 60);
  game.OpenLevel();
  game.Step(60);
  game.MakeMove();
  game.Step(3);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_RAINBOW), 2);
}

TEST(LevelExtras, AHammerIsSoldAgainWhenItIsNoLongerEndless) {
  PlayedGame game({.level = 13, .stock = {{EnumStock::M3_BOOSTER_HAMMER, 0}}, .knows_everything = true});
  game.ComeHome();
  G::self->infinity_stock->Add(std::uint32_t(EnumStock::M3_BOOSTER_HAMMER), 60);
  game.OpenLevel();
  game.Step(60);
  game.Press("helper_slot_01/image");
  game.Await<UIBuyingBoosters>();
}

TEST(LevelExtras, AHammerIsBoughtThroughTheBankAndAimedAtOnce) {
  PlayedGame game(
      {.level = 12, .stock = {{EnumStock::MONEY, 1000}, {EnumStock::M3_BOOSTER_HAMMER, 0}}, .knows_everything = true});
  game.OpenLevel();
  UIM3& board = *UIM3::active;
  game.Press("helper_slot_01/image");
  game.Await<UIBuyingBoosters>();
  game.Press("green_btn");
  game.Await<UIBank>();
  UI::HandleAndroidBackButton();
  game.Await<UIBuyingBoosters>();
  EXPECT_FALSE(board.m3->IsInteractive());
  game.Press("green_btn");
  game.Await<UIBank>();
  game.Press("plate_02/btn");
  game.Await<UIBillingResultBase>();
  game.Press("green_btn");
  game.Step(4);
  EXPECT_EQ(game.Has(EnumStock::MONEY), 500);
  EXPECT_TRUE(board.IsBoosterMode());
  game.Tap(game.CellPoint(3, 1));
  game.Step(3);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), 2);
  EXPECT_TRUE(board.m3->IsInteractive());
}

TEST(LevelExtras, BoostersThatCameWithTooFewCoinsCanBeUsedAtOnce) {
  PlayedGame game(
      {.level = 14,
       .stock = {{EnumStock::MONEY, 0}, {EnumStock::M3_BOOSTER_HAMMER, 0}, {EnumStock::M3_BOOSTER_GLOVE, 0}},
       .knows_everything = true});
  game.OpenLevel();
  game.Press("helper_slot_01/image");
  game.Await<UIBuyingBoosters>();
  game.Press("green_btn");
  game.Await<UIBank>();
  game.inventory().Add(EnumStock::M3_BOOSTER_GLOVE, 2);
  UI::HandleAndroidBackButton();
  game.Await<UIBuyingBoosters>();
  UI::HandleAndroidBackButton();
  game.Step(1);
  EXPECT_EQ(game.Text("helper_slot_03/image/text"), "2");
}

TEST(LevelExtras, AHammerIsNoLongerSoldOnceTheLevelIsWon) {
  PlayedGame game({.level = 14, .stock = {{EnumStock::M3_BOOSTER_HAMMER, 0}}, .knows_everything = true});
  game.OpenLevel();
  game.Press("helper_slot_01/image");
  game.Await<UIBuyingBoosters>();
  for (M3Goals::Goal& goal : UIM3::active->m3->field->zone->goals.goals) goal.force_complete = true;
  for (M3Goals::Goal& goal : UIM3::active->m3->field->goals.goals) goal.force_complete = true;
  EXPECT_TRUE(game.StepUntil([] { return !UI::Exists<UIBuyingBoosters>(); }, 5));
}

TEST(LevelExtras, AVictoryByBoostersAlonePaysWhatItsEventsPromise) {
  PlayedGame game({.level = 15, .knows_everything = true});
  game.ComeHome();
  RunSeason();
  game.OpenLevel();
  for (M3Goals::Goal& goal : UIM3::active->m3->field->goals.goals) goal.force_complete = true;
  for (M3Goals::Goal& goal : UIM3::active->m3->field->zone->goals.goals) goal.force_complete = true;
  game.StepUntil([&] { return game.mode().current_game->phase == M3GameSession::Phase::Finished; }, 5);
  EXPECT_EQ(game.inventory().GetTotalAmount(IdOf("@item/battle_pass/medal")), 5);
}

TEST(LevelExtras, AHammerThatIsFreeForTheLevelIsAimedWithoutAnyInStock) {
  PlayedGame game({.level = 12, .stock = {{EnumStock::M3_BOOSTER_HAMMER, 0}}, .knows_everything = true});
  G::self->infinity_stock->SetForLevel(std::uint32_t(EnumStock::M3_BOOSTER_HAMMER), MainLevels().GetCurrentLevelId());
  game.OpenLevel();
  game.Press("helper_slot_01/image");
  game.Step(1);
  EXPECT_EQ(game.Text("right_panel_anim/slot_01/text"), "1");
  game.Tap(game.CellPoint(3, 1));
  game.Step(3);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), 0);
}

TEST(LevelExtras, ABurningHammerIsUsedBeforeThePlayersOwn) {
  PlayedGame game({.level = 17, .stock = {{EnumStock::M3_BOOSTER_HAMMER, 2}}, .knows_everything = true});
  game.ComeHome();
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  game.Press("green_btn");
  const auto has_come = [&] { return game.Has(EnumStock::M3_BOOSTER_BURNING_HAMMER) == 1; };
  ASSERT_TRUE(game.StepUntil(has_come, 30));
  UIM3& board = *UIM3::active;
  const std::int64_t own = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  game.Press("helper_slot_01/image");
  game.Step(1);
  game.Tap(game.CellPoint(3, 1));
  game.Step(3);
  EXPECT_FALSE(board.IsBoosterMode());
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_BURNING_HAMMER), 0);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), own);
}

TEST(LevelExtras, AHammerIsExplainedAsItsButtonShowsIt) {
  PlayedGame game({.level = 12, .stock = {{EnumStock::M3_BOOSTER_BURNING_HAMMER, 1}}, .knows_everything = true});
  const_cast<ProtoLevelSequence*>(MainLevels().conf)->used_starting_boosters = false;  // none comes onto the board
  game.OpenLevel();
  game.Press("helper_slot_01/image");
  game.Step(1);
  EXPECT_EQ(game.Text("right_panel_anim/slot_01/text"), std::to_string(game.Has(EnumStock::M3_BOOSTER_HAMMER)));
}

TEST(LevelExtras, ATapOnTheNextZonePutsABoosterBack) {
  PlayedGame game({.level = 34, .knows_everything = true});
  game.OpenLevel();
  const std::int64_t own = game.Has(EnumStock::M3_BOOSTER_SLEDGEHAMMER);
  game.Press("helper_slot_02/image");
  game.Step(1);
  game.Tap(game.CellPoint(6, 2));
  game.Step(1);
  EXPECT_FALSE(UIM3::active->IsBoosterMode());
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_SLEDGEHAMMER), own);
}

TEST(LevelExtras, TheSuperRainbowChargesWithBombsAndComesOnce) {
  PlayedGame game("super_rainbow");
  FindVisit("super_rainbow").lead(game);
  auto& start = game.Await<UIM3LevelDescription>();
  const char* counter = "pivot/boosters_horizontal_panel/double_rainbow_slot/plate/booster_counter/text_counter";
  EXPECT_EQ(start.Part(counter).As<Label>().text, "2/3");
  game.Press("green_btn");
  ASSERT_TRUE(game.StepUntil([] { return UIM3::active && UI::input_enabled(); }, 30));
  game.Step(3);

  UIM3& board = *UIM3::active;
  ASSERT_TRUE(board.surprise_box_widget->IsVisible());
  const auto allow_boosters = [&](bool allow) {
    for (const M3Cell& cell : board.m3->field->all_cells())
      const_cast<M3ConfLevelCell*>(cell.conf)->protected_from_starting_boosters = !allow;
  };
  M3Chip* const bomb = board.m3->CreateChip(std::uint32_t(M3Chips::bbomb), {3, 1}, 1);
  allow_boosters(false);
  for (int i = 0; i < 6; ++i) board.surprise_box_widget->OnDamageChip(*bomb, M3DamageType::BOMB_DIRECT, 0);
  game.Step(4);
  const auto is_super = [](const M3Cell& cell) {
    return cell.chip && M3Chips(cell.chip->type()) == M3Chips::super_rainbow;
  };
  EXPECT_EQ(std::ranges::count_if(board.m3->field->all_cells(), is_super), 0);
  allow_boosters(true);
  game.PlayToTheEnd(1);
  game.Step(4);
  EXPECT_EQ(std::ranges::count_if(board.m3->field->all_cells(), is_super), 1);
  EXPECT_EQ(board.m3->boosters->super_rainbow->GetAmount(), 0u);
  EXPECT_EQ(board.m3->boosters->super_rainbow->GetTotalAmount(), 12u);
  game.PlayToTheEnd();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_SUPER_RAINBOW_LIFE), 1);
}

TEST(LevelExtras, ALevelWithASuperRainbowCanBeReplayed) {
  GameState state = FindVisit("super_rainbow");
  state.level = 17;
  PlayedGame game(state);
  const auto& conf = G::self->conf->Get<M3ConfAccumulativeBooster>("@m3/boosters/super_rainbow");
  const_cast<M3ConfAccumulativeBooster&>(conf).max_energy = {1, 99};
  state.lead(game);
  game.EnterLevel();
  UIM3& board = *UIM3::active;
  const auto has_come = [&] { return board.m3->boosters->super_rainbow->GetTotalAmount() == 99; };
  while (!has_come() && !game.PlayToTheEnd(1)) game.Step(3);
  ASSERT_TRUE(has_come());
  game.PlayToTheEnd(1);

  M3VexaHooks without_window(ScriptEnvironment::Interpreter(), ObjectRef());
  const auto again =
      M3Creator::CreateM3(board.rand_seed, *board.configs, *board.conf, without_window, {.super_rainbow = conf.id});
  again->field->StartTrackingGoals();
  M3Replay replay(*again, *board.m3_recorder->GetReplayInfo());
  while (replay.Tick()) {
  }
  EXPECT_EQ(replay.GetError(), "");
}

TEST(LevelExtras, TheFirstBombThatFillsTheSurpriseBoxBringsItsLesson) {
  PlayedGame game({.level = 27, .knows_everything = true});
  game.ComeHome();
  Tutorial::debug_skip_all.Set(false);
  for (const auto& lesson : G::self->conf->Get<ConfContextualTutorials>("@tutorial/contextual").m3_tutorials)
    G::self->tutorial->SetTutorialState(lesson.tutorial_id, EnumTutorialState::Complete);
  game.OpenLevel();
  UIM3& board = *UIM3::active;
  ASSERT_TRUE(board.surprise_box_widget->IsVisible());
  ASSERT_TRUE(board.surprise_box_widget->NeedShowTutorial());
  while (!UI::Exists<UITutorialBubble>() && !game.PlayToTheEnd(1)) game.Step(3);
  game.Await<UITutorialBubble>();
  game.Press("tutorial_anim/plate_02");
  game.Step(3);
  EXPECT_FALSE(board.surprise_box_widget->NeedShowTutorial());
  EXPECT_TRUE(board.m3->IsInteractive());
}

// A long way to the next box is told of percent by percent, and not with each bomb.
TEST(LevelExtras, TheSurpriseBoxSaysNothingOfLessThanAPercent) {
  PlayedGame game({.level = 26, .knows_everything = true});
  const_cast<ConfLimit*>(G::self->limits->TryGetConf(EnumLimit::ads_video_surprise_box_progress))->max = 300;
  game.OpenLevel();
  UIM3& board = *UIM3::active;
  M3Chip* const bomb = board.m3->CreateChip(std::uint32_t(M3Chips::bbomb), {3, 1}, 1);
  for (const bool is_percent : {false, true}) {
    board.surprise_box_widget->ConsiderNewChip(*bomb, M3SourceSpawn::from_replace);
    EXPECT_EQ(game.StepUntil([] { return UI::Exists<UIStandaloneFText>(UI::Any); }, 3), is_percent);
  }
  EXPECT_EQ(UI::Find<UIStandaloneFText>(UI::Any)->message, "+1%");
}

TEST(LevelExtras, TheVictoryWithCardsCountsWhatTheLevelFedAndLeadsOn) {
  PlayedGame game("victory_cards");
  FindVisit("victory_cards").lead(game);
  auto& victory = game.Await<UIM3VictorySummaryWithRewards>();
  EXPECT_EQ(victory.Part("counters_conteiner/counter_anchor_01/counter_anim/text_counter").As<Label>().text, "1");
  EXPECT_FALSE(victory.Part("counters_conteiner/counter_anchor_02")->IsActiveSelf());
  EXPECT_EQ(victory.Part("card_layout/card_bakery_marathon_anchor/card_anim/card03/bottom_text").As<Label>().text,
            "Новый рекорд");
  game.Press("card03");
  game.Await<UIM3LevelDescription>();
  EXPECT_EQ(game.level(), 13);
}

TEST(LevelExtras, TheVictoryDoesNotGoByItselfWhileThePlayerIsInTheBank) {
  PlayedGame game({.level = 12, .knows_everything = true});
  game.OpenLevel();
  game.WinOnBoard();
  UI::Find<UIM3VictorySummaryBase>()->AutoCloseEnable();
  game.Press("coins_counter/plate/plus");
  game.Await<UIBank>();
  game.Step(UIM3VictorySummaryBase::SHOW_TIME);
  EXPECT_TRUE(UI::Find<UIM3VictorySummaryBase>()) << game.OpenWindows();
  game.PressBack();
  EXPECT_TRUE(game.WaitFor("UIIdleHud")) << game.OpenWindows();
}

template <int number>
SceneObject* NumberedIcon(const UIM3FailedBubble::Stakes&, SceneObject& spot) {
  constexpr const char* NAMES[] = {"streak", "failed_bubble_bug", "daily_quest_target_158564410", "medal"};
  return &UIM3FailedBubble::CreateBubble(spot, "kit/picture", NAMES[number]);
}

SceneObject* NoIcon(const UIM3FailedBubble::Stakes&, SceneObject&) {
  throw Error("The event has no icon");
}

std::vector<std::string> IconsIn(Place bubble) {
  std::vector<std::string> names;
  for (const char* place : {"bubble/reward/icon_01/icon_spot", "bubble/reward/icon_02/icon_spot"})
    if (const Place spot = bubble.Find(place))
      for (int i = 0; i < spot->ChildCount(); ++i)
        if (spot->Child(i).IsActive()) names.push_back(spot->Child(i).Name());
  return names;
}

TEST(LevelExtras, WarnTwiceOfWhatIsAtStakeBeginningFurtherOnWithEachAttempt) {
  using Kind = UIM3FailedBubbleItemType;
  const UIM3FailedBubble::IconRow rows[] = {{"live events", Kind::GvntResources, nullptr, NoIcon},
                                            {"win streaks", Kind::WinStreak, nullptr, NumberedIcon<0>},
                                            {"tournaments", Kind::TmntBugz, nullptr, NumberedIcon<1>},
                                            {"daily quests", Kind::DailyQuestTarget, nullptr, NumberedIcon<2>},
                                            {"tournaments", Kind::TmntIndividual, nullptr, NumberedIcon<3>}};
  const std::pair<std::uint32_t, std::vector<std::string>> cases[] = {
      {0, {"streak", "failed_bubble_bug"}},
      {8, {"failed_bubble_bug", "streak"}},  // the rocket, next in the list, looks too much like the bug
      {4, {"daily_quest_target_158564410", "streak"}}};
  PlayedGame game({.level = 12, .knows_everything = true});
  game.ExpectError("The event has no icon");
  game.OpenLevel();
  const auto& conf = G::self->conf->Get<ConfUIM3FailedBubble>("@ui_m3_failed_bubble");
  const Place root = UIM3::active->Part("pivot");
  for (const auto& [attempt, icons] : cases) {
    MainLevels().SetCurrentLevelAttempt(attempt);
    UIM3NewFailedBubble bubble(root, {{}, *game.mode().current_game, nullptr, &conf}, rows);
    EXPECT_TRUE(bubble.ShowIfNecessary());
    EXPECT_EQ(IconsIn(root["first_bubble"]), icons) << attempt;
    EXPECT_TRUE(bubble.ShowIfNecessary());
    EXPECT_THAT(IconsIn(root["second_bubble"]), testing::ElementsAre("medal"));
    EXPECT_FALSE(bubble.ShowIfNecessary());
    EXPECT_EQ(bubble.GetId(), 2u);
  }
}

TEST(LevelExtras, LetThePlayerLeaveWhenTheWarningCantBeShown) {
  PlayedGame game({.level = 12, .knows_everything = true});
  game.ExpectError("Left out: the warning before a loss");
  G::self->conf->Get<ConfUIM3FailedBubble>("@ui_m3_failed_bubble").first_bubble.prefab = "kit/heading";
  game.OpenLevel();
  ASSERT_TRUE(UIM3FailedBubble::IsNewBubble());
  game.MakeMove();
  game.Step(3);
  game.PressBack();
  game.Await<UIM3Quit>();
  game.Press("plate/btn2");
  EXPECT_TRUE(game.StepUntil([] { return !UI::Exists<UIM3Quit>(); }, 3));
}

}  // namespace
}  // namespace game
