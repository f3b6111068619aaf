// MeshRenderer draws coloured, textured triangles; one without normals or light, flat in the draw order.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/drawing/renderer.h"
#include "engine/drawing/sprite.h"

namespace engine {

struct MeshVertex {
  Vec3 at;  // in the object's space
  Vec2 uv;  // 0..1, from the bottom left
  Color color;
};

class MeshRenderer : public Renderer {
 public:
  static constexpr const char* NAME = "mesh";

  void Draw(Painter& painter) override;
  Rect LocalBounds() const override;

  static void Fields(auto& field) {
    Renderer::Fields(field);
    field("sprite", &MeshRenderer::sprite);
    field("color", &MeshRenderer::color);
  }

  Ref<Sprite> sprite;  // none: plain colours
  Color color;
  std::vector<MeshVertex> vertices;
  std::vector<std::uint32_t> triangles;  // three indices each
};

}  // namespace engine
