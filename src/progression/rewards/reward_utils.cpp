/*
 * Answers questions about a reward tree by recursion, without regard to p except in IsCertain.
 */
#include "progression/rewards/reward_utils.h"

#include <algorithm>

#include "progression/inventory/item_lists.h"
#include "records/shared/rewards.h"
#include "script/runtime/conditions.h"

namespace game::RewardUtils {
namespace {

void GetUniqueItemsFromNode(const ConfReward& node, SettledItems& result) {
  // Unlike the generator, which still rolls the children, this stops at a failed condition.
  if (!CheckVEXACondition(node.condition)) return;
  if (node.proto_id != 0 && node.amount >= 1 && !Exist(result, node.proto_id))
    result.emplace_back(node.proto_id, node.amount);
  for (const ConfReward& child : node.all) GetUniqueItemsFromNode(child, result);
  for (const ConfReward& child : node.one_of) GetUniqueItemsFromNode(child, result);
}

std::int32_t CountResult(const ConfReward& node) {
  if (node.proto_id == 0) return 0;
  return IsMoney(node.proto_id) ? 1 : std::int32_t(node.amount);
}

}  // namespace

SettledItems GetAllUniqueItems(const ConfReward& reward) {
  SettledItems result;
  GetUniqueItemsFromNode(reward, result);
  return result;
}

std::int32_t GetMaxPossibleRewardsAmount(const ConfReward& reward) {
  std::int32_t count = CountResult(reward);
  for (const ConfReward& child : reward.all) count += GetMaxPossibleRewardsAmount(child);
  std::int32_t best = 0;
  for (const ConfReward& child : reward.one_of) best = std::max(best, GetMaxPossibleRewardsAmount(child));
  // Adds up all, takes just the largest of one_of, and repeats the whole times over: 1 + 6
  // boosters, twice, make 14. Conditions are not asked, so the real amount may be smaller.
  return std::int32_t(reward.times) * (count + best);
}

bool IsCertain(const ConfReward& reward) {
  // Even a one_of with a single option counts as uncertain, as does any times but 1.
  return reward.p >= 100 && reward.times == 1 && reward.one_of.empty() && std::ranges::all_of(reward.all, IsCertain);
}

bool Exist(const SettledItems& list, std::uint32_t proto_id) {
  return std::ranges::find(list, proto_id, &ItemAmount::proto_id) != list.end();
}

}  // namespace game::RewardUtils
