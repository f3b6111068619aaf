// The sample story, played on the rig.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "common/in_game_events.h"
#include "common/settings.h"
#include "engine/device/preferences.h"
#include "progression/pets.h"
#include "progression/record_names.h"
#include "records/progression/tutorials.h"
#include "records/save/state.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "save/game_data.h"
#include "save/version_upgrades.h"
#include "testing/game/played_game.h"
#include "testing/game/story_player.h"
#include "testing/game/story_progress.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "world/characters/character_state_manager.h"
#include "world/hud/ui_idle_hud_base.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/quests/gvnt_story_lock.h"
#include "world/quests/quest_system.h"
#include "world/quests/story_lock.h"
#include "world/quests/windows/ui_quest_list.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/quests/windows/ui_quest_not_enough_stars.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"
#include "world/story/story_manager.h"
#include "world/story/story_migration.h"
#include "world/story/story_rewind_util.h"
#include "world/story/windows/ui_quest_to_be_continued.h"

namespace game {
namespace {

// What can be seen of each thing in the house, by its path.
std::map<std::string, std::string> LookAtTheHouse() {
  // Rooms are ensured first, so that the walk below finds their objects whether or not the player
  // has been there.
  Location& house = *G::self->location_context->current_location();
  for (const char* room : {"hall", "kitchen", "sorting_room", "backyard"}) house.EnsureRoom(room);
  std::map<std::string, std::string> things;
  const std::function<void(SceneObject&)> look = [&](SceneObject& object) {
    if (const auto* thing = object.Get<LocationObject>())
      things[object.Path()] = object.IsActiveSelf() ? "state " + std::to_string(std::max(thing->state, 0)) : "gone";
    for (int i = 0; i < object.ChildCount(); ++i) look(object.Child(i));
  };
  look(house.Owner());
  return things;
}

// Without leaving the program: what a test has changed in the configuration stays.
void RestartInPlace(PlayedGame& game) {
  // The restarted game has to find the present progress in the local save.
  G::self->SaveStateLocal();
  G::self->RestartGame();
  game.WaitFor("UITitleScreen");
  game.Press("green_btn_anchor/green_btn");
}

struct Playthrough {
  std::map<std::string, std::string> house;
  DataGame save;
  int tasks = 0;
  std::int64_t stars_paid = 0;
  std::int64_t sledgehammers = 0;  // only chapters' chests give them
};

// Wins levels when stars are short; the run that is killed is given them. Every third task is taken up at its mark, the
// others in the book.
Playthrough PlayTheStory(bool kills) {
  PlayedGame game({.is_new_game = true});
  StoryPlayer player(game);
  Playthrough played;
  const auto sledgehammers = [&] { return game.inventory().GetTotalAmount(Configs::ID("@m3/boosters/sledgehammer")); };
  // Starts at minus what the player owns, and the amount at the end is added below. With 2 at
  // first and 5 at last, -2 + 5 leaves the 3 that were gained.
  played.sledgehammers = -sledgehammers();
  player.WatchToTheEnd();
  for (; !G::self->main_story->IsComplete(); ++played.tasks) {
    SCOPED_TRACE(StoryPlayer::NextQuest().conf->strid);
    // A copy, taken before the task is played: afterwards NextQuest may name another quest, and
    // the cost is still needed for the check on the house.
    const std::vector<ItemAmount> cost = StoryPlayer::NextQuest().GetCurrentTask().conf->cost;
    // With the cost given, the loop below finds it paid for and no level is played.
    if (kills) game.inventory().Add(cost);
    while (!game.inventory().Has(cost)) game.WinLevel();
    // Read after the levels are won, so their stars don't hide what the task takes.
    const std::int64_t stars_before = game.Has(EnumStock::M3_STAR);
    const auto house_before = LookAtTheHouse();
    if (played.tasks % 3 == 2)
      player.StartAtMark();
    else
      player.StartInBook();
    player.FinishTask();
    if (kills) {  // in its cutscene, or in what follows that
      game.Step(0.5f);
      // Spreads the kills over different moments: 0, 6, 12 or 18 further steps, then from the
      // start again. Task 5 gives 5 % 4 * 6 = 6, so the condition answers false six times and true
      // at the seventh asking.
      int steps = played.tasks % 4 * 6;
      player.WatchUntil([&] { return steps-- <= 0; });
      game.Kill();
    }
    player.WatchToTheEnd();
    // Measured after the kill and whatever followed it, so a payment that was lost or taken twice
    // shows in the sum.
    played.stars_paid += stars_before - game.Has(EnumStock::M3_STAR);
    EXPECT_TRUE(cost.empty() || LookAtTheHouse() != house_before) << "Nothing to see for the stars";
    // Without this a story that hands out finished tasks again would keep the loop going forever.
    game.Require(played.tasks < StoryPlayer::TASKS, "Tasks come again");
  }

  // The book must lead to the same window a second time, not just when the story has newly ended.
  for (int reading = 0; reading < 2; ++reading) {
    player.StartInBook();
    game.Await<UIQuestToBeContinued>();
    game.Press("green_btn");
  }
  game.ComeHome();
  played.house = LookAtTheHouse();
  played.sledgehammers += sledgehammers();
  G::self->game_data->FillState(played.save);
  return played;
}

// Plays the whole story twice, once undisturbed and once with a kill in every task, and expects
// the same house, decor and quest rows. A third game is set up with all tasks done instead of
// playing them, which shows that skipping leaves the house as watching does.
TEST(SampleStory, EndsInTheSameHouseHoweverOftenItIsKilled) {
  const Playthrough calm = PlayTheStory(false), killed = PlayTheStory(true);
  for (const Playthrough* played : {&calm, &killed}) {
    EXPECT_EQ(played->tasks, StoryPlayer::TASKS);
    EXPECT_EQ(played->stars_paid, 38);
    EXPECT_EQ(played->sledgehammers, 3);
    EXPECT_EQ(played->save.character_facts.size(), 9u);
  }
  EXPECT_EQ(calm.house, killed.house);
  EXPECT_TRUE(calm.save.decor == killed.save.decor);
  // The rows may come back in another order after a kill; what counts is that they are the same
  // ones.
  EXPECT_TRUE(std::ranges::is_permutation(calm.save.quest_tasks, killed.save.quest_tasks));

  PlayedGame skipped({.tasks_done = StoryPlayer::TASKS});
  skipped.ComeHome();
  EXPECT_EQ(LookAtTheHouse(), calm.house) << "cutscenes leave the same when they are not played";
}

TEST(SampleStory, LeadsFromATaskThatCantBePaidToTheNextLevel) {
  // Both ways to start a task must end alike, so each gets a game of its own.
  for (const auto start : {&StoryPlayer::StartAtMark, &StoryPlayer::StartInBook}) {
    PlayedGame game;
    StoryPlayer player(game);
    (player.*start)();
    game.Await<UIQuestNotEnoughStars>();
    game.Press("plate/btn");
    EXPECT_TRUE(game.WaitFor("UIM3LevelDescription")) << game.OpenWindows();
    // The book must not stay open over the level's window, whichever way the player came.
    EXPECT_FALSE(UI::Exists<UIQuestList>());
  }
}

TEST(SampleStory, TakesANewPlayerByTheHandToTheFirstTask) {
  PlayedGame game({.is_new_game = true});
  StoryPlayer player(game);
  const auto follow_the_hand = [&] {
    player.WatchUntil([] { return UI::Exists<UITutorialBubble>(); });
    game.Step(1.5f);
    // Taps the spot where the hand is drawn rather than a button by name, so a hand that points to
    // the wrong place makes the test fail.
    game.Tap(game.ScreenPoint(*FindRecursive(UI::Find<UITutorialBubble>()->Owner(), "tapping_hand(Clone)")));
    game.Step(1.5f);
  };
  follow_the_hand();
  ASSERT_TRUE(UI::Find(WindowClass::Named("UIM3LevelDescription"))) << game.OpenWindows();
  game.WinLevel();
  follow_the_hand();
  game.Press("achive_btn");
  // The sofa is next, which shows that the task before it was done by following the hand alone.
  EXPECT_EQ(StoryPlayer::NextQuest().conf->strid, "@quest/01/intro/0020_sofa");
}

TEST(SampleStory, KeepsTheStarOfAChoiceThatIsGivenUp) {
  PlayedGame game({.stock = {{EnumStock::M3_STAR, 1}}, .tasks_done = 1});
  StoryPlayer player(game);
  player.StartInBook();
  ASSERT_TRUE(game.WaitFor("UIDecorSelection"));
  // Leaves in the middle of the choice. The star must still be there and the quest must have its
  // mark again, or the player couldn't come back to it; the count goes from 1 to 0 only when the
  // choice is made below.
  game.ComeHome();
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), 1);
  EXPECT_TRUE(UIQuestMarker::FindFor(StoryPlayer::NextQuest()));
  player.StartAtMark();
  player.FinishTask();
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), 0);
}

