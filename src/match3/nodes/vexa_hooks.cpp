/*
 * Turns the simulation's hooks into calls of configured script functions. Each hook wraps its
 * arguments as script values, in the order in which the function takes them. Hooks that only
 * report go through Run, those that need a yes or no go through Ask.
 */
#include "match3/nodes/vexa_hooks.h"

#include "match3/sim/sim.h"
#include "script/binding/native_types.h"
#include "script/runtime/task_manager.h"

namespace game {
namespace {

// The deduced type selects the conversion: &m3 hands over a pointer to the board itself, while an
// action is copied.
template <class T>
DynVal* Value(T value) {
  DynVal* made = DynVal::New();
  ScriptType<T>::Write(*made, std::move(value));
  return made;
}

bool Ask(const ConfVEXA& script, std::initializer_list<DynVal*> values) {
  // The result is read as a boolean straight away, so RunForResult has to return a value.
  return VEXAExtensions::RunForResult(script, values)->bval();
}

}  // namespace

void M3VexaHooks::Run(const ConfVEXA& script, std::initializer_list<DynVal*> values) {
  VEXAExtensions::RunNodeOnce(interpreter, script, values);
}

DynVal* M3VexaHooks::Ui() const {
  return Value<ObjectRef>(ui);
}

void M3VexaHooks::OnEvent(const ConfVEXA& script, M3Sim& m3) {
  Run(script, {Value(&m3), Ui()});
}

// Bound whether or not there is a function.
void M3VexaHooks::OnFieldChange(const ConfVEXA& script, M3Sim& m3) {
  // The one hook that passes no window: the function takes the board alone.
  Run(script, {Value(&m3)});
}

void M3VexaHooks::OnBomb(const ConfVEXA& script, M3Sim& m3, const M3Action& action) {
  Run(script, {Value(&m3), Ui(), Value(action)});
}

void M3VexaHooks::OnDamage(const ConfVEXA& script, M3Sim& m3, const M3Action& action, M3DamageType damage_type) {
  Run(script, {Value(&m3), Ui(), Value(action), Value(damage_type)});
}

bool M3VexaHooks::CanDamage(const ConfVEXA& script, M3Sim& m3, const M3Action& action, M3DamageType damage_type) {
  return Ask(script, {Value(&m3), Ui(), Value(action), Value(damage_type)});
}

void M3VexaHooks::OnGoalEvent(const ConfVEXA& script, M3Sim& m3, M3GoalAnimType anim_type, std::uint32_t arg, M3Pos pos,
                              M3ICellObject* obj) {
  Run(script, {Value(&m3), Ui(), Value(anim_type), Value(arg), Value(pos), Value(obj)});
}

bool M3VexaHooks::PortalSink(const ConfVEXA& script, M3Sim& m3, M3Portal& portal, M3Chip& chip) {
  return Ask(script, {Value(&m3), Ui(), Value(&portal), Value(&chip)});
}

bool M3VexaHooks::UseBooster(const ConfVEXA& script, M3Sim& m3, M3Pos pos1, M3Pos pos2) {
  return Ask(script, {Value(&m3), Ui(), Value(pos1), Value(pos2)});
}

}  // namespace game
