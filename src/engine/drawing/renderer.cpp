/*
 * Gives renderers their bounds, their material and their place in the stage's list. A material is
 * shared until OwnMaterial makes a copy, and owns_material_ remembers which of the two it is.
 */
#include "engine/drawing/renderer.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/device/stage.h"
#include "engine/scene/scene_object.h"

namespace engine {

Rect BoundsOf(Rect local, const Transform& placement) {
  const Affine& world = placement.ToWorld();
  // All four corners are needed, as the placement may turn the rectangle: a square of side 2
  // turned by 45 degrees spans about 2.83 each way.
  const Vec3 corners[] = {world.Point({local.x, local.y}), world.Point({local.Right(), local.y}),
                          world.Point({local.x, local.Top()}), world.Point({local.Right(), local.Top()})};
  const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
  const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
  return {left, bottom, right - left, top - bottom};
}

Rect Renderer::Bounds() const {
  return BoundsOf(LocalBounds(), Placement());
}

// An own material is duplicated, so changing the copy's leaves the original alone; a shared one
// stays shared.
Renderer::Renderer(const Renderer& other)
    : Component(other),
      sorting_layer(other.sorting_layer),
      order(other.order),
      mask(other.mask),
      material_(other.owns_material_ ? std::make_shared<Material>(*other.material_) : other.material_),
      owns_material_(other.owns_material_) {}

Material& Renderer::SharedMaterial() const {
  static const auto plain = std::make_shared<Material>("Default");
  return material_ ? *material_ : *plain;
}

void Renderer::SetMaterial(std::shared_ptr<Material> material) {
  material_ = std::move(material);
  owns_material_ = false;
}

void Renderer::LoadMaterial(const std::string& path) {
  SetMaterial(path.empty() ? nullptr : Material::Find(path));
  if (!path.empty() && !material_) ReportOnce(LogKind::Error, "Material " + path + " is absent");
}

// Only the first call copies; later ones return the same material until SetMaterial replaces it.
Material& Renderer::OwnMaterial() {
  if (!owns_material_) {
    material_ = std::make_shared<Material>(SharedMaterial());
    owns_material_ = true;
  }
  return *material_;
}

void Renderer::OnEnabled() {
  Stage::Get().renderers.push_back(this);
}
// The stage holds bare pointers, so a renderer must leave the list before it goes.
void Renderer::OnDisabled() {
  std::erase(Stage::Get().renderers, this);
}

}  // namespace engine