TEST(SampleStory, GivesUpATaskWhoseLessonALevelHasCutOff) {
  PlayedGame game({.level = 5, .tasks_done = 2});
  StoryPlayer(game).StartAtMark();
  game.Await<UITutorialBubble>();
  // Makes sure that there is a task to give up; otherwise the check at the end would pass without
  // proving anything.
  ASSERT_TRUE(G::self->quests()->task_context.InProgress());
  G::self->tutorial->Clear();  // as a level does when it begins
  game.LoseLevel();
  game.ComeHome();
  EXPECT_FALSE(G::self->quests()->task_context.InProgress());
  EXPECT_TRUE(UIQuestMarker::FindFor(StoryPlayer::NextQuest()));
}

TEST(SampleStory, KeepsWhatATaskLeadsToUntilTheLevelThatDidItIsLeft) {
  PlayedGame game({.level = 7, .tasks_done = 2});
  game.OpenLevel();
  const std::uint32_t lesson = StoryPlayer::NextQuest().GetCurrentTask().GetActionArg();
  // Reports the lesson that the next task waits for while the level is still open, so the task is
  // done behind the level.
  G::self->in_game_events->Fire(EnumInGameEvent::TutorialComplete, lesson, lesson);
  game.WinOpenLevel();
  StoryPlayer(game).WatchToTheEnd();
  EXPECT_EQ(StoryPlayer::NextQuest().conf->strid, "@quest/01/intro/0040_door");
  // Nothing that the task led to may be left waiting once it has been watched at home.
  EXPECT_TRUE(G::self->story_manager()->GetSchedule().empty());
}

