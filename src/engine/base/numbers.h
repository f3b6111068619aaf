// These functions turn the game's numbers into one another: no conversion is undefined.
#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

namespace engine {

// ToInt truncates and saturates; not-a-number gives 0 and plus infinity the minimum.
constexpr std::int32_t ToInt(double value) {
  if (value != value) return 0;
  if (value == std::numeric_limits<double>::infinity()) return std::numeric_limits<std::int32_t>::min();
  if (value >= 2147483647.0) return std::numeric_limits<std::int32_t>::max();
  if (value <= -2147483648.0) return std::numeric_limits<std::int32_t>::min();
  return static_cast<std::int32_t>(value);
}

constexpr std::int64_t ToInt64(double value) {
  if (value != value) return 0;
  if (value == std::numeric_limits<double>::infinity()) return std::numeric_limits<std::int64_t>::min();
  if (value >= 9223372036854775807.0) return std::numeric_limits<std::int64_t>::max();
  if (value <= -9223372036854775808.0) return std::numeric_limits<std::int64_t>::min();
  return static_cast<std::int64_t>(value);
}

// ToUint keeps the bit pattern of negatives: -1 gives 4294967295. Above the range it saturates.
constexpr std::uint32_t ToUint(double value) {
  if (value < 0) return static_cast<std::uint32_t>(ToInt(value));
  if (!(value < 4294967296.0)) return value == value ? std::numeric_limits<std::uint32_t>::max() : 0;
  return static_cast<std::uint32_t>(value);
}

// Round takes halves to the even neighbour.
inline std::int32_t Round(double value) {
  return ToInt(std::nearbyint(value));
}

}  // namespace engine
