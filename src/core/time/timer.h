// Timer calls back once, so many seconds of game time after it was started. A component hosts the wait: without it the
// timer does nothing.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "engine/scene/object.h"

namespace game {

class Timer {
 public:
  Timer(Component& host, float interval) : host(&host), interval(interval) {}
  Timer(const Timer&) = delete;
  Timer& operator=(const Timer&) = delete;
  ~Timer() { RemoveTimer(); }

  void Start();  // from the beginning if it is waiting
  void Reset() { RemoveTimer(); }
  void SetInterval(float seconds);               // another one stops the wait
  bool IsRunning() const { return is_running; }  // from Start until a reset, also when it has called back

  Event<> OnComplete;

 private:
  void CreateTimer();
  void RemoveTimer();
  Task<void> WaitingForTime();

  Ref<Component> host;
  float interval;
  Routine waiting_corutine;
  bool is_running = false;
};

}  // namespace game
