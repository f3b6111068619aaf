// A folder of a test's own, which goes with it; the game's data and preferences lie in it too.
#pragma once

#include <stdlib.h>

#include <filesystem>

#include "engine/files.h"
#include "engine/preferences.h"

namespace game {

struct TemporaryFolder {
  TemporaryFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "save-XXXXXX").string();
    path = mkdtemp(name.data());
    engine::GameFolders().data = path / "data";
    engine::Preferences::Get().Open(path / "preferences.json");
  }
  ~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
  }
  std::filesystem::path path;
};

}  // namespace game
