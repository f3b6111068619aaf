#include "ui/rewards/ui_gift_box.h"

#include <utility>

#include "common/l.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/flight_animation.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"

namespace game {

void UIGiftBox::Start() {
  animator = &EnsureComponent<Animator>();
  anims->helper->block_input = false;
  fly_lockbox = Part("curve/fly_lockbox");
  lockbox = Part("curve/lockbox");
  lockbox->SetActive(false);
  SetTitle(L::T("Поздравляем!"));
  slots = RewardSlots::Show(Part("curve/reward_layouts"), rewards, FindPart("texture_render"));
  const Place button = Part("continue_btn_anchor/continue_btn");
  UIExtensions::SetupContinueButton(button);
  button.OnPress([this] { Next(); });
  play_reward_animation = StartRoutine(PlayRewardAnimation());
}

Task<void> UIGiftBox::PlayRewardAnimation() {
  if (start_position) Part("curve/p1")->transform.SetPosition(*start_position);
  if (start_animation) start_animation();
  Part("curve/fly_lockbox/lockbox").As<Animator>().SetTrigger("spawn");
  co_await Part("curve").As<FlightAnimation>().DoFlight();
  ShowBoxAtRest();
}

void UIGiftBox::ShowBoxAtRest() {
  lockbox->SetActive(true);
  fly_lockbox->SetActive(false);
}

void UIGiftBox::SelectBox(int look) {
  UIExtensions::SelectBoxLayout(Part("curve/fly_lockbox/lockbox"), look);
  UIExtensions::SelectBoxLayout(Part("curve/lockbox"), look);
}

void UIGiftBox::Next() {
  if (!animator || is_collected) return;
  if (animator->IsIn(UIAppearAnimations::StateOpen) && can_skip_arrival) {
    play_reward_animation.Stop();
    animator->Play(AnimStateChest);
    ShowBoxAtRest();
  } else if (animator->IsIn(AnimStateChest)) {
    Sound::PlayOnceAt("sound/ui/getting_extra_moves");
    animator->SetTrigger(AnimTriggerReward);
  } else if (animator->IsIn(AnimStateList)) {
    is_collected = true;
    Part("continue_btn_anchor/continue_btn").Hide();
    CollectRewards();
  }
}

bool UIGiftBox::OnAndroidBack() {
  Next();
  return true;
}

void UIGiftBox::OnClose() {
  UIWindowBase::OnClose();
  if (!is_collected && end) end();
}

void UIGiftBox::CollectRewards() {
  if (on_collect) on_collect();
  CloseWithFlight(slots, rewards, end);
}

// The window and its tint fade while the rewards fly.
void UIGiftBox::CloseWithFlight(const std::vector<SceneObject*>& flying, const SettledItems& items,
                                std::function<void()> then) {
  UIAnimHelper::Clip fade(UIAppearAnimations::StateClose);
  fade.fire_and_forget = fade.returns_tint = true;
  const RunnableNode flight(UIRewardUtils::BuildRewardsFlightScript(flying, items, {}));
  const RunnableNode afterwards(MakeNode<SysScript::DelegateExecOnce>(std::move(then)));
  anims->AnimationClose = UIAnimHelper::Playback::Seq({fade, flight, afterwards});
  anims->can_block_other_uis = false;
  CloseSelf();
}

}  // namespace game
