#include "world/story/windows/ui_quest_to_be_continued.h"

#include "common/g.h"
#include "common/l.h"
#include "records/progression/rewards.h"
#include "ui/lists/letter_scroll.h"
#include "ui/ui_extensions.h"
#include "world/markers.h"
#include "world/quests/quest_system.h"

namespace game {

void UIQuestToBeContinued::Start() {
  UIMarkersUtil::Hide();
  MakeButton("continue_btn_anchor/continue_btn_anim/green_btn", [this] { CloseSelf(); });
  ChildText("continue_btn_anchor/continue_btn_anim/green_btn/image/text", L::T("OK"));

  const ConfLetterContent& letter = *GetConf<ConfLetterContent>();
  SceneObject& paper = GetChild("letter_screen_anchor/letter_screen_anim");
  UIExtensions::ChildText(paper, "title_txt", letter.title());
  UIExtensions::ChildText(paper, "letter_txt", "");
  UIExtensions::ChildText(paper, "signature_txt", letter.signature());
  UIExtensions::ChildText(paper, "scroll_view/viewport/rect_mask/letter_txt", letter.text());
  AddComponentOnce<LetterScroll>(game::GetChild(paper, "scroll_view"));
  GetChild("present_horizontal_panel").SetActive(false);
}

bool UIQuestToBeContinued::OnAndroidBack() {
  CloseSelf();
  return true;
}

// OnRelease gives the task up, which is never done, so that it can be read again.
void UIQuestToBeContinued::OnRelease() {
  if (QuestSystem* quests = G::InGame() ? G::self->quests() : nullptr)
    quests->notifications.Fire(QuestEventKind::TaskInterrupted, nullptr, nullptr);
}

}  // namespace game
