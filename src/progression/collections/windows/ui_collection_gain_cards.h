// The window in which collection cards that the player has received are turned over.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/shared.h"

namespace game {

struct UICollectionGainCards {
  // stub: the window, into which the icon flies
  static void Open(const ItemAmount&, SceneObject* card_icon, const std::function<void()>& on_close) {
    if (card_icon) card_icon->Destroy();
    if (on_close) on_close();
  }
};

}  // namespace game
