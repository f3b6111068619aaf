/*
 * Makes the items for a redeemed code, either by rolling a booster box or as one plain item.
 */
#include "progression/mail/promo_code_reward_generator.h"

#include <algorithm>

#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "progression/rewards/random_reward_generator.h"
#include "records/progression/rewards.h"
#include "save/configs.h"

namespace game {

SettledItems PromoCodeRewardGenerator::Roll(std::uint32_t reward_id, std::int64_t reward_amount) const {
  if (const auto* const box = configs.Find<ProtoBoosterBox>(reward_id)) return RollDynamic(*box, reward_amount);
  if (reward_id == 0 || reward_amount == 0) return {};  // the code brings no more than its letter
  return {IInventory::MakeItem(reward_id, reward_amount)};
}

SettledItems PromoCodeRewardGenerator::RollDynamic(const ProtoBoosterBox& box, std::int64_t reward_amount) {
  ConfReward reward = box.reward;
  // Clamped before the cast, as a negative amount would turn into a huge count. An amount of -5
  // gives 0 rolls, and 20,000 on a box with times 2 gives 10,000 * 2 = 20,000.
  reward.times *= std::uint32_t(std::clamp<std::int64_t>(reward_amount, 0, MAX_BOXES));
  return Collapse(RandomRewardGenerator::Generate(reward));
}

}  // namespace game
