// UISuperRainbowItem is the slot of the super rainbow, a booster that time charges. It shows and explains, and is never
// chosen. It is hidden unless something beside the story lends the booster to levels.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace game {

class BoosterRegenerator;
class IInventory;
class M3IConfRepo;
class UITooltip;
struct InventoryEvent;
struct M3ConfAccumulativeBooster;

class UISuperRainbowItem final : public Component {
 public:
  UISuperRainbowItem() = default;
  UISuperRainbowItem(const UISuperRainbowItem& other) : Component(other) {}

  void Init(const M3IConfRepo& configs, bool bonus_level);
  void Clean() { inventory_events = {}; }

  void Update() override;

 private:
  const M3ConfAccumulativeBooster* GetLentBooster(const M3IConfRepo& configs) const;
  void UpdateView();
  void ShowCountdown(const BoosterRegenerator* regenerator);  // hidden without one
  std::int64_t CalcMaxUses() const;
  void OnInventoryHandler(const InventoryEvent& event);
  static void ShowGO(SceneObject& object, bool shown);
  static void OnBuy();

  IInventory* inventory = nullptr;
  const M3ConfAccumulativeBooster* booster = nullptr;
  bool is_bonus_level = false;
  Ref<UITooltip> tooltip;  // it tells whether this level will have the booster
  Subscription inventory_events;
};

}  // namespace game
