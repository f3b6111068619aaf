/*
 * Fills a letter window from its configured content and closes it by its button or by the back
 * button. Opening it hides the marks in the world, and its release tells the quest system that the
 * task was interrupted.
 */
#include "world/story/windows/ui_quest_to_be_continued.h"

#include "common/g.h"
#include "common/l.h"
#include "records/progression/rewards.h"
#include "ui/lists/letter_scroll.h"
#include "ui/place.h"
#include "world/markers.h"
#include "world/quests/quest_system.h"

namespace game {

void UIQuestToBeContinued::Start() {
  UIMarkersUtil::Hide();
  Part("continue_btn_anchor/continue_btn_anim/green_btn").OnPress([this] { CloseSelf(); });
  Part("continue_btn_anchor/continue_btn_anim/green_btn/image/text").Write(L::T("OK"));

  const ConfLetterContent& letter = *GetConf<ConfLetterContent>();
  const Place paper = Part("letter_screen_anchor/letter_screen_anim");
  paper["title_txt"].Write(letter.title());
  // The paper has two text fields of this name; the outer one is emptied because the letter goes
  // into the scrolling one.
  paper["letter_txt"].Write("");
  paper["signature_txt"].Write(letter.signature());
  paper["scroll_view/viewport/rect_mask/letter_txt"].Write(letter.text());
  AddComponentOnce<LetterScroll>(paper["scroll_view"]);
  Part("present_horizontal_panel").Hide();
}

bool UIQuestToBeContinued::OnAndroidBack() {
  CloseSelf();
  return true;
}

// OnRelease gives the task up, which is never done, so that it can be read again.
void UIQuestToBeContinued::OnRelease() {
  // The window can also be released outside a game, when there is no quest system to tell.
  if (QuestSystem* quests = G::InGame() ? G::self->quests() : nullptr)
    quests->notifications.Fire(QuestEventKind::TaskInterrupted, nullptr, nullptr);
}

}  // namespace game
