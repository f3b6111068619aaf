/*
 * Keeps an actor's behaviours and lets a brain node run them, started by StartScript and moved on
 * by Tick. Both raise `run_guard` while scripts run, so a Tick that comes from within a script
 * does nothing. Errors leave as ScriptError.
 */
#include "world/characters/behaviour/base_ai.h"

#include <algorithm>
#include <utility>

#include "script/modules/builtin_symbols.h"
#include "script/modules/environment.h"
#include "script/runtime/interpreter.h"

namespace game {

void BaseAI::Init(std::vector<ConfBehavior> behaviors) {
  this->behaviors = std::move(behaviors);
  HardReset();
}

void BaseAI::HardReset() {
  brain.reset();
  stop_ticks = false;
  anim_events.clear();
  old_anim_events_amount = 0;
  run_guard = 0;
  ClearExts();
}

void BaseAI::OnRelease() {
  Stop();
  HardReset();
}

const ConfVEXA& BaseAI::GetScript(std::string_view name) const {
  const auto found = std::ranges::find(behaviors, name, &ConfBehavior::name);
  if (found == behaviors.end()) throw Error(Owner().Path() + " has no behaviour " + std::string(name));
  return found->script;
}

BehaviorTreeNode& BaseAI::StartScript(const ScriptNodeWrapper& script, ScriptOpts opts,
                                      ScriptBrainNode::Callback on_complete, int tag) {
  ++run_guard;
  try {
    BehaviorTreeNode& node = brain.start(script, opts, std::move(on_complete), tag);
    --run_guard;
    return node;
  } catch (const std::exception& error) {
    --run_guard;
    throw ScriptError(Script::GetError(error));
  }
}

void BaseAI::Tick() {
  // Events stay for one more tick: with 2 old and 3 new ones, the 2 go and the 3 are counted as
  // old for the next time. This happens even while ticks are stopped, so they don't pile up.
  anim_events.erase(anim_events.begin(), anim_events.begin() + old_anim_events_amount);
  old_anim_events_amount = std::ssize(anim_events);
  if (!stop_all_ticks && !stop_ticks) DoTick();
}

void BaseAI::DoTick() {
  if (run_guard >= 1) return;
  ++run_guard;
  try {
    brain.run();
    if (schedule_rethink) brain.run();
    // Cleared after the second run, so a wish for another from within that run is dropped, and
    // scripts can't keep a tick going forever.
    schedule_rethink = false;
  } catch (const std::exception& error) {
    // The guard stays raised here, unlike in StartScript, and this is what blocks later ticks
    // until HardReset sets it to 0.
    throw ScriptError(Script::GetError(error));
  }
  --run_guard;
}

void BaseAI::AddExt(const DynVal& value) {
  exts.push_back({std::uint32_t(value.num()), ScriptValue(*value.ValueClone())});
}

ScriptValue BaseAI::GetExt(std::uint32_t type_id) const {
  if (const auto exact = std::ranges::find(exts, type_id, &Ext::id); exact != exts.end()) return exact->data;
  const auto type_of = [](std::uint32_t id) {
    return dynamic_cast<const game::Type*>(ScriptEnvironment::Interpreter().Symbols().resolve(HashedName(id)));
  };
  // Without an exact match, the first one added whose class descends from the wanted one is taken.
  for (const Ext& ext : exts)
    if (SymbolTable::IsChildClass(type_of(ext.id), type_of(type_id))) return ext.data;
  return {};
}

}  // namespace game
