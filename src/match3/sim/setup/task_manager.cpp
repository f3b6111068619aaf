#include "match3/sim/setup/task_manager.h"

namespace game {

void M3Sim::TaskManager::Add(const ScriptNodeWrapper& nw) {
  const std::size_t count = tasks.size();
  ScriptTaskManager::Add(nw);
  if (tasks.size() == count) return;
  // A node that ended may have left its place to this one.
  node2dmg_tracker.erase(tasks.back().get());
  if (const BombDamageTrackerCb* tracker = sim.PeekBombDamageTracker()) node2dmg_tracker[tasks.back().get()] = tracker;
}

void M3Sim::TaskManager::RunTask(const RunnableNode& task) {
  const auto tracker = node2dmg_tracker.find(task.get());
  const TrackerScope scope(sim, tracker == node2dmg_tracker.end() ? nullptr : tracker->second);
  ScriptTaskManager::RunTask(task);
}

}  // namespace game
