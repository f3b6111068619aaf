/*
 * Downcasts the board's interface pointers to the concrete parts that scripts need; FindBlackboard
 * yields null when the blackboard is absent or of another kind, while the two Get functions throw
 * an Error.
 */
#include "match3/nodes/board_parts.h"

#include "engine/base/error.h"
#include "match3/sim/sim.h"
#include "match3/sim/spawning/multi_type_spawner.h"

namespace game {

M3Blackboard* FindBlackboard(const M3Sim& m3) {
  return dynamic_cast<M3Blackboard*>(m3.blackboard.get());
}

M3Blackboard& GetBlackboard(const M3Sim& m3) {
  if (M3Blackboard* blackboard = FindBlackboard(m3)) return *blackboard;
  throw Error("The board has no blackboard");
}

M3MultiTypeSpawner& GetSpawner(const M3Sim& m3) {
  if (auto* spawner = dynamic_cast<M3MultiTypeSpawner*>(m3.spawner.get())) return *spawner;
  throw Error("The board's spawner has no types");
}

}  // namespace game