TEST(SampleStory, LeafsThroughTheBookAndComesBackToTheHud) {
  PlayedGame game({.tasks_done = 2});
  StoryPlayer(game).OpenBook();
  game.Press("icon2");
  game.Step(1);
  EXPECT_TRUE(game.IsShown("gift_message_bonus"));
  game.Tap(Vec2{20, 20});
  game.Step(1);

  game.Press("character_btn");
  ASSERT_TRUE(game.WaitFor("UICharacterDiary"));
  // The text that UIBookPage::ShowCount writes, for a player with two tasks done.
  EXPECT_EQ(game.Text("character_diary(Clone)/ui_safe_area/top_panel_anchor/top_panel_anim/scrollbar/text"), "2/3");
  game.Press("character_plate_anim");
  ASSERT_TRUE(game.WaitFor("UICutsceneCharacterFact"));
  game.PressBack();
  game.Step(1);

  game.Press("item_btn");
  ASSERT_TRUE(game.WaitFor("UIStoryItemsCollection"));
  for (int reading = 0; reading < 2; ++reading) {
    game.Press("plate_01_anim");
    ASSERT_TRUE(game.WaitFor("UINewspaperSimple")) << game.OpenWindows();
    // UI::Any also finds a newspaper that is still on its way out; the second reading may begin
    // only after that is gone.
    StoryPlayer(game).WatchUntil([] { return !UI::Find(WindowClass::Named("UINewspaperSimple"), UI::Any); });
    game.Step(1);
  }
  game.Press("backwards_btn");
  game.Step(1);
  EXPECT_TRUE(game.IsAtHome()) << game.OpenWindows();
  // Pages that turn to another leave the HUD hidden, so it is the last one, closed by the back
  // button, that must bring it back.
  EXPECT_FALSE(UIIdleHudBase::IsHidden());
}

TEST(SampleStory, HoldsFeaturesBackUntilTheCobwebsAreGone) {
  // Pairs of tasks done and tasks that still hold features back. Not every task counts: two done
  // take one off the three. Past the last of them the count stays at 0, as the pair with 20 shows.
  for (const auto& [tasks_done, left] : {std::pair{0, 3}, {2, 2}, {4, 1}, {5, 0}, {20, 0}}) {
    PlayedGame game({.tasks_done = tasks_done});
    const StoryLock<ProtoQuest> lock(G::self->conf.Get(), &game.inventory());
    EXPECT_EQ(lock.CountTasksToCompleteStory(), left) << tasks_done;
    EXPECT_EQ(lock.CheckState(0), left > 0 ? StoryLockState::CanOpen : StoryLockState::Open);
  }
}

