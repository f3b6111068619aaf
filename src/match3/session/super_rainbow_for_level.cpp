#include "match3/session/super_rainbow_for_level.h"

#include "battlepass/battle_pass_hub.h"
#include "match3/sim/rules/boosters_inventory.h"
#include "match3/sim/setup/conf_repo.h"
#include "records/battlepass/battle_pass.h"
#include "records/match3/boosters.h"

namespace game {
namespace {

std::uint32_t FindMainReward(const BattlePassHub* hub) {
  const BattlePass* pass = hub ? hub->FindActive() : nullptr;
  if (!pass || !pass->IsActive() || !pass->IsAllowed() || pass->IsFinishedOrTimedOut()) return 0;
  return pass->GetProgress().HasSeenIntro() ? pass->GetProto()->podium.main_reward : 0;
}

}  // namespace

const M3ConfAccumulativeBooster* FindBattlePassBooster(const M3IConfRepo& configs, const BattlePassHub* hub) {
  const std::uint32_t main_reward = FindMainReward(hub);
  return main_reward ? configs.FindConfig<M3ConfAccumulativeBooster>(main_reward) : nullptr;
}

std::uint32_t GetSuperRainbowForLevel(const M3IConfRepo& configs, const BattlePassHub* battle_pass_hub,
                                      M3IBoostersInventory* inventory, bool is_bonus_level) {
  if (!inventory || is_bonus_level) return 0;
  const M3ConfAccumulativeBooster* booster = FindBattlePassBooster(configs, battle_pass_hub);
  if (!booster) return 0;
  if (booster->sampler != 0 && inventory->GetTotalAmount(booster->sampler) > 0) {
    const auto* sampler = configs.FindConfig<M3ConfAccumulativeBooster>(booster->sampler);
    return sampler && inventory->GetTotalAmount(sampler->use_id) != 0 ? sampler->id : 0;
  }
  const bool owned = inventory->GetTotalAmount(booster->id) != 0 && inventory->GetTotalAmount(booster->use_id) != 0;
  return owned ? booster->id : 0;
}

}  // namespace game
