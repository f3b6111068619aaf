// UIRewardUtils turns an item into what the player sees of it.
#pragma once

#include <string>

#include "engine/engine_ns.h"
#include "records/shared/shared.h"

namespace engine {
class SceneObject;
}

namespace game {

class UIRewardUtils {
 public:
  static const ConfBase* GetConf(const ItemAmount& item);  // none for an unknown item
  // The path of its picture, empty without one. What makes a stock endless shows its own, or else that of the stock.
  static std::string GetIcon(const ConfBase& conf, bool with_infinity);
  static std::string GetIcon(const ItemAmount& item, bool with_infinity);

  static void Bounce(SceneObject& object, float scale_mult);  // something has landed on it
};

}  // namespace game
