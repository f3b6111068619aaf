// For layouts that one wants to understand: they tell when an object comes and goes, or let the game fail when it ends.
#pragma once

#include "core/device/stack_trace.h"
#include "core/log.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace game {

class ActiveStateLogger final : public Component {
 public:
  static constexpr const char* kName = "active_state_logger";
  static void Fields(auto&) {}

  void OnEnabled() override { Log::Info(Owner().Path() + " ENABLED:\n" + StackTrace()); }
  void OnDisabled() override { Log::Info(Owner().Path() + " DISABLED:\n" + StackTrace()); }
};

class DebugCrashOnQuit final : public Component {
 public:
  static constexpr const char* kName = "debug_crash_on_quit";
  static void Fields(auto&) {}

  void OnQuit() override { throw Error("You've made the game crash on quit! :'("); }
};

}  // namespace game
