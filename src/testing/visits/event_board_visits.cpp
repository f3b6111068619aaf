/*
 * Adds visits to events with tasks and reward tracks, to the lessons about them, and to the boxes
 * that won levels bring. AddEventVisit takes a type, a name, a description and a function that is
 * handed the game and the event. Typically that function first gives currency, tracks tasks or
 * claims rewards and then opens a window through ui_actions, so each event answers with its own.
 * The order matters, since the window is to show the progress that was made before it. Popups
 * after a level are reached by winning one instead.
 */
#include "events/boards/reward_track.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/hud/ui_gvnt_area_marker.h"
#include "events/popups/ui_gvnt_attempts_reward.h"
#include "events/popups/ui_gvnt_win_streaks_reward.h"
#include "events/progress/gvnt_special_progress.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "progression/global_quests/global_quest.h"
#include "testing/game/still_there.h"
#include "testing/game/test_features.h"
#include "testing/visits/event_visit.h"
#include "tutorials/tutorial.h"
#include "world/camera/idle_camera_control.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using enum EnumGvntType;
using Open = void (*)(PlayedGame&, GvntBase&);

// DoSomeTasks gives the player some of the currency, a finished task, and a task that has begun.
void DoSomeTasks(PlayedGame& game, GvntBase& event) {
  // The cast to a reference throws std::bad_cast for an event without quest rewards, so this suits
  // events such as Pirate21 and DarkCastle21.
  auto& board = dynamic_cast<GvntWithQuestRewards&>(event);
  game.inventory().Add(board.GetCollectionCurrency(), 12);
  // The quest of the first slot may take a while to become active, so its task gets no progress
  // before that, or before 10 seconds are over.
  game.StepUntil([&] { return board.GetSlotQuest(board.GetQuestTaskSlots()[0]).IsActive(); }, 10);
  // An amount of 3 completes the first slot's task, while 25 leaves the second one's unfinished.
  StillThere(board.GetSlotTask(board.GetQuestTaskSlots()[0])).TrackAction(3, 0);
  StillThere(board.GetSlotTask(board.GetQuestTaskSlots()[1])).TrackAction(25, 0);
}

// Claims the main rewards one after another and marks the completion as seen. The special shop's
// boxes have a progress of their own and stay unclaimed.
void Finish(GvntBase& event) {
  GvntProgress& progress = event.progress();
  // Also stops when a claim fails; otherwise a track that can't be claimed to its end would keep
  // the visit here for ever.
  while (!progress.IsProgressCompleted() && progress.ClaimNextReward()) {
  }
  progress.SetSeenComplete(true);
}

// Wins a level on the board and taps on until a Window is there, whatever else comes first. The
// template lets streaks and attempts share this, though their popups are different classes.
template <class Window>
void PlayUntil(PlayedGame& game) {
  game.OpenLevel();
  game.WinOnBoard();
  // Looks for the window before each tap, so that a tap doesn't fall on it once it is open. At
  // most 20 taps with up to 2 seconds after each make 40 seconds.
  for (int taps = 0; taps < 20 && !UI::Find<Window>(); ++taps) {
    game.Tap({600, 10});
    game.StepUntil([] { return UI::Find<Window>() != nullptr; }, 2);
  }
  game.Step(3);
}

