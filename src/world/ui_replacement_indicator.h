// The ring that fills up under a finger which stays on something that can be replaced.
#pragma once

#include <functional>

#include "ui/windows/ui_window_base.h"

namespace game {

class UIReplacementIndicator final : public UIWindowBase {  // stub: the ring
 public:
  static constexpr const char* kName = "UIReplacementIndicator";

  Ref<SceneObject> placeholder, world_anchor;
  std::function<void(bool complete)> OnDone;
};

}  // namespace game
