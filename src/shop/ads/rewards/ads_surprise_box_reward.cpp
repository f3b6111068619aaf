/*
 * Fills a box by one step for each new chip whose type and source both match, and draws the box's
 * content from its configured reward. The board offers chips through TryConsiderNewChip; the
 * base's TryTakeReward pays and empties the box once the counter has reached its total.
 */
#include "shop/ads/rewards/ads_surprise_box_reward.h"

#include <algorithm>

#include "match3/sim/board/chip.h"
#include "progression/rewards/random_reward_generator.h"
#include "progression/rewards/reward_utils.h"
#include "records/offers/base.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {
namespace {

bool GivesNothing(const ConfReward& reward) {
  return RewardUtils::GetMaxPossibleRewardsAmount(reward) == 0;
}

}  // namespace

std::unique_ptr<AdsSurpriseBoxReward> AdsSurpriseBoxReward::Create(Environment environment) {
  return std::make_unique<AdsSurpriseBoxReward>(std::move(environment));
}

// The members read env, not the argument, which has been moved from by then. ad_conf must stay
// declared before tutorial_conf, whose path is built from it.
AdsSurpriseBoxReward::AdsSurpriseBoxReward(Environment environment)
    : AdsProgressiveReward(std::move(environment)),
      ad_conf(SettingsOf<ConfAdSurpriseBoxSettings>(env.conf, "@marketing/ads/ad_surprise_box_settings_rewards4")),
      tutorial_conf(env.conf.Find<ProtoTutorial>("@tutorial/m3/" + ad_conf.tutorial_id)) {
  Init(ad_conf.progress_limit);
}

bool AdsSurpriseBoxReward::HasReward() const {
  return !GivesNothing(ad_conf.reward);
}

// GenerateReward draws only from what is left: a release may have removed items.
SettledItems AdsSurpriseBoxReward::GenerateReward() {
  return RandomRewardGenerator::Generate(ad_conf.reward, GivesNothing);
}

bool AdsSurpriseBoxReward::TryConsiderNewChip(const M3Chip& chip, M3SourceSpawn source) {
  if (!IsChipMatch(chip) || !IsSpawnSourceMatch(source)) return false;
  IncProgress(1);
  return true;
}

// The chip's type is cast to the enum of bombs, so both enums must agree in their numbers.
bool AdsSurpriseBoxReward::IsChipMatch(const M3Chip& chip) const {
  return std::ranges::count(ad_conf.allowed_m3_chips, M3BombChips(chip.type())) != 0;
}

// Only chips that come from a replacement count; one of the right type from another source leaves
// the counter alone.
bool AdsSurpriseBoxReward::IsSpawnSourceMatch(M3SourceSpawn source) {
  return std::ranges::count(ALLOWED_M3_CHIPS_SPAWN_SOURCES, source) != 0;
}

}  // namespace game
