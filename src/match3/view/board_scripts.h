// BoardScripts runs the functions that the level's records name, with the board and its window as their first values.
#pragma once

#include <initializer_list>

#include "match3/sim/script_hooks.h"
#include "match3/sim/sim.h"
#include "script/task_manager.h"

namespace game {

class UIM3;

class BoardScripts : public M3IScriptHooks {
 public:
  explicit BoardScripts(UIM3& ui) : ui(ui) {}

  // One pass of a function; nothing for a record that names none.
  template <class... Values>
  static void Run(const ConfVEXA& script, Values... values) {
    if (script.fn != 0) Run(script, {ToValue(std::move(values))...});
  }
  template <class... Values>
  static bool Ask(const ConfVEXA& script, Values... values) {
    return script.fn != 0 && VEXAExtensions::RunForResult(script, {ToValue(std::move(values))...})->bval();
  }

  void OnEvent(const ConfVEXA& script, M3Sim& m3) override { Run(script, &m3, &ui); }
  void OnFieldChange(const ConfVEXA& script, M3Sim& m3) override { Run(script, &m3); }
  void OnBomb(const ConfVEXA& script, M3Sim& m3, const M3Action& action) override { Run(script, &m3, &ui, action); }
  void OnDamage(const ConfVEXA& script, M3Sim& m3, const M3Action& action, M3DamageType damage_type) override {
    Run(script, &m3, &ui, action, damage_type);
  }
  bool CanDamage(const ConfVEXA& script, M3Sim& m3, const M3Action& action, M3DamageType damage_type) override {
    return Ask(script, &m3, &ui, action, damage_type);
  }
  void OnGoalEvent(const ConfVEXA& script, M3Sim& m3, M3GoalAnimType anim_type, std::uint32_t arg, M3Pos pos,
                   M3ICellObject* obj) override {
    Run(script, &m3, &ui, anim_type, arg, pos, obj);
  }
  bool PortalSink(const ConfVEXA& script, M3Sim& m3, M3Portal& portal, M3Chip& chip) override {
    return Ask(script, &m3, &ui, &portal, &chip);
  }
  bool UseBooster(const ConfVEXA& script, M3Sim& m3, M3Pos pos1, M3Pos pos2) override {
    return Ask(script, &m3, &ui, pos1, pos2);
  }

 private:
  template <class Value>
  static DynVal* ToValue(Value value) {
    DynVal* made = DynVal::New();
    ScriptType<Value>::Write(*made, std::move(value));
    return made;
  }
  static void Run(const ConfVEXA& script, std::initializer_list<DynVal*> values);

  UIM3& ui;
};

}  // namespace game
