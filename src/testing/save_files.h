// A folder of a test's own in which the game's data and preferences lie.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "testing/scratch_folder.h"

namespace game {

struct TemporaryFolder : ScratchFolder {
  TemporaryFolder() {
    GameFolders().data = path / "data";
    Preferences::Get().Open(path / "preferences.json");
  }
};

}  // namespace game
