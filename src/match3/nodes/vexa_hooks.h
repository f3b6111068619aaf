// Runs the script functions that the configuration names for a board. Each gets the board, the board's window and
// what the moment brings. A board without a window has nil in its place.
#pragma once

#include <initializer_list>

#include "match3/sim/setup/script_hooks.h"
#include "script/binding/object_ref.h"

namespace game {

class DynVal;
class Interpreter;

class M3VexaHooks : public M3IScriptHooks {
 public:
  M3VexaHooks(Interpreter& interpreter, ObjectRef ui) : interpreter(interpreter), ui(std::move(ui)) {}

  void OnEvent(const ConfVEXA& script, M3Sim& m3) override;
  void OnFieldChange(const ConfVEXA& script, M3Sim& m3) override;
  void OnBomb(const ConfVEXA& script, M3Sim& m3, const M3Action& action) override;
  void OnDamage(const ConfVEXA& script, M3Sim& m3, const M3Action& action, M3DamageType damage_type) override;
  bool CanDamage(const ConfVEXA& script, M3Sim& m3, const M3Action& action, M3DamageType damage_type) override;
  void OnGoalEvent(const ConfVEXA& script, M3Sim& m3, M3GoalAnimType anim_type, std::uint32_t arg, M3Pos pos,
                   M3ICellObject* obj) override;
  bool PortalSink(const ConfVEXA& script, M3Sim& m3, M3Portal& portal, M3Chip& chip) override;
  bool UseBooster(const ConfVEXA& script, M3Sim& m3, M3Pos pos1, M3Pos pos2) override;

 private:
  void Run(const ConfVEXA& script, std::initializer_list<DynVal*> values);
  DynVal* Ui() const;

  Interpreter& interpreter;
  ObjectRef ui;
};

}  // namespace game
