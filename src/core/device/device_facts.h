// DeviceFacts tells what the device has to offer. What the device doesn't tell is 0 or empty.
#pragma once

#include <cstdint>
#include <string>

namespace game::DeviceFacts {

std::int32_t SystemMemoryMb();
inline std::int32_t GraphicsMemoryMb() {
  return 0;
}
inline std::string GraphicsDeviceName() {
  return {};
}

// HeapBytesInUse and HeapBytesReserved are about this program's heap.
std::int64_t HeapBytesInUse();
std::int64_t HeapBytesReserved();

// ProportionalSetKb is the program's memory as the system counts it, with its share of what it has in common with
// others; -1 when that can't be read.
std::int32_t ProportionalSetKb();

}  // namespace game::DeviceFacts
