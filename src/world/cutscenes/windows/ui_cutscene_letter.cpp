/*
 * Types a letter out part by part and puts it away. Start fills the labels with their whole text
 * but shows none of it, then ShowText reveals them in turn. Taps only set skip: Reveal uses it up
 * to finish a part, and after the last part ShowText takes it as the wish to close. The ways to
 * close meet in Remove, and the effects of closing run from the close callback.
 */
#include "world/cutscenes/windows/ui_cutscene_letter.h"

#include <cwctype>
#include <utility>

#include "common/l.h"
#include "engine/base/utf8.h"
#include "engine/canvas/canvas.h"
#include "engine/drawing/renderer.h"
#include "engine/motion/animator.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr float PAUSE_BEFORE_SHOW_TEXT = 0.5f, PAUSE_AFTER_SHOW_CHARACTER = 0.01f;
constexpr const char* LETTER_STAMP = "letter_screen_anchor/letter_stamp";

Label* WithHiddenText(Label* label, const std::string& text) {
  if (!label) return nullptr;
  label->text = text;
  label->visible_characters = 0;
  return label;
}

}  // namespace

void UICutsceneLetter::Start() {
  SortRenderers();
  const Place root = row->is_on_object ? Part("object_anchor/object_anim") : Place(Owner());
  close_btn = root["continue_btn_anchor/continue_btn_anim/continue_btn"];
  close_btn["image/text"].Write(L::T("Закрыть"));
  close_btn.OnPress([this] { Remove(); });

  const Place content = root[row->is_on_object ? "image/note" : "letter_screen_anchor/letter_screen_anim"];
  auto& body = content[row->is_on_object ? "letter_txt" : "scroll_view/viewport/rect_mask/letter_txt"].As<Label>();
  // ShowText hides close_btn at once, so the button has to be found before this.
  StartRoutine(ShowText(WithHiddenText(game::FindChild<Label>(content, "title_txt"), title),
                        WithHiddenText(&body, text),
                        WithHiddenText(game::FindChild<Label>(content, "signature_txt"), signature)));
  AddCloseCb([this] { OnRemove(); });
  if (row->effect == Effect::Stamp) Part(LETTER_STAMP).Hide();
}

bool UICutsceneLetter::OnAndroidBack() {
  Remove();
  return true;
}

void UICutsceneLetter::Remove() {
  // The button, Back, a tap and the timer can each get here, so a later call has to do nothing.
  if (IsEnabled()) CloseSelf();  // or it is closing already
}

void UICutsceneLetter::OnClose() {
  UIWindowBase::OnClose();
  if (const auto closed = std::exchange(on_close, nullptr)) closed();
}

// A puppet on the letter stands just behind its sheet.
void UICutsceneLetter::SortRenderers() {
  const Canvas& canvas = AsComponent<Canvas>(Owner());
  SetRendererSortingOrderRecursive(Owner(), canvas.order - 1, &canvas.sorting_layer);
}

Task<void> UICutsceneLetter::ShowText(Ref<Label> title_label, Ref<Label> body, Ref<Label> signature_label) {
  close_btn.Hide();
  co_await Seconds{row->wait_before_text};
  co_await Reveal(title_label);
  co_await Reveal(body);
  co_await Reveal(signature_label);
  PlayBlot("open");
  close_btn.Show();
  if (auto_skip) StartRoutine(AutoClose());
  co_await Until{[this] { return skip; }};
  Remove();
}

Task<void> UICutsceneLetter::Reveal(Ref<Label> label) {
  if (!label || !label->Owner().IsActive()) co_return;
  // A tap from the wait before this part must not finish it. One made during the pause below does,
  // as the loop then ends at once.
  skip = false;
  const int count = label->CharacterCount();
  const std::u32string raw = ToUtf32(label->text);
  co_await Seconds{PAUSE_BEFORE_SHOW_TEXT};
  for (int i = 0; i < count && !skip; ++i) {
    // Spaces take no pause, and positions beyond the raw text are passed over, since the label
    // makes its own count.
    if (i >= std::ssize(raw) || std::iswspace(raw[std::size_t(i)])) continue;
    // This shows the characters before i: at i = 3 of "Hi you" those are "Hi ". The last one
    // appears only with the full count after the loop.
    label->visible_characters = i;
    co_await Seconds{PAUSE_AFTER_SHOW_CHARACTER};
  }
  label->visible_characters = count;
  // The tap is used up here, or it would also close the letter after the last part.
  skip = false;
}

Task<void> UICutsceneLetter::AutoClose() {
  co_await Seconds{1.5f};
  Remove();
}

void UICutsceneLetter::PlayBlot(const char* state) {
  if (row->effect == Effect::Blot && addition_effect) Part("letter_screen_anchor/blot_mask").As<Animator>().Play(state);
}

void UICutsceneLetter::OnRemove() {
  PlayBlot("close");
  if (row->effect == Effect::Stamp) Part(LETTER_STAMP).Show();
  if (row->effect == Effect::Stamp || row->effect == Effect::Fold)
    Part("letter_screen_anchor/letter").As<Animator>().SetTrigger("close");
}

}  // namespace game
