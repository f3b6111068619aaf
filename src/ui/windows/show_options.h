// ShowOptions is what the callers of a feature's own function that opens a window may say.
#pragma once

#include <functional>

namespace game {

struct ShowOptions {
  std::function<void()> on_close = {};
  bool wait_other_ui = true;  // until no other window of its kind is open
};

}  // namespace game
