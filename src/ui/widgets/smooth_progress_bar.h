// A bar that glides from where it is to a new value.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/canvas/image.h"
#include "engine/scene/component.h"

namespace game {

class LinearSmoothProgressBar final : public Component {
 public:
  static constexpr float CLAMPED_VALUE_MIN = 0.03f;
  static constexpr float CLAMPED_VALUE_MAX = 0.92f;

  // On the object; its child "handle" is the picture that fills it.
  static LinearSmoothProgressBar& Setup(SceneObject& root);

  // Clamped, a value between nothing and all leaves room at both ends.
  void SetProgress(float progress, bool smooth = true, float tween_time = 0.5f, bool clamped = false);
  float GetProgress() const { return progress; }
  void StopRunningTween();

 private:
  void Show(float value);

  Ref<Image> handle;
  float progress = 0;
  int tween = 0;
};

}  // namespace game
