/*
 * Tracks in selected whether the renderer shows a variant, an override or neither, so that an
 * override blocks SelectMaterial until OverrideClear puts the former material back.
 */
#include "world/characters/material_manager.h"

#include <utility>

#include "common/object_tree.h"
#include "engine/base/error.h"

namespace game {

std::shared_ptr<Material> MaterialManager::Variant(std::int32_t index) const {
  // As an unsigned number a negative index is huge, so this one comparison refuses it too.
  auto material = std::size_t(index) < variants.size() ? Material::Find(variants[std::size_t(index)]) : nullptr;
  if (!material) throw Error(Owner().Path() + " has no material " + std::to_string(index));
  return material;
}

void MaterialManager::SelectMaterial(std::int32_t index) {
  if (std::size_t(index) >= variants.size() || index == selected || selected == SELECTION_OVERRIDE) return;
  SetMaterial(Variant(index));
  selected = index;
}

void MaterialManager::SetMaterial(std::shared_ptr<Material> material) {
  AsComponent<Renderer>(Owner()).SetMaterial(std::move(material));
}

void MaterialManager::OverrideMaterial(std::shared_ptr<Material> material) {
  // Only the first of several overrides notes the path; a second would otherwise note the first
  // one's material.
  if (selected != SELECTION_OVERRIDE) overridden_material = AsComponent<Renderer>(Owner()).MaterialPath();
  selected = SELECTION_OVERRIDE;
  SetMaterial(std::move(material));
}

void MaterialManager::OverrideClear() {
  if (selected != SELECTION_OVERRIDE) return;
  // With no selection left, SelectMaterial applies even the index chosen before the override.
  selected = SELECTION_NONE;
  AsComponent<Renderer>(Owner()).LoadMaterial(std::exchange(overridden_material, {}));
}

}  // namespace game
