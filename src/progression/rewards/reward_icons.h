// RewardIcons show one reward large, in a layout that has a picture for each kind (widgets/reward_icons).
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/shared.h"
#include "ui/place.h"

namespace game::RewardIcons {

// Answers the one child that shows. A kind without a picture there shows its own icon in "icon_placeholder".
SceneObject& Show(Place reward_icons, const ItemAmount& reward);

}  // namespace game::RewardIcons
