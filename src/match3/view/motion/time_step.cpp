/*
 * Banks each frame's time and spends it in whole steps with three events each, then fires one
 * ON_UPDATE, with the unspent rest in t as a fraction of a step.
 */
#include "match3/view/motion/time_step.h"

#include <utility>

#include "core/collections.h"

namespace game {

void TimeStep::Subscribe(ITimestepListener& listener) {
  AddUnique(listeners, &listener);
}

void TimeStep::Unsubscribe(ITimestepListener& listener) {
  std::erase(listeners, &listener);
}

void TimeStep::Update(float dt) {
  frame_time_accumulator += dt;
  while (frame_time_accumulator >= DT) {
    FireEvent(TimeStepEvent::BEFORE_TICK);
    FireEvent(TimeStepEvent::ON_TICK);
    FireEvent(TimeStepEvent::AFTER_TICK);
    frame_time_accumulator -= DT;
    TIME += DT;
    ++TICKS;
  }
  t = frame_time_accumulator / DT;
  // ON_UPDATE listeners read the frame's length from DT; the step's length must be back before the
  // next Update counts with it.
  const float step = std::exchange(DT, dt);
  FireEvent(TimeStepEvent::ON_UPDATE);
  DT = step;
}

void TimeStep::FireEvent(TimeStepEvent event) {
  for (std::size_t i = 0; i < listeners.size(); ++i) listeners[i]->OnTimeStepEvent(*this, event);
}

}  // namespace game
