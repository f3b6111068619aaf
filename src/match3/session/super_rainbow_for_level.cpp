/*
 * Chooses between the lent booster and its sampler for an attempt, by what the inventory holds.
 * Either one counts only if both the booster itself and its uses, kept under use_id, are there.
 */
#include "match3/session/super_rainbow_for_level.h"

#include "match3/sim/rules/boosters_inventory.h"
#include "match3/sim/setup/conf_repo.h"
#include "records/match3/boosters.h"

namespace game {
std::uint32_t GetSuperRainbowForLevel(const M3IConfRepo& configs, std::uint32_t lent_booster,
                                      M3IBoostersInventory* inventory, bool is_bonus_level) {
  if (!inventory || is_bonus_level) return 0;
  const auto* booster = lent_booster ? configs.FindConfig<M3ConfAccumulativeBooster>(lent_booster) : nullptr;
  if (!booster) return 0;
  // An owned sampler settles the matter: if it has no uses left or no config, the result is 0, and
  // the main booster is not tried even when it is owned with uses. A sampler that is not owned
  // leaves the choice to the main booster.
  if (booster->sampler != 0 && inventory->GetTotalAmount(booster->sampler) > 0) {
    const auto* sampler = configs.FindConfig<M3ConfAccumulativeBooster>(booster->sampler);
    return sampler && inventory->GetTotalAmount(sampler->use_id) != 0 ? sampler->id : 0;
  }
  const bool owned = inventory->GetTotalAmount(booster->id) != 0 && inventory->GetTotalAmount(booster->use_id) != 0;
  return owned ? booster->id : 0;
}

}  // namespace game
