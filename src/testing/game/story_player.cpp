#include "testing/game/story_player.h"

#include "engine/device/screen.h"
#include "testing/game/played_game.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "world/quests/quest_system.h"
#include "world/quests/windows/ui_quest_list.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/story/story.h"
#include "world/story/story_manager.h"

namespace game {
namespace {

bool IsWindowOpen(const std::string& name) {
  return UI::Find(WindowClass::Named(name), UI::Open | UI::Closing) != nullptr;
}

}  // namespace

Quest& StoryPlayer::NextQuest() {
  return G::self->main_story->GetActiveQuestAt(0);
}

// OpenBook tries several times, for something else may be due in the house first.
void StoryPlayer::OpenBook() {
  for (int attempt = 0; attempt < 3 && !UI::Exists<UIQuestList>(); ++attempt) {
    game.ComeHome();
    game.Press("book_btn_img");
    game.StepUntil([] { return UI::Exists<UIQuestList>(); }, 5);
  }
  game.Await<UIQuestList>();
}

void StoryPlayer::StartInBook() {
  const bool is_free = NextQuest().GetCurrentTask().conf->cost.empty();
  OpenBook();
  game.Press(is_free ? "quest1/btn_details" : "quest1/btn");
}

// The book's picture of the quest leads to its mark, which may be out of sight.
void StoryPlayer::StartAtMark() {
  for (int attempt = 0; attempt < 3 && !game.IsShown("achive_btn"); ++attempt) {
    OpenBook();
    game.Press("quest1/slot");
    game.Step(3);
    game.ComeHome();  // what has come unasked may take the mark's plate along
  }
  game.Press("achive_btn");
}

void StoryPlayer::FinishTask() {
  const QuestPendingTaskEnvironment& context = G::self->quests()->task_context;
  const auto choose = [&](const char* window, const char* option, const char* confirm) {
    game.Require(game.WaitFor(window), std::string(window) + " does not come");
    while (G::self->tutorial->IsBusy()) TapOn();
    if (option) game.Press(option);
    game.Press(confirm);
  };
  switch (context.InProgress() ? context.current_task->conf->action.kind : EnumQuestActionKind::Nothing) {
    case EnumQuestActionKind::Decorate: choose("UIDecorSelection", "select_plate/plate_02", "select_btn"); break;
    case EnumQuestActionKind::Wardrobe: choose("UIShop", "shop_plate_container/plate_02", "buy_btn"); break;
    case EnumQuestActionKind::PetName: choose("UIPet", nullptr, "green_btn"); break;
    case EnumQuestActionKind::ToBeContinued: return;
    default: break;
  }
  WatchUntil([&] { return !context.InProgress(); });
}

void StoryPlayer::DoTaskUntil(const std::string& window) {
  StartInBook();
  FinishTask();
  WatchUntil([&] { return IsWindowOpen(window); });
  game.Step(0.9f);
}

void StoryPlayer::WatchUntil(const std::function<bool()>& is_there) {
  constexpr int MOST_TAPS = 400;
  for (int taps = 0; !game.StepUntil(is_there, 0.3f); ++taps) {
    game.Require(taps < MOST_TAPS, "The story does not go on");
    TapOn();
  }
}

void StoryPlayer::WatchToTheEnd() {
  WatchUntil([this] { return !G::self->story_manager()->PointIsInProgress() && game.IsAtHome(); });
  game.ComeHome();
}

// TapOn taps on the speech bubble of a lesson, or else at the screen's upper edge, where no button is.
void StoryPlayer::TapOn() {
  const Screen& screen = Screen::Get();
  if (auto* lesson = UI::Find<UITutorialBubble>())
    game.Tap(game.ScreenPoint(lesson->Part("tutorial_anchor/tutorial_anim/plate_02")));
  else
    game.Tap(Vec2{float(screen.Width()) / 2, float(screen.Height()) - 4});
  game.Step(0.1f);
}

}  // namespace game
