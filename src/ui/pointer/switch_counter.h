// SwitchCounter is on unless somebody has switched it off: each of those has to switch it on again.
#pragma once

#include <algorithm>

namespace game {

class SwitchCounter {
 public:
  bool IsOn() const { return count_ == 0; }
  void Switch(bool on) { count_ = std::min(count_ + (on ? 1 : -1), 0); }

 private:
  int count_ = 0;
};

}  // namespace game
