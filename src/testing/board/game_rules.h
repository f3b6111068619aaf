// Whole games for tests: records for every piece of the game, and plain rules in the places where level scripts stand.
#pragma once

#include <cstdint>

#include "match3/sim/setup/script_hooks.h"
#include "testing/board/drawn_board.h"

namespace game {

// The function numbers that the records name.
enum class GameScript : std::uint32_t {
  None,
  RowBomb,
  ColumnBomb,
  AreaBomb,
  Rocket,
  Rainbow,
  Combo,
  HoneySpreads,
  BeltMoves,
  Teleports,
  TakesKeys,
  Hammer,
  Shakes,  // a booster without a target
};

class GameConf : public TestConf {
 public:
  GameConf();

  M3ConfRules& rules;

 private:
  void AddPieces();
  void AddShapes();
  void AddScripts();
};

class GameRules : public M3IScriptHooks {
 public:
  void OnEvent(const ConfVEXA& script, M3Sim& m3) override;
  void OnFieldChange(const ConfVEXA&, M3Sim&) override { ++field_changes; }
  void OnBomb(const ConfVEXA& script, M3Sim& m3, const M3Action& action) override;
  void OnDamage(const ConfVEXA&, M3Sim&, const M3Action&, M3DamageType) override {}
  bool CanDamage(const ConfVEXA&, M3Sim&, const M3Action&, M3DamageType) override { return true; }
  void OnGoalEvent(const ConfVEXA&, M3Sim&, M3GoalAnimType, std::uint32_t, M3Pos, M3ICellObject*) override {}
  bool PortalSink(const ConfVEXA& script, M3Sim& m3, M3Portal& portal, M3Chip& chip) override;
  bool UseBooster(const ConfVEXA& script, M3Sim& m3, M3Pos pos1, M3Pos pos2) override;

  int field_changes = 0;
};

}  // namespace game
