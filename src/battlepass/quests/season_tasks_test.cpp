/*
 * Plays a short stretch of a season in each test and checks what its tasks count, pay and look
 * like. The tests share the same start without a ticket, change quests directly through the quest
 * system or BattlePassTestExtensions, and let the game run by Step so that events and animations
 * can take effect. Some then read the state of a quest or of the track, others the texts and cards
 * of the open window. The step counts leave room for queued animations, so a check moved earlier
 * may find a card still in its old state.
 */
#include <gtest/gtest.h>

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_schedule.h"
#include "battlepass/battle_pass_test.h"
#include "battlepass/bot/battle_pass_test_extensions.h"
#include "battlepass/quests/ui_quest_card_behaviour.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "engine/canvas/label.h"
#include "progression/global_quests/global_quest_system.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"

namespace game {
namespace {

// The same quest object is held through its end and its restart, so the zero read last means that
// its one step of progress was cleared, not that another quest was looked up.
TEST(SeasonTasks, BeginAnewWithTheNextSeason) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.Step(1);
  GlobalQuest& daily = G::self->global_quests->GetQuestById(season.pass().GetQuests()->quest_daily.quest_id);
  ASSERT_TRUE(daily.IsActive());
  daily.tasks.front()->TrackAction(1, 0);
  BattlePassExtensions::FinishQuests(season.pass());
  EXPECT_FALSE(daily.IsActive());
  season.game.Step(1);
  ASSERT_TRUE(daily.IsActive());
  EXPECT_EQ(daily.tasks.front()->GetProgress(), 0u);
}

TEST(SeasonTasks, CountAFirstTryTwiceAndSaySoOnlyWhileOneIsOpen) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.OpenLevel();
  EXPECT_TRUE(season.pass().IsM3FirstAttemptIncreaser(true));
  season.game.WinOpenLevel();
  const ProtoBattlePassPartQuests& tasks = *season.pass().GetQuests();
  const GlobalQuest& daily = G::self->global_quests->GetQuestById(tasks.quest_daily.quest_id);
  // One win counts as 2: the step itself and the bonus for a first try.
  EXPECT_EQ(daily.tasks.front()->GetCumulativeProgress(), 2u);
  season.game.ComeHome();
  season.game.OpenLevel();
  // With both quests complete there is no open task left to count double, so the answer must be no
  // although a level is open.
  for (const ConfBattlePassQuestSlot& slot : {tasks.quest_daily, tasks.quest_permanent})
    BattlePassTestExtensions::CompleteQuests(slot);
  EXPECT_FALSE(season.pass().IsM3FirstAttemptIncreaser(true));
}

TEST(SeasonTasks, ComeInViewOfWhoHasWaitedForThem) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.Step(1);
  const std::uint32_t permanent = season.pass().GetQuests()->quest_permanent.quest_id;
  G::self->global_quests->GetQuestById(permanent).tasks[0]->TrackAction(9, 0);
  season.OpenTrack();
  season.game.Step(8);
  // The calendar moves while the window is open, so what it brings must find its place in a row
  // that is already built.
  season.game.MoveCalendar(2 * PlayedGame::HOUR);
  season.game.Step(5);
  std::vector<UIQuestCardBehaviour*> cards;
  UI::Find<UIBattlePassMainBase>()->Owner().CollectInChildren(cards);
  // It is not enough that the fourth card exists in the row: it has to lie left of the close
  // button on the screen.
  EXPECT_LT(Harness::ScreenPoint(cards[3]->Owner()).x, season.game.ScreenPoint("panel_anim/close_btn").x);
}

// A level was won on the new day before the player looks at its tasks.
TEST(SeasonTasks, OfANewDayAreShownWithWhatTheyHaveBrought) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.Step(1);
  GlobalQuest& daily = G::self->global_quests->GetQuestById(season.pass().GetQuests()->quest_daily.quest_id);
  // With its restart unseen the card starts as a placeholder. It has to turn over first and then
  // count from 0 to 1, or the text would not read 1/3.
  daily.seen_restart = false;
  daily.tasks[0]->TrackAction(1, 0);
  season.OpenTrack();
  season.game.Step(8);
  EXPECT_EQ(season.game.Text("face/text_progress"), "1/3");
}

