// These plays go through levels the way a player does.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "analytics/remote_switch.h"
#include "competitions/tournaments/tmnt_champs.h"
#include "engine/canvas/label.h"
#include "engine/device/program.h"
#include "engine/drawing/camera.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/result/ui_m3_banners.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/result/ui_m3_victory.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/match_hinter.h"
#include "match3/sim/rules/tutorial.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"
#include "progression/inventory/limits.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/match3/rules.h"
#include "records/match3/sequences.h"
#include "records/progression/tutorials.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "script/modules/symbols.h"
#include "script/nodes/flow_nodes.h"
#include "shop/bank/ui_bank.h"
#include "shop/results/billing_result_base.h"
#include "testing/game/played_game.h"
#include "testing/game/played_tmnt.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/windows/ui_background_tint.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::Pair;
using testing::UnorderedElementsAreArray;
using LevelEvent = GameModeM3::Event;

// Walks the cells of the board in play and returns the place of the first chip of this kind, or
// M3Pos::None when there is none. The open board is used without a check, so call this only after
// OpenLevel().
M3Pos Shown(M3Chips kind) {
  for (const M3Cell& cell : UIM3::active->m3->field->all_cells())
    if (cell.chip && cell.chip->type() == KindOf(kind)) return cell.pos;
  return M3Pos::None;
}

