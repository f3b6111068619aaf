// Graphic is what images, raw images and labels have in common: something drawn into its rectangle on a
// canvas. A canvas draws its graphics in the order of the tree: parents before children, earlier children
// before later ones.
#pragma once

#include "engine/base/math.h"
#include "engine/canvas/canvas_part.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/fields.h"

namespace engine {

class Canvas;
class Painter;

class Graphic : public CanvasPart {
 public:
  void Draw(Painter& painter) override = 0;
  // Hits tells whether a point of the object's own space hits it; the whole rectangle unless a class knows better.
  virtual bool Hits(Vec2 local) const;

  RectTransform& Rectangle() const;

  static void Fields(auto& field) {
    field("color", &Graphic::color);
    field("takes_pointer", &Graphic::takes_pointer);
  }

  Color color;  // kept as written; an alpha below 0 draws as 0
  bool takes_pointer = true;

  Graphic() = default;
  Graphic(const Graphic& other) : CanvasPart(other), color(other.color), takes_pointer(other.takes_pointer) {}
  void OnCreated() override;

 private:
  mutable Ref<RectTransform> rectangle_;
};

}  // namespace engine
