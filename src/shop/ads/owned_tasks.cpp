/*
 * Holds on to running tasks, each inside a wrapper that catches what it throws, and sweeps out the
 * finished ones whenever a new one starts.
 */
#include "shop/ads/owned_tasks.h"

#include <algorithm>
#include <utility>

#include "engine/base/log.h"

namespace game {

void OwnedTasks::Run(Task<void> task) {
  std::erase_if(tasks, [](const Task<void>& earlier) { return earlier.IsDone(); });
  tasks.push_back(LogFailure(std::move(task)));
}

void OwnedTasks::CancelAll() {
  // The member is emptied first, so a cancellation that leads back here can't change the list
  // under the loop.
  for (Task<void>& task : std::exchange(tasks, {})) task.Cancel();
}

bool OwnedTasks::AreDone() const {
  return std::ranges::all_of(tasks, &Task<void>::IsDone);
}

Task<void> OwnedTasks::LogFailure(Task<void> task) {
  try {
    co_await std::move(task);
  } catch (...) {
    ReportException(std::current_exception(), "OwnedTasks");
  }
}

}  // namespace game
