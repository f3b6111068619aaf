// LentLayouts remembers what the pictures of a window have borrowed from the asset pool, until the window gives it
// back.
#pragma once

#include <functional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class LentLayouts {
 public:
  void Add(SceneObject& layout) { layouts.emplace_back(&layout); }
  std::function<void(SceneObject&)> Adder() {  // for who borrows on the window's behalf, while that lives
    return [this](SceneObject& layout) { Add(layout); };
  }
  void GiveBack();

 private:
  std::vector<Ref<SceneObject>> layouts;
};

}  // namespace game
