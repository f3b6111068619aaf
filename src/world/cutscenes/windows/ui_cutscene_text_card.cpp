/*
 * Writes a card's texts and chooses how they stay readable: the plain label goes with the
 * background, the outlined one replaces both without it.
 */
#include "world/cutscenes/windows/ui_cutscene_text_card.h"

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"

namespace game {

void UICutsceneAlphaWindowBase::alpha(float value) {
  AsComponent<CanvasGroup>(Owner()).alpha = value;
}

void UICutsceneTextCard::Start() {
  if (!row->title.empty()) Part(row->title).Write(title);
  if (!row->text.empty()) Part(row->text).Write(text);
  if (!row->has_background) return;
  ShowCardBackground(Part("background"), enable_background);
  // Both labels get the text, and enable_background then decides which one shows.
  Part("text_with_outline").Write(text);
  Part(row->text).Show(enable_background);
  Part("text_with_outline").Show(!enable_background);
}

void ShowCardBackground(SceneObject& background, bool show) {
  AsComponent<Button>(background).disabled_color = {1, 1, 1, 1};
  background.SetActive(show);
}

}  // namespace game
