/*
 * Shows a location's box flying in from a given object, or from the continue button when there is
 * none.
 */
#include "events/rewards/ui_gvnt_location_reward.h"

#include "events/gvnt_base.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"

namespace game {

void UIGvntLocationReward::SafeStart() {
  const SceneObject& source = src_tfm ? Place(*src_tfm) : Part("continue_btn_anchor/continue_btn");
  // The base SafeStart starts the flight, so the starting point must be moved first.
  Part("curve/p1")->transform.SetPosition(source.transform.Position());
  UIGvntBox::SafeStart();
  SetMessage("");
  ShowRewards(rewards);
  SelectBox(2);
  anims->can_block_other_uis = false;
}

UIAvatarSpec UIGvntLocationReward::GetAvatarSpec() const {
  // Preset 0 stands for no choice, and the base avatar is used.
  const std::uint32_t preset = base_gvnt->ui_avatar_presets.location_reward;
  return preset ? UIAvatarSpec::FromPreset(preset) : UIGvntBox::GetAvatarSpec();
}

}  // namespace game
