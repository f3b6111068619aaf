// EnabledWatcher calls back whenever its object is shown again.
#pragma once

#include <functional>
#include <utility>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class EnabledWatcher final : public Component {
 public:
  void Init(std::function<void()> on_enabled) { action = std::move(on_enabled); }
  void OnEnabled() override {
    if (action) action();
  }

 private:
  std::function<void()> action;
};

}  // namespace game
