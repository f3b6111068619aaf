// A folder of a test's own, which goes with it. It is in memory where that can be: games save often, and wait for the
// disk.
#pragma once

#include <stdlib.h>

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

struct ScratchFolder {
  ScratchFolder() {
    std::error_code error;
    const std::filesystem::path memory = "/dev/shm";
    const bool has_room = std::filesystem::space(memory, error).available > 1u << 30 && !error;
    std::string name = ((has_room ? memory : std::filesystem::temp_directory_path()) / "house-XXXXXX").string();
    if (mkdtemp(name.data())) path = name;
  }
  ~ScratchFolder() {
    std::error_code ignored;
    if (!path.empty()) std::filesystem::remove_all(path, ignored);
  }
  ScratchFolder(const ScratchFolder&) = delete;
  std::filesystem::path operator/(std::string_view name) const { return path / name; }

  std::filesystem::path path;
};

}  // namespace engine