TEST(SampleStory, TellsNobodyToOpenAFeatureThatIsOpenByThen) {
  // With four tasks done one is left, as in the test above, so the announcement has a reason when
  // it is asked for and has lost it when it could be shown.
  PlayedGame game({.level = 7, .stock = {{EnumStock::M3_STAR, 1}}, .tasks_done = 4});
  game.ComeHome();
  StoryLock<ProtoQuest> lock(G::self->conf.Get(), &game.inventory());
  lock.TryShowStoryLockAnnouncement(0, 3600, true);
  game.Step(1.3f);  // it waits for a quiet moment now
  G::self->quests()->task_context.StartTask(StoryPlayer::NextQuest());
  StoryPlayer(game).WatchToTheEnd();
  EXPECT_EQ(lock.CountTasksToCompleteStory(), 0);
  // Gives an announcement that still waits the time to appear; without it the check would come too
  // early to catch one.
  game.Step(3);
  EXPECT_FALSE(game.windows_seen.contains("UIAnnouncementAboutStoryLock"));
}

TEST(SampleStory, HoldsLiveEventsBackByLevelAsWell) {
  PlayedGame game;
  std::uint32_t level = 0;
  GvntStoryLock lock(
      G::self->conf.Get(), &game.inventory(), 21, [&] { return level; }, *G::self->ab_testing);
  const auto state_at = [&](std::uint32_t reached) {
    level = reached;
    return lock.CheckState(0);
  };
  // The level comes first: 20 is one short of 21 and closes the lock whatever the story says. At
  // 21 the story decides, and its unfinished tasks give CanOpen.
  EXPECT_EQ(state_at(20), StoryLockState::Close);
  EXPECT_EQ(state_at(21), StoryLockState::CanOpen);
  lock.debug_skip_level_check = true;
  EXPECT_EQ(state_at(1), StoryLockState::CanOpen);
  game.Set(Settings::USE_STORY_LOCK, false);
  // Turning the setting off opens the lock though the story is as unfinished as before.
  EXPECT_EQ(state_at(1), StoryLockState::Open);
}

TEST(SampleStory, CallsTheCatWhatThePlayerHasNamedHim) {
  PlayedGame game;
  G::self->pets->ChangeName(Configs::ID("@characters/ferret"), "Сургучик");
  // The name must come back from the save, not merely from memory.
  game.Restart();
  // The new name begins with the old one, so a replacement that looked again at its own result
  // would turn "Сургучик" into "Сургучикик". Each place must be replaced once.
  EXPECT_EQ(Pets::ApplyPetNames(*G::self->conf, "Сургуч! Сургуч?"), "Сургучик! Сургучик?");
  G::self->pets->ChangeName(Configs::ID("@characters/ferret"), "<size=0>");
  EXPECT_EQ(Pets::ApplyPetNames(*G::self->conf, "Сургуч!"), "<lt>size=0>!") << "a name is no markup";
}

TEST(SampleStory, RewindsTheHouseWithTheQuestsEitherWay) {
  std::map<std::string, std::string> at_the_pots;
  {
    // The block ends this game before the next is made, as both would use the one G::self.
    PlayedGame game({.tasks_done = 14});
    at_the_pots = LookAtTheHouse();
  }
  // From 1 the rewind goes forward to the fourteenth task, from 30 it goes back; both must give
  // the house of a player who came there by playing on.
  for (const int tasks_done : {1, 30}) {
    PlayedGame game({.level = 7, .tasks_done = tasks_done});
    const auto& kitchen = G::self->conf->Get<ProtoStoryChapter>("@story/02/kitchen");
    StoryRewindUtil::selected_rewind_option({{kitchen.id, kitchen.nodes[2]}});
    game.Restart();
    game.ComeHome();
    EXPECT_EQ(StoryPlayer::NextQuest().conf->strid, "@quest/02/kitchen/0020_pots");
    EXPECT_EQ(LookAtTheHouse(), at_the_pots);
    // The story is moved, the level is not.
    EXPECT_EQ(game.level(), 7);
    // The choice must be used up, or every later start would bring the player back here.
    EXPECT_FALSE(StoryRewindUtil::selected_rewind_option());
  }
}

TEST(SampleStory, GetsBackWhatItsCutscenesLeftAfterAnUpgrade) {
  PlayedGame game({.tasks_done = 20});
  const auto house = LookAtTheHouse();
  // Sets the crates back by hand, as if what their cutscene did had been lost; the forced
  // migration at the restart has to make it good.
  StoryRewindUtil::ApplyStateForLocationObject("locations_mansion/visual(Clone)/hall/crates", true, 0);
  Preferences::Get().SetInt(StoryMigration::PREF_KEY_FORCE, 1);
  // Written out at once, so that the restarted game is sure to find the flag.
  Preferences::Get().Flush();
  game.Restart();
  EXPECT_EQ(LookAtTheHouse(), house);
}

