// UITutorialBubble is somebody's speech bubble that explains something to the player. Behind it the screen may be
// dimmed but for a shape around what it speaks of.
#pragma once

#include <functional>
#include <limits>
#include <string>
#include <string_view>

#include "engine/input/pointer_events.h"
#include "engine/motion/animator.h"
#include "records/progression/tutorials_enums.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UITutorialBubble final : public UIWindowBase, public PointerDownHandler {
 public:
  static constexpr const char* NAME = "UITutorialBubble";

  // ShowText uses the open bubble, or else a new one. The callback gets the bubble.
  static void ShowText(std::string text, std::function<void(UITutorialBubble&)> on_complete = {}, bool bottom = false,
                       EnumTutorialBubbleAvatar avatar = EnumTutorialBubbleAvatar::Rire, bool narrow = false,
                       Vec3 offset = {});

  void Setup(EnumTutorialBubbleAvatar new_avatar, bool new_bottom, bool new_narrow, Vec3 offset);
  void SetOffset(Vec3 offset);
  void SetTapToContinueActivate(bool active);

  // ShowFocus shows one of the shapes below "background"; "off" dims all.
  void ShowFocus(std::string_view name, Vec3 position, Vec3 scale);
  void HideFocus() { ShowFocus("off", {}, Vec3::One()); }
  void HideMask();

  void OnClick();

  void OnCreated() override;
  void Start() override;
  bool OnAndroidBack() override { return false; }
  void OnPointerDown(PointerEvent&) override { OnClick(); }

  bool bottom = false;
  bool narrow = false;
  std::string text;                // as it is shown
  std::function<void()> on_click;  // for the next tap alone
  EnumTutorialBubbleAvatar avatar = EnumTutorialBubbleAvatar::Rire;
  Place tap_to_continue;
  Ref<Animator> tap_to_continue_animator;
  Place tap_to_continue_btn() const;

 private:
  void ShowText();

  static constexpr float UNREAD = -std::numeric_limits<float>::infinity();
  Vec3 orig_pos{UNREAD, UNREAD, UNREAD};  // where the layout has the bubble
};

}  // namespace game
