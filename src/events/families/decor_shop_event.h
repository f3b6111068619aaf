// What the events share whose rewards are the decor of one shop: its walks, its cutscenes by progress, and what the
// statistics hear of its rewards.
#pragma once

#include <cstdint>
#include <vector>

#include "events/gvnt_capabilities.h"
#include "records/events/presentation.h"

namespace game {

class GvntBase;
struct ProtoBoosterBox;

namespace GvntDecorShop {

extern const ItemTypes HOUSE_ITEM_TYPES;  // decor, avatars and dresses

// Owned, reached by the progress, and not shown yet.
bool HasNewDecor(const GvntBase& gvnt, const IGvntDecorateMansion& mansion, const ItemTypes& types);
const ProtoBoosterBox* FindUnopenedBox(const GvntBase& gvnt, const IGvntDecorateMansion& mansion);

// 0 and -1 when none is due.
std::uint32_t FindCutscene(const std::vector<ConfGvntCutsceneByProgressSpec>& cutscenes, std::int32_t progress,
                           std::int32_t& order);

void TrackNewReward(const GvntBase& gvnt, const IGvntDecorateMansion& mansion, std::uint32_t reward_id);
void TrackAppliedReward(const GvntBase& gvnt, const IGvntDecorateMansion& mansion, std::uint32_t reward_id);

}  // namespace GvntDecorShop

}  // namespace game
