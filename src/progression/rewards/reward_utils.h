// RewardUtils tells what a reward tree can give, without drawing anything by chance.
#pragma once

#include <cstdint>

#include "common/settled_items.h"

namespace game {

struct ConfReward;

namespace RewardUtils {

// GetAllUniqueItems lists each item once, with the first amount met. It leaves out everything below a failed condition.
SettledItems GetAllUniqueItems(const ConfReward& reward);
std::int32_t GetMaxPossibleRewardsAmount(const ConfReward& reward);  // a pile of coins counts as one
bool IsCertain(const ConfReward& reward);                            // nothing in it is left to chance
bool Exist(const SettledItems& list, std::uint32_t proto_id);

}  // namespace RewardUtils

}  // namespace game
