#include "competitions/derby/windows/ui_race_chest_congrats.h"

#include <algorithm>
#include <utility>

#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/widgets/continue_button.h"

namespace game {

void UIRaceChestCongrats::Open(std::string message, SettledItems rewards, std::function<void()> on_close) {
  UI::OpenAsync<UIRaceChestCongrats>({.init = [=](UIRaceChestCongrats& window) {
    window.message = message;
    window.rewards = rewards;
    if (on_close) window.AddCloseCb(on_close);
  }}).Forget();
}

void UIRaceChestCongrats::Start() {
  anims->AnimationOpen = NameHash("reward");  // the chest opens by itself
  Part("ui_safe_area/title_txt").Hide();
  Part("ui_safe_area/title_pink_txt").Show();
  Part("ui_safe_area/title_pink_txt").Write(message);
  MakeContinueButton(Part("continue_btn_anchor/continue_btn"), [this] { Collect(); });
  rewards.resize(std::min(rewards.size(), MAX_SLOTS));
  slots = RewardSlots::Show(Part("reward_layouts"), rewards);
}

void UIRaceChestCongrats::Collect() {
  if (std::exchange(is_collected, true)) return;
  Part("continue_btn_anchor/continue_btn").Hide();
  if (!slots.empty())
    anims->AnimationClose =
        UIAnimHelper::Playback(RunnableNode(UIRewardUtils::BuildRewardsFlightScript(slots, rewards, {})));
  anims->can_block_other_uis = false;
  CloseSelf();
}

bool UIRaceChestCongrats::OnAndroidBack() {
  Collect();
  return true;
}

}  // namespace game
