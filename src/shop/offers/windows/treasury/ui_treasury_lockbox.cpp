/*
 * Opens the lockbox window on its own, without queueing behind other windows; what happens in it
 * comes back to the caller through the two callbacks.
 */
#include "shop/offers/windows/treasury/ui_treasury_lockbox.h"

#include "ui/ui.h"

namespace game {

void UITreasuryLockbox::ShowReward(std::function<void()> start_animation, std::function<void()> end,
                                   Vec3 start_position, SettledItems rewards, int lockbox_icon_index) {
  // Captures by value, since the opening may finish after these parameters are gone.
  const auto init = [=](UITreasuryLockbox& window) {
    window.start_animation = start_animation;
    window.end = end;
    window.start_position = start_position;
    window.rewards = rewards;
    window.lockbox_index = lockbox_icon_index;
  };
  UI::OpenAsync<UITreasuryLockbox>({.init = init, .wait_other_ui = false}).Forget();
}

}  // namespace game