TEST(LevelFlow, LeadsFromThePlayButtonToTheRewardAndOn) {
  PlayedGame game;
  // Both amounts are read before anything is tapped, as the checks below are relative to them: the
  // money must grow by the reward that was displayed, and the life count must be what it was.
  const std::int64_t coins = game.Has(EnumStock::MONEY), lives = game.Has(EnumStock::M3_LIFE);
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  game.Tap("play_btn");
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
  game.Tap("green_btn");
  // The board can be active while input is still switched off, so the wait asks for both before
  // the play goes on.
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
  // Level numbers count from one, while SetLevel() takes an index from zero. The first win
  // therefore leads to number 2, which is index 1.
  EXPECT_EQ(G::self->m3_levels->GetCurrentLevelNumber(), 2u);
  // ElementsAre wants exactly these events in this order, so an event that is missing, doubled or
  // early fails the test. SessionStart and SessionEnd are here because moves were made; a level
  // that is left untouched has neither, as later tests show.
  EXPECT_THAT(game.steps,
              ElementsAre(LevelEvent::IntroShown, LevelEvent::IntroConfirmed, LevelEvent::LoadingStarted,
                          LevelEvent::LoadingComplete, LevelEvent::SessionStart, LevelEvent::SessionEnd,
                          LevelEvent::OutroFieldDestroyed, LevelEvent::OutroLoadingComplete, LevelEvent::OutroDone));
  EXPECT_TRUE(UI::input_enabled());
  // The text after << is evaluated only when the check fails, so front() is not called on an empty
  // log.
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

// EveryLevel plays all levels in four quarters, which run side by side.
class EveryLevel : public testing::TestWithParam<std::int32_t> {};
// Range() leaves its end out, so the parameter is 0, 1, 2 or 3. The number of quarters must equal
// the stride of the loop in the test, or levels would be left out or played twice.
INSTANTIATE_TEST_SUITE_P(, EveryLevel, testing::Range(0, 4));

// One game serves a whole quarter, so each round has to find its way back to the house, after a
// win as well as after a loss, before the next level can be opened. Losing is allowed; what may
// not happen is that a level gets stuck or writes to the log.
TEST_P(EveryLevel, IsPlayedInItsWindow) {
  PlayedGame game;
  game.SkipBonusLevels();
  LevelSequence& levels = *G::self->m3_levels->FindMainSequence();
  int won = 0;
  // With parameter 2 this plays the indexes 2, 6, 10 and so on, which are the levels 3, 7 and 11
  // in the trace.
  for (std::int32_t i = GetParam(); i < game.LevelsCount(); i += 4) {
    SCOPED_TRACE("level " + std::to_string(i + 1));
    // A win moves the sequence on by itself and a loss does not, so the level is set anew in each
    // round instead of relying on how the last one ended.
    levels.SetLevel(i);
    // Lost rounds cost lives. Filling them up each time keeps a row of losses from stopping the
    // loop at a level that can't be opened.
    game.inventory().SetTotalAmount(EnumStock::M3_LIFE, 5);
    game.OpenLevel();
    ASSERT_TRUE(UIM3::active);
    ASSERT_TRUE(game.PlayToTheEnd());
    // A level that has been played out ends in one of two windows, the summary of a win or the
    // offer to buy moves. Waiting for either lets the branch below choose the way home.
    ASSERT_TRUE(
        game.StepUntil([] { return UI::Find<UIM3SimpleVictorySummary>() || UI::Find<UIM3LossBuyMoves>(); }, 60));
    game.Step(1.5f);
    if (UI::Find<UIM3SimpleVictorySummary>()) {
      ++won;
      game.Tap("continue_btn");
    } else {
      // Going back declines the offer. That leads to the level's description, offered for another
      // try, and closing it leads to the house.
      UI::HandleAndroidBackButton();
      ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
      UI::Find<UIM3LevelDescription>()->Close();
    }
    ASSERT_TRUE(game.WaitFor("UIIdleHud"));
    ASSERT_TRUE(game.log.empty()) << game.log.front().text;
  }
  // A quarter holds about a fourth of the levels, so an eighth of them all is about half of a
  // quarter. With 80 levels each quarter plays 20 and has to win more than 10.
  EXPECT_GT(won, game.LevelsCount() / 8);
}

TEST(LevelFlow, WritesItsEvents) {
  // Only the event and its argument are given, so the text also shows what the sender id is when
  // nobody sets it, namely 0.
  const GameModeM3::EventData ended{LevelEvent::SessionEnd, GameModeM3::ARG_SESSION_WON};
  EXPECT_EQ(ended.ToString(), "GameModeM3+Event.SessionEnd, arg: 1, sender id: 0");
}

TEST(LevelFlow, GoesStraightToTheNextLevel) {
  PlayedGame game;
  G::self->m3_levels->FindMainSequence()->SetLevel(1);  // the first may not be left that way yet
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  // Every goal of every observed list is marked as reached, so the win doesn't depend on how well
  // the level is played. The board notices it by itself, and the test only has to wait for the
  // summary.
  for (M3Goals* goals : UIM3::active->m3->goals.observed)
    for (M3Goals::Goal& goal : goals->goals) goal.force_complete = true;
  ASSERT_TRUE(game.WaitFor("UIM3SimpleVictorySummary"));
  game.Tap("play_btn");
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
  // Index 1 is the second level, and it has just been won, so the window must already speak of the
  // third.
  EXPECT_EQ(UI::Find<UIM3LevelDescription>()->Part("pivot/title/text").As<Label>().text, "Уровень 3");
  game.steps.clear();
  game.Tap("green_btn");
  // An active board alone doesn't tell which level it belongs to. Comparing its session with the
  // mode's current game makes sure that this is the new board and not the one that was just won.
  ASSERT_TRUE(game.StepUntil([&] { return UIM3::active && UIM3::active->m3_session == game.mode().current_game; }, 30));
  game.Step(4);
  UIM3::active->UserGiveUp();
  // The second call must change nothing. The exact list of events below would show an outro that
  // ran twice.
  UIM3::active->UserGiveUp();  // in the same frame
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  // No loading events stand between the confirmation and the outro, as the next level was entered
  // straight from the last one. No session events appear either, since the player left without a
  // move.
  EXPECT_THAT(game.steps, ElementsAre(LevelEvent::IntroConfirmed, LevelEvent::OutroFieldDestroyed,
                                      LevelEvent::OutroLoadingComplete, LevelEvent::OutroDone));
  EXPECT_TRUE(UI::input_enabled());
}

// A test of sequences may end while a level is played, and another begin while the house shows the way to the next one.
TEST(LevelFlow, TakesAWinAlongToAnotherSequence) {
  PlayedGame game;
  game.OpenLevel();
  // The spec in the configs is changed in place, so that whoever asks for the main sequence from
  // now on gets the other one, although the open level was begun in the old one.
  auto& spec = const_cast<ProtoM3LevelsSpec&>(G::self->conf->Get<ProtoM3LevelsSpec>("@m3/sequences/house"));
  spec.main_sequence = Configs::ID("@m3/sequences/tests");
  game.WinOpenLevel();
  // The level was opened in one sequence and won when another had become the main one. The win
  // still has to count there, so the number goes from 1 to 2.
  EXPECT_EQ(G::self->m3_levels->GetCurrentLevelNumber(), 2u);
  EXPECT_EQ(G::self->m3_levels->FindMainSequence()->id, spec.main_sequence);
  game.ComeHome();
  spec.main_sequence = Configs::ID("@m3/sequences/main");
  game.WinLevel();
  // Back in the first sequence, the progress must have come along as well: number 2 was reached in
  // the other one, and this win makes it 3. Without that the count would fall behind.
  EXPECT_EQ(G::self->m3_levels->GetCurrentLevelNumber(), 3u);
}

// Every move that is left pays, also when the player doesn't wait for the bombs.
TEST(LevelFlow, SkipsTheCelebrationWithATap) {
  PlayedGame game;
  game.OpenLevel();
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  for (M3Goals* goals : UIM3::active->m3->goals.observed)
    for (M3Goals::Goal& goal : goals->goals) goal.force_complete = true;
  // The tap is held back until the board says that the celebration can be skipped, since the test
  // is about cutting it short and not about a tap that comes too early.
  ASSERT_TRUE(game.StepUntil([] { return UIM3::active->can_skip_anim_victory; }, 10));
  game.Step(0.5f);
  game.Tap("goals_list");
  ASSERT_TRUE(game.WaitFor("UIM3SimpleVictorySummary", 3));
  const std::int64_t reward = game.mode().last_game->displayed_money_reward;
  EXPECT_GT(reward, 12);
  // What the summary displays and what was paid must agree even though the celebration was cut off
  // before its end.
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + reward);
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(LevelFlow, TeachesEachThingOnce) {
  PlayedGame game;
  game.OpenLevel();
  const auto* bubble = UI::Find<UITutorialBubble>();
  ASSERT_TRUE(bubble && bubble->text.starts_with("Поменяйте местами соседние фишки"));
  // Leaving without a move doesn't finish the lesson, so the second visit has to show the bubble
  // again. Only the move that it asks for puts it away.
  UIM3::active->UserGiveUp();
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  game.OpenLevel();
  ASSERT_TRUE(UI::Find<UITutorialBubble>()) << "who left is told again";
  UIM3::active->m3_recorder->TrySwap({3, 4}, {3, 3});  // the move that it shows; the best one depends on the seed
  game.Step(1);
  EXPECT_FALSE(UI::Find<UITutorialBubble>(UI::Any));
}

// A player whose lesson is cut off goes on with the boosters that waited for it.
TEST(LevelFlow, GoesOnWhenALessonIsCutOff) {
  PlayedGame game;
  game.OpenLevel();
  ASSERT_TRUE(UI::Find<UITutorialBubble>());
  int begun = 0;
  // Counts how often the board's own lesson reports that it is done. Starting another lesson by
  // force cuts it off, and the handler must run exactly once, within RunTutorial() itself, as no
  // step lies between the call and the check.
  UIM3::active->m3->tutorial->DeclareCompleteHandler([&] { ++begun; });
  G::self->tutorial->RunTutorial(G::self->conf->Get<ProtoTutorial>("@tutorials/box"), {.force_run = true});
  EXPECT_EQ(begun, 1);
  game.Step(2);
  ASSERT_TRUE(UI::Find<UITutorialBubble>());
  EXPECT_TRUE(UI::Find<UITutorialBubble>()->text.starts_with("Коробки"));

  // The bubble goes away without an answer from the player. The lesson that waited for one must
  // then end by itself and leave both the windows and the board open to input.
  UI::Close<UITutorialBubble>({.immediately = true});
  game.Step(1);
  EXPECT_FALSE(G::self->tutorial->IsBusy());
  EXPECT_TRUE(UI::input_enabled() && UIM3::active->m3->IsInteractive());
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

TEST(LevelFlow, GivesInputBackWhenTheLessonThatBlockedItIsCutOff) {
  PlayedGame game;
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  Tutorial& tutorial = *G::self->tutorial;
  // The lesson is started first so that there is one running when input is blocked. Clearing it is
  // later what has to lift the block.
  tutorial.RunTutorial(G::self->conf->Get<ProtoTutorial>("@tutorials/box"), {.force_run = true});
  // The cast is to a reference, so a symbol of another kind throws std::bad_cast here instead of
  // giving a null pointer that is used further down.
  const auto& block = dynamic_cast<FuncBindSymbol&>(*Interpreter::instance().Symbols().resolve("TutorialBlockInput"));
  ScriptTaskManager tasks;
  // The order within the sequence matters: the first node pushes true onto the interpreter's
  // stack, and the node that blocks input finds its argument there.
  tasks.Add(
      Script::Seq(MakeNode<SysScript::DelegateExec>([] { Interpreter::instance().PushValue(DynVal::NewBool(true)); }),
                  block.func_creator()));
  tasks.Tick();
  EXPECT_FALSE(UI::input_enabled());
  // No script gives input back in this test. Clearing the tutorial is the only thing between the
  // two checks, so it has to undo the block.
  tutorial.Clear();
  EXPECT_TRUE(UI::input_enabled());
}

TEST(LevelFlow, ExplainsTheFirstBomb) {
  PlayedGame game;
  G::self->m3_levels->FindMainSequence()->SetLevel(1);
  game.OpenLevel();
  UIM3::active->m3_recorder->TrySwap({3, 3}, {3, 2});  // makes a bomb
  game.Step(1);
  ASSERT_TRUE(game.WaitFor("UITutorialBubble"));
  const auto* bubble = UI::Find<UITutorialBubble>();
  EXPECT_NE(bubble->text.find("Коснитесь ее дважды"), std::string::npos) << bubble->text;
  // The bomb is looked up by its kind instead of at a fixed place, and only once the bubble is
  // there, when the swap has had time to make it.
  const M3Pos bomb = Shown(M3Chips::vbomb);
  EXPECT_TRUE(UIM3::active->m3_recorder->TryActivateAt(bomb));
  game.Step(4);
  EXPECT_FALSE(UI::Find<UITutorialBubble>(UI::Any));
  EXPECT_TRUE(game.log.empty()) << game.log.front().text;
}

// The move that ends a level's own lesson may still be going on.
TEST(LevelFlow, ExplainsWhatElseIsNewOnceTheBoardRests) {
  PlayedGame game;
  G::self->m3_levels->FindMainSequence()->SetLevel(4);
  game.OpenLevel();
  // The text is copied, not pointed to, because the bubble that holds it may be gone by the time
  // the next one is compared with it.
  const std::string own = UI::Find<UITutorialBubble>()->text;
  UIM3::active->m3_recorder->TrySwap({4, 3}, {3, 3});
  ASSERT_TRUE(game.StepUntil([&own] {
    const auto* bubble = UI::Find<UITutorialBubble>();
    return bubble && bubble->text != own;
  }));
  // No step lies between the new bubble and this check, so it tells the state of the board at the
  // moment when the second lesson appears.
  EXPECT_TRUE(UIM3::active->m3->IsIdle({}));
}

TEST(LevelFlow, ShowsAFreeBoosterAfterTheLesson) {
  PlayedGame game;
  G::self->m3_levels->FindMainSequence()->SetLevel(16);
  game.OpenLevel();
  const auto is_shown = [&game] { return game.IsShown("burning_booster_present_vfx(Clone)"); };
  game.Step(2);
  ASSERT_TRUE(UI::Find<UITutorialBubble>());
  // The booster has to wait while the lesson is on the screen. It may only be shown after the
  // press below has answered the bubble.
  EXPECT_FALSE(is_shown());
  game.Press("tutorial_anim/plate_02");
  EXPECT_TRUE(game.StepUntil(is_shown, 1));
}

TEST(LevelFlow, BeginsOnTheFirstOfSeveralBoards) {
  PlayedGame game;
  G::self->m3_levels->FindMainSequence()->SetLevel(11);
  game.OpenLevel();
  game.Step(4);
  const UIM3& board = *UIM3::active;
  // Without a second board the camera could hardly stand in the wrong place, so the test makes
  // sure that the level has two.
  ASSERT_EQ(board.fields.size(), 2u);
  const Vec3 eye = UI::camera->Placement().Position();
  // The camera's own z is handed in, so the expected position is worked out for the distance at
  // which the camera really stands.
  EXPECT_EQ(eye, board.fields.front()->GetCameraPosition(*board.m3->field->zone, eye.z));
}

TEST(LevelFlow, OpensWithAMouseThatIsFrozenIn) {
  PlayedGame game({.level = 12, .knows_everything = true});
  // The level's config is changed before OpenLevel(), as the board is built from it. The same
  // holds for the gravity in the next test.
  auto& level = const_cast<M3ConfLevel&>(*G::self->m3_levels->FindMainSequence()->GetCurrentLevel());
  M3ConfLevelCell& cell = level.fields[0].cells[0];
  cell.chip = M3Chips::mouse;
  cell.chip_layer0 = M3ChipsLayered::ice;
  cell.chip_layer0_health = 1;
  game.OpenLevel();
  // The mouse and the ice around it share one cell, so the chip that is found there must hold
  // another one as its child.
  EXPECT_TRUE(UIM3::active->FindChip(M3Pos(cell.pos))->child);
}

TEST(LevelFlow, ShowsWhereChipsFallAlsoOnTheNextBoard) {
  PlayedGame game({.level = 12, .knows_everything = true});
  auto& level = const_cast<M3ConfLevel&>(*G::self->m3_levels->FindMainSequence()->GetCurrentLevel());
  // Only row 3 of the second board, which has index 1, is turned to the right. The effect is then
  // looked for after the first board is done.
  for (M3ConfLevelCell& cell : level.fields[1].cells)
    if (cell.pos.y == 3) cell.gravity = M3Dir::RIGHT;
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  // Only the goals of the board in play are met, not those of the whole level, so the game goes on
  // to the next board instead of ending with a win.
  for (M3Goals::Goal& goal : UIM3::active->m3->field->goals.goals) goal.force_complete = true;
  EXPECT_TRUE(game.StepUntil([&] { return game.IsShown("gravity_vfx(Clone)"); }, 15));
}

TEST(LevelFlow, TakesALifeOnlyForALevelThatWasBegun) {
  PlayedGame game;
  const std::int64_t lives = game.Has(EnumStock::M3_LIFE);
  game.OpenLevel();
  UIM3::active->UserGiveUp();
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  // Nothing was moved yet, so giving up leads home without a question and costs nothing.
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives);

  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  UIM3::active->UserGiveUp();
  ASSERT_TRUE(game.WaitFor("UIM3Quit"));
  // The first button means playing on, the second leaving. A player with 5 lives still has 5 after
  // the question and after playing on, and 4 only after leaving. That one loss is also counted as
  // one attempt.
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

TEST(LevelFlow, ASwipeOverTheGoalsEndsThemAndCounts) {
  PlayedGame game({.level = 13, .knows_everything = true});
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  game.Press("green_btn");
  ASSERT_TRUE(game.StepUntil([] { return UI::Exists<UIM3Start>(UI::Open); }, 30));
  game.Step(0.7f);
  M3Sim& m3 = *UIM3::active->m3;
  M3Hint move;
  M3MatchHinter hinter;
  // Once a valid move has been found the remaining cells are passed over, so the swipe follows the
  // first match in the order of the cells.
  for (const M3Cell& cell : m3.field->all_cells())
    if (!move.IsValid()) hinter.MatchHint(m3, cell.pos, move);
  game.Drag(game.CellPoint(move.start_pos.x, move.start_pos.y), game.CellPoint(move.dest_pos().x, move.dest_pos().y));
  // There is a single drag in this test. It must both put the goals away and be taken as the first
  // turn, so the count has to reach 1 without a second one.
  EXPECT_TRUE(game.StepUntil([&] { return m3.turns_num() == 1; }, 1));
}

TEST(LevelFlow, TheWindowsCrossAsksOnceBeforeALevelIsLost) {
  // The lambdas capture nothing and so fit into plain function pointers. The last field says
  // whether the game has to quit after that answer.
  const struct {
    const char* answer;
    void (*give)(PlayedGame&);
    bool leaves;
  } answers[] = {{"to play on", [](PlayedGame& game) { game.Press("btn1"); }, false},
                 {"to leave", [](PlayedGame& game) { game.Press("btn2"); }, true},
                 {"the cross again", [](PlayedGame&) { CloseWindow(); }, true}};
  for (const auto& [answer, give, leaves] : answers) {
    SCOPED_TRACE(answer);
    // Each answer gets a game of its own, since two of the three end the one they are given in.
    PlayedGame game;
    game.OpenLevel();
    game.MakeMove();
    game.Step(3);
    CloseWindow();
    EXPECT_FALSE(game.scenes.HasQuit());
    ASSERT_TRUE(game.WaitFor("UIM3Quit"));
    give(game);
    // StepUntil() tells whether the quit came within the limit. For the answer that plays on, it
    // waits the whole time and must come back with false.
    EXPECT_EQ(game.StepUntil([&] { return game.scenes.HasQuit(); }, 3), leaves);
  }
}

// The board hears of a swap when the chips have changed places.
TEST(LevelFlow, ForgetsAFirstMoveThatThePlayerLeavesInTheMiddleOf) {
  PlayedGame game;
  game.OpenLevel();
  UIM3& board = *UIM3::active;
  const M3Pos from{3, 4}, to{3, 3};
  const auto chip_at = [&](M3Pos pos) { return board.m3->field->cells.At(pos)->chip; };
  // The swap is handed to the board directly and the player leaves before a single step is made,
  // so the chips are still on their way. The move doesn't count yet: no question is asked, and no
  // session event appears in the list below.
  board.ProcessSwap(M3Action::NewSwapReg2Reg(chip_at(from), chip_at(to), from, to));
  game.steps.clear();
  board.UserGiveUp();
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  EXPECT_THAT(game.steps,
              ElementsAre(LevelEvent::OutroFieldDestroyed, LevelEvent::OutroLoadingComplete, LevelEvent::OutroDone));
}

TEST(LevelFlow, TakesALifeForAnotherTryOnceLivesAreCountedAgain) {
  PlayedGame game({.knows_everything = true});
  StockRegenerator& lives = *G::self->player_lives;
  lives.AddUnlimitedSeconds(10000);
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  game.mode().M3LevelGiveUp();
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
  // The new try was set up while lives were endless, so it costs none at first.
  EXPECT_EQ(game.mode().current_game->lives_cost.amount, 0);
  // The endless time ends while the description is open. The cost must be settled when the level
  // is really started, which is why it has changed from 0 to 1 by the time the board is idle.
  lives.unlimited_until_stamp = 0;
  game.Tap("green_btn");
  ASSERT_TRUE(game.StepUntil([&] { return game.mode().current_game->phase == M3GameSession::Phase::Idle; }, 30));
  EXPECT_EQ(game.mode().current_game->lives_cost.amount, 1);
}

TEST(LevelFlow, ThreatensNoLivesThatHaveBecomeEndless) {
  PlayedGame game({.level = 12, .knows_everything = true});
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  // This is the other way round from the test above: the level was begun with lives that count,
  // and they become endless in the middle of it. Neither the question nor the description may then
  // speak of a life that is lost.
  G::self->player_lives->AddUnlimitedSeconds(3600);
  game.PressBack();
  game.Await<UIM3Quit>();
  EXPECT_FALSE(game.IsShown("plate/txt"));
  game.Press("plate/btn2");
  game.Await<UIM3LevelDescription>();
  EXPECT_FALSE(game.IsShown("cloud_bubble_anchor"));
}

TEST(LevelFlow, ALostBoardStaysDimUntilTheWayHomeHidesIt) {
  PlayedGame game({.level = 12, .knows_everything = true});
  game.OpenLevel();
  game.MakeMove();
  game.Step(2);
  // As no moves can be bought, the loss leads straight to the description without the offer in
  // between.
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = false});
  game.Await<UIM3LevelDescription>();
  game.Step(1);
  game.PressBack();
  // The tint is checked before each step, beginning with the frame of the press itself, so a
  // single frame among the 40 in which it is brighter than about 0.9 is enough to fail.
  for (int frame = 0; frame < 40; ++frame, game.Step())
    ASSERT_NEAR(UI::background_tint->image->color.a, 0.9f, 0.01f) << "frame " << frame;
}

