#include "world/cutscenes/windows/ui_cutscene_text_card.h"

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"

namespace game {

void UICutsceneAlphaWindowBase::alpha(float value) {
  AsComponent<CanvasGroup>(Owner()).alpha = value;
}

void UICutsceneTextCard::Start() {
  if (!row->title.empty()) ChildText(row->title, title);
  if (!row->text.empty()) ChildText(row->text, text);
  if (!row->has_background) return;
  ShowCardBackground(GetChild("background"), enable_background);
  ChildText("text_with_outline", text);
  GetChild(row->text).SetActive(enable_background);
  GetChild("text_with_outline").SetActive(!enable_background);
}

void ShowCardBackground(SceneObject& background, bool show) {
  AsComponent<Button>(background).disabled_color = {1, 1, 1, 1};
  background.SetActive(show);
}

}  // namespace game
