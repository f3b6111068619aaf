#include "match3/nodes/window/window_natives.h"

namespace game {

// stub: scripts may name these functions, and each does nothing yet.
const NativeList& MissingNatives() {
  static const NativeList natives{
      DeclareOnly("M3UIBoosterShowHint", "void", {"m3_ui:UIM3", "id:int", "show_mask:bool"}, 1),
      DeclareOnly("M3UIWinSteakBeeIsActive", "bool", {"ui_m3:UIM3"}),
      DeclareOnly("M3UIShowExtraRewardIfNecessary", "void", {"ui:UIM3"}),
      DeclareOnly("M3GetRewardSimSpec", "M3RewardSimSpec", {"m3:M3Sim"}),
      DeclareOnly("M3UIShuffleChip", "void", {"m3:M3Sim", "ui:UIM3", "m3_chip:M3Chip", "delay:float",
                  "duration:float"}),
      DeclareOnly("M3UISyncPosVFXWithChip", "void", {"ui:UIM3", "vfx:VFX", "m3_chip:M3Chip"}),
      DeclareOnly("M3UIWaitAnimEventFromChip", "void", {"ui:UIM3", "m3_pos:M3Pos", "trigger:string"}),
      DeclareOnly("M3UIRocketFly", "void", {"rocket_vfx:VFX", "pos1:Vector3", "pos2:Vector3", "duration:float"}),
      DeclareOnly("M3UIMoveVFXAroundFeatherCurve", "void", {"feather_vfx:VFX", "pos1:Vector3", "pos2:Vector3",
                  "duration:float"}),
      DeclareOnly("M3UIMoveVFXAroundBezierCurve", "void", {"vfx:VFX", "first_pos:Vector3", "second_pos:Vector3",
                  "third_pos:Vector3", "fourth_pos:Vector3", "duration:float", "ease_func:TweenFuncType"}, 1),
      DeclareOnly("M3UIVFXMoveByArcs", "void", {"vfx:VFX", "arcs:ConfArc[]", "duration:float",
                  "ease_func:TweenFuncType"}, 1),
      DeclareOnly("M3UIVFXDrawGoalShadow", "void", {"vfx:VFX"}),
      DeclareOnly("M3UIVFXGetDurationFlyToGoal", "float", {"start_pos:Vector3", "target_pos:Vector3"}),
      DeclareOnly("M3UIVFXFlyToGoal", "void", {"vfx:VFX", "vfx2:VFX", "anim_type:M3GoalAnimType", "target_pos:Vector3",
                  "duration:float", "ease_func:TweenFuncType", "copy_scale:bool", "need_add_shadow:bool"}, 3),
  };
  return natives;
}

}  // namespace game
