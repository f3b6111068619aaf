#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "testing/game/story_player.h"
#include "testing/visits/visits.h"
#include "tutorials/tutorial.h"

namespace game {
namespace {

using Lead = std::function<void(PlayedGame&)>;

GameState StoryAt(const char* name, const char* about, int tasks, Lead lead = {}, int stars = 3) {
  return {.name = name,
          .about = about,
          .level = tasks + 1,
          .stock = {{EnumStock::M3_STAR, stars}},
          .tasks_done = tasks,
          .knows_everything = true,
          .lead = std::move(lead)};
}

GameState BehindTheStory(const char* name, const char* about, Lead lead) {
  GameState state = StoryAt(name, about, 40, std::move(lead));
  state.tasks_done = GameState::WHOLE_STORY;
  return state;
}

Lead ToTab(const char* tab, const char* window) {
  return [=](PlayedGame& game) {
    StoryPlayer(game).OpenBook();
    game.Press(tab);
    game.Require(game.WaitFor(window), "The page does not come");
  };
}

Lead ThroughTaskTo(const char* window) {
  return [=](PlayedGame& game) { StoryPlayer(game).DoTaskUntil(window); };
}

}  // namespace

void AddStoryVisits(Visits& visits) {
  const Lead open_book = [](PlayedGame& game) { StoryPlayer(game).OpenBook(); };
  const Lead come_home = [](PlayedGame& game) { game.ComeHome(); };
  const Lead turn_page = [](PlayedGame& game) {
    StoryPlayer(game).StartInBook();
    game.Step(4);
  };
  const Lead choose_decor = [](PlayedGame& game) {
    G::self->tutorial->SetNewTutorialState(G::self->conf->Get<ProtoTutorial>("@tutorials/story/decor"),
                                           EnumTutorialState::Inactive);
    StoryPlayer(game).StartInBook();
    game.WaitFor("UITutorialBubble");
  };
  visits.insert(
      visits.end(),
      {StoryAt("story_hall", "the hall, with two tasks to choose from", 4, come_home),
       StoryAt("story_kitchen", "the second chapter, half done", 19, come_home),
       StoryAt("story_letters", "the third chapter, half done", 33, come_home),
       BehindTheStory("story_end", "the restored house", come_home),
       StoryAt("book", "the book's page of tasks", 31, open_book),
       StoryAt("book_chapter", "the book between two chapters", 12, open_book),
       StoryAt("new_chapter", "the page turns", 12, turn_page),
       StoryAt("diary", "the characters, one of them not yet met", 2, ToTab("character_btn", "UICharacterDiary")),
       StoryAt("keepsakes", "what the story has left behind", 33, ToTab("item_btn", "UIStoryItemsCollection")),
       StoryAt("no_stars", "a task that can't be paid", 0, ThroughTaskTo("UIQuestNotEnoughStars"), 0),
       StoryAt("new_task", "the tickets after a cutscene", 3, ThroughTaskTo("UIQuestNewTaskLabel")),
       StoryAt("chapter_bar", "the chapter's progress", 4, ThroughTaskTo("UIQuestProgressBar")),
       StoryAt("chapter_chest", "the reward for a chapter", 11, ThroughTaskTo("UIQuestReward")),
       BehindTheStory("last_letter", "to be continued", ThroughTaskTo("UIQuestToBeContinued")),
       StoryAt("decor_lesson", "the first sofa is chosen", 1, choose_decor)});
  visits.back().knows_everything = false;
}

}  // namespace game