TEST(LevelFlow, CountsALevelAsLostThatTheGameWasClosedIn) {
  PlayedGame game;
  const std::int64_t lives = game.Has(EnumStock::M3_LIFE);
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  // The level is neither given up nor finished. The loss is only counted when the game comes up
  // again, and it must cost one life and one attempt just as leaving would.
  game.Restart();
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), lives - 1);
  EXPECT_EQ(G::self->m3_levels->FindMainSequence()->GetCurrentLevelAttempt(), 1u);
  EXPECT_EQ(game.mode().current_game, nullptr);
  // The session must be gone not only from memory but also from what is saved next, or it would be
  // found once more at another start.
  DataGame state;
  G::self->idle_mode->Save(state);
  EXPECT_TRUE(state.m3_session.empty());
}

TEST(LevelFlow, CountsALostChampionsLevelInTheOrderThatItWasPlayedIn) {
  // The tournament is announced before the game starts, as the hub has to find it while the game
  // comes up. The wait below allows for the time that this takes.
  PlayedGame game({.level = 40, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& started) {
                     PlayedTmnt::Announce(started, EnumTmntType::Champs);
                   }});
  const auto find = [] { return G::self->tmnt_hub->FindAvailable<TmntChamps>(); };
  ASSERT_TRUE(game.StepUntil([&] { return find() != nullptr; }, 20));
  PlayedTmnt::Count(*find(), 0, 0);
  game.ComeHome();
  // The sequence is looked up at each use and not kept as a reference, since it is asked for again
  // after the restart.
  const auto champions = []() -> LevelSequence& {
    return G::self->m3_levels->GetSequenceById(Configs::ID("@m3/sequences/champions"));
  };
  champions().SetLevelsIterator(
      std::make_unique<TmntChampsLevelsIterator>(-7, G::self->conf->Get<ConfTmnt>("@tmnt").champs));
  champions().SetLevel(5);
  // Which level stands at index 5 depends on the iterator that was set above. Noting its id before
  // the restart lets the check below prove that the order came back, not just the index.
  const std::uint32_t level = champions().GetCurrentLevelId();
  game.mode().Commence(champions());
  game.EnterLevel();
  game.MakeMove();
  game.Step(3);
  game.Restart();
  EXPECT_EQ(champions().GetCurrentLevelId(), level);
  EXPECT_EQ(champions().GetCurrentLevelAttempt(), 1u);
}

