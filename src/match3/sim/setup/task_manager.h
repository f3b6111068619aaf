// Runs the long effects of level scripts inside of the board's ticks, so that they advance with the board and not with
// the frame rate. A task that a bomb starts keeps leaving the bomb's trace.
#pragma once

#include <unordered_map>

#include "match3/sim/sim.h"
#include "script/runtime/task_manager.h"

namespace game {

class M3Sim::TaskManager : public ScriptTaskManager {
 public:
  explicit TaskManager(M3Sim& sim) : sim(sim) {}

  void Add(const ScriptNodeWrapper& nw) override;

 protected:
  void RunTask(const RunnableNode& task) override;

 private:
  M3Sim& sim;
  std::unordered_map<const BehaviorTreeNode*, const BombDamageTrackerCb*> node2dmg_tracker;
};

}  // namespace game
