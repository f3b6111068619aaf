/*
 * Keeps one bubble hidden until a box with rewards is pressed, then hands both to the shared hint
 * popup; Init has to run before the first press.
 */
#include "minievents/windows/mesa_reward_tooltip.h"

#include "ui/rewards/ui_widget_reward_hint_popup.h"

namespace game {

void MesaRewardTooltip::Init(Place its_bubble) {
  bubble = its_bubble;
  bubble.Hide();
}

void MesaRewardTooltip::Bind(Place box, const SettledItems& rewards) const {
  if (!rewards.empty()) box.OnPress([this, box, rewards] { Show(box, rewards); });
}

void MesaRewardTooltip::Show(Place box, const SettledItems& rewards) const {
  UIWidgetRewardHintPopup::ShowAt(*box, bubble, rewards);
}

}  // namespace game
