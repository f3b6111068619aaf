/*
 * A mesh is drawn as separate triangles, whose corners the painter turns into pixels and shades.
 * LocalBounds serves both to skip a mesh out of view and to choose how large the sprite is drawn.
 */
#include "engine/drawing/mesh_renderer.h"

#include <algorithm>

#include "engine/drawing/painter.h"
#include "engine/drawing/texture.h"
#include "engine/scene/scene_object.h"

namespace engine {

void MeshRenderer::Draw(Painter& painter) {
  const Rect bounds = LocalBounds();
  if (vertices.empty() || !painter.IsVisible(bounds)) return;
  const Vec2 scale = painter.PixelsPerUnit();
  const Texture& texture =
      sprite ? sprite->Drawn({std::max(1.f, bounds.width * scale.x), std::max(1.f, bounds.height * scale.y)})
             : Texture::White();
  // A sprite's outermost texels are left out: at a width of 66, u runs from 1/66 to 65/66.
  const float edge = sprite ? 1 : 0;
  const float width = float(texture.Width()), height = float(texture.Height());
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    std::array<DrawVertex, 3> corners;
    for (std::size_t k = 0; k < 3; ++k) {
      const std::size_t index = triangles[i + k];
      // A bad index ends the drawing, but the triangles before it stay.
      if (index >= vertices.size()) return;
      const MeshVertex& vertex = vertices[index];
      const Vec2 pixel = painter.SolidToPixels(vertex.at);
      // The mesh counts v from the bottom, the texture from the top, hence 1 - v.
      corners[k] = {pixel.x, pixel.y, painter.Shade(vertex.color * color),
                    (edge + Clamp01(vertex.uv.x) * (width - 2 * edge)) / width,
                    (edge + (1 - Clamp01(vertex.uv.y)) * (height - 2 * edge)) / height};
    }
    painter.DrawPolygon(texture, corners);
  }
}

// Depth is ignored, and a mesh without vertices has an empty box.
Rect MeshRenderer::LocalBounds() const {
  if (vertices.empty()) return {};
  Vec2 low = vertices[0].at.XY(), high = low;
  for (const MeshVertex& vertex : vertices) {
    low = {std::min(low.x, vertex.at.x), std::min(low.y, vertex.at.y)};
    high = {std::max(high.x, vertex.at.x), std::max(high.y, vertex.at.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
