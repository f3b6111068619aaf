// DebugCrashOnQuit makes the game fail when it ends. It is for layouts that somebody wants to understand.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/scene/component.h"

namespace game {

class DebugCrashOnQuit final : public Component {
 public:
  static constexpr const char* NAME = "debug_crash_on_quit";
  static void Fields(auto&) {}

  void OnQuit() override { throw Error("You've made the game crash on quit! :'("); }
};

}  // namespace game
