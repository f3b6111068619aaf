/*
 * Plays sessions of events with quests in a simulated game and checks what the player sees and
 * owns. A test meets the event, changes its progress, the purse or the records directly, opens a
 * window through ui_actions, and lets time pass with Step, MoveCalendar or Restart. The fixture
 * gives each of its tests a new game with the Pirate21 event; tests of newcomers and other events
 * build their own. After a restart the event has to be met again before it is used.
 */
#include <gtest/gtest.h>

#include "events/boards/ui_gvnt_geo_society_shop.h"
#include "events/boards/ui_gvnt_quest_tasks.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/geo_society/ui_geo_society_intro.h"
#include "events/popups/ui_gvnt_endings.h"
#include "events/popups/ui_gvnt_not_enough.h"
#include "events/progress/gvnt_special_progress.h"
#include "events/rewards/gvnt_reward_windows.h"
#include "events/rewards/ui_gvnt_booster_box_reward.h"
#include "progression/global_quests/global_quest.h"
#include "progression/global_quests/global_quest_task.h"
#include "progression/inventory/available_items.h"
#include "records/events/rewards.h"
#include "records/progression/global_quests.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/game/event_at_home.h"
#include "testing/game/live_script.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/festive_decor_state.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using vexa::Call;

constexpr std::uint32_t TRICORN = std::uint32_t(EnumStock::GVNT_PIRATE21_CURRENCY);
constexpr int TASK_PAYS = 10;  // the first one

struct QuestBoard : testing::Test {
  // The cast is to a reference, so an event of another class throws here and doesn't pass on a
  // null.
  GvntWithQuestRewards& Meet() { return dynamic_cast<GvntWithQuestRewards&>(MeetEvent(game, EnumGvntType::Pirate21)); }
  std::int64_t Has(std::uint32_t item) const { return game.inventory().GetTotalAmount(item); }
  void OpenBoard() {
    Meet().ui_actions.Main();
    game.Await<UIGvntQuestTasks>();
  }

  PlayedGame game{WithEvent(EnumGvntType::Pirate21)};
};

GameState Newcomer(EnumGvntType type) {
  GameState newcomer = WithEvent(type);
  // The lessons are still to come for such a player, which the tests of tutorials need.
  newcomer.knows_everything = false;
  return newcomer;
}

// Waits for the lesson to become active, taps once near the edge of the screen and expects it to
// be complete. The ASSERT leaves only this helper, so the calling test goes on after a failure.
void ExpectLesson(PlayedGame& game, const char* lesson) {
  const auto state = [id = Configs::ID(lesson)] { return G::self->tutorial->GetTutorialState(id); };
  game.StepUntil([&] { return state() == EnumTutorialState::Active; }, 10);
  ASSERT_EQ(state(), EnumTutorialState::Active) << lesson << game.OpenWindows();
  game.Step(1);
  game.Tap({600, 20});
  game.Step(1);
  EXPECT_EQ(state(), EnumTutorialState::Complete) << lesson;
}

TEST(QuestEvent, TeachesWhoHasNeverSeenIt) {
  PlayedGame game(Newcomer(EnumGvntType::Pirate21));
  const auto is_taught = [] {
    const GvntBase* const event = G::self->gvnt_hub->GetActive();
    return event && GvntExtensions::IsTutorialComplete(*event);
  };
  // The lessons are spread over several returns home. The loop ends as soon as the event counts as
  // taught, and the limit of ten keeps a lesson that never ends from hanging the test.
  for (int lessons = 0; lessons < 10 && !is_taught(); ++lessons) {
    game.Step(5);
    game.ComeHome();
  }
  EXPECT_TRUE(is_taught());
  EXPECT_TRUE(game.IsShown("pirate21/icon_btn"));
}

// The first task that is done, and then the first piece that can be bought.
TEST(QuestEvent, TeachesAsThePlayerGoes) {
  PlayedGame game(Newcomer(EnumGvntType::Pirate21));
  auto& event = dynamic_cast<GvntWithQuestRewards&>(MeetEvent(game, EnumGvntType::Pirate21));
  // Three actions finish the first task. Its pay of 10 is also the price of the first step, so the
  // lesson about the exchange can follow the one about the task.
  event.GetSlotTask(event.GetQuestTaskSlots()[0])->TrackAction(3, 0);
  event.ui_actions.Main();
  ExpectLesson(game, "@tutorial/gvnt/pirate21_task");
  ExpectLesson(game, "@tutorial/gvnt/pirate21_exchange");
  // The lesson about the exchange spends nothing: the pay is still there in full.
  EXPECT_EQ(game.inventory().GetTotalAmount(TRICORN), TASK_PAYS);
}

