/*
 * SetProgress limits the target, then writes it at once or glides to it from GetProgress. The bars
 * keep no number of their own: the scroll bar's size or the image's fill amount is the progress.
 * Setup finds that widget through Init and DoInit, so it must come before the first SetProgress. A
 * glide reports its steps to on_fill and finishes in OnGlideEnded.
 */
#include "ui/widgets/smooth_progress_bar.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/object_tree.h"
#include "ui/place.h"

namespace game {

void SmoothProgressBar::Init(Action on_full, Action on_stop, OnFill on_step) {
  on_full_fill = std::move(on_full);
  on_stop_fill = std::move(on_stop);
  on_fill = std::move(on_step);
  // DoInit comes first because SetProgressValue writes through the reference that it fills.
  DoInit();
  SetProgressValue(0);
}

void SmoothProgressBar::SetProgress(float progress, bool smooth, float tween_time, bool clamped) {
  // Where the second argument is NaN, std::min gives back its first, which is 1.
  progress = std::min(1.0f, progress);  // in this order also for 0/0: what needs nothing is reached
  if (clamped && progress < 1) {
    const bool is_too_small = progress > 0 && progress < CLAMPED_VALUE_MIN;
    // Clamped, 0.5 becomes 0.5 * 0.89 = 0.445 and 0.01 becomes 0.03, while 0 and 1 stay as they
    // are.
    progress = is_too_small ? CLAMPED_VALUE_MIN : progress * (CLAMPED_VALUE_MAX - CLAMPED_VALUE_MIN);
  }
  if (!smooth) {
    StopRunningTween();
    return SetProgressValue(progress);
  }
  const float old = GetProgress();
  // A target that is already shown starts no glide, so this call leads to no callback.
  if (Approximately(progress, old)) return;
  const auto step = [this, old, progress](float share) {
    const float value = std::lerp(old, progress, Clamp01(share));  // exact at its end, where it is compared
    SetProgressValue(value);
    if (on_fill) on_fill(value);
  };
  glide.Start(*this, tween_time, Easing::QuadraticEaseOut, step, [this, progress] { OnGlideEnded(progress); });
}

// OnGlideEnded copies the callbacks first: they may set the bar up anew.
void SmoothProgressBar::OnGlideEnded(float progress) {
  if (const Action full = on_full_fill; full && progress >= 1) full();
  // IsGone is asked before GetProgress because full() may have removed the bar.
  if (const Action stop = on_stop_fill; stop && !IsGone() && progress >= GetProgress()) stop();
}

void SmoothProgressBar::SetNonlinearProgress(float part_progress, int current_part, int max_parts, bool smooth,
                                             float tween_time) {
  const float step = 1 / static_cast<float>(max_parts);
  // Half of part 2 of 4 gives 0.25 * 2 - (0.25 - 0.125) = 0.375.
  SetProgress(step * static_cast<float>(current_part) - (step - step * part_progress), smooth, tween_time, false);
}

LinearSmoothProgressBar& LinearSmoothProgressBar::Setup(Place root, Action on_full_fill, Action on_stop_fill,
                                                        OnFill on_fill) {
  auto& bar = AddComponentOnce<LinearSmoothProgressBar>(root);
  bar.Init(std::move(on_full_fill), std::move(on_stop_fill), std::move(on_fill));
  return bar;
}

void LinearSmoothProgressBar::DoInit() {
  progress_bar = &AsComponent<ScrollBar>(Owner());
}

void LinearSmoothProgressBar::SetProgressValue(float new_val) {
  progress_bar->SetSize(new_val);
}

CircularSmoothProgressBar& CircularSmoothProgressBar::Setup(Place root, Action on_full_fill, Action on_stop_fill,
                                                            OnFill on_fill) {
  auto& bar = AddComponentOnce<CircularSmoothProgressBar>(root);
  bar.Init(std::move(on_full_fill), std::move(on_stop_fill), std::move(on_fill));
  return bar;
}

void CircularSmoothProgressBar::DoInit() {
  image = &AsComponent<Image>(Owner());
}

}  // namespace game
