// Claiming the next reward on an event's track: the player has it when this returns, whatever is shown afterwards.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "records/shared/shared.h"

namespace game {

class GvntBase;
struct ConfGvntDecorShop;
struct ProtoFestiveDecor;

namespace GvntMilestones {

// ClaimNextReward returns the reward's index; -1 when all are claimed. A reward of a track counts in the event's
// statistics, and a campaign may add to it.
std::int32_t ClaimNextReward(GvntBase& gvnt, bool is_on_track);
// Shows what a milestone has brought. Decor of a location has no place in the house and shows with the other rewards.
void OpenReward(const GvntBase& gvnt, const ConfGvntDecorShop& shop, std::int32_t index,
                std::function<void()> on_close);
std::vector<const ProtoFestiveDecor*> AllFestiveDecor(const GvntBase& gvnt, const ConfGvntDecorShop& shop);
bool HasPreview(const GvntBase& gvnt, const ConfGvntDecorShop& shop);  // some of it has a place in this house

}  // namespace GvntMilestones

}  // namespace game
