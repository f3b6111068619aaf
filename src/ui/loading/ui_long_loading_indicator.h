// Says that something is under way when it takes longer than a moment.
#pragma once

#include "engine/base/engine_ns.h"

namespace game {

struct UILongLoadingIndicator {
  static void Show(bool /*with_tint*/) {}  // stub: the windows
  static void Close() {}                   // stub: the same
};

}  // namespace game