TEST(QuestEvent, TeachesWhatFollowsTheMainRewards) {
  const std::pair<EnumGvntType, const char*> lessons[] = {
      {EnumGvntType::DarkCastle21, "@tutorial/gvnt/dark_castle21_bonus"},
      {EnumGvntType::Christmas, "@tutorial/gvnt/lanterns_bonus"},
      {EnumGvntType::Christmas22, "@tutorials/events/bonus"}};
  for (const auto& [type, lesson] : lessons) {
    PlayedGame game(Newcomer(type));
    GvntBase& event = MeetEvent(game, type);
    // The second condition ends the loop also when nothing more can be claimed, so it can't run
    // forever on a track that doesn't report completion.
    while (!event.progress().IsProgressCompleted() && event.progress().ClaimNextReward()) {
    }
    event.progress().SetSeenComplete(true);
    event.ui_actions.SpecialShop();
    ExpectLesson(game, lesson);
    game.ComeHome();
  }
}

TEST(QuestEvent, PromisesBoxesForTasksOnlyWhileThereIsTime) {
  for (const bool has_time : {true, false}) {
    PlayedGame game(Newcomer(EnumGvntType::DarkCastle21));
    GvntBase& event = MeetEvent(game, EnumGvntType::DarkCastle21);
    while (!event.progress().IsProgressCompleted()) event.progress().ClaimNextReward();
    event.progress().SetSeenComplete(true);
    // Moving the end of the event to the present leaves it no time, while the shop can still be
    // opened.
    if (!has_time) event.info.ftime = game.now();
    event.ui_actions.SpecialShop();
    ASSERT_TRUE(game.WaitFor("UIGvntQuestTaskV2SpecialShop"));
    // The result of the wait is compared with has_time, so one line checks both that the bubble
    // comes and that it stays away.
    EXPECT_EQ(game.StepUntil([] { return UI::Exists<UITutorialBubble>(); }, 5), has_time);
    game.ComeHome();
  }
}

TEST_F(QuestBoard, PaysATaskOnceWhereverTheGameIsKilled) {
  GvntWithQuestRewards& event = Meet();
  event.GetSlotTask(event.GetQuestTaskSlots()[0])->TrackAction(3, 0);
  game.Restart();
  // The game is killed at four moments, from half a second to four seconds after its start, so
  // that the payment is cut short at different stages. The total must be one pay in the end,
  // neither lost nor doubled, and the last kill checks that it was kept.
  for (const float seconds : {0.5f, 1.5f, 2.5f, 4.0f}) {  // its window comes by itself, and pays
    game.Step(seconds);
    game.Kill();
  }
  OpenBoard();
  game.Step(8);
  EXPECT_EQ(Has(TRICORN), TASK_PAYS);
  game.Kill();
  OpenBoard();
  game.Step(8);
  EXPECT_EQ(Has(TRICORN), TASK_PAYS);
}

TEST_F(QuestBoard, HasACardForEveryTask) {
  // The new slot gets the index 5 and then changes places with the first one, so a slot's place in
  // the list and its index no longer agree. The change works on the records as they are loaded,
  // which is why a restart follows.
  game.update = [](Configs& configs) {
    auto& slots = configs.Get<ConfGvntGeoSociety>("@gvnt/pirate21").quest_task_slots;
    auto& more = slots.emplace_back();
    more.index = 5;
    more.quest_sequence = Configs::ID("@gvnt/dark_castle21/quests/chips");
    std::swap(slots.front(), slots.back());
  };
  game.Restart();
  GvntWithQuestRewards& event = Meet();
  event.GetSlotTask(event.GetQuestTaskSlots()[5])->TrackAction(3, 0);
  OpenBoard();
  game.Step(10);
  EXPECT_EQ(Has(TRICORN), TASK_PAYS);
}

// The daily tasks have come back, and one was done before the player has looked at the board.
TEST_F(QuestBoard, PaysATaskWhoseCardHasNotTurnedYet) {
  GvntWithQuestRewards& event = Meet();
  const ConfGvntQuestTaskSlot& first = event.GetQuestTaskSlots()[0];
  event.GetSlotQuest(first).seen_restart = false;
  event.GetSlotTask(first)->TrackAction(3, 0);
  OpenBoard();
  game.Step(10);
  EXPECT_EQ(Has(TRICORN), TASK_PAYS);
  // The payment must also leave no lock on the input behind.
  EXPECT_TRUE(UI::input_enabled());
}

TEST_F(QuestBoard, CountsWhatAFirstAttemptHasAdded) {
  GvntWithQuestRewards& event = Meet();
  // The 25 actions and the 25 added for a first attempt make 50 of the 60 that the task asks for.
  event.GetSlotTask(event.GetQuestTaskSlots()[1])->TrackAction(25, 25);
  OpenBoard();
  game.Step(5);
  EXPECT_EQ(game.Text("daily/card_02/card/plate/text_progress"), "50/60");
}