// AddLessonVisits show the lessons for a player who has never seen the event before.
void AddLessonVisits(Visits& visits) {
  // Adds the visit like any other and then changes the last one in the list, which is the one just
  // added. Without knows_everything the player still has the lessons to come.
  const auto add = [&](EnumGvntType type, const char* name, const char* about, Open open) {
    AddEventVisit(visits, type, name, about, open);
    visits.back().knows_everything = false;
  };
  add(Pirate21, "event_first_task", "the first task of an event is done", [](PlayedGame& game, GvntBase& event) {
    DoSomeTasks(game, event);
    event.ui_actions.Main();
    // The lesson starts some time after the window has been opened, so the visit goes on until the
    // tutorial is busy, for 10 seconds at most.
    game.StepUntil([] { return G::self->tutorial->IsBusy(); }, 10);
  });
  add(Pirate21, "event_first_purchase", "an event's currency is enough for its first reward",
      [](PlayedGame& game, GvntBase& event) {
        // The same 12 of the currency as in DoSomeTasks, but no task is touched, so that the
        // lesson is the one about the purchase.
        game.inventory().Add(dynamic_cast<GvntWithQuestRewards&>(event).GetCollectionCurrency(), 12);
        event.ui_actions.Main();
        game.StepUntil([] { return G::self->tutorial->IsBusy(); }, 10);
      });
  // Starts the lesson directly, without the steps that would lead a player to it.
  add(DarkCastle21, "event_lesson", "what an event's tasks are for",
      [](PlayedGame&, GvntBase& event) { GvntExtensions::RunTutorial(event); });
  add(DarkCastle21, "event_bonus_lesson", "an event goes on when its main rewards are won",
      [](PlayedGame&, GvntBase& event) {
        Finish(event);
        event.ui_actions.SpecialShop();
      });
}

void AddStreakVisits(Visits& visits) {
  AddEventVisit(visits, Christmas22, "streak_card", "the box that a level will bring, on its start window",
                [](PlayedGame& game, GvntBase&) {
                  game.Press("play_btn");
                  game.Await<UIM3LevelDescription>();
                });
  AddEventVisit(visits, Christmas22, "streak_guide", "what wins in a row bring", [](PlayedGame& game, GvntBase&) {
    game.Press("play_btn");
    game.Await<UIM3LevelDescription>();
    // A path through the parents instead of a bare name, which picks the card inside the event's
    // anchor on the level's window.
    game.Press("card_event_anchor/card_anim/card01");
  });
  AddEventVisit(visits, Christmas22, "streak_victory", "the card of a streak in the victory window",
                [](PlayedGame& game, GvntBase&) {
                  // Switched on before the level is opened, so that the win already finds the new
                  // window enabled.
                  SwitchOn(EnumFeature::NEW_UI_M3_WIN);
                  game.OpenLevel();
                  game.WinOnBoard();
                  game.Step(1);
                });
  AddEventVisit(visits, Christmas22, "streak_reward", "a won level has brought a box",
                [](PlayedGame& game, GvntBase&) { PlayUntil<UIGvntWinStreaksReward>(game); });
  // The same window class as for the boxes of Christmas22; the event decides what lies in it.
  AddEventVisit(visits, MahjongBoatClub22, "streak_turns", "a won level has brought turns for mahjong",
                [](PlayedGame& game, GvntBase&) { PlayUntil<UIGvntWinStreaksReward>(game); });
  // PlayUntil wins without having lost before, which makes this a first attempt.
  AddEventVisit(visits, Easter21, "attempts_reward", "a level won at the first attempt has brought the best box",
                [](PlayedGame& game, GvntBase&) { PlayUntil<UIGvntAttemptsReward>(game); });
}

}  // namespace