TEST(LevelFlow, CannotBeGivenUpOnceTheGoalsAreReached) {
  PlayedGame game({.level = 15, .knows_everything = true});
  game.OpenLevel();
  M3Sim& board = *UIM3::active->m3;
  game.MakeMove();
  // The step is short on purpose, so that the move is still going on. The goals are then reached
  // while the win hasn't been declared, and it is in this gap that going back must not spoil it.
  game.Step(0.3f);
  for (M3Goals::Goal& goal : board.field->goals.goals) goal.force_complete = true;
  ASSERT_FALSE(board.is_win) << "pieces still fall";
  game.PressBack();
  EXPECT_TRUE(game.StepUntil([&] { return board.is_win; }, 5)) << game.OpenWindows();
}

TEST(LevelFlow, SellsMovesAtARisingPrice) {
  PlayedGame game;
  game.inventory().SetTotalAmount(EnumStock::MONEY, 1000);
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  const std::int32_t turns = UIM3::active->m3->turns_left();
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  ASSERT_TRUE(game.WaitFor("UIM3LossBuyMoves"));
  game.Tap("btn_container/btn/image");
  // The offer must be closed already at the moment when the turns rise, so the check after this
  // comes without another step.
  ASSERT_TRUE(game.StepUntil([&] { return UIM3::active->m3->turns_left() > turns; }, 5));
  EXPECT_FALSE(UI::Exists<UIM3LossBuyMoves>()) << "the moves come when the board can be seen";
  game.Step(1);
  // The first offer costs 900 of the 1000 coins and leaves 100. The second costs 1900, which is
  // why the next tap leads to the bank.
  EXPECT_EQ(game.Has(EnumStock::MONEY), 100);
  EXPECT_EQ(game.mode().current_game->GetCurrentContinueOffer().cost.amount, 1900);

  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  ASSERT_TRUE(game.WaitFor("UIM3LossBuyMoves"));
  game.Tap("btn_container/btn/image");  // too dear: after the bank the offer comes again
  ASSERT_TRUE(game.WaitFor("UIBankNoOfferwall"));
  game.Press("backwards_btn");
  game.Step(1);
  ASSERT_TRUE(game.WaitFor("UIM3LossBuyMoves"));
  EXPECT_EQ(game.Has(EnumStock::MONEY), 100);
  UI::HandleAndroidBackButton();
  ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
  game.Tap("green_btn");
  ASSERT_TRUE(game.StepUntil(
      [&] { return UIM3::active && game.mode().current_game->phase == M3GameSession::Phase::Idle; }, 30));
  // What was bought belongs to the attempt that was lost, so the new one begins with no continues
  // counted.
  EXPECT_EQ(game.mode().current_game->continues, 0);
}

