// Stage draws what is on show: all running renderers and canvases, through every camera, in the one draw
// order.
#pragma once

#include <cstdint>
#include <tuple>
#include <vector>

#include "engine/base/math.h"
#include "engine/drawing/painter.h"
#include "engine/scene/layers.h"

namespace engine {

class Camera;
class Canvas;
class Collider2D;
class Renderer;
class RenderTexture;
class SpriteMask;

// DrawPlace is a place in the draw order; smaller ones are drawn first.
struct DrawPlace {
  int layer = 0, order = 0, queue = 0;
  std::int32_t id = 0;

  bool operator<(const DrawPlace& o) const {
    return std::tie(layer, order, queue, id) < std::tie(o.layer, o.order, o.queue, o.id);
  }
};
DrawPlace PlaceOf(const Renderer& renderer);
DrawPlace PlaceOf(const Canvas& canvas);

class Stage {
 public:
  static Stage& Get();

  void Draw();  // through all cameras that are on
  void Draw(Camera& camera);
  // CollectCanvases finds the canvases that draw by themselves, topmost first.
  void CollectCanvases(std::vector<Canvas*>& topmost_first) const;

  // Components on show: they join when they are enabled and leave when they are disabled.
  std::vector<Renderer*> renderers;
  std::vector<Canvas*> canvases;
  std::vector<SpriteMask*> masks;
  std::vector<Camera*> cameras;
  std::vector<Collider2D*> colliders;

 private:
  struct Entry {
    DrawPlace place;
    Renderer* renderer;  // or else the canvas
    Canvas* canvas;
  };
  void Paint(Camera& camera, std::size_t pass_number);
  void ShowPasses(Ref<RenderTexture> target, std::size_t count);
  void DrawEntry(const Entry& entry);
  void DrawRenderer(Renderer& renderer);

  bool is_drawing_ = false;
  Painter painter_;
  std::vector<Entry> entries_;
  std::vector<Quad> mask_quads_;
  std::vector<Camera*> cameras_in_order_;
  std::vector<DrawPass> passes_;  // of one picture; they are kept for their memory
};

}  // namespace engine