TEST(SeasonTasks, AreAnnouncedOnlyForTheSeason) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  for (const char* text : {"Новое задание скоро!", "Новых заданий больше не будет"}) {
    season.game.Step(1);
    for (const ConfBattlePassQuestSlot& slot :
         {season.pass().GetQuests()->quest_daily, season.pass().GetQuests()->quest_permanent})
      BattlePassTestExtensions::CompleteQuests(slot);
    season.OpenTrack();
    season.game.Step(10);
    season.game.Press("tabs/quests");
    season.game.Step(1);
    EXPECT_EQ(season.game.Text("permanent_timer_card/main_text"), text);
    std::vector<UIQuestCardBehaviour*> cards;
    UI::Find<UIBattlePassMainBase>()->Owner().CollectInChildren(cards);
    // The first card belongs to the daily quest, whose cards stand before the permanent ones. Its
    // placeholder must agree with the timer card.
    EXPECT_EQ(cards.front()->Owner().Find("text")->Get<Label>()->text, text);
    // Leaves one hour of the season for the second round: with 50 hours left, the game goes on 49
    // hours later. Nothing new can come in time then, so the other text is expected.
    season.game.Restart(season.pass().SecondsLeft() - season.game.HOUR);
    season.game.ComeHome();
  }
}

TEST(SeasonTasks, PayAlsoWhenTheSeasonEndsFirst) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.Step(1);
  BattlePassTestExtensions::CompleteQuests(season.pass().GetQuests()->quest_daily);
  // No window is opened here, so no card can claim the task; the end of the season has to pay for
  // it.
  season.End();
  EXPECT_EQ(season.track().GetUnlockProgress(0, true), 3u);  // two steps for 13 medals
}

// A newer season may name a window that this version lacks. The plain one in its place has the track alone.
TEST(SeasonTasks, PayAlsoInAWindowWithoutThem) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  G::self->conf->Get<ProtoBattlePass>(season.of.season).main_ui.ui_class = "UIBattlePassToCome";
  season.game.Step(1);
  BattlePassTestExtensions::CompleteQuests(season.pass().GetQuests()->quest_daily);
  season.OpenTrack();
  EXPECT_EQ(season.track().GetUnlockProgress(0, true), 3u);
}

// The window begins with its tasks when one has come farther.
TEST(SeasonTasks, AreShownAfterALessonAboutTheTrack) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  // Without this the lesson would be skipped and no bubble would come.
  Tutorial::debug_skip_all.Set(false);
  season.game.Step(1);
  G::self->global_quests->GetQuestById(season.pass().GetQuests()->quest_daily.quest_id).tasks[0]->TrackAction(1, 0);
  G::self->tutorial->SetTutorialState(season.pass().GetProto()->tutorial_lite_id, EnumTutorialState::Inactive);
  season.pass().OpenMainUI();
  season.game.Await<UITutorialBubble>();
  // The lesson needs the track in view, so the progress made above must not bring the tasks to the
  // front before the bubble has been tapped away.
  EXPECT_TRUE(season.game.IsShown("ticket_card"));
  season.game.Tap("ticket_card");
  season.game.Step(5);
  EXPECT_FALSE(UI::Exists<UITutorialBubble>());
  EXPECT_TRUE(season.game.IsShown("daily_title"));
}

TEST(SeasonTasks, GoOnWithTheNextOfASequenceHoweverItNumbersThem) {
  SeasonGame season({"@season/post_roads", Ticket::None, 0});
  season.game.update = [](Configs& configs) {
    auto& first = configs.Get<ConfGlobalQuest>("@season/tasks/daily");
    auto& next = configs.Get<ConfGlobalQuest>("@gvnt/pirate21/quest/levels_2");
    // The id is kept aside because the assignment below overwrites the whole record with that of
    // the first quest.
    const std::uint32_t id = next.id, sequence = Configs::ID("@gvnt/pirate21/quests/levels");
    first.quest_sequence = sequence;
    first.restart_interval = 0;
    next = first;
    next.id = id;
    // New ids leave a card only the place of its task to go by: a task numbered 1 in the first
    // quest is 11 in the next.
    for (ConfGlobalQuestTask& task : next.tasks) task.id += 10;
    configs.Get<ConfGlobalQuestSequence>(sequence).quests = {first.id, id};
    auto& daily = configs.Get<ProtoBattlePassPartQuests>("@season/parts/tasks").quest_daily;
    // Without a quest id the slot has to find its quest through the sequence.
    daily.quest_id = 0;
    daily.quest_sequence = sequence;
  };
  season.game.Restart();
  season.game.ComeHome();
  season.OpenTrack();
  season.game.Press("tabs/quests");
  season.game.Step(2);
  BattlePassTestExtensions::CompleteQuests(season.pass().GetQuests()->quest_daily);
  season.game.Step(20);
  season.game.Press("tabs/quests");
  season.game.Step(6);
  std::vector<UIQuestCardBehaviour*> cards;
  UI::Find<UIBattlePassMainBase>()->Owner().CollectInChildren(cards);
  EXPECT_GT(cards.size(), 3u);
  // A card that lost its task in the change would show the placeholder, which hides the face.
  for (const auto* card : cards) EXPECT_TRUE(card->Owner().Find("face")->IsActive());
}

}  // namespace
}  // namespace game
