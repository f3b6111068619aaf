/*
 * Shows rewards one at a time as clones of the bar's slot and lets them fly off. PopOutAll awaits
 * PopOut for one reward after another, while the flights it adds to fly_scripts are ticked by
 * Update and can overlap the next pop-out. Update also closes the window once the bar is gone or
 * no longer in its animation.
 */
#include "progression/daily_quests/windows/ui_daily_quest_rewards_open_vfx.h"

#include "engine/motion/animator.h"
#include "progression/daily_quests/daily_quest.h"
#include "progression/daily_quests/daily_quest_progress.h"
#include "ui/place.h"
#include "ui/rewards/flight_cubic_bezier_node.h"
#include "ui/ui.h"

namespace game {

void UIDailyQuestRewardsOpenVFX::Update() {
  fly_scripts.Tick();
  if (!bar || !bar->in_animation()) CloseSelf();
}

Task<void> UIDailyQuestRewardsOpenVFX::PopOutAll() {
  std::erase_if(rewards, [](const ConfDailyQuestReward* reward) {
    return DailyQuestConfExtensions::GetAvailableReward(*reward).proto_id == 0;
  });
  // The slot can vanish during an await, so origin is tested on each pass.
  for (std::size_t i = 0; origin && i < rewards.size(); ++i) co_await PopOut(*rewards[i], i == 0);
  has_popped_all = true;
}

Task<void> UIDailyQuestRewardsOpenVFX::PopOut(const ConfDailyQuestReward& reward, bool is_first) {
  constexpr float POP_TIME = 0.2f, FLIGHT_TIME = 0.4f;
  const Place slot = &CloneTpl(*origin);
  slot->SetParent(UI::flight_reward.Get());
  origin->SetActive(false);
  slot.Show();
  const Place icon = slot["daily_quest_reward_icon"];
  icon.Draw(DailyQuestConfExtensions::GetIcon(reward));
  icon["reward_amount_text"].Write(DailyQuestConfExtensions::GetRewardName(reward, true));
  // The clone's parent is UI::flight_reward, so the window has to destroy it when it closes.
  AddCloseCb([slot] {
    if (slot) slot->Destroy();
  });

  if (!is_first) {
    slot.As<Animator>().Play("open");
    co_await Seconds{POP_TIME};
  }
  if (slot) slot.As<Animator>().Play("overlap");
  co_await Seconds{POP_TIME};
  if (slot)
    fly_scripts.Add(MakeNode<FlightCubicBezierNode>(slot, DailyQuestConfExtensions::GetAvailableReward(reward), this,
                                                    0.0f, FLIGHT_TIME));
}

}  // namespace game
