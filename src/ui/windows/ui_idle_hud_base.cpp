/*
 * Sends the open HUD off the screen or back; an animation starts only when is_hidden changes.
 */
#include "ui/windows/ui_idle_hud_base.h"

#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"

namespace game {
namespace {

UIAppearAnimations& AnimationsOf(UIIdleHudBase& hud) {
  // UIIdleHudBase is not a window itself, so the cast goes across to the window base of the same
  // object. It throws if there is none.
  return *dynamic_cast<UIWindowBase&>(hud).anims;
}

}  // namespace

void UIIdleHudBase::Hide() {
  if (auto* hud = UI::Find<UIIdleHudBase>()) hud->DoHide();
}

void UIIdleHudBase::Show() {
  if (auto* hud = UI::Find<UIIdleHudBase>()) hud->DoShow();
}

bool UIIdleHudBase::IsHidden() {
  const auto* hud = UI::Find<UIIdleHudBase>();
  return hud && hud->is_hidden;
}

void UIIdleHudBase::DoHide() {
  if (!std::exchange(is_hidden, true)) AnimationsOf(*this).HideUI();
}

void UIIdleHudBase::DoShow() {
  if (std::exchange(is_hidden, false)) AnimationsOf(*this).PlayOpenAnim();
}

}  // namespace game
