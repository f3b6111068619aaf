/*
 * Edits a line of text at a caret and shows it through a label. While editing, Update takes typed
 * text, then the input method's composition, then the keys; Insert and Erase change a copy of the
 * text and hand it to SetText, which cuts it, refreshes the label through Show and tells the
 * listeners. Leave paints the caret from the label's layout. The caret is a byte offset, while
 * limits and places in the label count characters.
 */
#include "engine/canvas/input_field.h"

#include <algorithm>
#include <cmath>

#include "engine/base/utf8.h"
#include "engine/drawing/painter.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

int CharactersIn(std::string_view text) {
  int count = 0;
  for (std::size_t at = 0; at < text.size(); ++count) NextCharacter(text, at);
  return count;
}

}  // namespace

void InputField::SetText(std::string text) {
  if (character_limit > 0) {
    std::size_t end = 0;
    // Steps over whole characters, so that the cut never falls inside the bytes of one.
    for (int i = 0; i < character_limit && end < text.size(); ++i) NextCharacter(text, end);
    text.resize(end);
  }
  const bool has_changed = text != text_;
  text_ = std::move(text);
  caret_ = std::min(caret_, text_.size());
  Show();
  if (has_changed) on_changed(text_);
}

void InputField::StartEditing() {
  if (editing_ || !IsInteractable()) return;
  editing_ = true;
  last_edited_ = this;
  text_before_editing_ = text_;
  caret_ = text_.size();
  if (EventSystem* events = EventSystem::Current()) events->Select(&Owner());
  Show();
  on_keyboard(KeyboardStatus::Visible);
}

void InputField::EndEditing(KeyboardStatus how) {
  if (!editing_) return;
  // Cleared before anything is called from here, so that a nested EndEditing returns at once.
  editing_ = false;
  composition_.clear();
  if (EventSystem* events = EventSystem::Current(); events && events->Selected() == &Owner()) events->Select(nullptr);
  Show();
  on_keyboard(how);
  if (how == KeyboardStatus::Canceled) {
    canceled_in_frame_ = Scenes::Get().clock.frame;
    SetText(text_before_editing_);
  }
  const std::string text = text_;  // listeners may empty the field
  if (how == KeyboardStatus::Done) on_submitted(text);
  on_edit_ended(text);
}

bool InputField::TakesBackKey() {
  // A cancel has already cleared editing_ when others ask, so the frame number keeps the answer
  // true for the rest of that frame.
  return last_edited_ && (last_edited_->editing_ || last_edited_->canceled_in_frame_ == Scenes::Get().clock.frame);
}

void InputField::OnDisabled() {
  Selectable::OnDisabled();
  EndEditing();
}

void InputField::Update() {
  if (!editing_) return;
  blink_ += Scenes::Get().clock.unscaled_delta;
  const EventSystem* events = EventSystem::Current();
  if (events && events->Selected() != &Owner()) return EndEditing();
  const Input& input = Input::Get();
  // Read before the composition is updated: in the frame in which it ends, the keys still don't
  // act on the text.
  const bool was_composing = !composition_.empty();
  if (!input.TypedText().empty()) Insert(input.TypedText());
  if (composition_ != input.Composition()) {
    composition_ = input.Composition();
    Show();
  }
  if (!was_composing && composition_.empty()) TakeKeys();  // or they are the input method's
}

void InputField::TakeKeys() {
  const Input& input = Input::Get();
  if (input.WentDown(Key::Erase) && caret_ > 0) Erase(PreviousCharacter(text_, caret_), caret_);
  if (input.WentDown(Key::Delete) && caret_ < text_.size()) {
    std::size_t end = caret_;
    NextCharacter(text_, end);
    Erase(caret_, end);
  }
  if (input.WentDown(Key::Left)) caret_ = PreviousCharacter(text_, caret_);
  if (input.WentDown(Key::Right) && caret_ < text_.size()) NextCharacter(text_, caret_);
  if (input.WentDown(Key::Home)) caret_ = 0;
  if (input.WentDown(Key::End)) caret_ = text_.size();
  if (input.WentDown(Key::Enter)) EndEditing(KeyboardStatus::Done);
  if (input.BackWentDown()) EndEditing(KeyboardStatus::Canceled);
}

// Insert takes the typed characters that are accepted, as far as the limit leaves room.
void InputField::Insert(std::string_view typed) {
  std::string text = text_;
  std::size_t at = caret_;
  for (std::size_t next = 0; next < typed.size();) {
    const std::size_t begin = next;
    const char32_t character = NextCharacter(typed, next);
    // A full field ends the loop, a refused character is merely skipped. With limit 5 and "abcd",
    // typing "xy" adds the x and stops at the y.
    if (character_limit > 0 && CharactersIn(text) >= character_limit) break;
    if (accepts && !accepts(text, CharactersIn(std::string_view(text).substr(0, at)), character)) continue;
    text.insert(at, typed.substr(begin, next - begin));
    at += next - begin;
  }
  if (at == caret_) return;
  // The caret moves before SetText, which limits it to the new text's size and shows the
  // composition there.
  caret_ = at;
  blink_ = 0;
  SetText(std::move(text));
}

void InputField::Erase(std::size_t begin, std::size_t end) {
  std::string text = text_;
  text.erase(begin, end - begin);
  caret_ = begin;
  blink_ = 0;
  SetText(std::move(text));
}

void InputField::Show() {
  if (label) {
    // Typed tags must show as they are, and Leave counts on one letter in the label for each
    // character.
    label->rich = false;
    label->text = std::string(text_).insert(caret_, composition_);
  }
  if (placeholder) placeholder->SetEnabled(text_.empty() && !editing_);
}

void InputField::Leave(CanvasPass& pass) {
  // Lit in the first half of each unit of blink_: 3.2 is lit, 3.7 is dark. Insert and Erase set it
  // to 0, so the caret shows right after a change.
  const bool is_lit = editing_ && label && blink_ - std::floor(blink_) < 0.5f;
  if (is_lit) {
    const int place = CharactersIn(std::string_view(text_).substr(0, caret_));
    // The label holds the composition too, so the caret stands behind it: 3 characters before the
    // caret and 2 composed give index 5.
    const Rect at = label->CharacterRect(place + CharactersIn(composition_));
    pass.painter.SetSpace(label->Placement().ToWorld());
    pass.painter.SetTint(pass.tint);
    pass.painter.Fill({at.x - 1, at.y, 3, at.height}, label->color);
  }
  Selectable::Leave(pass);
}

void InputField::Rebind(const CloneMap& map) {
  label = map(label);
  placeholder = map(placeholder);
}

}  // namespace engine
