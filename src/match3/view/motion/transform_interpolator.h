// TransformInterpolator shows its object between the poses of the last two fixed steps, so that what moves with the
// steps moves smoothly at any frame rate.
#pragma once

#include <array>
#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "match3/view/motion/time_step.h"

namespace game {

class TransformInterpolator : public Component, public ITimestepListener {
 public:
  struct TransformData {
    Vec3 position;
    Quat rotation;
    Vec3 scale;
  };

  TransformInterpolator() = default;
  TransformInterpolator(const TransformInterpolator& other) : Component(other) {}  // a copy follows no steps yet

  void Init(std::shared_ptr<TimeStep> time_step);
  void Use(bool use);  // while off, whoever holds the object moves it
  void OnReuse();
  void OnRelease() { Use(false); }
  void FromNow();  // jumps here without blending
  void SaveTransform();

  void OnTimeStepEvent(TimeStep& time_step, TimeStepEvent event) override;
  void OnDestroyed() override { Use(false); }

  std::shared_ptr<TimeStep> ts;
  std::array<TransformData, 2> data;
  int data_idx = 0;        // of the newest sample
  bool first_time = true;  // until the first sample
  bool used = false;

 private:
  TransformData Now() const;
  void Show(float t);
};

}  // namespace game
