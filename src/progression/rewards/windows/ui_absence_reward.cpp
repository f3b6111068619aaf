/*
 * Shows the rewards for a returning player and collects them on the first press after the opening
 * animation. The button, a click anywhere and the back key all lead to Next, which lets
 * CollectRewards run once. Start keeps the slots it filled, because the closing flight starts from
 * them.
 */
#include "progression/rewards/windows/ui_absence_reward.h"

#include <utility>

#include "common/l.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIAbsenceReward::Show(SettledItems rewards, std::function<void()> on_close) {
  const auto init = [rewards = std::move(rewards)](UIAbsenceReward& window) { window.rewards = rewards; };
  UI::OpenAsync<UIAbsenceReward>({.init = init, .and_then = std::move(on_close)}).Forget();
}

void UIAbsenceReward::Start() {
  const std::string title = L::T("С возвращением в Brellwick!");
  Part("ui_safe_area/title_txt").Write(title);
  Part("ui_safe_area/title_pink_txt").Write(title);
  Part("ui_safe_area/title_txt").Hide();
  Part("ui_safe_area/title_pink_txt").Show();
  Part("character_icon").Show();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  MakeContinueButton(Part("continue_btn_anchor/continue_btn"), [this] { Next(); });
  slots = RewardSlots::Show(Part("reward_layouts"), rewards, Part("texture_render"));
  anims->AnimationOpen = NameHash("open_reward");
}

void UIAbsenceReward::Next() {
  // The order of the two tests matters: a press during the opening fails the first, so
  // is_collected stays false and a later press still collects. The exchange then turns away
  // further presses.
  if (EnsureComponent<Animator>().IsIn(AnimStateOpened) && !std::exchange(is_collected, true)) CollectRewards();
}

bool UIAbsenceReward::OnAndroidBack() {
  Next();
  return true;
}

void UIAbsenceReward::CollectRewards() {
  EnsureComponent<Animator>().Play(UIAppearAnimations::StateClose);
  // The tint goes first and the flight follows, as one closing animation set before CloseSelf.
  anims->AnimationClose =
      RunnableNode(Script::Seq(MakeNode<SysScript::DelegateExecOnce>(UI::HideBackgroundTint),
                               UIRewardUtils::BuildRewardsFlightScript(slots, rewards, {.notify_target = false})));
  anims->can_block_other_uis = false;
  CloseSelf();
}

}  // namespace game
