/*
 * Fills the window for boxes won through few attempts. The reward must be set before SafeStart
 * runs, because its proto_id gives the box size and its amount decides the vibration, the
 * animations and the second egg. Pictures, titles and shine exist once per box size, and
 * ShowForBox picks among them.
 */
#include "events/popups/ui_gvnt_attempts_reward.h"

#include "events/families/gvnt_attempts_rewards.h"
#include "events/popups/win_streak_box.h"
#include "services/haptics.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIGvntAttemptsReward::SafeStart() {
  const GvntBoxSize box = SizeOfBox(dynamic_cast<const GvntAttemptsRewards&>(*base_gvnt), reward.proto_id);
  const bool has_two = reward.amount > 1;
  // One box keeps the animations that anims already has; an amount of 2 or 3 takes the two-egg
  // pair.
  if (has_two && anims) {
    anims->AnimationOpen = NameHash("open_two_eggs");
    anims->AnimationClose = NameHash("close_two_eggs");
  }
  using enum EnumVibration;
  // The last branch takes whatever is neither 1 nor 2, not just 3.
  Haptics::Vibrate(reward.amount == 1   ? UIGvntYouWinOneItem
                   : reward.amount == 2 ? UIGvntYouWinTwoItems
                                        : UIGvntYouWinThreeItems);

  // Each kind's parts are numbered from the big box on.
  const auto by_size = [](const std::string& path) { return std::array{path + "3", path + "2", path + "1"}; };
  const auto titles = by_size("object_text_anchor/object_text_anim/text_you_won_0");
  // The text goes into the titles of all three sizes, so it doesn't matter which one is shown
  // afterwards.
  for (const std::string& title : titles) Part(title).Write(base_gvnt->texts.attempts_reward_title());
  const std::string shine = "vfx_anchor/vfx_anim/vfx_shining_pivot/";
  ShowForBox(*this, box, titles);
  // The order small, middle, big must match what by_size returns: "3", "2", "1".
  ShowForBox(*this, box, {shine + "small_shining_vfx", shine + "middle_shining_vfx", shine + "big_shining_vfx"});
  ShowForBox(*this, box, by_size("object_icon_one_anchor/object_icon_one_anim/egg_one_0"));
  ShowForBox(*this, box, by_size("object_icon_two_anchor/object_icon_two_anim/egg_second_0"), has_two);

  Part("character_icon").Show();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), UIAvatarSpec::Rire("win", "win_reward_idle"));
  MakeContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"), [this] { CloseSelf(); });
  Part("ui_safe_area/top_panel_anchor").Hide();
}

void UIGvntAttemptsReward::OnClose() {
  Haptics::Vibrate(EnumVibration::UIGvntYouWinClose);
  UIGvntBase::OnClose();
}

}  // namespace game
