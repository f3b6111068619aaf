// ScrollRectVerbose shows who inspects the scene how far the scroll view beside it has moved.
#pragma once

#include "common/object_tree.h"
#include "engine/base/engine_ns.h"
#include "engine/canvas/scroll_view.h"

namespace game {

class ScrollRectVerbose final : public Component {
 public:
  static constexpr const char* NAME = "scroll_verbose";
  static void Fields(auto& field) { field("position", &ScrollRectVerbose::position); }

  void Update() override { position = AsComponent<ScrollView>(Owner()).VerticalPosition(); }

  float position = 0;
};

}  // namespace game
