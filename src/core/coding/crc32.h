// CRC-32 as zlib, gzip and PNG use it, and its single register step for callers that fold values one by one.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

#include "engine/base/engine_ns.h"

namespace game {

class Stream;

class Crc32 {
 public:
  static constexpr std::uint32_t Compute(std::span<const std::uint8_t> buffer) { return Compute(BeginHash(), buffer); }
  static constexpr std::uint32_t Compute(std::uint32_t seed, std::span<const std::uint8_t> buffer) {
    for (std::uint8_t byte : buffer) seed = AddHash(seed, byte);
    return FinalizeHash(seed);
  }

  static std::uint32_t Compute(std::uint32_t polynomial, std::uint32_t seed, std::span<const std::uint8_t> buffer);
  static constexpr std::uint32_t Compute(std::string_view text) {
    std::uint32_t crc = BeginHash();
    for (char byte : text) crc = AddHash(crc, static_cast<std::uint8_t>(byte));
    return FinalizeHash(crc);
  }

  // Compute reads what is left of a stream, and leaves it at its end.
  static std::uint32_t Compute(Stream& s) { return Compute(BeginHash(), s); }
  static std::uint32_t Compute(std::uint32_t seed, Stream& s) { return Compute(POLYNOMIAL, seed, s); }
  static std::uint32_t Compute(std::uint32_t polynomial, std::uint32_t seed, Stream& s);

  static constexpr std::uint32_t BeginHash() { return 0xFFFFFFFF; }
  static constexpr std::uint32_t AddHash(std::uint32_t crc, std::uint8_t data) {
    return table_[(crc ^ data) & 0xFF] ^ (crc >> 8);
  }
  // AddHash takes the lowest byte first. Folding the byte 1 and the word 1 are two different things: give the type.
  static constexpr std::uint32_t AddHash(std::uint32_t crc, std::uint32_t data) {
    for (int i = 0; i < 4; ++i, data >>= 8) crc = AddHash(crc, static_cast<std::uint8_t>(data));
    return crc;
  }
  template <class Other>
  static constexpr std::uint32_t AddHash(std::uint32_t, Other) = delete;
  static constexpr std::uint32_t FinalizeHash(std::uint32_t crc) { return ~crc; }

  static constexpr std::uint32_t CalcChecksum(std::uint32_t data1, std::uint32_t data2) {
    return FinalizeHash(AddHash(AddHash(BeginHash(), data1), data2));
  }
  // The upper half of each value comes before its lower half.
  static constexpr std::uint32_t CalcChecksum(std::uint64_t data1, std::uint64_t data2) {
    std::uint32_t crc = BeginHash();
    for (std::uint64_t data : {data1, data2}) {
      crc = AddHash(crc, static_cast<std::uint32_t>(data >> 32));
      crc = AddHash(crc, static_cast<std::uint32_t>(data));
    }
    return FinalizeHash(crc);
  }

 private:
  static constexpr std::uint32_t POLYNOMIAL = 0xEDB88320;

  static constexpr std::array<std::uint32_t, 256> MakeTable(std::uint32_t polynomial) {
    std::array<std::uint32_t, 256> table{};
    for (std::uint32_t i = 0; i < 256; ++i) {
      std::uint32_t value = i;
      for (int bit = 0; bit < 8; ++bit) value = value & 1 ? (value >> 1) ^ polynomial : value >> 1;
      table[i] = value;
    }
    return table;
  }
  static const std::array<std::uint32_t, 256> table_;
};

inline constexpr std::array<std::uint32_t, 256> Crc32::table_ = Crc32::MakeTable(POLYNOMIAL);

}  // namespace game
