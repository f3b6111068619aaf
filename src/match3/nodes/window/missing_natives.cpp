#include "match3/nodes/window/window_natives.h"

namespace game {

// stub: scripts may name these functions, and each does nothing yet.
const NativeList& MissingNatives() {
  static const NativeList natives{
      DeclareOnly("M3UIBoosterShowHint", "void", {"m3_ui:UIM3", "id:int", "show_mask:bool"}, 1),
      DeclareOnly("M3UIWinSteakBeeIsActive", "bool", {"ui_m3:UIM3"}),
      DeclareOnly("M3UIShowExtraRewardIfNecessary", "void", {"ui:UIM3"}),
      DeclareOnly("M3UIRocketFly", "void", {"rocket_vfx:VFX", "pos1:Vector3", "pos2:Vector3", "duration:float"}),
      DeclareOnly("M3UIMoveVFXAroundFeatherCurve", "void", {"feather_vfx:VFX", "pos1:Vector3", "pos2:Vector3",
                  "duration:float"}),
      DeclareOnly("M3UIVFXDrawGoalShadow", "void", {"vfx:VFX"}),
      DeclareOnly("M3UIVFXFlyToGoal", "void", {"vfx:VFX", "vfx2:VFX", "anim_type:M3GoalAnimType", "target_pos:Vector3",
                  "duration:float", "ease_func:TweenFuncType", "copy_scale:bool", "need_add_shadow:bool"}, 3),
  };
  return natives;
}

}  // namespace game
