#include "events/families/gvnt_with_level_rewards.h"

#include "events/families/decor_shop_event.h"
#include "events/gvnt_hub.h"

namespace game {

// After the end only an event that asks whether the player is done opens its window again.
bool GvntWithLevelRewards::IsOfUse() const {
  return (GvntExtensions::IsActive(*this) || ui_actions.Has(ui_actions_conf.ending_notice)) && HasUseForRewards();
}

void GvntWithLevelRewards::OnLevelStart() {
  applied_reward.clear();
  applied_bonus_reward.clear();
}

bool GvntWithLevelRewards::GiveReward(const Items& reward) {
  if (reward.empty()) return false;
  ClaimReward(GvntDecorShop::WithBoxesOpened(*hub.configs, reward), applied_reward, applied_bonus_reward);
  rewards.Remember(applied_reward, applied_bonus_reward);
  return new_resources_was_earned = true;
}

}  // namespace game
