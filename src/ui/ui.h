// UI manages the windows.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/engine_ns.h"
#include "engine/task.h"

namespace game {

class UI {
 public:
  enum WindowState : std::int32_t { Loading = 1, Open = 2, Closing = 4, ForcedCleanup = 16, Any = -1 };

  // Reports the next window that opens to the statistics.
  static void NeedSendStats() {}  // stub: the statistics of windows
  template <class T>
  static Task<void> OpenAsync(std::function<void(T&)> /*init*/, std::function<void(T&)> /*pre_init*/,
                              std::string /*layout_path*/, bool /*wait_other_ui*/) {
    co_return;  // stub: opening windows
  }
  template <class T>
  static T* Find(std::int32_t /*state_mask*/ = Open) {
    return nullptr;  // stub: the list of windows
  }
};

}  // namespace game
