// WindowEnd lets a coroutine wait for a window's end. It is handed to the opening as what follows the window, and comes
// however the window goes, also when it could not open:
//
//   const WindowEnd end;
//   UIGift::Open(gift, end);
//   co_await end.Comes();
#pragma once

#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class WindowEnd {
 public:
  void operator()() const { *is_over = true; }
  Until Comes() const {
    const auto has_come = [is_over = is_over] { return *is_over; };
    return Until{has_come};
  }

 private:
  std::shared_ptr<bool> is_over = std::make_shared<bool>();
};

}  // namespace game
