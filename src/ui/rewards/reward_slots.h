// RewardSlots show one to eight rewards in a row, in a layout such as kit/reward_layouts.
#pragma once

#include <cstddef>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/shared.h"
#include "ui/place.h"

namespace game::RewardSlots {

constexpr std::size_t MOST = 8;

// `Choose` shows the row for so many rewards, or for the first eight of them, and gives its slots from the left.
std::vector<SceneObject*> Choose(Place reward_layouts, std::size_t count);
// Fill sets the slot's "icon_placeholder" and its "counter_txt".
void Fill(Place slot, const ItemAmount& reward);
// `Show` does both: it chooses the row, and fills a slot for each reward. A long row makes room for a character, who
// stands on the left.
std::vector<SceneObject*> Show(Place reward_layouts, const SettledItems& rewards, Place character = nullptr);

}  // namespace game::RewardSlots
