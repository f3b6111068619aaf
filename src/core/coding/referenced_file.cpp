/*
 * Reads a file below the packed folder into memory, passing on a limit of 64 MiB (64 << 20 bytes),
 * and throws Error when it gets nothing.
 */
#include "core/coding/referenced_file.h"

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/device/files.h"

namespace game {

std::string ReadReferencedFile(const std::string& path) {
  constexpr std::size_t LARGEST = std::size_t{64} << 20;
  const auto file = Below(GameFolders().packed, path);
  if (!file) throw Error("a file outside of the game: " + path);
  auto bytes = ReadFile(*file, LARGEST);
  if (!bytes) throw Error("no file " + path);
  return *std::move(bytes);
}

}  // namespace game
