/*
 * Each frame compares the camera's aspect with the last one handled and sets a new size only when
 * it changed.
 */
#include "ui/widgets/camera_orthographic_size_monitor.h"

#include <algorithm>

#include "common/object_tree.h"
#include "engine/drawing/camera.h"

namespace game {

void CameraOrthographicSizeMonitor::OnCreated() {
  cam = &AsComponent<Camera>(Owner());
}

void CameraOrthographicSizeMonitor::Update() {
  const float aspect = cam->Aspect();
  if (Approximately(aspect, prev_aspect)) return;
  // The cap keeps wide screens at the reference size, about 4.93; a 4:3 screen gets about 6.58.
  cam->SetSize(CalcCameraTargetSize(std::min(TargetAspect(), aspect)));
  prev_aspect = aspect;
}

float CameraOrthographicSizeMonitor::GetScaleFactor() const {
  return cam->Size() / CalcCameraTargetSize(TargetAspect());
}

float CameraOrthographicSizeMonitor::CalcCameraTargetSize(float aspect) const {
  return float(TARGET_WIDTH) * 0.5f / (aspect * float(PIXELS_PER_UNIT));
}

}  // namespace game
