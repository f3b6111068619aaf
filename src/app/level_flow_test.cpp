// The way through levels as a player goes it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/played_game.h"
#include "engine/camera.h"
#include "engine/label.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "progression/stock_regenerators.h"
#include "records/save/state.h"
#include "world/game_mode_idle.h"

namespace game {
namespace {

using testing::ElementsAre;
using Event = GameModeM3::Event;

TEST(LevelFlow, LeadsFromThePlayButtonToTheRewardAndOn) {
  PlayedGame game;
  const std::int64_t coins = game.Has(EnumStock::MONEY), lives = game.Has(EnumStock::M3_LIFE);
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  game.Tap("play_btn");
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
  game.Tap("green_btn");
  ASSERT_TRUE(game.StepUntil([] { return UIM3::active && UI::input_enabled(); }, 30));
  game.Step(1);
  game.Step(2);
  ASSERT_TRUE(game.PlayToTheEnd());
  ASSERT_TRUE(game.WaitFor("UIM3SimpleVictorySummary"));
  const std::int64_t reward = game.mode().last_game->displayed_money_reward;
  EXPECT_GT(reward, 0);
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + reward);
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), 1);
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives);

  game.Tap("continue_btn");
  game.Step(0.8f);
  EXPECT_TRUE(game.IsShown("coin_fly_vfx(Clone)"));
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  EXPECT_EQ(G::self->m3_levels->GetCurrentLevelNumber(), 2u);
  EXPECT_THAT(game.steps, ElementsAre(Event::IntroShown, Event::IntroConfirmed, Event::LoadingStarted, Event::LoadingComplete,
                                      Event::SessionStart, Event::SessionEnd, Event::OutroFieldDestroyed,
                                      Event::OutroLoadingComplete, Event::OutroDone));
  EXPECT_TRUE(UI::input_enabled());
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(LevelFlow, WritesItsEvents) {
  const GameModeM3::EventData ended{Event::SessionEnd, GameModeM3::ARG_SESSION_WON};
  EXPECT_EQ(ended.ToString(), "GameModeM3+Event.SessionEnd, arg: 1, sender id: 0");
}

TEST(LevelFlow, GoesStraightToTheNextLevel) {
  PlayedGame game;
  G::self->m3_levels->FindMainSequence()->SetLevel(1);  // the first may not be left that way yet
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  for (M3Goals* goals : UIM3::active->m3->goals.observed)
    for (M3Goals::Goal& goal : goals->goals) goal.force_complete = true;
  ASSERT_TRUE(game.WaitFor("UIM3SimpleVictorySummary"));
  game.Tap("play_btn");
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
  EXPECT_EQ(UI::Find<UIM3LevelDescription>()->GetChild<Label>("pivot/title/text").text, "Уровень 3");
  game.steps.clear();
  game.Tap("green_btn");
  ASSERT_TRUE(game.StepUntil([&] { return UIM3::active && UIM3::active->m3_session == game.mode().current_game; }, 30));
  game.Step(4);
  UIM3::active->UserGiveUp();
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  EXPECT_THAT(game.steps, ElementsAre(Event::IntroConfirmed, Event::OutroFieldDestroyed, Event::OutroLoadingComplete,
                                      Event::OutroDone));
  EXPECT_TRUE(UI::input_enabled());
}

// Every move that is left pays, also when the player doesn't wait for the bombs.
TEST(LevelFlow, SkipsTheCelebrationWithATap) {
  PlayedGame game;
  game.OpenLevel();
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  for (M3Goals* goals : UIM3::active->m3->goals.observed)
    for (M3Goals::Goal& goal : goals->goals) goal.force_complete = true;
  ASSERT_TRUE(game.StepUntil([] { return UIM3::active->can_skip_anim_victory; }, 10));
  game.Step(0.5f);
  game.Tap("goals_list");
  ASSERT_TRUE(game.WaitFor("UIM3SimpleVictorySummary", 3));
  const std::int64_t reward = game.mode().last_game->displayed_money_reward;
  EXPECT_GT(reward, 12);
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + reward);
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(LevelFlow, BeginsOnTheFirstOfSeveralBoards) {
  PlayedGame game;
  G::self->m3_levels->FindMainSequence()->SetLevel(11);
  game.OpenLevel();
  game.Step(4);
  const UIM3& board = *UIM3::active;
  ASSERT_EQ(board.fields.size(), 2u);
  const Vec3 eye = UI::camera->Placement().Position();
  EXPECT_EQ(eye, board.fields.front()->GetCameraPosition(*board.m3->field->zone, eye.z));
}

