/*
 * Prepares a gift box window in two stages: Fill stores the look, the rewards and the starting
 * point, and Start reads them, so Fill has to come first.
 */
#include "progression/rewards/step_box.h"

#include "common/l.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIStepBox::Fill(int look, SettledItems granted, std::optional<Vec3> step, std::function<void()> and_then) {
  can_skip_arrival = false;
  lockbox_index = look;
  rewards = std::move(granted);
  start_position = step;
  if (and_then) AddCloseCb(std::move(and_then));
}

void UIStepBox::Start() {
  // Without a step, the box sets out from where the continue button stands.
  if (!start_position) start_position = Part("continue_btn_anchor/continue_btn")->transform.Position();
  UIGiftBox::Start();
  Part("ui_safe_area/title_txt").Hide();
  Part("ui_safe_area/title_pink_txt").Write(L::T("Поздравляем!"));
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  SelectBox(lockbox_index);
}

}  // namespace game
