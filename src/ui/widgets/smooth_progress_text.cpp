/*
 * SetProgress caps the value at its maximum, then writes the pair at once or glides both numbers
 * together. SetProgressValue stores the unrounded pair along with writing the label, and the next
 * glide starts from that pair. Without a label nothing is stored either.
 */
#include "ui/widgets/smooth_progress_text.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/base/numbers.h"
#include "engine/canvas/label.h"
#include "ui/place.h"

namespace game {

SmoothProgressText& SmoothProgressText::Setup(Place root, Action on_full_fill, Action on_stop_fill,
                                              std::function<void(float)> on_fill) {
  auto& text = AddComponentOnce<SmoothProgressText>(root);
  text.on_full_fill = std::move(on_full_fill);
  text.on_stop_fill = std::move(on_stop_fill);
  text.on_fill = std::move(on_fill);
  return text;
}

void SmoothProgressText::SetProgress(float current, float max, bool smooth, float tween_time, bool short_format,
                                     Easing easing) {
  current = std::min(current, max);
  if (!smooth) StopRunningTween();
  const float old = GetProgress(), old_max = GetMax();
  // An unchanged pair is still written, since the format may differ from the last one, but it
  // calls no callbacks.
  if (!smooth || (Approximately(current, old) && Approximately(max, old_max)))
    return SetProgressValue(current, max, short_format);

  const auto step = [=, this](float share) {
    const float value = std::lerp(old, current, share);
    // Halfway from 0/10 to 10/20 the label reads 5/15.
    SetProgressValue(value, std::lerp(old_max, max, share), short_format);
    if (on_fill) on_fill(value);
  };
  const auto end = [=, this] {
    SetProgressValue(current, max, short_format);
    if (const Action full = on_full_fill; full && current >= max) full();
    // If full() has already set a higher value, GetProgress lies above current and on_stop is left
    // out.
    if (const Action stop = on_stop_fill; stop && current >= GetProgress()) stop();
  };
  glide.Start(*this, tween_time, easing, step, end);
}

void SmoothProgressText::SetProgressValue(float val, float max, bool short_format) {
  auto* label = Owner().Get<Label>();
  if (!label) return;
  current_progress = val;
  current_max = max;
  label->text = Format(short_format ? "{0}" : "{0}/{1}", {Round(val), Round(max)});
}

}  // namespace game
