#include "minievents/windows/ui_mesa_milestone_box.h"

namespace game {

void UIMesaMilestoneBox::ShowLook(const std::string& title, bool has_pink_title, bool has_blue_light) {
  ChildText("ui_safe_area/title_txt", title);
  ChildText("ui_safe_area/title_pink_txt", title);
  GetChild("ui_safe_area/title_txt").SetActive(!has_pink_title);
  GetChild("ui_safe_area/title_pink_txt").SetActive(has_pink_title);
  GetChild("vfx_shining_pivot/reward_blue_box_loop_shining_vfx").SetActive(has_blue_light);
  GetChild("vfx_change_pivot/reward_blue_box_charge_vfx").SetActive(has_blue_light);
  GetChild("vfx_shining_pivot/reward_box_loop_shining_vfx").SetActive(!has_blue_light);
  GetChild("vfx_change_pivot/reward_box_charge_vfx").SetActive(!has_blue_light);
}

}  // namespace game
