// HighlightInvalidValue lets the image or text beside it pulse red while something is wrong with it.
#pragma once

#include <cmath>

#include "common/object_tree.h"
#include "engine/base/engine_ns.h"
#include "engine/canvas/graphic.h"
#include "engine/scene/scene.h"

namespace game {

class HighlightInvalidValue : public Component {
 public:
  static Color ErrorColor() {
    const float pale = 1 - std::abs(std::sin(4 * Scenes::Get().clock.time));
    return {1, pale, pale, 1};
  }
  virtual bool IsValid() const { return false; }

  void OnCreated() override {
    field = Owner().Get<Graphic>();
    source_color = field->color;
  }
  void Update() override { field->color = IsValid() ? source_color : ErrorColor(); }
  void Rebind(const CloneMap& copy) override { field = copy(field); }

 protected:
  Ref<Graphic> field;

 private:
  Color source_color;
};

}  // namespace game
