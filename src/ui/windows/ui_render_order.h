// UIRenderOrder keeps what is drawn beside the interface, such as particles, just above or below a picture of it.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"

namespace game {

class UIRenderOrder final : public Component {
 public:
  static constexpr const char* NAME = "render_order";
  static void Fields(auto& field) {
    field("target", &UIRenderOrder::target);
    field("offset", &UIRenderOrder::offset);
    field("lazy_update", &UIRenderOrder::lazy_update);
  }

  void AdjustSorting();
  void SetExplicitTargetCanvas(Canvas& canvas) { target_canvas = &canvas; }

  void OnCreated() override;
  void Update() override;
  void Rebind(const CloneMap& copy) override {
    target = copy(target);
    target_canvas = copy(target_canvas);
  }

  Ref<Graphic> target;
  int offset = 0;
  Ref<Canvas> target_canvas;
  bool lazy_update = true;  // only when the canvas has another place

 private:
  SortingLayer prev_target_layer;
  int prev_target_order = -1;
};

}  // namespace game
