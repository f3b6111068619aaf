// Results of native functions that do more than act at once:
//
//   Wait<T>    a coroutine that waits over ticks. `co_await NextTick{}` answers "running" to the script; `co_return`
//              ends the wait with its result. Its parameters are values.
//   Undo       a step that takes the function's effect back when the script block around the call ends
//   OrFail<T>  a result, or `return Fail{}`; a Wait fails with `co_await Fail{}`
//
// All are pooled: calling and ticking allocate nothing.
#pragma once

#include <coroutine>
#include <cstddef>
#include <exception>
#include <new>
#include <optional>
#include <type_traits>
#include <utility>

#include "engine/base/engine_ns.h"

namespace game {

// FramePool has room for coroutine frames and undo steps, kept for the next of about the same size.
class FramePool {
 public:
  static void* Take(std::size_t size);
  static void Give(void* room, std::size_t size) noexcept;
  static int InUse() { return in_use; }

 private:
  static inline int in_use = 0;
};

struct NextTick {};
struct Fail {};

class Undo {
 public:
  Undo() = default;
  template <class Step>
  requires std::is_invocable_v<Step&> Undo(Step step)
      : step_(new (FramePool::Take(sizeof(Held<Step>))) Held<Step>(std::move(step))) {}
  Undo(Undo&& other) noexcept : step_(std::exchange(other.step_, nullptr)) {}
  Undo& operator=(Undo&& other) {
    if (this != &other) {
      Now();
      step_ = std::exchange(other.step_, nullptr);
    }
    return *this;
  }
  ~Undo() {
    try {
      Now();
    } catch (...) {
      // Nobody is left to tell: the script that would hear of it is gone.
    }
  }

  // `Now` takes the effect back, once.
  void Now() {
    if (step_) std::exchange(step_, nullptr)->Run();
  }
  // `Add` lets this step be taken back first, then the earlier one.
  void Add(Undo earlier);
  explicit operator bool() const { return step_ != nullptr; }

 private:
  struct StepBase {
    virtual void Run() = 0;

   protected:
    ~StepBase() = default;
  };
  template <class Step>
  struct Held final : StepBase {
    explicit Held(Step step) : step(std::move(step)) {}
    void Run() override {
      struct Room {
        Held* held;
        ~Room() {
          held->~Held();
          FramePool::Give(held, sizeof(Held));
        }
      } room{this};
      step();
    }
    Step step;
  };

  StepBase* step_ = nullptr;
};

template <class T>
class OrFail {
 public:
  OrFail(T result) : result(std::move(result)) {}
  OrFail(Fail) {}
  explicit operator bool() const { return result.has_value(); }
  T& operator*() { return *result; }

 private:
  std::optional<T> result;
};

template <>
class OrFail<void> {
 public:
  OrFail() = default;
  OrFail(Fail) : failed(true) {}
  explicit operator bool() const { return !failed; }

 private:
  bool failed = false;
};

template <class T>
class [[nodiscard]] Wait;

// WaitPromise is what the coroutines of all waits share.
class WaitPromise {
 public:
  static void* operator new(std::size_t size) { return FramePool::Take(size); }
  static void operator delete(void* frame, std::size_t size) { FramePool::Give(frame, size); }

  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void unhandled_exception() { error = std::current_exception(); }

  std::suspend_always await_transform(NextTick) { return {}; }
  std::suspend_always await_transform(Fail) {
    failed = true;
    return {};
  }
  // A wait may await another wait; the other's failure is then its own.
  template <class U>
  auto await_transform(Wait<U> other);

  // `yield_value` keeps the step past the end of the wait, until the block around the call ends.
  std::suspend_never yield_value(Undo undo) {
    undo.Add(std::move(kept));
    kept = std::move(undo);
    return {};
  }

  Undo kept;

 protected:
  template <class U>
  friend class Wait;

  std::exception_ptr error;
  bool failed = false;
  // `inner_` is the wait that this one awaits.
  void* inner_ = nullptr;
  bool (*poll_inner)(void* inner, WaitPromise& outer) = nullptr;  // whether it has ended
};

template <class T>
class WaitPromiseOf : public WaitPromise {
 public:
  Wait<T> get_return_object();
  void return_value(T value) { result.emplace(std::move(value)); }
  std::optional<T> result;
};
template <>
class WaitPromiseOf<void> : public WaitPromise {
 public:
  Wait<void> get_return_object();
  void return_void() {}
};

template <class T = void>
class [[nodiscard]] Wait {
 public:
  using promise_type = WaitPromiseOf<T>;
  using Result = T;

  Wait() = default;
  explicit Wait(promise_type& promise) : frame(std::coroutine_handle<promise_type>::from_promise(promise)) {}
  Wait(Wait&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
  Wait& operator=(Wait&& other) noexcept {
    std::swap(frame, other.frame);
    return *this;
  }
  ~Wait() {
    if (frame) frame.destroy();
  }

  explicit operator bool() const { return frame != nullptr; }

  enum class State { Waiting, Done, Failed };
  // Poll runs on to the next tick's wait or to the end. An error is thrown to the caller, again at every later call.
  State Poll() {
    promise_type& promise = frame.promise();
    if (promise.inner_) {
      if (!promise.poll_inner(promise.inner_, promise)) return State::Waiting;
      promise.inner_ = nullptr;
    }
    if (!promise.failed && !frame.done()) frame.resume();
    if (promise.error) std::rethrow_exception(promise.error);
    if (promise.failed) return State::Failed;
    return frame.done() ? State::Done : State::Waiting;
  }
  T TakeResult() {
    if constexpr (!std::is_void_v<T>) return std::move(*frame.promise().result);
  }
  Undo TakeKept() { return std::move(frame.promise().kept); }

 private:
  std::coroutine_handle<promise_type> frame;
};

template <class T>
Wait<T> WaitPromiseOf<T>::get_return_object() {
  return Wait<T>(*this);
}
inline Wait<void> WaitPromiseOf<void>::get_return_object() {
  return Wait<void>(*this);
}

template <class U>
auto WaitPromise::await_transform(Wait<U> other) {
  struct Awaiter {
    Wait<U> inner;
    WaitPromise& outer;

    bool Ended() {
      const auto state = inner.Poll();
      if (state == Wait<U>::State::Waiting) return false;
      if (state == Wait<U>::State::Failed) outer.failed = true;
      if (Undo kept = inner.TakeKept()) outer.yield_value(std::move(kept));
      return true;
    }
    bool await_ready() { return Ended() && !outer.failed; }
    void await_suspend(std::coroutine_handle<>) {
      if (outer.failed) return;
      outer.inner_ = this;
      outer.poll_inner = [](void* self, WaitPromise&) { return static_cast<Awaiter*>(self)->Ended(); };
    }
    U await_resume() { return inner.TakeResult(); }
  };
  return Awaiter{std::move(other), *this};
}

}  // namespace game
