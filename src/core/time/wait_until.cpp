/*
 * Checks a condition, then lets frames pass for the poll period, until it holds or the deadline is
 * reached.
 */
#include "core/time/wait_until.h"

#include "engine/base/engine_ns.h"
#include "engine/base/numbers.h"
#include "engine/scene/scene.h"

namespace game {

Task<void> WaitUntil(std::function<bool()> condition, float max_wait_time_sec, float poll_period_sec) {
  const auto now = [] { return Scenes::Get().clock.real_time; };
  const double deadline = now() + max_wait_time_sec;
  const double period = Round(poll_period_sec * 1000.0) / 1000.0;
  while (!condition() && now() < deadline) {
    const double next = now() + period;
    // At least one frame passes between checks, even with a period of 0.
    do co_await NextFrame{};
    while (now() < next);
  }
}

}  // namespace game
