// WaitUntil polls a condition in real time.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

// The wait ends when the condition holds or the time is up, without saying which. A condition that holds already loses
// no frame.
Task<void> WaitUntil(std::function<bool()> condition, float max_wait_time_sec, float poll_period_sec);

}  // namespace game
