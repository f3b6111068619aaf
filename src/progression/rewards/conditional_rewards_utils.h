// Shows in a slot of another feature's window what a campaign would add to its reward.
#pragma once

#include <functional>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/shared/player_avatars_enums.h"

namespace game::ConditionalRewardsUtils {

// These two return whether the slot shows. A slot that was active keeps its picture. The slot and the effect may be
// absent.
bool TrySetupRewardToSlot(const std::function<SceneObject*()>& get_slot,
                          const std::function<ConditionalRewards::Result()>& get_reward, EnumIconDisplayMode mode,
                          SceneObject* effect, bool was_active);
bool SetupRewardToSlot(SceneObject& slot, const SettledItems& reward, EnumIconDisplayMode mode, bool was_active);

}  // namespace game::ConditionalRewardsUtils
