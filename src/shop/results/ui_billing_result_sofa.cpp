#include "shop/results/ui_billing_result_sofa.h"

#include "engine/motion/animator.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_gift_box.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/widgets/continue_button.h"

namespace game {

void UIBillingResultSofa::Start() {
  Part("ui_safe_area/title_txt").Write(ResultTitle());
  Part("ui_safe_area/title_pink_txt").Write(ResultTitle());
  Part("ui_safe_area/title_txt").Show();
  Part("ui_safe_area/title_pink_txt").Hide();
  slots = RewardSlots::Show(Part("reward_layouts"), rewards);
  MakeContinueButton(Part("continue_btn_anchor/continue_btn"), [this] { Next(); });
  anims->helper->block_input = false;
}

bool UIBillingResultSofa::OnAndroidBack() {
  Next();
  return true;
}

void UIBillingResultSofa::Next() {
  auto& animator = EnsureComponent<Animator>();
  if (animator.IsIn(UIAppearAnimations::StateOpen)) {
    animator.Play(UIGiftBox::AnimStateChest);
  } else if (animator.IsIn(UIGiftBox::AnimStateChest)) {
    Sound::PlayOnceAt("sound/ui/getting_extra_moves");
    animator.SetTrigger(UIGiftBox::AnimTriggerReward);
  } else if (animator.IsIn(UIGiftBox::AnimStateList) && !std::exchange(is_collected, true)) {
    Part("continue_btn_anchor/continue_btn").Hide();
    CollectRewards();
  }
}

void UIBillingResultSofa::CollectRewards() {
  UIAnimHelper::Clip fade(UIAppearAnimations::StateClose);
  fade.fire_and_forget = fade.returns_tint = true;
  const RunnableNode flight(UIRewardUtils::BuildRewardsFlightScript(slots, rewards, {.notify_target = false}));
  anims->AnimationClose = UIAnimHelper::Playback::Seq({fade, flight});
  anims->can_block_other_uis = false;
  CloseSelf();
}

}  // namespace game
