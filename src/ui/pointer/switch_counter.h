// SwitchCounter is on unless somebody has switched it off: each of those has to switch it on again.
#pragma once

#include <algorithm>

namespace game {

class SwitchCounter {
 public:
  bool IsOn() const { return count == 0; }
  void Switch(bool on) { count = std::min(count + (on ? 1 : -1), 0); }

 private:
  int count = 0;
};

}  // namespace game
