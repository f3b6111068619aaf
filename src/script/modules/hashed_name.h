// HashedName is a name as compiled scripts know it: its 28-bit hash, and the text where somebody kept it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/coding/crc32.h"

namespace game {

struct HashedName {
  std::uint64_t n = 0;
  std::string s;

  HashedName() = default;
  HashedName(std::string_view text) : n(Hash(text)), s(text) {}
  HashedName(const char* text) : HashedName(std::string_view(text)) {}
  HashedName(const std::string& text) : HashedName(std::string_view(text)) {}
  HashedName(std::uint32_t number) : n(number) {}
  HashedName(std::uint64_t number) : n(number) {}
  // A script function's name has the name's hash below and the id of its module above.
  HashedName(std::uint32_t low, std::uint32_t high, std::string text = "") : n(Join(low, high)), s(std::move(text)) {}

  bool IsEqual(const HashedName& other) const { return n == other.n; }
  std::string ToString() const { return s + ":" + std::to_string(n); }

  static constexpr std::uint64_t Join(std::uint32_t low, std::uint32_t high) { return low | std::uint64_t{high} << 32; }
  // Hash is the CRC-32 of the text with the top four bits cleared. A letter outside ASCII counts as "?".
  static constexpr std::uint32_t Hash(std::string_view text) {
    std::uint32_t crc = Crc32::BeginHash();
    for (std::size_t i = 0; i < text.size(); ++i) {
      const auto byte = static_cast<std::uint8_t>(text[i]);
      if ((byte & 0xC0) == 0x80) continue;  // the rest of a letter that began before
      crc = Crc32::AddHash(crc, byte < 0x80 ? byte : std::uint8_t{'?'});
      if (byte >= 0xF0) crc = Crc32::AddHash(crc, std::uint8_t{'?'});  // two UTF-16 units
    }
    return Crc32::FinalizeHash(crc) & 0x0FFFFFFF;
  }
};

}  // namespace game
