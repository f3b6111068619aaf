// TechSupportIndicator shows on its object that an answer of the support team waits to be read.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/motion/animator.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace game {

class TechSupportIndicator final : public Component {
 public:
  static constexpr const char* NAME = "support_indicator";
  static void Fields(auto& field) { field("badge", &TechSupportIndicator::badge_path); }

  inline static std::function<bool()> has_unread_responses;  // the support service says it

  std::string badge_path = "club_icon_mark";

  void Start() override {
    if (SceneObject* badge = Owner().Find(badge_path)) badge_animator = badge->Get<Animator>();
  }
  void Update() override {
    const bool is_active = has_unread_responses && has_unread_responses();
    if (is_active != previously_active && badge_animator) badge_animator->Play(is_active ? "open" : "close");
    previously_active = is_active;
  }
  void OnDisabled() override { previously_active = false; }

 private:
  Ref<Animator> badge_animator;
  bool previously_active = false;
};

}  // namespace game
