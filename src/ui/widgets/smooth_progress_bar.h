// Bars that glide from where they are to a new value: a straight one and a round one.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/canvas/image.h"
#include "engine/canvas/scroll_view.h"
#include "engine/scene/component.h"
#include "ui/place.h"
#include "ui/widgets/glide.h"

namespace game {

class SmoothProgressBar : public Component {
 public:
  using Action = std::function<void()>;
  using OnFill = std::function<void(float)>;
  static constexpr float CLAMPED_VALUE_MIN = 0.03f;
  static constexpr float CLAMPED_VALUE_MAX = 0.92f;

  void Init(Action on_full, Action on_stop, OnFill on_step);  // shows 0
  // Clamped, a value between nothing and all leaves room at both ends.
  void SetProgress(float progress, bool smooth = true, float tween_time = 0.5f, bool clamped = false);
  // SetNonlinearProgress is for a bar in equal parts, counted from 1.
  void SetNonlinearProgress(float part_progress, int current_part, int max_parts, bool smooth = true,
                            float tween_time = 0.5f);
  virtual float GetProgress() const = 0;
  void StopRunningTween() { glide.Complete(); }
  bool is_tweening() const { return glide.IsRunning(); }
  SceneObject& GetLayout() const { return *Owner().Parent(); }

  // Only glides call these.
  Action on_full_fill, on_stop_fill;
  OnFill on_fill;

 protected:
  virtual void DoInit() = 0;
  virtual void SetProgressValue(float new_val) = 0;

 private:
  void OnGlideEnded(float progress);

  Glide glide;
};

// LinearSmoothProgressBar lies on a scroll bar, such as that of kit/progress_bar.
class LinearSmoothProgressBar final : public SmoothProgressBar {
 public:
  static LinearSmoothProgressBar& Setup(Place root, Action on_full_fill = {}, Action on_stop_fill = {},
                                        OnFill on_fill = {});
  float GetProgress() const override { return progress_bar->Size(); }
  void Rebind(const CloneMap& copy) override { progress_bar = copy(progress_bar); }

 private:
  void DoInit() override;
  void SetProgressValue(float new_val) override;

  Ref<ScrollBar> progress_bar;
};

// CircularSmoothProgressBar lies on a filled image.
class CircularSmoothProgressBar final : public SmoothProgressBar {
 public:
  static CircularSmoothProgressBar& Setup(Place root, Action on_full_fill = {}, Action on_stop_fill = {},
                                          OnFill on_fill = {});
  float GetProgress() const override { return image->fill_amount; }
  void Rebind(const CloneMap& copy) override { image = copy(image); }

 private:
  void DoInit() override;
  void SetProgressValue(float new_val) override { image->fill_amount = Clamp01(new_val); }

  Ref<Image> image;
};

}  // namespace game