// An update may have emptied the offer, or taken the moves off the board's list while the player has some.
TEST(LevelFlow, SellsMovesWhateverTheOfferBrings) {
  PlayedGame game({.level = 12,
                   .stock = {{EnumStock::MONEY, 1000}, {EnumStock::M3_BOOSTER_EXTRA_MOVES, 1}},
                   .knows_everything = true});
  Configs& configs = *G::self->conf;
  // The configs are emptied before the level is opened. The price is set to 900 by hand, so that
  // the coins that are left can be worked out below.
  configs.Get<M3ConfRules>("@m3/rules").extra_moves.clear();
  for (auto& group : configs.Get<ProtoM3ContinueSpec>("@m3/continues").offers) {
    group.continue_offer.front().boosters.clear();
    group.continue_offer.front().cost.amount = 900;
  }
  game.OpenLevel();
  M3Sim& board = *UIM3::active->m3;
  game.MakeMove();
  game.StepUntil([&] { return board.IsIdle({.check_tasks = true}); });
  // Taking away exactly what is left brings the turns to 0, so the board ends the level on its own
  // instead of being told to by EndGame().
  board.AddTurns(-board.turns_left());
  game.Await<UIM3LossBuyMoves>();
  game.Press("btn_container/btn/image");
  game.Step(4);
  EXPECT_EQ(game.Has(EnumStock::MONEY), 100);
  // From 0 turns the purchase leads to exactly 5, although the offer brings no boosters and the
  // list of extra moves is empty. The coins go from 1000 to 100.
  EXPECT_EQ(board.turns_left(), 5);
  EXPECT_TRUE(board.IsInteractive());
}

