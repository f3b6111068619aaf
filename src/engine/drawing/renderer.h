// Renderer is what sprites, tile layers, meshes and particles have in common: a place in the one draw order.
//
// Drawn first to last: sorting layer, then order, then the material's render queue, then age: of two that
// tie, the object made later lies above, in every frame. Canvases stand in the same order.
#pragma once

#include <memory>
#include <string>

#include "engine/base/math.h"
#include "engine/drawing/material.h"
#include "engine/scene/component.h"
#include "engine/scene/fields.h"
#include "engine/scene/layers.h"

namespace engine {

class Painter;

enum class MaskUse { None, InsideMasks, OutsideMasks };
constexpr auto NamesOf(MaskUse) {
  return Names("none", "inside", "outside");
}

// BoundsOf is the world's upright rectangle around one of an object's space.
Rect BoundsOf(Rect local, const Transform& placement);

class Renderer : public Component {
 public:
  Renderer() = default;
  Renderer(const Renderer& other);  // a copy shares the material unless it was the other's own

  virtual void Draw(Painter& painter) = 0;
  virtual Rect LocalBounds() const { return {}; }  // in its object's space
  Rect Bounds() const;                             // upright in the world; z plays no part

  // SharedMaterial is the material as given, shared with whoever else uses it; it is never none.
  Material& SharedMaterial() const;
  void SetMaterial(std::shared_ptr<Material> material);
  // MaterialPath is the path of the same material below content/materials/; it is empty for the plain one.
  std::string MaterialPath() const { return material_ ? material_->name : ""; }
  void LoadMaterial(const std::string& path);
  // OwnMaterial is a private copy, made at the first call.
  Material& OwnMaterial();

  static void Fields(auto& field) {
    field("sorting_layer", &Renderer::sorting_layer);
    field("order", &Renderer::order);
    field("mask", &Renderer::mask);
    field("material", &Renderer::MaterialPath, &Renderer::LoadMaterial);
  }

  SortingLayer sorting_layer;
  int order = 0;  // never clamped: what is added can be taken back
  MaskUse mask = MaskUse::None;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::shared_ptr<Material> material_;
  bool owns_material_ = false;
};

}  // namespace engine
