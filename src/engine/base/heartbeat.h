// The number of frames begun so far. Any thread may read it, to see whether the main thread is alive.
#pragma once

#include <atomic>
#include <cstdint>

namespace engine {

inline std::atomic<std::uint32_t> frames_begun{0};

}  // namespace engine
