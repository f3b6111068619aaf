// Checksums of names and files.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "core/coding/crc32.h"
#include "core/coding/stream.h"

namespace game::Hash {

inline std::uint32_t CRC32(std::string_view id) {
  return Crc32::Compute(id);
}
// CRC32 reads what is left of the stream.
inline std::uint32_t CRC32(Stream& s) {
  return Crc32::Compute(s);
}
inline std::uint32_t CRC28(std::string_view id) {
  return CRC32(id) & 0x0FFFFFFF;
}

std::optional<std::uint32_t> CRC32File(const std::string& path);  // none when it can't be read
bool CheckFileCRC32(const std::string& path, std::uint32_t crc);  // says in the log what is wrong

}  // namespace game::Hash
