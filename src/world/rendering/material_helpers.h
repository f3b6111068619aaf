// Small components that write into the materials of what they sit on.
#pragma once

#include <optional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/drawing/renderer.h"

namespace game {

// Tints all that is drawn below it; an animation may lead the colour.
class ColorForMaterial final : public Component {
 public:
  static constexpr const char* NAME = "color_for_material";
  static void Fields(auto& field) { field("color", &ColorForMaterial::color); }

  void Refresh();  // after parts have come or gone

  void OnEnabled() override { Refresh(); }
  void Update() override;

  Color color;

 private:
  std::optional<Color> applied;
  std::vector<Ref<Renderer>> skinned;
};

// Tells its sprite's material where the picture lies in its atlas.
class SetSpitePositionInAtlasToShader final : public Component {
 public:
  static constexpr const char* NAME = "atlas_position";
  static void Fields(auto&) {}

  void Start() override;
};

// MaterialPropertyBlockHandler is for looking into a sprite's material: it is named in the log, and the sprite flickers
// in all colours.
class MaterialPropertyBlockHandler final : public Component {
 public:
  static constexpr const char* NAME = "material_property_block";
  static void Fields(auto&) {}

  void Update() override;
};

class RendererLayer final : public Component {
 public:
  static constexpr const char* NAME = "renderer_layer";
  static void Fields(auto&) {}
};

}  // namespace game