TEST_F(QuestBoard, PromisesMoreForAFirstAttemptOnlyWhileATaskIsOpen) {
  GvntWithQuestRewards& event = Meet();
  game.OpenLevel();
  EXPECT_TRUE(event.QuestProgressWillChangeOnNextAttemptAfterLevelStart());
  // The number lies well above goals such as 60 and 80, so that no task is left open and there is
  // nothing to promise.
  for (const auto& slot : event.GetQuestTaskSlots()) event.GetSlotTask(slot)->TrackAction(500, 0);
  EXPECT_FALSE(event.QuestProgressWillChangeOnNextAttemptAfterLevelStart());
}

// Its window comes by itself for them, also when it is the shop for boxes.
TEST_F(QuestBoard, BeginsTheTasksOfANewDay) {
  for (const bool has_all_decor : {false, true}) {
    GvntWithQuestRewards* event = &Meet();
    // Two more days keep the event running past the restart a day later, so the tasks can begin
    // anew in both rounds.
    event->progress().SetProlongTime(std::uint32_t(2 * game.DAY));
    while (has_all_decor && event->progress().ClaimNextReward()) event->progress().SetSeenComplete(true);
    // Two of the three actions leave the task open, with progress that the new day must set back
    // to 0.
    event->GetSlotTask(event->GetQuestTaskSlots()[0])->TrackAction(2, 0);
    game.Restart(game.DAY + 60);
    game.ComeHome();
    // The event is held by pointer because it has to be met again after the restart, and a
    // reference couldn't be turned to the new object.
    event = &Meet();
    EXPECT_EQ(event->GetSlotTask(event->GetQuestTaskSlots()[0])->GetProgress(), 0);
    EXPECT_FALSE(event->NeedShowUI());
  }
}

TEST_F(QuestBoard, BeginsTheTasksOfANewDayWhileItIsOpen) {
  GvntWithQuestRewards& event = Meet();
  event.GetSlotTask(event.GetQuestTaskSlots()[1])->TrackAction(25, 0);
  OpenBoard();
  game.Step(5);
  // The day changes with the board open and without a restart, so both the quest and the text on
  // its card have to follow by themselves.
  game.MoveCalendar(game.DAY);
  game.Step(10);
  EXPECT_TRUE(event.GetSlotQuest(event.GetQuestTaskSlots()[1]).IsActive());
  EXPECT_EQ(game.Text("daily/card_02/card/plate/text_progress"), "0/60");
}

TEST_F(QuestBoard, AnnouncesTasksOnlyWhileTheEventRuns) {
  // Both rounds share one game. The restart at the end of the first carries it a day and a minute
  // on, to a day after which no new tasks come.
  for (const bool is_last_day : {false, true}) {
    GvntWithQuestRewards& event = Meet();
    for (const int slot : {0, 1}) event.GetSlotTask(event.GetQuestTaskSlots()[std::size_t(slot)])->TrackAction(60, 0);
    OpenBoard();
    game.Step(8);
    // The pay for the tasks leads the board to the page of rewards, so the test turns back before
    // it reads the cards.
    game.Await<UIGvntQuestTasks>().ShowQuests();
    EXPECT_EQ(game.IsShown("daily/counter"), !is_last_day);
    EXPECT_EQ(game.Text("daily/card_01/card/plate/text"),
              is_last_day ? "Новых заданий больше не будет" : "Новое задание скоро!");
    game.Restart(game.DAY + 60);
  }
}

TEST_F(QuestBoard, AnnouncesNoTaskAfterTheLastOfAChain) {
  game.update = [](Configs& configs) {
    // With a single quest in the chain, the finished task is the last one. The event itself still
    // runs, so the text can come only from the end of the chain.
    configs.Get<ConfGlobalQuestSequence>("@gvnt/pirate21/quests/chips").quests.resize(1);  // it comes once
  };
  game.Restart();
  GvntWithQuestRewards& event = Meet();
  event.GetSlotTask(event.GetQuestTaskSlots()[2])->TrackAction(80, 0);
  OpenBoard();
  game.Step(8);
  EXPECT_EQ(game.Text("permanent/card_01/card/plate/text"), "Новых заданий больше не будет");
}

