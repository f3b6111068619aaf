// Flags kept as bits of a number. An index wraps around at 64, and at 32 for the narrower numbers; a byte's bits above
// the seventh are never set.
#pragma once

#include <cstdint>

namespace game {

constexpr bool BitIsSet(std::uint32_t value, int bit) {
  return value >> (bit & 31) & 1;
}
constexpr std::uint32_t BitSet(std::uint32_t value, int bit, bool flag) {
  const std::uint32_t one = std::uint32_t{1} << (bit & 31);
  return flag ? value | one : value & ~one;
}

constexpr bool MaskIsSet(std::int64_t mask, int bit) {
  return mask >> (bit & 63) & 1;
}
constexpr bool MaskIsSet(std::uint8_t mask, int bit) {
  return mask >> (bit & 31) & 1;
}
constexpr void MaskSet(std::uint64_t& mask, int bit, bool val) {
  const std::uint64_t one = std::uint64_t{1} << (bit & 63);
  mask = val ? mask | one : mask & ~one;
}
constexpr void MaskSet(std::int64_t& mask, int bit, bool val) {
  auto bits = std::uint64_t(mask);
  MaskSet(bits, bit, val);
  mask = std::int64_t(bits);
}
constexpr void MaskSet(std::uint8_t& mask, int bit, bool val) {
  mask = std::uint8_t(BitSet(mask, bit, val));
}

constexpr std::uint8_t ToByte(std::int32_t value) {
  return std::uint8_t(value);
}
constexpr bool ToBool(std::uint8_t value) {
  return value != 0;
}

}  // namespace game
