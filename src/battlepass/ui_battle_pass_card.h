// The card that offers the battle pass in other windows.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class BattlePass;

class UIBattlePassCard {
 public:
  // stub: the card, and what follows when the pass is bought through it
  UIBattlePassCard(SceneObject& root, BattlePass*, const std::function<void()>& /*on_buy*/) { root.SetActive(false); }
  void Destroy() {}  // stub: ceases to listen for purchases
};

}  // namespace game