TEST_F(QuestBoard, OffersNoBoxesWhenTheLastAreBought) {
  game.MoveCalendar(3 * game.HOUR);  // so that the last hour isn't before midnight, which brings new boxes
  // Going forward by all the remaining time but an hour leaves the event exactly one hour.
  game.Restart(Meet().SecondsLeft() - game.HOUR);
  GvntWithQuestRewards& event = Meet();
  while (event.progress().ClaimNextReward()) {
  }
  event.progress().SetSeenComplete(true);
  // The boxes are claimed after the main rewards, so nothing is left to buy on either track. Both
  // pages must say so, and a finished task must no longer bring up the board.
  GvntSpecialProgress& boxes = event.hub.special_progress->GetProgress(event);
  while (boxes.GetRewardsClaimed() < boxes.GetRewardsCount()) boxes.ClaimNextReward();
  event.ui_actions.SpecialShop();
  auto& board = game.Await<UIGvntQuestTasks>();
  EXPECT_EQ(game.Text("content_end/bottom_message/text_01"), "Все награды собраны!");
  board.ShowQuests();
  EXPECT_EQ(game.Text("content_tasks/bottom_message/text_01"), "Все награды собраны!");
  game.ComeHome();
  event.GetSlotTask(event.GetQuestTaskSlots()[1])->TrackAction(60, 0);
  game.Step(5);
  EXPECT_FALSE(UI::Exists<UIGvntQuestTasks>()) << "it comes with a task that is of no use";
  game.OpenLevel();
  EXPECT_FALSE(event.QuestProgressWillChangeOnNextAttemptAfterLevelStart()) << "it promises progress that is of no use";
}

TEST_F(QuestBoard, AnnouncesNoTaskAfterOneWhoseTimeWasUp) {
  // The task lasts an hour and the calendar moves by two, so it runs out undone, which must be
  // announced like the end of a chain.
  game.update = [](Configs& configs) { configs.Get<ConfGlobalQuest>("@gvnt/pirate21/quest/chips_1").duration = 3600; };
  game.Restart();
  Meet();
  game.MoveCalendar(2 * game.HOUR);
  OpenBoard();
  game.Step(8);
  EXPECT_EQ(game.Text("permanent/card_01/card/plate/text"), "Новых заданий больше не будет");
}

TEST_F(QuestBoard, ExchangesOneStepForEachTap) {
  const std::uint32_t picnic = Configs::ID("@item/festival/picnic"), stall = Configs::ID("@item/festival/stall");
  GvntWithQuestRewards& event = Meet();
  game.inventory().Add(TRICORN, 35);
  event.ui_actions.Shop();
  game.Await<UIGvntQuestTasks>();
  // The point is taken once, before the first tap, because the button hides during the purchase
  // and the later taps have to hit the same place.
  const Vec2 button = game.ScreenPoint("card_01/plate/btn_green");
  for (int taps = 0; taps < 3; ++taps) {
    game.Tap(button);
    game.Step(0.1f);
  }
  game.Step(6);
  // One price of 10 was taken from the 35. The other two taps fell while the first purchase was
  // still playing.
  EXPECT_EQ(Has(TRICORN), 25);
  EXPECT_EQ(Has(picnic), 1);
  EXPECT_EQ(Has(stall), 0);
  const GeoSocietyLocationManager& fair = *G::self->festival_zones->Get(EnumFestivalZone::GeoSociety);
  ASSERT_NE(fair.GetCurrentTheme(), nullptr) << "what was bought stands on the fair";
  EXPECT_TRUE(fair.HasAnyDecorForTheme(*fair.GetCurrentTheme()));
  game.Restart();
  // The purchase must have been saved, with one step claimed and one piece owned after the
  // restart.
  EXPECT_EQ(Meet().progress().GetRewardsClaimed(), 1);
  EXPECT_EQ(Has(picnic), 1);
}

TEST_F(QuestBoard, TellsOfAllThatAStepGives) {
  GvntWithQuestRewards& event = Meet();
  auto& steps = G::self->conf->Get<ConfGvntDecorShop>("@gvnt/pirate21/shop").exchange_sequence;
  // The record is changed before the shop opens, since a card reads its reward when it is built.
  steps.back().reward.push_back(IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 70));
  event.ui_actions.Shop();
  game.Await<UIGvntQuestTasks>();
  EXPECT_FALSE(game.IsShown("card_01/plate/icon_gift")) << "it gives one thing";
  game.Press("card_02/plate/icon_gift");
  EXPECT_TRUE(game.StepUntil([&] { return game.IsShown("bonus_01"); }, 2));
  EXPECT_FALSE(game.IsShown("bonus_02"));
  game.Tap({20, 20});
  game.Step(2);
  // The last card shows its reward by kinds. The added money has no icon of its own and joins the
  // group of icon_02, so the tooltip fills a second slot.
  game.Press("card_05/plate/icon_02");
  EXPECT_TRUE(game.StepUntil([&] { return game.IsShown("bonus_02"); }, 2)) << "two kinds beside the decor";
}

TEST_F(QuestBoard, PresentsADress) {
  GvntWithQuestRewards& event = Meet();
  auto& step = G::self->conf->Get<ConfGvntDecorShop>("@gvnt/pirate21/shop").exchange_sequence[0];
  step.reward = {IInventory::MakeItem(Configs::ID("@item/dress/rire/lanterns"), 1)};
  // The purse gets the price of this very step, so the test holds whatever the records ask for it.
  game.inventory().Add(SeparateAvailableItems(step.price));
  event.ui_actions.Shop();
  game.Await<UIGvntQuestTasks>();
  game.Press("card_01/plate/btn_green");
  game.Await<UIGvntClothesReward>();
}

