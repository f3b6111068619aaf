// ActiveStateLogger tells in the log when its object comes and goes, and who caused it.
#pragma once

#include "core/device/stack_trace.h"
#include "core/log.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class ActiveStateLogger final : public Component {
 public:
  static constexpr const char* NAME = "active_state_logger";
  static void Fields(auto&) {}

  void OnEnabled() override { Log::Info(Owner().Path() + " ENABLED:\n" + StackTrace()); }
  void OnDisabled() override { Log::Info(Owner().Path() + " DISABLED:\n" + StackTrace()); }
};

}  // namespace game