TEST(LevelFlow, ShowsTheBoostersThatCameWithTheCoinsForMoreMoves) {
  PlayedGame game({.level = 12, .stock = {{EnumStock::MONEY, 0}}, .knows_everything = true});
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  const std::int32_t turns = UIM3::active->m3->turns_left();
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  game.Await<UIM3LossBuyMoves>();
  game.Press("btn_container/btn/image");
  game.Await<UIBank>();
  game.Press("plate_02/btn");
  // The hammers arrive while the purchase is under way and the offer is out of sight, so the board
  // has to read the stock again when it comes back.
  game.inventory().SetTotalAmount(EnumStock::M3_BOOSTER_HAMMER, 7);  // as some packs do
  game.Await<UIBillingResultBase>();
  game.PressBack();
  // The offer isn't pressed a second time. Once the coins are there, the moves have to be bought
  // without it.
  ASSERT_TRUE(game.StepUntil([&] { return UIM3::active->m3->turns_left() > turns; }, 10));
  game.Step(1);
  EXPECT_EQ(game.Text("helper_slot_01/image/text"), "7");
}

// The server may have the game begin anew at any moment, also while the bank shows what was bought for more moves.
TEST(LevelFlow, IsForgottenWhenTheGameBeginsAnewInTheMiddleOfIt) {
  PlayedGame game({.level = 12, .stock = {{EnumStock::MONEY, 0}}, .knows_everything = true});
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  game.Await<UIM3LossBuyMoves>();
  game.Press("btn_container/btn/image");
  game.Await<UIBank>();
  game.Press("plate_02/btn");
  game.Await<UIBillingResultBase>();
  game.root().RestartGame();
  ASSERT_TRUE(game.ReachTitleScreen());
  game.Press(RunningGame::PLAY);
  game.ComeHome();
  // With the endless time over and no life in stock, the play button has to ask for lives. That is
  // how a game behaves that no longer knows of a level in progress.
  G::self->player_lives->unlimited_until_stamp = 0;
  game.inventory().SetTotalAmount(EnumStock::M3_LIFE, 0);
  game.Press("play_btn");
  EXPECT_TRUE(game.WaitFor("UIAddLives", 3)) << game.OpenWindows();
}