TEST_F(QuestBoard, PresentsOnlyWhatThePlayerGets) {
  GvntWithQuestRewards& event = Meet();
  auto& step = G::self->conf->Get<ConfGvntDecorShop>("@gvnt/pirate21/shop").exchange_sequence[0];
  step.reward = {IInventory::MakeItem(Configs::ID("@item/dress/rire/lanterns"), 1),
                 IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 70)};
  // The dress hangs on a condition that doesn't hold, so the step should give the money alone and
  // open the window for that.
  step.reward[0].condition = vexa::Reference("offers", "mail_is_over");  // which is not there
  game.inventory().Add(SeparateAvailableItems(step.price));
  event.ui_actions.Shop();
  game.Await<UIGvntQuestTasks>();
  game.Press("card_01/plate/btn_green");
  game.Await<UIFestiveMilestoneRewardBase>();
  game.ComeHome();
  // The list of windows seen is asked, not what is open now, so a window that came and went on the
  // way home would be noticed too.
  EXPECT_FALSE(game.windows_seen.contains("UIGvntClothesReward"));
}

TEST_F(QuestBoard, GivesTheHouseBackWithTheLastReward) {
  GvntWithQuestRewards& event = Meet();
  // Four steps are claimed by hand and their items added, which leaves the fifth as the current
  // one with a button to press.
  for (int i = 0; i < 4; ++i) game.inventory().Add(*event.progress().ClaimNextReward());
  event.progress().items_seen_mask = 0x1e;
  game.inventory().Add(TRICORN, 50);
  event.ui_actions.Shop();
  game.Await<UIGvntQuestTasks>();
  game.Press("card_05/plate/btn_green");
  game.Step(5);
  game.ComeHome();
  const auto& gate = G::self->conf->Get<ProtoFestiveDecor>("@item/festive/gate_captain");
  EXPECT_EQ(Has(gate.id), 1);
  // The last piece must not only be owned but also be the chosen one in its slot.
  EXPECT_EQ(FestiveDecorState::GetSelectedDecor(gate.slot), &gate);
}

// The event's time may end with the last purchase, when the board would turn to the other track.
TEST_F(QuestBoard, ItsTimeMayEndWithTheLastPurchase) {
  GvntWithQuestRewards& event = Meet();
  for (int i = 0; i < 4; ++i) event.progress().ClaimNextReward();
  game.inventory().Add(TRICORN, 50);
  event.ui_actions.Shop();
  game.Await<UIGvntQuestTasks>();
  game.Step(3);
  game.Press("card_05/plate/btn_green");
  // The three days pass right after the press, while the purchase still plays. The test asks only
  // that the input isn't left locked when that is over.
  game.MoveCalendar(3 * game.DAY);
  game.Step(6);
  EXPECT_TRUE(UI::input_enabled());
}

TEST_F(QuestBoard, ComesByItselfOnceForARewardThatThePlayerLeaves) {
  Meet();
  // Ten is the price of the first step, so the board opens without a call from the test. After it
  // is closed it must not come back while the same reward can still be bought.
  game.inventory().Add(TRICORN, 10);
  game.Await<UIGvntQuestTasks>();
  game.Press("close_btn");
  game.Step(3);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
}

TEST_F(QuestBoard, AnEmptyPurseLeadsBackToItOrHome) {
  // The window for an empty purse has two ways out, and each is tried from a new purchase: its
  // close button leads back to the board, a tap in the corner leads home.
  const auto buy_in_vain = [&] {
    Meet().ui_actions.Shop();
    game.Await<UIGvntQuestTasks>();
    game.Press("card_01/plate/btn_green");
    game.Await<UIGvntQuestTasksNotEnoughResources>();
  };
  buy_in_vain();
  game.Press("close_btn");
  game.Await<UIGvntQuestTasks>();
  game.ComeHome();
  buy_in_vain();
  game.Tap({20, 20});
  game.Step(3);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
  EXPECT_TRUE(game.IsShown("pirate21/icon_btn"));
}

TEST_F(QuestBoard, ABoxLeadsBackToIt) {
  GvntWithQuestRewards& event = Meet();
  while (event.progress().ClaimNextReward()) {
  }
  event.progress().SetSeenComplete(true);
  game.Step(0.5f);
  EXPECT_TRUE(game.IsShown("icon_btn/image/bonus_plate"));
  // A box costs 10, so 12 pay for one and leave 2, too few for another.
  game.inventory().Add(TRICORN, 12);
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  event.ui_actions.SpecialShop();
  game.Await<UIGvntQuestTasks>();
  game.Press("card_01/plate/btn_green");
  game.Await<UIGvntBoosterBoxReward>();
  EXPECT_EQ(Has(TRICORN), 2);
  // The box needs several taps to open and give up its contents. The limit lets a window that
  // never closes fail at the next Await.
  for (int taps = 0; taps < 5 && UI::Exists<UIGvntBoosterBoxReward>(); ++taps) {
    game.Tap({600, 20});
    game.Step(2);
  }
  game.Await<UIGvntQuestTasks>();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 100);
}

