/*
 * Shows a speaking character with a text, and reuses the bubble if one is open. An open bubble is
 * set up and redrawn on the spot; otherwise a new one opens asynchronously, is set up in its init
 * callback and draws itself in Start. Taps on the bubble and on its continue button both end in
 * OnClick, and the shapes below "background" decide what is dimmed.
 */
#include "ui/dialogs/ui_tutorial_bubble.h"

#include <array>
#include <utility>

#include "engine/canvas/label.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr std::string_view ANCHOR = "tutorial_anchor";

// PORTRAITS are in the order of EnumTutorialBubbleAvatar.
constexpr std::array PORTRAITS = {"avatar",     "avatar_veraz",   "avatar_james", "avatar_slagger",
                                  "avatar_joe", "avatar_papaman", "avatar_hill"};

}  // namespace

void UITutorialBubble::ShowText(std::string text, std::function<void(UITutorialBubble&)> on_complete, bool bottom,
                                EnumTutorialBubbleAvatar avatar, bool narrow, Vec3 offset) {
  // Everything is captured by value, because a new bubble may be ready after this call has
  // returned and its arguments are gone.
  const auto configure = [=, text = std::move(text)](UITutorialBubble& bubble) {
    bubble.Setup(avatar, bottom, narrow, offset);
    bubble.text = text;
  };
  if (auto* open = UI::Find<UITutorialBubble>()) {
    configure(*open);
    // An open bubble has had its Start, so the new text, plate and portrait must be drawn from
    // here.
    open->ShowText();
    if (on_complete) on_complete(*open);
    return;
  }
  UI::OpenAsync<UITutorialBubble>({.init = [configure, on_complete = std::move(on_complete)](UITutorialBubble& bubble) {
    configure(bubble);
    if (on_complete) on_complete(bubble);
  }}).Forget();
}

void UITutorialBubble::Setup(EnumTutorialBubbleAvatar new_avatar, bool new_bottom, bool new_narrow, Vec3 offset) {
  avatar = new_avatar;
  bottom = new_bottom;
  narrow = new_narrow;
  SetOffset(offset);
}

void UITutorialBubble::SetOffset(Vec3 offset) {
  Transform& anchor = Part(ANCHOR)->transform;
  // The layout's position is read once, and later offsets start from it, not from the last one.
  // With the anchor at x 100, an offset of 5 given twice leaves it at 105, not 110.
  if (orig_pos.x == UNREAD) orig_pos = anchor.LocalPosition();
  anchor.SetLocalPosition(orig_pos + offset);
}

void UITutorialBubble::SetTapToContinueActivate(bool active) {
  if (tap_to_continue_animator) tap_to_continue_animator->SetTrigger(active ? "open" : "close");
}

void UITutorialBubble::ShowFocus(std::string_view name, Vec3 position, Vec3 scale) {
  const Place background = Part("background");
  const Place shape = background[name];
  for (int i = 0; i < background->ChildCount(); ++i) background->Child(i).SetActive(&background->Child(i) == shape);
  shape->transform.SetPosition(position);
  shape->transform.SetLocalScale(scale);
}

void UITutorialBubble::HideMask() {
  // HideFocus turns off every shape but "off", and the next line hides that too, so nothing stays
  // dimmed.
  HideFocus();
  Part("background/off").Hide();
}

void UITutorialBubble::OnClick() {
  // The callback is taken out before it runs, so it can set on_click for the next tap without
  // having that wiped afterwards.
  if (const auto clicked = std::exchange(on_click, nullptr)) clicked();
}

Place UITutorialBubble::tap_to_continue_btn() const {
  return tap_to_continue["continue_btn_anim/continue_btn"];
}

void UITutorialBubble::OnCreated() {
  UIWindowBase::OnCreated();
  tap_to_continue = Part("tutorial_anchor/tutorial_anim/continue_btn_anchor");
  tap_to_continue_animator = tap_to_continue->Get<Animator>();
  UIExtensions::SetupContinueButton(tap_to_continue_btn());
  tap_to_continue_btn().OnPress([this] { OnClick(); });
}

void UITutorialBubble::Start() {
  // The animations are picked here, so bottom has to be set before Start.
  if (anims) {
    anims->AnimationOpen = NameHash(bottom ? "open_bottom" : "open");
    anims->AnimationClose = NameHash(bottom ? "close_bottom" : "close");
  }
  ShowText();
}

void UITutorialBubble::ShowText() {
  const Place plates = Part("tutorial_anchor/tutorial_anim");
  // Both plates get the text, the hidden one too; narrow decides which of them shows.
  const auto show_plate = [&](const char* name, bool shown) {
    const Place plate = plates[name];
    plate["text"].As<Label>().text = text;
    plate.Show(shown);
  };
  show_plate("plate_03", narrow);
  show_plate("plate_02", !narrow);
  const Place portraits = plates["plate_01"];
  // The avatar's number is an index into PORTRAITS: 4 shows "avatar_joe" and hides the other six.
  for (std::size_t i = 0; i < PORTRAITS.size(); ++i)
    portraits[PORTRAITS[i]].Show(i == static_cast<std::size_t>(avatar));
}

}  // namespace game
