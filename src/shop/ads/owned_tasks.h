// OwnedTasks are to a plain object what routines are to a component: they end with it, and what they throw is logged.
#pragma once

#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class OwnedTasks {
 public:
  OwnedTasks() = default;
  OwnedTasks(const OwnedTasks&) = delete;
  ~OwnedTasks() { CancelAll(); }

  void Run(Task<void> task);
  void CancelAll();
  bool AreDone() const;

 private:
  static Task<void> LogFailure(Task<void> task);

  std::vector<Task<void>> tasks;
};

}  // namespace game
