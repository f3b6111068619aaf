/*
 * SetProgress writes a value at once or starts a glide that feeds values in between to
 * SetProgressValue. That stores the unrounded number and shows the rounded one, so the next glide
 * starts exactly where this one stands.
 */
#include "ui/widgets/smooth_counter_text.h"

#include <cmath>
#include <utility>

#include "common/object_tree.h"
#include "engine/base/numbers.h"
#include "engine/canvas/label.h"
#include "ui/place.h"

namespace game {

SmoothCounterText& SmoothCounterText::Setup(Place root, std::function<void()> on_stop) {
  auto& text = AddComponentOnce<SmoothCounterText>(root);
  text.on_stop = std::move(on_stop);
  return text;
}

void SmoothCounterText::SetProgress(float current, bool smooth, float tween_time) {
  if (!smooth) StopRunningTween();
  const float old = GetProgress();
  if (!smooth || Approximately(current, old)) return SetProgressValue(current);

  const auto step = [this, old, current](float share) { SetProgressValue(std::lerp(old, current, share)); };
  const auto end = [this, current] {
    SetProgressValue(current);
    // The copy keeps the callback alive while it runs, even if it assigns a new on_stop.
    if (const auto stop = on_stop) stop();
  };
  glide.Start(*this, tween_time, Easing::QuadraticEaseOut, step, end);
}

void SmoothCounterText::SetProgressValue(float val) {
  auto* label = Owner().Get<Label>();
  if (!label) return;
  current_progress = val;
  label->text = std::to_string(Round(val));
}

}  // namespace game
