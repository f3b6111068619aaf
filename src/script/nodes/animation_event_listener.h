// AnimationEventListner passes the animation events of its object on to whoever wants to hear them.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/motion/animation.h"
#include "engine/scene/component.h"

namespace game {

class AnimationEventListner final : public Component, public AnimationListener {
 public:
  static constexpr const char* NAME = "AnimationEventListner";
  static void Fields(auto&) {}

  AnimationEventListner() = default;
  AnimationEventListner(const AnimationEventListner& other) : Component(other) {}  // listeners stay with the original

  void OnAnimationEvent(const std::string& name) override { Event(name); }
  void Event(const std::string& name) { on_event(name); }

  engine::Event<const std::string&> on_event;
};

}  // namespace game
