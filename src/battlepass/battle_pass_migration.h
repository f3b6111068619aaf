// BattlePassMigration puts back into the world what the cutscenes of owned rewards have left there. It runs after an
// upgrade of the client, and when the story is rewound.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "engine/base/engine_ns.h"

namespace game {

class Configs;
class IInventory;
class RunOnVersionUpgrade;
struct DataGame;

class BattlePassMigration {
 public:
  using ApplyById = std::function<void(std::uint32_t cutscene_id)>;
  static constexpr const char* PREF_KEY_FORCE = "BattlePassMigration_apply_force";

  BattlePassMigration(std::unique_ptr<RunOnVersionUpgrade> run_on_upgrade, const IInventory& inventory,
                      Configs& configs, ApplyById ApplyCutsceneChangesById = ApplySingleCutsceneChanges);
  ~BattlePassMigration();

  bool ApplyIfNeeded();
  void Apply();

  static void ApplySingleCutsceneChanges(std::uint32_t cutscene_id);

 private:
  void ApplyCutscenes();
  void SelectDecor();

  const std::unique_ptr<RunOnVersionUpgrade> run_on_upgrade;
  const IInventory& inventory;
  Configs& configs;
  const ApplyById ApplyCutsceneChangesById;
};

// BattlePassTutorialMigration marks the tutorial as seen for players who have a battle pass: they know what it tells.
void BattlePassTutorialMigration(DataGame& state, Configs& conf);
void RegisterSeasonMigrations();

}  // namespace game
