/*
 * Dresses a gift box: both labels get the title and one is shown, and one of two pairs of light
 * effects is on. Both sides are set, so a later call can switch the look back.
 */
#include "minievents/windows/ui_mesa_milestone_box.h"

namespace game {

void UIMesaMilestoneBox::ShowLook(const std::string& title, bool has_pink_title, bool has_blue_light) {
  Part("ui_safe_area/title_txt").Write(title);
  Part("ui_safe_area/title_pink_txt").Write(title);
  Part("ui_safe_area/title_txt").Show(!has_pink_title);
  Part("ui_safe_area/title_pink_txt").Show(has_pink_title);
  Part("vfx_shining_pivot/reward_blue_box_loop_shining_vfx").Show(has_blue_light);
  Part("vfx_change_pivot/reward_blue_box_charge_vfx").Show(has_blue_light);
  Part("vfx_shining_pivot/reward_box_loop_shining_vfx").Show(!has_blue_light);
  Part("vfx_change_pivot/reward_box_charge_vfx").Show(!has_blue_light);
}

}  // namespace game
