// CanvasPart is a component that takes part when its canvas is drawn: it draws, or changes how all on and
// below its object is drawn.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class Painter;

// CanvasPass is what one object hands down to the next.
struct CanvasPass {
  Painter& painter;
  Color tint;
};

class CanvasPart : public Component {
 public:
  virtual void Enter(CanvasPass&) {}
  virtual void Draw(Painter&) {}
  virtual void Leave(CanvasPass&) {}
  // A canvas with a place of its own in the draw order is drawn apart from the window around it. ReachesNestedCanvases
  // says whether what this part does to all below it, it does to such a canvas, too.
  virtual bool ReachesNestedCanvases() const { return false; }
};

}  // namespace engine
