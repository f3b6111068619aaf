// Sequences are routines of a component that run side by side, each at its own pace. Their component can end them all,
// as a window does when it closes.
#pragma once

#include <utility>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"

namespace game {

class Sequences {
 public:
  explicit Sequences(Component& host) : host(host) {}
  Sequences(const Sequences&) = delete;

  Routine Play(Task<void> steps) {
    std::erase_if(running, [](const Routine& routine) { return !routine.IsRunning(); });
    return running.emplace_back(host.StartRoutine(std::move(steps)));
  }
  void Stop() {
    for (Routine& routine : std::exchange(running, {})) routine.Stop();
  }

 private:
  Component& host;
  std::vector<Routine> running;
};

}  // namespace game
