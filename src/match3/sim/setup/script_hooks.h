// Interface through which the board runs the script functions that configuration records name. Whoever knows the script
// runtime, or has rules of its own, implements it. Each call runs the function once, to its end; the board's view,
// where the functions want one, is the implementation's matter.
#pragma once

#include <cstdint>

#include "match3/sim/board/action.h"

namespace game {

class M3Sim;

class M3IScriptHooks {
 public:
  virtual ~M3IScriptHooks() = default;

  virtual void OnEvent(const ConfVEXA& script, M3Sim& m3) = 0;        // moments of the level, activated boosters
  virtual void OnFieldChange(const ConfVEXA& script, M3Sim& m3) = 0;  // the one function that wants no view
  virtual void OnBomb(const ConfVEXA& script, M3Sim& m3, const M3Action& action) = 0;  // and combos of bombs
  virtual void OnDamage(const ConfVEXA& script, M3Sim& m3, const M3Action& action, M3DamageType damage_type) = 0;
  virtual bool CanDamage(const ConfVEXA& script, M3Sim& m3, const M3Action& action, M3DamageType damage_type) = 0;
  virtual void OnGoalEvent(const ConfVEXA& script, M3Sim& m3, M3GoalAnimType anim_type, std::uint32_t arg, M3Pos pos,
                           M3ICellObject* obj) = 0;
  virtual bool PortalSink(const ConfVEXA& script, M3Sim& m3, M3Portal& portal, M3Chip& chip) = 0;
  virtual bool UseBooster(const ConfVEXA& script, M3Sim& m3, M3Pos pos1, M3Pos pos2) = 0;
};

}  // namespace game
