// TimeStep turns the frames' varying lengths into whole fixed steps, so that a level plays out the same whatever the
// frame rate. Its listeners hear of each step before, during and after it, and of each frame once.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"

namespace game {

class TimeStep;

enum class TimeStepEvent : std::int32_t { BEFORE_TICK, ON_TICK, AFTER_TICK, ON_UPDATE };

class ITimestepListener {
 public:
  virtual void OnTimeStepEvent(TimeStep& time_step, TimeStepEvent event) = 0;

 protected:
  ~ITimestepListener() = default;
};

class TimeStep {
 public:
  explicit TimeStep(float dt) : DT(dt) {}

  void Subscribe(ITimestepListener& listener);
  void Unsubscribe(ITimestepListener& listener);
  // A long frame is caught up in full.
  void Update(float dt);
  // FireEvent also reaches listeners that join during the event.
  void FireEvent(TimeStepEvent event);

  float DT;        // of a step; of the frame while ON_UPDATE is fired
  float TIME = 0;  // of all steps taken
  std::int32_t TICKS = 0;
  float t = 1;  // the part of a step that the last frame left over
  float frame_time_accumulator = 0;
  std::vector<ITimestepListener*> listeners;
};

}  // namespace game
