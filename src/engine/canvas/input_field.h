// InputField lets the player type into a label.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/canvas/button.h"
#include "engine/canvas/label.h"

namespace engine {

// KeyboardStatus tells what has become of the keyboard: it shows, or Enter, the back key or a tap elsewhere has put it
// away.
enum class KeyboardStatus { Visible, Done, Canceled, LostFocus };

class InputField : public Selectable, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "input_field";

  const std::string& Text() const { return text_; }
  void SetText(std::string text);  // cut to the limit; tells on_changed
  bool IsEditing() const { return editing_; }
  void StartEditing();
  void EndEditing(KeyboardStatus how = KeyboardStatus::LostFocus);  // canceled, it gets back the text that it had
  // TakesBackKey tells whether this frame's back key is for a field, and so for nobody else.
  static bool TakesBackKey();

  void OnPointerClick(PointerEvent&) override { StartEditing(); }

  static void Fields(auto& field) {
    Selectable::Fields(field);
    field("label", &InputField::label);
    field("placeholder", &InputField::placeholder);
    field("limit", &InputField::character_limit);
    field("text", &InputField::Text, &InputField::SetText);
  }

  Ref<Label> label;
  Ref<Graphic> placeholder;  // shown while it is empty
  int character_limit = 0;   // 0: none
  // `accepts` tells whether a typed character may stand at this place of the text, counted in characters; unset: any.
  std::function<bool(std::string_view text, int place, char32_t typed)> accepts;
  Listeners<const std::string&> on_changed;
  Listeners<KeyboardStatus> on_keyboard;
  Listeners<const std::string&> on_submitted;   // by Enter alone, before the next
  Listeners<const std::string&> on_edit_ended;  // in whatever way

  void OnDisabled() override;
  void Update() override;
  void Leave(CanvasPass& pass) override;  // the caret lies over the text
  void Rebind(const CloneMap& map) override;

 private:
  void Show();
  void TakeKeys();
  void Insert(std::string_view typed);
  void Erase(std::size_t begin, std::size_t end);

  inline static Ref<InputField> last_edited_;

  std::string text_, text_before_editing_;
  std::string composition_;  // stands at the caret until the input method hands it over
  int canceled_in_frame_ = -1;
  std::size_t caret_ = 0;  // in bytes
  bool editing_ = false;
  float blink_ = 0;
};

}  // namespace engine
