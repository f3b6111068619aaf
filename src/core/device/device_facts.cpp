/*
 * Asks the system and the C library for memory figures; only the size of physical memory is kept
 * after the first call.
 */
#include "core/device/device_facts.h"

#include <malloc.h>
#include <unistd.h>

#include <fstream>
#include <string>

namespace game::DeviceFacts {

std::int32_t SystemMemoryMb() {
  // The product is made in 64 bits before the shift to megabytes: 2'097'152 pages of 4096 bytes
  // give 8192.
  static const auto size = std::int32_t(std::int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGE_SIZE) >> 20);
  return size;
}

std::int64_t HeapBytesInUse() {
  const auto heap = mallinfo2();
  // Large blocks are mapped apart from the arena, so both heap figures add them.
  return std::int64_t(heap.uordblks + heap.hblkhd);
}

std::int64_t HeapBytesReserved() {
  const auto heap = mallinfo2();
  return std::int64_t(heap.arena + heap.hblkhd);
}

std::int32_t ProportionalSetKb() {
  std::ifstream facts("/proc/self/smaps_rollup");
  std::int32_t size = -1;
  for (std::string name; facts >> name;)
    if (name == "Pss:") return facts >> size ? size : -1;
  return -1;
}

}  // namespace game::DeviceFacts
