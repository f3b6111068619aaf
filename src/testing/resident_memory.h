// ResidentMemory is what this process takes of the machine's memory, in megabytes.
#pragma once

#include <fstream>

namespace game {

inline int ResidentMemory() {
  long all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return int(resident * 4096 >> 20);
}

}  // namespace game