TEST_F(QuestBoard, StopsWhenItsTimeIsOver) {
  // The price of the first step is still in the purse when the time ends. That is why closing the
  // board brings the notice, whose button leads back to a board that still sells.
  game.inventory().Add(TRICORN, 10);
  OpenBoard();
  game.MoveCalendar(3 * game.DAY);
  game.Step(5);
  EXPECT_EQ(game.Text("panel_anim/time_counter"), "Закончен");
  game.Press("close_btn");
  game.Await<UIGvntEndingNotice>();
  game.Press("green_btn");
  game.Await<UIGvntQuestTasks>();
  game.Press("card_01/plate/btn_green");
  game.Step(5);
  EXPECT_EQ(Has(Configs::ID("@item/festival/picnic")), 1);
}

TEST_F(QuestBoard, PaysALastTaskWhenTheEventIsOver) {
  GvntWithQuestRewards& event = Meet();
  GlobalQuestTask& task = *event.GetSlotTask(event.GetQuestTaskSlots()[3]);  // it doesn't begin anew each day
  // The pay is copied before the restart, after which the reference to the task must not be used.
  const std::int64_t pay = task.conf.reward;
  task.TrackAction(task.GetMaxProgress(), 0);
  game.Restart(3 * game.DAY);
  const auto is_told = [] { return UI::Exists<UIGvntQuestTasksEnding>(); };
  // Other windows may come first, so the way home is tried up to three times and stops as soon as
  // the ending is there.
  for (int i = 0; i < 3 && !is_told(); ++i) game.ComeHomeUnless(is_told);
  game.Await<UIGvntQuestTasksEnding>();
  EXPECT_EQ(Has(TRICORN), pay);
}

// What is left is enough for a box, but the boxes come after the main rewards.
TEST_F(QuestBoard, EndsWhenNothingCanBeBought) {
  // With the first reward claimed, the next main step is the second, which 12 can't pay, although
  // they would pay for a box at 10.
  game.inventory().Add(*Meet().progress().ClaimNextReward());
  game.inventory().Add(TRICORN, 12);
  game.Restart(3 * game.DAY);
  const auto is_told = [] { return UI::Exists<UIGvntQuestTasksEnding>(); };
  for (int i = 0; i < 3 && !is_told(); ++i) game.ComeHomeUnless(is_told);
  game.Await<UIGvntQuestTasksEnding>();
  game.Press("green_btn");
  game.Step(2);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
}

TEST_F(QuestBoard, TheIconLeadsToItUntilTheEventIsOver) {
  Meet();
  // The calendar goes a day forward and then the same day back, and the icon must lead to the
  // board both times.
  for (const int days : {1, -1}) {
    game.MoveCalendar(days * game.DAY);
    game.Press("pirate21/icon_btn");
    game.Await<UIGvntQuestTasks>();
    game.ComeHome();
  }
  EXPECT_TRUE(game.IsShown("seed_counter"));

  game.Restart(3 * game.DAY);
  for (int farewells = 0; farewells < 5 && game.IsShown("gvnt_anchor"); ++farewells) {  // other features end, too
    game.Step(5);
    game.ComeHome();
  }
  EXPECT_FALSE(game.IsShown("gvnt_anchor"));
  EXPECT_FALSE(game.IsShown("seed_counter"));
  // Another start checks that the farewell, once told, isn't told again.
  game.Restart();
  game.ComeHome();
  EXPECT_FALSE(UI::Exists<UIGvntQuestTasksEnding>());
}

