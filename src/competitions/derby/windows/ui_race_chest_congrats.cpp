#include "competitions/derby/windows/ui_race_chest_congrats.h"

#include <algorithm>
#include <utility>

#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/widgets/continue_button.h"

namespace game {

void UIRaceChestCongrats::Open(std::string message, std::vector<ItemAmount> rewards, std::function<void()> on_close) {
  UI::OpenAsync<UIRaceChestCongrats>([=](UIRaceChestCongrats& window) {
    window.message = message;
    window.rewards = rewards;
    if (on_close) window.AddCloseCb(on_close);
  }).Forget();
}

void UIRaceChestCongrats::Start() {
  anims->AnimationOpen = NameHash("reward");  // the chest opens by itself
  GetChild("ui_safe_area/title_txt").SetActive(false);
  GetChild("ui_safe_area/title_pink_txt").SetActive(true);
  ChildText("ui_safe_area/title_pink_txt", message);
  MakeContinueButton(*this, "continue_btn_anchor/continue_btn", [this] { Collect(); });
  rewards.resize(std::min(rewards.size(), MAX_SLOTS));
  slots = RewardSlots::Show(GetChild("reward_layouts"), rewards);
}

void UIRaceChestCongrats::Collect() {
  if (std::exchange(is_collected, true)) return;
  GetChild("continue_btn_anchor/continue_btn").SetActive(false);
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
