#include "common/side_activities.h"
#include "match3/flow/level_testing_system.h"
#include "save/saved_rows.h"

namespace game {
namespace {

void CheckLevelTestingSystem(const SideActivityFrame& frame) {
  if (frame.is_online) frame.SyncEvery(20);
}

}  // namespace

SideActivity MakeSideActivity(M3LevelTestingSystem& system) {
  return {.name = "level tests",
          .saved = {{&system, {Rows<&DataGame::test_levels>()}}},
          .on_device = &system,
          .sync = [&system] { return system.Sync(); },
          .syncs_at_start = false,
          .check = CheckLevelTestingSystem};
}

}  // namespace game