TEST(SampleStory, LeavesACutsceneThatIsStillDueToItselfAfterAnUpgrade) {
  PlayedGame game({.stock = {{EnumStock::M3_STAR, 1}}, .tasks_done = 0});
  const auto house = LookAtTheHouse();
  StoryPlayer player(game);
  player.StartInBook();
  player.FinishTask();
  // Stops shortly after the task is done, while its cutscene is still due. The migration then runs
  // over a story whose task is complete but whose scene hasn't been seen, and must leave that
  // scene's changes to the scene.
  game.Step(0.3f);
  Preferences::Get().SetInt(StoryMigration::PREF_KEY_FORCE, 1);
  Preferences::Get().Flush();
  game.Kill();
  EXPECT_EQ(LookAtTheHouse(), house) << "the crates are carried out before the player's eyes";
}

TEST(SampleStory, BeginsAChapterWithoutThoseWhoLeftWithTheOneBefore) {
  const std::uint32_t guest = Configs::ID("@characters/hill");
  const auto has_guest = [&] {
    const auto& cast = G::self->character_states->states();
    return std::ranges::any_of(cast, [&](const auto& row) { return row.character_id == guest && row.is_active != 0; });
  };
  // The guest must be gone both when the chapter simply goes on and when the game is killed on the
  // way.
  for (const bool kills : {false, true}) {
    PlayedGame game({.level = 7, .tasks_done = 12});
    const std::uint32_t last_scene = Configs::ID("@cutscenes/hall/counter");
    // Puts the guest into the cast by hand, as active since the last scene of the chapter before.
    G::self->character_states->SaveCharacterState(guest, last_scene, true);
    game.ExpectError("Don't find timeline for characters_hill");
    StoryPlayer player(game);
    player.StartInBook();
    player.FinishTask();
    game.Step(3);
    if (kills) game.Kill();
    player.WatchToTheEnd();
    EXPECT_FALSE(has_guest()) << kills;

    // Now the scene itself names the guest, in its cast and with a timeline. Applying the changes
    // of all nodes goes through the old scenes again, and could bring the guest back by this one.
    auto& scene = G::self->conf->Get<CutsceneProtoScene>(last_scene);
    scene.characters.push_back(guest);
    scene.timelines.emplace_back().target = GetSceneName(G::self->conf->Get<ProtoCharacter>(guest));
    StoryMigrationAllNodes(*G::self->main_story, std::make_unique<RunUpgrade>(),
                           StoryRewindUtil::ApplySingleCutsceneChanges)
        .Apply();
    EXPECT_FALSE(has_guest()) << "nor does an upgrade bring them back";
  }
}

// An update may put in a quest where the player has passed already, or the player may take the shorter way.
TEST(SampleStory, PaysOnceForAChapterOfWhichSomethingWasNotDone) {
  PlayedGame game({.level = 7, .stock = {{EnumStock::M3_STAR, 1}}, .tasks_done = 11});
  // Opens up a task far behind the player, so that the chapter is finished with a gap in it.
  G::self->quests()->GetById(Configs::ID("@quest/01/intro/0010_crates"))->tasks[0].complete = false;
  const std::uint32_t prize = Configs::ID("@m3/boosters/hbbomb");
  const std::int64_t before = game.inventory().GetTotalAmount(prize);
  StoryPlayer player(game);
  player.StartInBook();
  player.FinishTask();
  player.WatchToTheEnd();
  // The reward must neither be held back by the gap nor be given again at the next start: exactly
  // one more than before.
  game.Restart();
  game.ComeHome();
  EXPECT_EQ(game.inventory().GetTotalAmount(prize), before + 1);
}

TEST(SampleStory, TakesTheMarkOfAQuestAwayThatOutlivesItsChapter) {
  PlayedGame game({.level = 7, .stock = {{EnumStock::M3_STAR, 2}}, .tasks_done = 3});
  game.ComeHome();
  // Starts a quest of a later chapter while the story is still in the first, so the quest isn't
  // one that the story's present place would look after.
  Quest& quest = G::self->quests()->StartQuest(Configs::ID("@quest/03/letters/0010_boards"), nullptr);
  game.Step(1);
  UIQuestMarker::FindFor(quest)->ShowQuestObjective();
  game.Press("achive_btn");
  game.Step(5);
  EXPECT_TRUE(quest.IsComplete());
  EXPECT_FALSE(UIQuestMarker::FindFor(quest)) << "it would take another star";
}

