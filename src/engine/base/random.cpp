/*
 * Adds a fixed step to a 64-bit state for each draw and scrambles the sum into 32 bits, which are
 * then scaled to a range or a fraction.
 */
#include "engine/base/random.h"

namespace engine {

Random& Random::Shared() {
  static Random shared;
  return shared;
}

// SplitMix64 gives unrelated numbers for neighbouring seeds already in their first draw.
std::uint32_t Random::Next() {
  std::uint64_t z = state_ += 0x9E3779B97F4A7C15;
  z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
  z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
  return static_cast<std::uint32_t>((z ^ (z >> 31)) >> 32);
}

std::int32_t Random::Range(std::int32_t min, std::int32_t max) {
  if (max <= min) return min;
  const auto span = static_cast<std::uint64_t>(std::int64_t{max} - min);
  // With 0 to 10, a draw of 0x80000000 gives 5.
  return static_cast<std::int32_t>(min + static_cast<std::int64_t>((Next() * span) >> 32));
}

float Random::Value() {
  // 24 bits fit a float exactly.
  return static_cast<float>(Next() >> 8) / static_cast<float>((1 << 24) - 1);
}

}  // namespace engine
