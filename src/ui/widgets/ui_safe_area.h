// UISafeArea keeps its rectangle within the part of the screen that no notch or rounded corner covers.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/component.h"

namespace game {

class UISafeArea final : public Component {
 public:
  static constexpr const char* NAME = "safe_area";
  static void Fields(auto& field) {
    field("conform_x_axis", &UISafeArea::conform_x_axis);
    field("conform_y_axis", &UISafeArea::conform_y_axis);
  }

  static Rect GetSafeArea();
  void Refresh();

  void OnCreated() override { Refresh(); }
  void Update() override { Refresh(); }

  bool conform_x_axis = true;
  bool conform_y_axis = true;

 private:
  void Apply(Rect area);

  Rect last_safe_area;
};

}  // namespace game