TEST(LevelFlow, GivesBonusMovesForFree) {
  PlayedGame game({.level = 12, .stock = {{EnumStock::M3_BOOSTER_BONUS_MOVES, 1}}, .knows_everything = true});
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  const std::int32_t turns = UIM3::active->m3->turns_left();
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  game.Await<UIM3LossBuyMoves>();
  game.Press("btn_container/btn/image");
  game.Step(4);
  // The booster pays for the five moves: its count goes from 1 to 0, while the coins stay as they
  // were.
  EXPECT_EQ(UIM3::active->m3->turns_left(), turns + 5);
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_BONUS_MOVES), 0);
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
  EXPECT_TRUE(game.StepUntil([] { return UIM3::active->ui_hint->IsShown(); })) << "who has no idea gets a hint again";
}

TEST(LevelFlow, CallsMovesFreeThatAPackHasBrought) {
  PlayedGame game({.level = 12, .stock = {{EnumStock::MONEY, 1000}}, .knows_everything = true});
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  game.mode().current_game->continues = 1;  // from the second time on, boosters come with moves that are paid for
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  game.Await<UIM3LossBuyMoves>();
  EXPECT_TRUE(game.StepUntil([&] { return game.IsShown("gift_message_bonus"); }, 5));
  game.Press("coins_counter/plate/plus");
  game.Await<UIBank>();
  // The pack is put into the stock while the bank covers the offer. On the way back the offer must
  // be worked out anew: the moves are now free, and the promise of boosters, which goes with paid
  // moves, has to vanish.
  game.inventory().Add(EnumStock::M3_BOOSTER_BONUS_MOVES, 1);
  game.PressBack();
  game.Await<UIM3LossBuyMoves>();
  EXPECT_EQ(game.Text("btn_container/btn/image/text_03"), "Бесплатно");
  EXPECT_FALSE(game.IsShown("gift_message_bonus"));
}

TEST(LevelFlow, EndsALevelOfCoinsWithItsLastMoveAndGoesRoundAfterTheLastLevel) {
  PlayedGame game({.level = 28, .knows_everything = true});
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.WinLevel();
  EXPECT_GT(game.Has(EnumStock::MONEY), coins + 20);

  LevelSequence& levels = *G::self->m3_levels->FindMainSequence();
  levels.SetLevel(game.LevelsCount() - 1);
  game.WinLevel();
  EXPECT_EQ(levels.GetCurrentLevel()->strid, "@m3/levels/011/again");
  game.WinLevel();
  // The levels begin again, but the number goes on. With 80 levels, index 79 is number 80; the two
  // wins make it 81 and then 82, which is the count plus 2.
  EXPECT_EQ(game.level(), game.LevelsCount() + 2) << "nothing that a level number has unlocked locks again";
}

TEST(LevelFlow, PlaysEachOfALevelsBoardsBeforeOneComesAgain) {
  PlayedGame game;
  game.OpenLevel();
  const std::vector<std::int32_t>& boards = game.mode().current_game->level->rseeds;
  std::vector<std::int32_t> played;
  for (std::size_t i = 0; i < boards.size(); ++i) {
    played.push_back(game.mode().current_game->rseed);
    // The reference becomes empty when the old board is destroyed. Waiting for that as well keeps
    // the loop from taking the old board for the new one.
    const Ref<UIM3> last = UIM3::active;
    game.mode().M3LevelRetry();
    ASSERT_TRUE(game.StepUntil([&] { return !last && UIM3::active && UI::input_enabled(); }, 30));
  }
  // The order is free, but each seed must occur as often as it is listed. Seeds 1, 2 and 3 may be
  // played as 2, 3, 1 but not as 2, 2, 3.
  EXPECT_THAT(played, UnorderedElementsAreArray(boards));
}

