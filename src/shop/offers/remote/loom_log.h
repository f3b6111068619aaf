// The log of the remote offers client, which speaks only in builds that are made for it. The token never gets here.
#pragma once

#include <string>

#include "core/log.h"

namespace game::loom {

struct Log {
  static void Debug(const std::string& message) {
    if (is_on) game::Log::Info("[Oakhollow.LOOM] " + message);
  }
  inline static bool is_on = false;
};

}  // namespace game::loom
