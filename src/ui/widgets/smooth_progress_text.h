// SmoothProgressText shows a number over its maximum in the label beside it, and glides both to new values.
#pragma once

#include <functional>

#include "engine/scene/scene_object.h"
#include "ui/place.h"
#include "ui/widgets/glide.h"

namespace game {

class SmoothProgressText : public Component {
 public:
  using Action = std::function<void()>;

  static SmoothProgressText& Setup(Place root, Action on_full_fill = {}, Action on_stop_fill = {},
                                   std::function<void(float)> on_fill = {});

  // The short format leaves the maximum out.
  void SetProgress(float current, float max, bool smooth = true, float tween_time = 0.5f, bool short_format = false,
                   Easing easing = Easing::QuadraticEaseOut);
  virtual void SetProgressValue(float val, float max, bool short_format);
  float GetProgress() const { return current_progress; }
  float GetMax() const { return current_max; }
  void StopRunningTween() { glide.Complete(); }
  bool is_tweening() const { return glide.IsRunning(); }
  SceneObject& GetLayout() const { return *Owner().Parent(); }

  // Only glides call these.
  Action on_full_fill, on_stop_fill;
  std::function<void(float)> on_fill;

 private:
  Glide glide;
  float current_progress = 0, current_max = 0;
};

}  // namespace game