void AddEventBoardVisits(Visits& visits) {
  AddEventVisit(visits, Pirate21, "event_icon", "the icon of an event with tasks, and its currency on the top panel",
                [](PlayedGame& game, GvntBase& event) {
                  game.inventory().Add(dynamic_cast<GvntWithQuestRewards&>(event).GetCollectionCurrency(), 4);
                });
  AddEventVisit(visits, Pirate21, "event_tasks", "tasks that pay tricorns, one of them done",
                [](PlayedGame& game, GvntBase& event) {
                  DoSomeTasks(game, event);
                  event.ui_actions.Main();
                });
  AddEventVisit(visits, Pirate21, "event_exchange", "what tricorns are exchanged for",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Shop(); });
  AddEventVisit(visits, Pirate21, "event_bonus", "boxes for who has everything", [](PlayedGame&, GvntBase& event) {
    // The main rewards have to be claimed first, because these boxes are for a player who has them
    // all.
    Finish(event);
    event.ui_actions.SpecialShop();
  });
  AddEventVisit(visits, Pirate21, "event_guide", "how the event is played",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Info(); });
  AddEventVisit(visits, Pirate21, "event_not_enough", "tricorns are missing",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.NotEnoughResources(0); });
  AddEventVisit(visits, Pirate21, "event_last_chance", "it is over, and a reward could be had still",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.EndingNotice(); });
  AddEventVisit(visits, Pirate21, "event_ending", "the pirates leave",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Ending(); });
  AddEventVisit(visits, DarkCastle21, "event_board", "the other board: tasks and the next reward side by side",
                [](PlayedGame& game, GvntBase& event) {
                  DoSomeTasks(game, event);
                  event.ui_actions.Main();
                });
  AddEventVisit(visits, DarkCastle21, "event_board_shop", "all that it gives, step by step",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Shop(); });
  AddEventVisit(visits, DarkCastle21, "event_board_bonus", "its boxes, which come again every day",
                [](PlayedGame&, GvntBase& event) {
                  Finish(event);
                  event.ui_actions.SpecialShop();
                });
  AddEventVisit(visits, DarkCastle21, "event_board_last_day", "everything is won, and no more comes before the end",
                [](PlayedGame& game, GvntBase&) {
                  // Passes all the time that is left but one hour: with 50 hours to go, the game
                  // restarts 49 hours later.
                  game.Restart(MeetEvent(game, DarkCastle21).SecondsLeft() - game.HOUR);
                  // Looked up anew after the restart. The parameter has no name for this reason:
                  // the event that was handed in belongs to the game before it.
                  GvntBase& again = MeetEvent(game, DarkCastle21);
                  again.info.ftime -= 600;  // before midnight, which brings more boxes
                  Finish(again);
                  // Finish leaves these boxes alone, so they are claimed here until the count of
                  // claimed ones reaches the total.
                  GvntSpecialProgress& boxes = again.hub.special_progress->GetProgress(again);
                  while (boxes.GetRewardsClaimed() < boxes.GetRewardsCount()) boxes.ClaimNextReward();
                  auto& board = dynamic_cast<GvntWithQuestRewards&>(again);
                  // A slot may have no task, and then gives null and is passed over. The others
                  // get progress of 500, so that no task is left to do.
                  for (const auto& slot : board.GetQuestTaskSlots())
                    if (GlobalQuestTask* const task = board.GetSlotTask(slot)) task->TrackAction(500, 0);
                  again.ui_actions.SpecialShop();
                });
  AddEventVisit(visits, DarkCastle21, "event_board_guide", "how the other board is played",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Info(); });
  AddEventVisit(visits, SlaggersBirthday, "event_fish_guide", "what lies on the board, and what it buys",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Info(); });
  AddEventVisit(visits, SlaggersBirthday, "event_no_fish", "a piece of decor is too dear",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.NotEnoughResources(0); });
  AddEventVisit(visits, SlaggersBirthday, "event_farewell", "the party is over",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Ending(); });
  AddEventVisit(visits, Christmas, "event_lantern_guide", "what levels of each difficulty pay",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Info(); });
  AddEventVisit(visits, FlowerFest, "event_no_seeds", "there is nothing to plant",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.NotEnoughResources(0); });
  AddEventVisit(visits, Pirate21, "event_marker", "the sign over the fair that an event furnishes",
                [](PlayedGame& game, GvntBase&) {
                  // The marker knows the object that it hangs over, so the camera finds the fair
                  // without a name for it.
                  const SceneObject& fair = *StillThere(UI::Find<UIGvntAreaMarker>()).target;
                  G::self->idle_mode->camera_control->FocusCameraNow(fair);
                  game.Step(1);
                });
  AddEventVisit(visits, Pirate21, "event_fair", "the fair with what was bought for it",
                [](PlayedGame& game, GvntBase& event) {
                  auto& board = dynamic_cast<GvntWithQuestRewards&>(event);
                  game.inventory().Add(board.GetCollectionCurrency(), 100);
                  // The 100 of the currency are there to pay for these four exchanges. They come
                  // before the camera moves, so that the fair is furnished when it gets into view.
                  for (int steps = 0; steps < 4; ++steps) RewardTrack(board, false).Exchange("");
                  G::self->idle_mode->camera_control->FocusCameraNow(*StillThere(UI::Find<UIGvntAreaMarker>()).target);
                  game.Step(1);
                });
  AddLessonVisits(visits);
  AddStreakVisits(visits);
}

}  // namespace game
