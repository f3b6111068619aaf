/*
 * Shows granted items in one row of slots and sends them flying when the window closes. Show hands
 * over the data, Start fills the slots, and the button, the background and the back key all end in
 * CloseAnimated. The lists rewards and rewards_objects run in parallel, and the flight is built
 * from both.
 */
#include "progression/rewards/ui_samsung_install_reward.h"

#include <algorithm>

#include "common/l.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {

void UISamsungInstallReward::Show(SettledItems rewards, std::function<void()> on_release) {
  // Captured by value, because the window may be set up after Show has returned.
  UI::OpenAsync<UISamsungInstallReward>({.init = [=](UISamsungInstallReward& window) {
    window.rewards = rewards;
    window.on_release = on_release;
  }}).Forget();
}

void UISamsungInstallReward::Start() {
  anims->AnimationOpen = NameHash("open_reward");
  Part("continue_btn_anchor/continue_btn").OnPress([this] { CloseAnimated(); });
  Part("continue_btn_anchor/continue_btn/image/text").Write(L::T("Нажмите для продолжения"));
  Part("ui_safe_area/title_txt").Write(L::T("Эксклюзинвый бонус!"));
  Part("reward_layouts/layout_04").Hide();
  const Place row = Part("reward_layouts/layout_05");
  row.Show();
  // Rewards beyond the row's children are dropped from the display: with 7 rewards and 5 children,
  // 5 stay. This also keeps both lists equally long.
  rewards.resize(std::min(rewards.size(), static_cast<std::size_t>(row->ChildCount())));
  for (const ItemAmount& reward : rewards) {
    const Place place = row["reward_0" + std::to_string(rewards_objects.size() + 1)];
    place.Show();
    rewards_objects.push_back(place["reward_01"]);
    RewardSlots::Fill(*rewards_objects.back(), reward);
  }
}

void UISamsungInstallReward::CloseAnimated() {
  Part("continue_btn_anchor/continue_btn").Hide();
  const RunnableNode flight(
      UIRewardUtils::BuildRewardsFlightScript(rewards_objects, rewards, {.notify_target = false}));
  anims->AnimationClose = UIAnimHelper::Playback::Seq({UIAppearAnimations::StateClose, flight});
  anims->can_block_other_uis = false;
  CloseSelf();
}

void UISamsungInstallReward::OnRelease() {
  if (on_release) on_release();
}

bool UISamsungInstallReward::OnAndroidBack() {
  CloseAnimated();
  return true;
}

}  // namespace game
