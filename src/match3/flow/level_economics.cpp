#include "match3/flow/level_economics.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "progression/inventory/inventory.h"
#include "records/match3/levels.h"

namespace game {
namespace {

constexpr std::int32_t DEFAULT_EXTRA_MOVES = 5;
constexpr std::int64_t DEFAULT_PRICE = 500, DEFAULT_PRICE_STEP = 100;

bool PaysStars(const SettledItems& rewards) {
  return !rewards.empty() && rewards.front().proto_id == std::uint32_t(EnumStock::M3_STAR);
}

}  // namespace

M3ContinueOffer M3ContinueOffer::Make(const ProtoLevelSequenceContinueOffer* conf, std::int32_t continue_idx,
                                      std::int32_t ab_group_index) {
  M3ContinueOffer offer;
  if (conf) {
    offer.continue_idx = continue_idx;
    offer.ab_group_index = ab_group_index;
    offer.cost = IInventory::MakeItem(conf->cost.proto_id, conf->cost.amount);
    offer.boosters = conf->boosters;
  } else {
    offer.cost =
        IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), DEFAULT_PRICE + DEFAULT_PRICE_STEP * continue_idx);
    offer.extra_moves = DEFAULT_EXTRA_MOVES;
  }
  return offer;
}

M3LevelEconomics::M3LevelEconomics(const ProtoLevelSequence& conf, const ABTesting* ab_testing,
                                   const ProtoM3ContinueSpec* continues)
    : conf(conf), ab_testing(ab_testing), continues(continues) {
  for (const ProtoM3Difficulty2RewardFixed& reward : conf.reward_fixed) {
    rewards_by_difficulty[reward.difficulty] = {IInventory::MakeItem(std::uint32_t(reward.proto_id), reward.amount)};
  }
}

const SettledItems& M3LevelEconomics::GetRewardsAll(const M3ConfLevel& level) const {
  static const SettledItems RewardsEmpty;
  const auto found = rewards_by_difficulty.find(level.difficulty);
  return found == rewards_by_difficulty.end() ? RewardsEmpty : found->second;
}

std::int64_t M3LevelEconomics::GetRewardAmountStars(const M3ConfLevel& level) const {
  const SettledItems& rewards = GetRewardsAll(level);
  return PaysStars(rewards) ? rewards.front().amount : 0;
}

const ProtoM3Difficulty2RewardProportionate& M3LevelEconomics::GetProportionateRewardSpec(
    M3LevelOfDifficulty difficulty) const {
  static const ProtoM3Difficulty2RewardProportionate MoneyRewardEmpty = [] {
    ProtoM3Difficulty2RewardProportionate nothing;
    nothing.proto_id = EnumStock::MONEY;
    return nothing;
  }();
  const auto found =
      std::ranges::find(conf.reward_proportionate, difficulty, &ProtoM3Difficulty2RewardProportionate::difficulty);
  return found == conf.reward_proportionate.end() ? MoneyRewardEmpty : *found;
}

// Past the last level there is nothing to play, and nothing to pay.
ItemAmount M3LevelEconomics::GetLivesCostByIndex(std::int32_t level_index) const {
  const bool exists = level_index >= 0 && std::size_t(level_index) < conf.levels.size();
  return IInventory::MakeItem(std::uint32_t(conf.lives_currency),
                              exists ? conf.levels[std::size_t(level_index)].lives_cost : 0);
}

std::int32_t M3LevelEconomics::GetABGroupIndex() const {
  return ab_testing ? ab_testing->GetGroupFromConf("@ab_tests/m3_buy_moves_steps") : -1;
}

const ProtoLevelSequenceContinueOffers* M3LevelEconomics::GetContinueOfferByABGroupIndex(
    std::int32_t group_index) const {
  const auto index = std::size_t(std::max(group_index, 0));
  return continues && index < continues->offers.size() ? &continues->offers[index] : nullptr;
}

M3ContinueOffer M3LevelEconomics::GetContinueOffer(std::int32_t continue_attempt_index) const {
  const std::int32_t group = GetABGroupIndex();
  const ProtoLevelSequenceContinueOffers* offers = GetContinueOfferByABGroupIndex(group);
  if (!offers || offers->continue_offer.empty()) return M3ContinueOffer::Make(nullptr, continue_attempt_index, -1);
  const std::int32_t index = std::min(continue_attempt_index, std::int32_t(offers->continue_offer.size()) - 1);
  return M3ContinueOffer::Make(&offers->continue_offer[std::size_t(index)], index, group);
}

}  // namespace game
