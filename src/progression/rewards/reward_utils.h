// What a reward tree can give, without chance.
#pragma once

#include <cstdint>
#include <vector>

#include "records/shared/shared.h"

namespace game {

struct ConfReward;
struct ProtoBattlePassPartRewards;

namespace RewardUtils {

// Each item once, with the first amount met. What hangs on a failed condition is left out with all below it.
std::vector<ItemAmount> GetAllUniqueItems(const ConfReward& reward);
std::int32_t GetMaxPossibleRewardsAmount(const ConfReward& reward);  // a pile of coins counts as one
bool Exist(const std::vector<ItemAmount>& list, std::uint32_t proto_id);
// Of a battle pass, after so many unlocked rewards.
std::int64_t GetPriceToNextReward(const ProtoBattlePassPartRewards& rewards, std::size_t unlocked);

}  // namespace RewardUtils

}  // namespace game
