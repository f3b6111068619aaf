// Lets the player change the decor that the battle pass has brought.
#pragma once

#include <functional>

namespace engine {
class SceneObject;
}

namespace game {

class Configs;
class IInventory;
class Location;

class BattlePassReplacementMonitor {  // stub: an OwnedDecorMonitor
 public:
  BattlePassReplacementMonitor(Configs&, IInventory&, const std::function<void()>& /*OnDone*/) {}
  void SetLocation(Location*) {}
  void Enable(bool) {}
  void OpenUIShop(engine::SceneObject&) {}
};

struct BattlePassInteractiveDecorHandler {  // stub: plays a cutscene when its object is tapped
  inline static bool enable = true;
};

}  // namespace game
