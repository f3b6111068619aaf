// CutsceneObjectTimeline holds all nodes of a cutscene that act on one object, a list for each kind, ordered by start.
#pragma once

#include "world/cutscenes/model/cutscene_nodes.h"

namespace engine {
class Animator;
}

namespace game {

class AnimationPlayer;

struct CutsceneObjectTimeline {
  // SaveState takes a snapshot of the target (CutsceneTargetState), and ResetState restores it. Unless forced, only the
  // first snapshot is taken, and an object marked with IgnoreCutsceneStateRollback keeps what the cutscene did to it.
  void SaveState(bool force) const { SaveTarget(target.Get(), force); }
  void ResetState(bool force) const { ResetTarget(target.Get(), force); }
  static void SaveTarget(SceneObject* target, bool force);
  static void ResetTarget(SceneObject* target, bool force);

  void MoveLastIndexToEnd();
  void ResetLastIndex();
  // Calls back with each list and its last index.
  void ForeachTrack(auto visit) {
    visit(animation, animation_last_index);
    visit(transform, transform_last_index);
    visit(bubble, bubble_last_index);
    visit(activate, activate_last_index);
    visit(customization, customization_last_index);
    visit(focus, focus_last_index);
    visit(vfx, vfx_last_index);
  }

  std::string target_path;
  Ref<SceneObject> target;  // none: the path finds nothing
  Ref<AnimationPlayer> animation_component;
  Ref<Animator> animator_component;
  bool use_animator = false;  // the target has animations of its own for coming and going

  std::vector<CutsceneTimelineAnimation> animation;
  std::vector<CutsceneTimelineTransform> transform;
  std::vector<CutsceneTimelineBubble> bubble;
  std::vector<CutsceneTimelineActivate> activate;
  std::vector<CutsceneTimelineCustomization> customization;
  std::vector<CutsceneTimelineFocus> focus;
  std::vector<CutsceneTimelineVFX> vfx;

  // The next scan of each list starts at these indices.
  std::size_t animation_last_index = 0, transform_last_index = 0, bubble_last_index = 0, activate_last_index = 0;
  std::size_t customization_last_index = 0, focus_last_index = 0, vfx_last_index = 0;
};

}  // namespace game