TEST_F(QuestBoard, ScriptsAskHowTheEventStands) {
  constexpr int PIRATES = int(EnumGvntType::Pirate21), OTHER = int(EnumGvntType::DarkCastle21);
  // One claimed reward gives the script a count of 1 to report, which can't be mistaken for a
  // count that was never set.
  Meet().progress().ClaimNextReward();
  const std::pair<const char*, vexa::Expr> facts[] = {
      {"it runs", Call("GvntIsActive", PIRATES)},
      {"its story was told", Call("GvntHasSeenIntro", PIRATES)},
      {"it is taught", Call("GvntIsTutorialComplete", PIRATES)},
      {"it is the active one", Call("GvntGetActive") == PIRATES},
      {"time is left", Call("GvntSecondsLeft", PIRATES) >= 3600},
      {"a reward was claimed", Call("GvntGetRewardsClaimed", PIRATES) == 1},
      {"the player has met one event", Call("GetAmountUsedGvnt") == 1},
      {"another one is not there", Call("GvntSecondsLeft", OTHER) == 0},
      {"its icon shows", Call("UIIdleHudGetLeftIconsCount") >= 1},
      {"the fair has a place", Call("FestivalZoneGetCenter", int(EnumFestivalZone::GeoSociety)) != vexa::Nil},
  };
  // Each fact runs as a script of its own, so a failure names the one that doesn't hold and the
  // others are still checked.
  for (const auto& [about, fact] : facts) EXPECT_TRUE(RunLiveScript({vexa::Return(fact)})) << about;
  RunLiveScript({Call("UIShowCurrentGvnt")});
  game.Await<UIGvntQuestTasks>();
  EXPECT_TRUE(RunLiveScript({vexa::Return(Call("UIIsOpen", "UIGvntQuestTasks"))})) << "all boards have this type";
  game.ComeHome();
  RunLiveScript({Call("GeoSocietyPreviewShow", double(Configs::ID("@festival/theme/fair")), true)});
  game.Await<UIGeoSocietyIntro>();
}

TEST(QuestCard, TurnsForTheNextTaskWhileTheBoardIsOpen) {
  // Two ways to delay the next task by an hour: this one puts the wait between the tasks of a
  // chain, the other sets an interval on the task itself. The card must behave alike for both.
  const auto wait_in_a_chain = [](Configs& configs) {
    auto& chain = configs.Get<ConfGlobalQuestSequence>("@gvnt/pirate21/quests/chips");
    chain.force_wait_restart_interval = true;
    for (const std::uint32_t id : chain.quests) configs.Get<ConfGlobalQuest>(id).restart_interval = 3600;
  };
  const auto roll_anew = [](Configs& configs) {
    configs.Get<ConfGlobalQuest>("@gvnt/pirate21/quest/chips_1").regen_interval = 3600;
  };
  // The two lambdas have different types, so they are wrapped in std::function to stand in one
  // list.
  for (const std::function<void(Configs&)>& update : {std::function(wait_in_a_chain), std::function(roll_anew)}) {
    PlayedGame game(WithEvent(EnumGvntType::Pirate21));
    game.update = update;
    game.Restart();
    auto& event = dynamic_cast<GvntWithQuestRewards&>(MeetEvent(game, EnumGvntType::Pirate21));
    event.GetSlotTask(event.GetQuestTaskSlots()[2])->TrackAction(80, 0);
    event.ui_actions.Main();
    game.Await<UIGvntQuestTasks>().ShowQuests();
    game.Step(6);
    game.Await<UIGvntQuestTasks>().ShowQuests();  // the reward has led to the other page
    EXPECT_FALSE(game.IsShown("permanent/card_01/card/plate/text_title"));
    game.MoveCalendar(3600);
    game.Step(3);
    EXPECT_TRUE(game.IsShown("permanent/card_01/card/plate/text_title"));
  }
}

TEST(EventEnding, IsAnnouncedOnceWhereNoNoticeFollows) {
  PlayedGame game(WithEvent(EnumGvntType::SlaggersBirthday));
  GvntBase& event = MeetEvent(game, EnumGvntType::SlaggersBirthday);
  // The settings are reachable only as const here, so the cast empties the notice in place. With
  // no notice to follow, closing the ending itself has to confirm it.
  const_cast<ConfGvntUIActions&>(event.ui_actions_conf).ending_notice = {};
  event.ui_actions.Ending();
  game.Await<UIGvntEnding>();
  game.Press("close_btn");
  game.ComeHome();
  EXPECT_TRUE(event.progress().is_ending_confirmed);
}

TEST(QuestBoardShop, SaysWhatIsNeitherDecorNorABox) {
  PlayedGame game(WithEvent(EnumGvntType::DarkCastle21));
  GvntBase& event = MeetEvent(game, EnumGvntType::DarkCastle21);
  auto& steps = G::self->conf->Get<ConfGvntDecorShop>("@gvnt/dark_castle21/special_shop").exchange_sequence;
  // With neither decor nor a box, LookOfReward falls back to the first item and takes its name
  // from the reward, here the amount of 70.
  steps[0].reward = {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 70)};
  while (!event.progress().IsProgressCompleted()) event.progress().ClaimNextReward();
  event.ui_actions.SpecialShop();
  ASSERT_TRUE(game.WaitFor("UIGvntQuestTaskV2SpecialShop"));
  EXPECT_EQ(game.Text("reward_panel/text_title"), "70");
}

