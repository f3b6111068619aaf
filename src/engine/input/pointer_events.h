// Pointer events are offered to the topmost thing under the pointer and go to the nearest component at or
// above it that derives from the handler in question. The drag handlers of what was pressed go on hearing a
// drag wherever it leads.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Camera;

struct PointerEvent {
  int pointer = -1;  // -1: the mouse; 0: the first finger; 1 and up: further ones
  Vec2 position;     // on the screen, from the bottom left
  Vec2 press_position;
  Vec2 delta;                // since the last frame
  Vec2 scroll;               // wheel steps
  Ref<SceneObject> hit;      // what lies under it now
  Ref<SceneObject> pressed;  // the handler of the press
  Ref<SceneObject> dragged;
  Ref<Camera> camera;  // that sees the hit
  bool is_dragging = false;
};

struct PointerDownHandler {
  virtual void OnPointerDown(PointerEvent&) = 0;
};
struct PointerUpHandler {
  virtual void OnPointerUp(PointerEvent&) = 0;
};
struct PointerClickHandler {
  virtual void OnPointerClick(PointerEvent&) = 0;
};
struct PointerEnterHandler {
  virtual void OnPointerEnter(PointerEvent&) = 0;
};
struct PointerExitHandler {
  virtual void OnPointerExit(PointerEvent&) = 0;
};
struct BeginDragHandler {
  virtual void OnBeginDrag(PointerEvent&) = 0;
};
struct DragHandler {
  virtual void OnDrag(PointerEvent&) = 0;
};
struct EndDragHandler {
  virtual void OnEndDrag(PointerEvent&) = 0;
};
struct DropHandler {
  virtual void OnDrop(PointerEvent&) = 0;
};
struct ScrollHandler {
  virtual void OnScroll(PointerEvent&) = 0;
};

}  // namespace engine
