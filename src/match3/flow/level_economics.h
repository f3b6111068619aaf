// Costs and rewards of a sequence's levels, and the price of going on after a loss.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "common/settled_items.h"
#include "records/match3/rules_enums.h"
#include "records/match3/sequences.h"

namespace game {

class ABTesting;
struct M3ConfLevel;

// Extra moves, or boosters, for a price.
struct M3ContinueOffer {
  static M3ContinueOffer Make(const ProtoLevelSequenceContinueOffer* conf, std::int32_t continue_idx,
                              std::int32_t ab_group_index);

  std::int32_t GetContinueStep() const { return continue_idx == -1 ? -1 : continue_idx + 1; }
  std::int32_t GetABGroupIndex() const { return ab_group_index; }

  std::int32_t continue_idx = -1;  // -1: no configured offer
  std::int32_t ab_group_index = -1;
  ItemAmount cost;
  std::vector<std::int32_t> boosters;
  std::int32_t extra_moves = 0;
};

class M3LevelEconomics {
 public:
  // `ab_testing` and `continues` may be missing.
  M3LevelEconomics(const ProtoLevelSequence& conf, const ABTesting* ab_testing, const ProtoM3ContinueSpec* continues);

  const SettledItems& GetRewardsAll(const M3ConfLevel& level) const;  // fixed, for each victory
  std::int64_t GetRewardAmountStars(const M3ConfLevel& level) const;
  const ProtoM3Difficulty2RewardProportionate& GetProportionateRewardSpec(M3LevelOfDifficulty difficulty) const;
  ItemAmount GetLivesCostByIndex(std::int32_t level_index) const;

  // The offer after so many continues within one attempt.
  M3ContinueOffer GetContinueOffer(std::int32_t continue_attempt_index) const;
  std::int32_t GetABGroupIndex() const;

 private:
  const ProtoLevelSequenceContinueOffers* GetContinueOfferByABGroupIndex(std::int32_t group_index) const;

  const ProtoLevelSequence& conf;
  const ABTesting* ab_testing;
  const ProtoM3ContinueSpec* continues;
  std::map<M3LevelOfDifficulty, SettledItems> rewards_by_difficulty;
};

}  // namespace game