TEST(QuestBoardShop, PromisesNewBoxesOnlyWhileTheEventRuns) {
  GameState state = WithEvent(EnumGvntType::DarkCastle21);
  state.date = 3 * PlayedGame::HOUR;  // so that the last hour isn't before midnight, which brings new boxes
  PlayedGame game(std::move(state));
  for (const bool is_last_day : {false, true}) {
    GvntBase& event = MeetEvent(game, EnumGvntType::DarkCastle21);
    while (!event.progress().IsProgressCompleted()) event.progress().ClaimNextReward();
    event.ui_actions.SpecialShop();
    ASSERT_TRUE(game.WaitFor("UIGvntQuestTaskV2SpecialShop"));
    EXPECT_EQ(game.IsShown("reward_panel/time_counter_bottom"), !is_last_day);
    // The second round begins with an hour of the event left, too short for another reset, so the
    // timer below the reward must be gone.
    game.Restart(event.SecondsLeft() - 3600);
  }
}

TEST(QuestBoardShop, GoesOnAfterAPresent) {
  PlayedGame game(WithEvent(EnumGvntType::DarkCastle21));
  auto& event = dynamic_cast<GvntWithQuestRewards&>(MeetEvent(game, EnumGvntType::DarkCastle21));
  auto& steps = G::self->conf->Get<ConfGvntDecorShop>("@gvnt/dark_castle21/special_shop").exchange_sequence;
  steps[0].reward = {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 70)};
  while (!event.progress().IsProgressCompleted()) event.progress().ClaimNextReward();
  // The purse holds enough for the first box step. No button is pressed below: the board makes the
  // exchange by itself once it is open, and the window with the present follows.
  game.inventory().Add(event.GetCollectionCurrency(), 10);
  event.ui_actions.SpecialShop();
  game.Await<UIFestiveMilestoneRewardBase>();
  // The number of taps that the present needs isn't fixed, so the loop goes on until it closes,
  // with a limit.
  for (int taps = 0; taps < 5 && UI::Exists<UIFestiveMilestoneRewardBase>(); ++taps) {
    game.TapAnything();
    game.Step(2);
  }
  EXPECT_TRUE(game.WaitFor("UIGvntQuestTaskV2SpecialShop", 5));
}

TEST(QuestBoardShop, PresentsAllThatAStepGives) {
  const char *const decor = "@item/festival/harvest_table", *const box = "@gvnt/quest_events/box_small";
  // Decor and a box are presented in different ways, and the dress that comes with them must get
  // its own window after either.
  for (const char* const main : {decor, box}) {
    PlayedGame game(WithEvent(EnumGvntType::DarkCastle21));
    auto& event = dynamic_cast<GvntWithQuestRewards&>(MeetEvent(game, EnumGvntType::DarkCastle21));
    auto& steps = G::self->conf->Get<ConfGvntDecorShop>("@gvnt/dark_castle21/shop").exchange_sequence;
    steps[0].reward = {IInventory::MakeItem(Configs::ID(main), 1),
                       IInventory::MakeItem(Configs::ID("@item/dress/rire/lanterns"), 1)};
    game.inventory().Add(event.GetCollectionCurrency(), 10);
    event.ui_actions.Main();
    for (int taps = 0; taps < 10 && !UI::Exists<UIGvntClothesReward>(); ++taps) {
      game.Step(2);
      // Only the window of a box waits for a tap here; in the round with decor the loop just lets
      // time pass.
      if (UI::Exists<UIGvntBoosterBoxReward>()) game.TapAnything();
    }
    EXPECT_TRUE(UI::Exists<UIGvntClothesReward>()) << main;
  }
}

TEST(QuestBoardShop, CountsThePieceThatItPresents) {
  PlayedGame game(WithEvent(EnumGvntType::DarkCastle21));
  auto& event = dynamic_cast<GvntWithQuestRewards&>(MeetEvent(game, EnumGvntType::DarkCastle21));
  // The purse holds the first price, so the board buys while it opens, and the piece on show must
  // already count as 1 of 4.
  game.inventory().Add(event.GetCollectionCurrency(), 10);
  event.ui_actions.Main();
  game.Await<UIGvntGeoSocietyShop>();
  game.Step(3);
  EXPECT_EQ(game.Text("plate_01/text_counter"), "Собрано украшений: 1/4");
}

TEST(QuestBoardShop, GivesTheHouseBackToWhoWantsToLookAtIt) {
  PlayedGame game(WithEvent(EnumGvntType::DarkCastle21));
  GvntBase& event = MeetEvent(game, EnumGvntType::DarkCastle21);
  // The HUD is closed beforehand, so that finding it at the end proves that the view button has
  // brought it back.
  UI::Close<UIIdleHud>({.immediately = true});  // as its story does
  event.ui_actions.Shop();
  game.Press("view_btn");
  game.Step(1);
  EXPECT_TRUE(GameModeIdle::IdleHUDExists());
}

}  // namespace
}  // namespace game
