// MainThreadDispatcher carries work from other threads to the main thread, which runs it once per frame.
#pragma once

#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace game {

class MainThreadDispatcher {
 public:
  using Action = std::function<void()>;

  // The constructing thread is the main thread from then on.
  MainThreadDispatcher() : main_thread_id(std::this_thread::get_id()) {}

  bool IsOnMainThread() const { return std::this_thread::get_id() == main_thread_id; }
  void Add(Action action);      // at once when already on the main thread
  void Enqueue(Action action);  // always in a Tick
  // Tick runs everything queued, also what is queued meanwhile. An action that throws is gone; those behind it wait for
  // the next Tick.
  void Tick();

 private:
  std::mutex lock;
  std::deque<Action> execution_queue;
  const std::thread::id main_thread_id;
};

}  // namespace game
