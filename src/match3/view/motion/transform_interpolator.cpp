/*
 * Keeps two poses in data, swapped by data_idx: AFTER_TICK stores where the step has put the
 * object, and ON_UPDATE shows a blend of both. BEFORE_TICK undoes that blend, so that the step
 * moves the object on from its true pose.
 */
#include "match3/view/motion/transform_interpolator.h"

#include "engine/scene/transform.h"

namespace game {

void TransformInterpolator::Init(std::shared_ptr<TimeStep> time_step) {
  // The old TimeStep must be left while ts still points to it, or it would keep calling this
  // listener.
  if (ts != time_step) Use(false);
  ts = std::move(time_step);
  Use(true);
  first_time = true;
}

void TransformInterpolator::Use(bool use) {
  if (use == used || !ts) return;
  used = use;
  if (!use) return ts->Unsubscribe(*this);
  FromNow();
  ts->Subscribe(*this);
}

void TransformInterpolator::OnReuse() {
  Use(true);
  first_time = true;
}

void TransformInterpolator::FromNow() {
  data[0] = data[1] = Now();
  data_idx = 0;
}

void TransformInterpolator::SaveTransform() {
  const TransformData now = Now();
  // The first sample fills both slots, so the next blend runs between equal poses and not from a
  // stale one.
  if (first_time) data[std::size_t(data_idx)] = now;
  first_time = false;
  data_idx = 1 - data_idx;
  data[std::size_t(data_idx)] = now;
}

void TransformInterpolator::OnTimeStepEvent(TimeStep& time_step, TimeStepEvent event) {
  switch (event) {
    case TimeStepEvent::BEFORE_TICK:
      if (!first_time) Show(1);
      break;
    case TimeStepEvent::AFTER_TICK: SaveTransform(); break;
    case TimeStepEvent::ON_UPDATE:
      if (!first_time) Show(time_step.t);
      break;
    case TimeStepEvent::ON_TICK: break;
  }
}

TransformInterpolator::TransformData TransformInterpolator::Now() const {
  const Transform& place = Placement();
  return {place.LocalPosition(), place.LocalRotation(), place.LocalScale()};
}

void TransformInterpolator::Show(float t) {
  const TransformData& to = data[std::size_t(data_idx)];
  const TransformData& from = data[std::size_t(1 - data_idx)];
  if (t >= 1) return Placement().SetLocal(to.position, to.rotation, to.scale);
  Placement().SetLocal(Lerp(from.position, to.position, t), Quat::Slerp(from.rotation, to.rotation, t),
                       Lerp(from.scale, to.scale, t));
}

}  // namespace game
