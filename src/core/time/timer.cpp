/*
 * Runs the wait as a routine on the host, stopped and begun anew by Start.
 */
#include "core/time/timer.h"

#include "engine/base/engine_ns.h"

namespace game {

void Timer::Start() {
  // This clears is_running, which stays set after the callback and would make CreateTimer return
  // early.
  RemoveTimer();
  CreateTimer();
}

void Timer::SetInterval(float seconds) {
  if (seconds == interval) return;
  RemoveTimer();
  interval = seconds;
}

void Timer::CreateTimer() {
  if (is_running || !host) return;
  is_running = true;
  waiting_corutine = host->StartRoutine(WaitingForTime());
}

void Timer::RemoveTimer() {
  waiting_corutine.Stop();
  is_running = false;
}

Task<void> Timer::WaitingForTime() {
  co_await Seconds{interval};
  OnComplete();
}

}  // namespace game
