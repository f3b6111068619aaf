// MaterialManager switches the material of its object's renderer: among its variants, or to one that a skin brings.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/drawing/material.h"
#include "engine/scene/component.h"
#include "records/world/characters_enums.h"

namespace game {

constexpr auto NamesOf(EnumMaterialManagerTag) {
  return Names("body", "dress");
}

class MaterialManager final : public Component {
 public:
  static constexpr const char* NAME = "material_manager";
  static constexpr const char* SHORT_FIELD = "part";
  static void Fields(auto& field) {
    field("variants", &MaterialManager::variants);
    field("part", &MaterialManager::part);
  }
  static constexpr std::int32_t SELECTION_NONE = -1;
  static constexpr std::int32_t SELECTION_OVERRIDE = -2;

  std::shared_ptr<Material> Variant(std::int32_t index) const;  // throws for one that it does not have
  void SelectMaterial(std::int32_t index);                      // nothing while it is overridden
  void SetMaterial(std::shared_ptr<Material> material);
  void OverrideMaterial(std::shared_ptr<Material> material);
  void OverrideClear();

  std::vector<std::string> variants;  // paths of materials
  EnumMaterialManagerTag part = EnumMaterialManagerTag::Body;

 private:
  std::int32_t selected = SELECTION_NONE;
  std::string overridden_material;  // empty for the plain one
};

}  // namespace game
