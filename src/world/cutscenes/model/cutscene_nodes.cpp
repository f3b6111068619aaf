/*
 * Works out what the nodes do not hold ready: a transform node's straightened path and starting
 * pose, repeat ranges kept within their dialog, and the switching of a camera effect's object.
 */
#include "world/cutscenes/model/cutscene_nodes.h"

#include "world/cutscenes/cutscene_utils.h"
#include "world/locations/location_object.h"

namespace game {
namespace {

// The lower bound holds where the two contradict each other.
float WithinFrames(float frame, float first, float last) {
  return frame < first ? first : frame > last ? last : frame;
}

}  // namespace

VertexPath& CutsceneTimelineTransform::GetVertexPath() const {
  // Built at the first call and kept, so later changes to path no longer count.
  if (!vertex_path) vertex_path = path.ToVertexPath();
  return *vertex_path;
}

Vec3 CutsceneTimelineTransform::GetInitialPosition() const {
  return mode == CutsceneTransformApplyMode::PATH ? GetVertexPath().EvaluatePosition(0) : position;
}

Quat CutsceneTimelineTransform::GetInitialRotation() const {
  if (mode == CutsceneTransformApplyMode::PATH) return GetVertexPath().EvaluateRotation(0, move_back);
  return Quat::AngleAxis(angle->start_angle, {0, 1, 0});
}

float CutsceneDialogCue::GetRepeatStart(float min_value, float max_value) const {
  return WithinFrames(repeat_start, min_value, max_value);
}

float CutsceneDialogCue::GetRepeatFinish(float min_value, float max_value) const {
  // In a dialog from 100 to 200, a cue that repeats from 170 to 150 gets 170 as min_value here, so
  // its finish becomes 170 and does not come before its start.
  return WithinFrames(repeat_finish, min_value, max_value);
}

float CutsceneDialog::GetRepeatStart() const {
  return WithinFrames(repeat_start, start, finish);
}

void CameraEffect::Apply() {
  if (!is_set) return;
  if (!target) target = CutsceneUtils::FindGameObject(target_path);
  // An object that is already as wanted is left alone, and then its location state is not set
  // either.
  if (!target || target->IsActiveSelf() == is_active) return;
  target->SetActive(is_active);
  if (auto* object = target->Get<LocationObject>()) object->SetState(0, is_active);
}

}  // namespace game
