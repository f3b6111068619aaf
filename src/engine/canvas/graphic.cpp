/*
 * Fetches the owner's RectTransform on creation, or later if the cached reference is empty, and
 * tests hits against its local rectangle.
 */
#include "engine/canvas/graphic.h"

#include "engine/canvas/canvas.h"
#include "engine/scene/scene_object.h"

namespace engine {

void Graphic::OnCreated() {
  Rectangle();
}

RectTransform& Graphic::Rectangle() const {
  if (!rectangle_) rectangle_ = &Owner().GetOrAdd<RectTransform>();
  return *rectangle_;
}

bool Graphic::Hits(Vec2 local) const {
  return Rectangle().LocalRect().Contains(local);
}

}  // namespace engine
