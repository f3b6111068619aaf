// AnimEvents keeps the animation events of its object for those who look once a tick.
#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/motion/animation.h"
#include "engine/scene/component.h"

namespace game {

class AnimEvents final : public Component, public AnimationListener {
 public:
  void OnAnimationEvent(const std::string& name) override { list.push_back(name); }

  // Tick forgets what the list held at the last tick.
  void Tick() {
    list.erase(list.begin(), list.begin() + static_cast<std::ptrdiff_t>(old_anim_events_amount));
    old_anim_events_amount = list.size();
  }
  void Destroy() {
    list.clear();
    old_anim_events_amount = 0;
  }

  std::vector<std::string> list;
  std::size_t old_anim_events_amount = 0;
};

}  // namespace game
