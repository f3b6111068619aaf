/*
 * Puts a renderer at a fixed render queue, or at an offset from another renderer. Start finds the
 * renderer and gives it a material of its own; BeforeDraw sets the values again, so changes to the
 * target are followed.
 */
#include "world/rendering/render_queue.h"

#include "common/object_tree.h"

namespace game {

void SetRenderQueue::Start() {
  mRen = Owner().Get<Renderer>();
  if (!mRen) FailMissingComponent(Owner(), typeid(Renderer));
  mRen->OwnMaterial().render_queue = renderQueue;
}

void SetRenderQueue::BeforeDraw() {
  if (!mRen) return;  // it has not started
  mRen->OwnMaterial().render_queue = renderQueue;
  mRen->order = 0;
}

void ObjectRenderQueue::Start() {
  SetRenderQueue::Start();
  target_renderer = target ? target->Get<Renderer>() : nullptr;
  if (target_renderer) mRen->sorting_layer = target_renderer->sorting_layer;
}

void ObjectRenderQueue::OnEnabled() {
  if (target_renderer) Start();
}

void ObjectRenderQueue::BeforeDraw() {
  static const int UI_LAYER = RenderLayer("UIGame");
  // The target may get its renderer late, so the search is repeated until one is found.
  if (target && !target_renderer) Start();
  if (!target_renderer) return;
  mode = target_renderer->Owner().Layer() == UI_LAYER ? Mode::RenderQueue : Mode::SortingOrder;
  if (mode == Mode::SortingOrder) {
    // A target at 16003 with offset -1 gives 16002. The base's BeforeDraw is left out here, as it
    // would set the order to 0.
    mRen->order = target_renderer->order + offset;
  } else {
    renderQueue = target_renderer->SharedMaterial().render_queue + offset;
    SetRenderQueue::BeforeDraw();
  }
}

}  // namespace game
