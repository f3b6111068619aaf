// Let the player change the decor that festivals and the battle pass have brought.
#pragma once

#include <functional>

namespace engine {
class SceneObject;
}

namespace game {

class Configs;
class IInventory;
class Location;

// stub: each is a replacement monitor with a shop of its own
class FestiveReplacementMonitor {
 public:
  FestiveReplacementMonitor(Configs&, IInventory&, const std::function<void()>& /*OnDone*/) {}
  void SetLocation(Location*) {}
  void Enable(bool) {}
  void OpenUIShop(engine::SceneObject&) {}
  void RefreshOwnedDecorStats(bool /*update_tutorial_marks*/) {}
};

class FestivalSquareReplacementMonitor final : public FestiveReplacementMonitor {  // stub: the same
 public:
  using FestiveReplacementMonitor::FestiveReplacementMonitor;
};

class BattlePassReplacementMonitor {  // stub: the same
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
