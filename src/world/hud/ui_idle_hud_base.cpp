#include "world/hud/ui_idle_hud_base.h"

#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"

namespace game {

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
  if (!std::exchange(is_hidden, true)) anims->HideUI();
}

void UIIdleHudBase::DoShow() {
  if (std::exchange(is_hidden, false)) anims->PlayOpenAnim();
}

}  // namespace game
