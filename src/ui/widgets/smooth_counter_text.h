// SmoothCounterText glides the whole number in the label beside it to a new value.
#pragma once

#include <functional>

#include "engine/scene/scene_object.h"
#include "ui/place.h"
#include "ui/widgets/glide.h"

namespace game {

class SmoothCounterText : public Component {
 public:
  static SmoothCounterText& Setup(Place root, std::function<void()> on_stop = {});

  void SetProgress(float current, bool smooth = true, float tween_time = 0.5f);
  virtual void SetProgressValue(float val);
  float GetProgress() const { return current_progress; }
  void StopRunningTween() { glide.Complete(); }
  bool is_tweening() const { return glide.IsRunning(); }

  std::function<void()> on_stop;  // at the end of a glide

 private:
  Glide glide;
  float current_progress = 0;
};

}  // namespace game
