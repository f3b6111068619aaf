// A folder of a test's own in which the game's data and preferences lie.
#pragma once

#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "testing/scratch_folder.h"

namespace game {

struct TemporaryFolder : engine::ScratchFolder {
  TemporaryFolder() {
    engine::GameFolders().data = path / "data";
    engine::Preferences::Get().Open(path / "preferences.json");
  }
};

}  // namespace game