TEST(SampleStory, BeginsAnewWithTheHouseAsItWasWhenItsFirstLessonWasCutOff) {
  PlayedGame game({.level = 3, .tasks_done = 0});
  // Taken before the story is moved on, as this is the house that the player must come back to.
  const auto house = LookAtTheHouse();
  StoryProgress::Skip(2, 0);
  const auto& lesson = G::self->conf->Get<ProtoTutorial>("@tutorials/story/redecorate");
  // Makes the lesson count as not done, which together with the two settings on the node below
  // calls for the beginning to be played again.
  G::self->tutorial->SetNewTutorialState(lesson, EnumTutorialState::Inactive);
  auto& node = G::self->conf->Get<ProtoStoryChapter>("@story/01/intro/intro").nodes[2];
  node.replay_intro_until_tutorial_complete = true;
  node.force_tutorial_id = lesson.id;
  // A full restart would lose the changed node; this one keeps it.
  RestartInPlace(game);
  StoryPlayer(game).WatchToTheEnd();
  EXPECT_EQ(StoryPlayer::NextQuest().conf->strid, "@quest/01/intro/0010_crates");
  // The level goes back too, from 3 to 1, unlike in a rewind that the player has chosen.
  EXPECT_EQ(game.level(), 1);
  EXPECT_EQ(LookAtTheHouse(), house);
}

TEST(SampleStory, GoesOnBehindWhateverCurtainACutsceneHas) {
  PlayedGame game({.level = 7, .stock = {{EnumStock::M3_STAR, 5}}, .tasks_done = 3});
  game.ComeHome();
  std::vector<ConfQuestStoryNode>& nodes = G::self->conf->Get<ProtoStoryChapter>("@story/01/intro/intro").nodes;
  // Plays one task for each transition mode there is. The three tasks done before and five modes
  // make the 8 expected below, so a new mode means raising that number and perhaps the stars.
  for (const EnumItem& curtain : tableOf(EnumSceneTransitionMode::Fan)) {
    SCOPED_TRACE(curtain.name);
    // All nodes are changed, so it doesn't matter which of them the next task belongs to.
    for (ConfQuestStoryNode& node : nodes) node.outro_transition_mode = EnumSceneTransitionMode(curtain.value);
    StoryPlayer player(game);
    player.StartInBook();
    player.FinishTask();
    player.WatchToTheEnd();
  }
  EXPECT_EQ(G::self->quests()->GetCurrentlyCompleteTasksCount(), 8);
}

TEST(SampleStory, GivesTheScreenToATaskThatStartsByItself) {
  PlayedGame game({.level = 7, .stock = {{EnumStock::M3_STAR, 9}}, .tasks_done = 3});
  game.ComeHome();
  for (ConfQuestStoryNode& node : G::self->conf->Get<ProtoStoryChapter>("@story/01/intro/intro").nodes)
    node.auto_start_quest = true;
  // The story has to start again with the changed nodes for the quest to begin by itself.
  RestartInPlace(game);
  StoryPlayer player(game);
  // This window belongs to the task that starts unasked. By then the bar for the earned chest must
  // not have been shown, as it would compete with the task for the screen.
  player.WatchUntil([] { return UI::Find(WindowClass::Named("UIPet")) != nullptr; });
  EXPECT_FALSE(game.windows_seen.contains("UIQuestProgressBar")) << "the fourth task has earned a chest";
  player.FinishTask();
  EXPECT_TRUE(G::self->story_manager()->PointIsInProgress());
}

TEST(SampleStory, OpensNoChestForAChapterWithoutRewards) {
  PlayedGame game({.level = 7, .stock = {{EnumStock::M3_STAR, 1}}, .tasks_done = 11});
  game.ComeHome();
  // Zero stands for no rewards. The twelfth task ends the chapter, and the story must go on to the
  // kitchen without opening a reward window that would have nothing in it.
  G::self->conf->Get<ProtoStoryChapter>("@story/01/intro/intro").rewards = 0;
  RestartInPlace(game);
  StoryPlayer player(game);
  player.StartInBook();
  player.FinishTask();
  player.WatchToTheEnd();
  EXPECT_EQ(StoryPlayer::NextQuest().conf->strid, "@quest/02/kitchen/0000_page");
  EXPECT_FALSE(game.windows_seen.contains("UIQuestReward"));
}

}  // namespace
}  // namespace game
