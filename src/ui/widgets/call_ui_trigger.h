// CallUITrigger sets an animator's trigger when it starts.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"

namespace game {

class CallUITrigger final : public Component {
 public:
  static constexpr const char* NAME = "call_trigger";
  static void Fields(auto& field) {
    field("animator", &CallUITrigger::ui_animator);
    field("trigger", &CallUITrigger::trigger);
  }

  // The animator must be set by now, as it is used without a check.
  void Start() override { ui_animator->SetTrigger(trigger); }
  // Points a clone at the matching animator through the clone map; otherwise it would keep the
  // reference it was copied with.
  void Rebind(const CloneMap& copy) override { ui_animator = copy(ui_animator); }

  Ref<Animator> ui_animator;
  std::string trigger;
};

}  // namespace game
