#include "core/time/timer.h"

namespace game {

void Timer::Start() {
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

engine::Task<void> Timer::WaitingForTime() {
  co_await engine::Seconds{interval};
  OnComplete();
}

}  // namespace game
