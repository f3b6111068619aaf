#include "ui/widgets/smooth_progress_bar.h"

#include <algorithm>
#include <cmath>

#include "common/object_tree.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene_object.h"

namespace game {

LinearSmoothProgressBar& LinearSmoothProgressBar::Setup(SceneObject& root) {
  auto& bar = root.GetOrAdd<LinearSmoothProgressBar>();
  bar.handle = &GetChild<Image>(root, "handle");
  bar.handle->kind = ImageKind::Filled;
  bar.Show(0);
  return bar;
}

void LinearSmoothProgressBar::SetProgress(float value, bool smooth, float tween_time, bool clamped) {
  value = std::min(value, 1.0f);
  if (clamped && value > 0 && value < 1)
    value = value < CLAMPED_VALUE_MIN ? CLAMPED_VALUE_MIN
                                      : std::min(value * (CLAMPED_VALUE_MAX - CLAMPED_VALUE_MIN), CLAMPED_VALUE_MAX);
  Tweens::Get().Stop(tween);
  if (!smooth) return Show(value);
  const float from = progress;
  if (std::abs(value - from) < 0.0001f) return;
  tween = Tweens::Get().Run(Owner(), tween_time,
                            [bar = Ref(this), from, value](SceneObject&, float done) {
                              if (bar) bar->Show(from + (value - from) * done);
                            },
                            {.easing = Easing::QuadraticEaseOut});
}

void LinearSmoothProgressBar::StopRunningTween() {
  Tweens::Get().Stop(tween, TweenEnd::AtTargetWithCall);
}

void LinearSmoothProgressBar::Show(float value) {
  progress = value;
  if (!handle) return;
  handle->fill_amount = std::clamp(value, 0.0f, 1.0f);
  handle->Owner().SetActive(value > 0);
}

}  // namespace game
