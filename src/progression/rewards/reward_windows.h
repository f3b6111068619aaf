// The window of cards that the player has won.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/shared.h"

namespace game {

struct UICollectionGainCards {
  static void Open(const ItemAmount& /*cards*/, SceneObject& flying_icon) {
    flying_icon.Destroy();
  }  // stub: the window
};

}  // namespace game
