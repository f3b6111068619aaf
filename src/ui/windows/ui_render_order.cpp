/*
 * Gives the renderers on its own object the layer and order of a target canvas, shifted by offset.
 * The canvas is looked up at creation or set explicitly, and Update watches its effective place.
 */
#include "ui/windows/ui_render_order.h"

#include "engine/drawing/renderer.h"

namespace game {

void UIRenderOrder::OnCreated() {
  if (!target) target = Owner().GetInParents<Graphic>();
  // The search starts at the parent, so that it does not find this component itself.
  if (!target)
    if (const SceneObject* parent = Owner().Parent())
      if (const auto* above = parent->GetInParents<UIRenderOrder>()) target = above->target;
  if (target) target_canvas = target->Owner().GetInParents<Canvas>();
}

// Needs target_canvas, which Update checks first.
void UIRenderOrder::AdjustSorting() {
  prev_target_layer = target_canvas->EffectiveLayer();
  prev_target_order = target_canvas->EffectiveOrder();
  for (const auto& component : Owner().Components()) {
    auto* renderer = dynamic_cast<Renderer*>(component.get());
    if (!renderer) continue;
    renderer->sorting_layer = prev_target_layer;
    // With the canvas at order 100, an offset of -1 gives 99.
    renderer->order = prev_target_order + offset;
  }
}

void UIRenderOrder::Update() {
  if (!target_canvas) return;
  const bool has_moved =
      prev_target_layer != target_canvas->EffectiveLayer() || prev_target_order != target_canvas->EffectiveOrder();
  if (has_moved || !lazy_update) AdjustSorting();
}

}  // namespace game