// Boosters that are taken along count with the first move, those used during the level when they are used.
TEST(LevelFlow, CountsWhatAnAttemptTakes) {
  constexpr EnumLimit LIVES_SPENT = EnumLimit::ads_video_m3_start_free_booster_m3lives_use;
  PlayedGame game;
  Limits& limits = *G::self->limits;
  // Beginning at 4, the life of the first round makes 5 and that of the second starts over at 0,
  // which are the two values that the loop expects.
  limits.Add(LIVES_SPENT, 4, game.now());
  for (const std::uint32_t spent : {5u, 0u}) {  // one more than may be counted begins anew
    game.OpenLevel();
    game.MakeMove();
    game.Step(3);
    EXPECT_EQ(limits.TryGetValue(LIVES_SPENT), spent);
    game.inventory().Add(EnumStock::M3_BOOSTER_HAMMER, 2);
    game.inventory().Spend(EnumStock::M3_BOOSTER_HAMMER, 2);
    game.inventory().Spend(EnumStock::MONEY, 1);
    const auto& used = game.mode().current_game->boosters.used;
    // Only the spent hammers are listed; adding them and spending a coin leave no entry. The
    // second round also finds 2 and not 4, as each attempt keeps its own count.
    EXPECT_THAT(used, ElementsAre(Pair(std::uint32_t(EnumStock::M3_BOOSTER_HAMMER), 2)));
    game.mode().M3LevelGiveUp();
    ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
    UI::Find<UIM3LevelDescription>()->Close();
  }
}

TEST(LevelFlow, LeadsHomeFromTheLastLife) {
  PlayedGame game;
  game.inventory().SetTotalAmount(EnumStock::M3_LIFE, 1);
  std::uint32_t outcome = 0;
  // The outro's argument tells why the player was led home, so it is caught from the event and
  // compared after the return.
  game.mode().events.OnEvent.Add([&](const GameModeM3::EventData& event) {
    if (event.e == LevelEvent::OutroDone) outcome = event.arg;
  });
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  UIM3::active->EndGame({.is_win = false});
  ASSERT_TRUE(game.WaitFor("UIAddLives"));
  game.ComeHome();
  EXPECT_EQ(outcome, GameModeM3::ARG_OUTRO_NO_LIVES);
  EXPECT_EQ(game.Has(EnumStock::M3_LIFE), 0);

  game.inventory().SetTotalAmount(EnumStock::M3_LIFE, 1);
  for (int i = 0; i < 2; ++i) {  // what was played last is remembered until another level begins
    game.Tap("play_btn");
    ASSERT_TRUE(game.WaitFor("UIM3LevelDescription"));
    UI::Find<UIM3LevelDescription>()->Close();
    ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  }
  // Opening and closing the description twice must not replace the last game. It still holds the
  // one move that was made; a game that was only looked at would have none.
  EXPECT_EQ(game.mode().last_game->turns_taken, 1u);
}

TEST(LevelFlow, LeadsHomeWhenNoLifeIsLeftForTheNextLevel) {
  PlayedGame game;
  G::self->m3_levels->FindMainSequence()->SetLevel(1);
  game.OpenLevel();
  for (M3Goals* goals : UIM3::active->m3->goals.observed)
    for (M3Goals::Goal& goal : goals->goals) goal.force_complete = true;
  ASSERT_TRUE(game.WaitFor("UIM3SimpleVictorySummary"));
  // The lives are taken while the summary is open, so the lack is only noticed when the player
  // asks for the next level. The finished board then still has to be cleared away, which is why
  // the outro events follow the refusal.
  game.inventory().SetTotalAmount(EnumStock::M3_LIFE, 0);
  game.steps.clear();
  game.Tap("play_btn");
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  EXPECT_THAT(game.steps, ElementsAre(LevelEvent::NotEnoughLives, LevelEvent::OutroFieldDestroyed,
                                      LevelEvent::OutroLoadingComplete, LevelEvent::OutroDone));
  EXPECT_FALSE(UIM3::active);
}

TEST(LevelFlow, SendsReplaysOfLevelsThatTheMakerNames) {
  MockRemoteSwitch levels;
  GameModeM3 mode;
  EXPECT_FALSE(mode.ShouldSendRemoteReplay(205));
  PlayedGame game;
  Preferences::Get().SetString(MockRemoteSwitch::MakeKey("M3_record_replays_for"), "1101;205;");
  mode.Init({.remote_switch = [&] { return &levels; }});
  // The cases fit a search for the number with its semicolon: "101;" occurs inside "1101;205;" and
  // is accepted, while "20;" doesn't occur, as the 20 there is followed by a 5.
  for (const auto& [level, sent] : {std::pair{205u, true}, {1101u, true}, {101u, true}, {20u, false}})
    EXPECT_EQ(mode.ShouldSendRemoteReplay(level), sent) << level;
}

TEST(LevelFlow, NeedsALife) {
  PlayedGame game;
  game.inventory().SetTotalAmount(EnumStock::M3_LIFE, 0);
  ASSERT_TRUE(game.WaitFor("UIIdleHud"));
  game.Tap("play_btn");
  game.Step(1);
  // The refusal is the only event, so the description was never shown, and no session was made
  // that would have to be cleaned up.
  EXPECT_THAT(game.steps, ElementsAre(LevelEvent::NotEnoughLives));
  EXPECT_EQ(game.mode().current_game, nullptr);
}

}  // namespace
}  // namespace game
