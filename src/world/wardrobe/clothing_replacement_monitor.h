// ClothingReplacementMonitor opens the clothing shop for a character on whom the player holds a finger.
#pragma once

#include <memory>

#include "world/decor/replacement_monitor.h"

namespace game {

class Character;
class Configs;
class EquipmentManager;
class IWardrobe;
class Tutorial;
enum class EnumTutorialTag : std::int32_t;

class ClothingReplacementMonitor final : public ReplacementMonitor<std::shared_ptr<IWardrobe>> {
 public:
  ClothingReplacementMonitor(Configs& configs, Tutorial* tutorial, EquipmentManager& equipment, Action on_done);

  void OpenUIShop(SceneObject& target);  // as if the player had asked for it
  Shop GetShop(SceneObject& object) override;

 private:
  Subscription SetupOnTapEvent() override;
  bool CheckCondition(SceneObject& object) override;
  bool CheckExistingUI(const Shop&) override;
  void OnIndicatorDone(SceneObject& object, const Shop& wardrobe, bool complete) override;
  void Open(Character& character, Shop wardrobe);
  bool IsActive(EnumTutorialTag tag) const;
  bool OffersCollection(EnumTutorialTag required_tutorial) const;

  Configs& configs;
  Tutorial* tutorial;
  EquipmentManager& equipment;
};

}  // namespace game
