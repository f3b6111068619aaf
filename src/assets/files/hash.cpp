/*
 * Computes a file's CRC32 from its stream and compares it with an expected one; a mismatch, an
 * unopened file or a standard exception ends as a log line and false.
 */
#include "assets/files/hash.h"

#include "core/log.h"

namespace game {

std::optional<std::uint32_t> Hash::CRC32File(const std::string& path) {
  const auto file = FileStream::Open(path);
  if (!file) return std::nullopt;
  return CRC32(*file);
}

bool Hash::CheckFileCRC32(const std::string& path, std::uint32_t crc) {
  try {
    const auto actual = CRC32File(path);
    // An empty optional equals no number, so an unopened file gets past this line even when crc is
    // 0.
    if (actual == crc) return true;
    if (actual)
      Log::Error("File CRC32 error: " + path + " " + std::to_string(*actual) + " VS " + std::to_string(crc));
    else
      Log::Error("File " + path + " CRC32 check failed: it can't be opened");
  } catch (const std::exception& what) {
    Log::Error("File " + path + " CRC32 check failed: " + what.what());
  }
  return false;
}

}  // namespace game
