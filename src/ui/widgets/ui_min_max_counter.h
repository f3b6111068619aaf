// UIMinMaxCounter shows a number over its maximum in the label beside it, as the layout or an animation leads them.
#pragma once

#include <cmath>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/base/engine_ns.h"
#include "engine/base/numbers.h"
#include "engine/canvas/label.h"

namespace game {

class UIMinMaxCounter final : public Component {
 public:
  static constexpr const char* NAME = "min_max_counter";
  static void Fields(auto& field) {
    field("current", &UIMinMaxCounter::current);
    field("max", &UIMinMaxCounter::max);
  }

  void Start() override { Show(); }
  void Update() override {
    if (current != _current) Show();
  }

  float current = 0, max = 0;

 private:
  void Show() {
    _current = current;
    AsComponent<Label>(Owner()).text = Format("{0}/{1}", {ToInt(std::floor(current)), ToInt(std::floor(max))});
  }

  float _current = 0;  // as shown
};

}  // namespace game
