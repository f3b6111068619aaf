/*
 * Runs actions at once on the main thread, and otherwise passes them through a locked queue that
 * Tick empties in order.
 */
#include "core/device/main_thread_dispatcher.h"

namespace game {

void MainThreadDispatcher::Add(Action action) {
  if (!IsOnMainThread()) return Enqueue(std::move(action));
  if (action) action();
}

void MainThreadDispatcher::Enqueue(Action action) {
  const std::lock_guard guard(lock);
  execution_queue.push_back(std::move(action));
}

void MainThreadDispatcher::Tick() {
  for (;;) {
    Action action;
    {
      const std::lock_guard guard(lock);
      if (execution_queue.empty()) return;
      action = std::move(execution_queue.front());
      execution_queue.pop_front();
    }
    // The action runs after the lock is released and after it has left the queue, so it may
    // enqueue more, and one that throws isn't repeated.
    if (action) action();
  }
}

}  // namespace game
