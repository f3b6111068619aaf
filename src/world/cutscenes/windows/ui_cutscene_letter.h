// UICutsceneLetter is a letter whose title, body and signature type themselves out. A tap completes the part that is
// being typed; when all are there, it closes the letter.
#pragma once

#include "engine/base/task.h"
#include "engine/canvas/label.h"
#include "engine/input/pointer_events.h"
#include "ui/dialogs/ui_cutscene_letter_base.h"
#include "ui/place.h"

namespace game {

class UICutsceneLetter final : public UICutsceneLetterBase, public PointerClickHandler {
 public:
  static constexpr float WAIT_BEFORE_START_SHOW_TEXT = 1.6f;

  enum class Effect {
    None,
    Fold,   // when it is put away
    Stamp,  // it folds, and gets a stamp
    Blot,   // spreads once all is written
  };
  struct Row {
    Effect effect = Effect::None;
    float wait_before_text = WAIT_BEFORE_START_SHOW_TEXT;
    bool is_on_object = false;  // a note on a thing, in place of a sheet
  };

  void Start() override;
  void OnPointerClick(PointerEvent&) override { skip = true; }
  void OnBackgroundClick() override { Remove(); }
  bool OnAndroidBack() override;
  void OnClose() override;

  const Row* row = nullptr;

 private:
  void Remove();
  void SortRenderers();
  Task<void> ShowText(Ref<Label> title_label, Ref<Label> body, Ref<Label> signature_label);
  Task<void> Reveal(Ref<Label> label);
  Task<void> AutoClose();
  void PlayBlot(const char* state);
  void OnRemove();

  Place close_btn;
  bool skip = false;  // it was tapped
};

}  // namespace game
