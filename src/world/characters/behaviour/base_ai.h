// BaseAI runs the scripts of an actor in the world. Its owner calls Init once and Tick in every update.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/shared/shared.h"
#include "script/nodes/script_extensions.h"
#include "script/runtime/task_manager.h"
#include "ui/windows/entity.h"

namespace game {

class BaseAI final : public EntityComponent, public IScriptExtensions {
 public:
  void Init(std::vector<ConfBehavior> behaviors);
  void HardReset();
  void OnRelease() override;

  const ConfVEXA& GetScript(std::string_view name) const;  // throws for a behaviour that it does not have
  BehaviorTreeNode& StartScript(const ScriptNodeWrapper& script, ScriptOpts opts = ScriptOpts::None,
                                ScriptBrainNode::Callback on_complete = nullptr, int tag = 0);
  void Stop() { brain.stop(); }
  void StopOverrides() { brain.delOverrides(); }
  void StopScript(const BehaviorTreeNode& node) { brain.del(node); }
  void StopScriptByTag(int tag) { brain.delByTag(tag); }

  // Tick does nothing after a script has failed in it, until the actor is reset.
  void Tick();

  void NewEventAnim(std::string name) { anim_events.push_back(std::move(name)); }

  // Scripts attach objects to the actor. GetExt finds one by its class or by a base of it, and returns nil if there is
  // none.
  void AddExt(const DynVal& value) override;
  ScriptValue GetExt(std::uint32_t type_id) const override;
  void ClearExts() { exts.clear(); }

  inline static bool stop_all_ticks = false;

  std::vector<std::string> anim_events;  // since the tick before the last
  bool schedule_rethink = false;         // the next tick runs the scripts twice
  bool stop_ticks = false;

 private:
  struct Ext {
    std::uint32_t id;
    ScriptValue data;
  };

  void DoTick();

  ScriptBrainNode brain;
  std::vector<ConfBehavior> behaviors;
  std::vector<Ext> exts;
  std::int32_t run_guard = 0;  // scripts don't run within themselves
  std::ptrdiff_t old_anim_events_amount = 0;
};

}  // namespace game
