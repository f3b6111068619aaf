/*
 * Keeps a material's colours and vectors by property name, with "_Color" held apart in tint_.
 * Reading a name that was not set gives a default value, so Has is what tells the two apart.
 */
#include "engine/material.h"

namespace engine {

Color Material::GetColor(std::string_view property) const {
  if (property == "_Color") return tint_;
  const auto found = colors_.find(property);
  return found == colors_.end() ? Color{} : found->second;
}

void Material::SetColor(std::string_view property, Color color) {
  if (property == "_Color")
    tint_ = color;
  else
    colors_.insert_or_assign(std::string(property), color);
}

Vec3 Material::GetVector(std::string_view property) const {
  const auto found = vectors_.find(property);
  return found == vectors_.end() ? Vec3{} : found->second;
}

void Material::SetVector(std::string_view property, Vec3 vector) {
  vectors_.insert_or_assign(std::string(property), vector);
}

// "_Color" counts as present even before SetColor was called.
bool Material::Has(std::string_view property) const {
  return property == "_Color" || colors_.contains(property) || vectors_.contains(property);
}

}  // namespace engine