TEST(LevelFlow, TakesALifeOnlyForALevelThatWasBegun) {
  PlayedGame game;
  const std::int64_t lives = game.Has(EnumStock::M3_LIFE);
  game.OpenLevel();
  UIM3::active->UserGiveUp();
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives);

  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  UIM3::active->UserGiveUp();
  ASSERT_TRUE(game.WaitFor("UIM3Quit"));
  game.Tap("btn1");
  game.Step(1);
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives);
  UIM3::active->UserGiveUp();
  ASSERT_TRUE(game.WaitFor("UIM3Quit"));
  game.Tap("btn2");
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives - 1);
  EXPECT_EQ(G::self->m3_levels->FindMainSequence()->GetCurrentLevelAttempt(), 1u);
  UI::Find<UIM3LevelDescription>()->Close();
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
}

TEST(LevelFlow, CountsALevelAsLostThatTheGameWasClosedIn) {
  DataGame state;
  {
    PlayedGame game;
    game.OpenLevel();
    game.MakeMove();
    game.Step(3);
    G::self->player_inventory->Save(state);
    G::self->player_lives->Save(state);
    G::self->idle_mode->Save(state);
  }
  PlayedGame game;
  const std::int64_t lives = game.Has(EnumStock::M3_LIFE);
  G::self->player_inventory->Load(state);
  G::self->player_lives->Load(state);
  G::self->idle_mode->Load(state);
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives - 1);
  EXPECT_EQ(G::self->m3_levels->FindMainSequence()->GetCurrentLevelAttempt(), 1u);
  EXPECT_EQ(game.mode().current_game, nullptr);
  state.m3_session.clear();
  G::self->idle_mode->Save(state);
  EXPECT_TRUE(state.m3_session.empty());
}

TEST(LevelFlow, SellsMovesAtARisingPrice) {
  PlayedGame game;
  game.inventory().SetTotalAmount(EnumStock::MONEY, 1000);
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  const std::int32_t turns = UIM3::active->m3->turns_left();
  UIM3::active->EndGame(false, true);
  ASSERT_TRUE(game.WaitFor("UIM3LossBuyMoves"));
  game.Tap("btn_container/btn/image");
  game.Step(4);
  EXPECT_EQ(game.Has(EnumStock::MONEY), 100);
  EXPECT_GT(UIM3::active->m3->turns_left(), turns);
  EXPECT_EQ(game.mode().current_game->GetCurrentContinueOffer().cost.amount, 1900);

  UIM3::active->EndGame(false, true);
  ASSERT_TRUE(game.WaitFor("UIM3LossBuyMoves"));
  game.Tap("btn_container/btn/image");  // too dear: the offer comes again
  game.Step(1);
  ASSERT_TRUE(game.WaitFor("UIM3LossBuyMoves"));
  EXPECT_EQ(game.Has(EnumStock::MONEY), 100);
  UI::HandleAndroidBackButton();
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
  game.Tap("green_btn");
  ASSERT_TRUE(game.StepUntil([&] { return UIM3::active && game.mode().current_game->phase == M3GameSession::Phase::Idle; }, 30));
  EXPECT_EQ(game.mode().current_game->continues, 0);
}

TEST(LevelFlow, NeedsALife) {
  PlayedGame game;
  game.inventory().SetTotalAmount(EnumStock::M3_LIFE, 0);
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  game.Tap("play_btn");
  game.Step(1);
  EXPECT_THAT(game.steps, ElementsAre(Event::NotEnoughLives));
  EXPECT_EQ(game.mode().current_game, nullptr);
}

}  // namespace
}  // namespace game
