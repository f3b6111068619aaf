// Task<T> is long work on the main thread, written as a coroutine:
//
//   Task<int> Count(Ref<Label> label) {
//     co_await Seconds{0.5f};
//     if (!label) co_return 0;
//     ...
//   }
//
// It runs up to its first wait inside the starting call. A condition that already holds loses no frame. What
// it throws reaches whoever awaits it; if nobody does, it stays quiet. When its awaiter is cancelled, so is the
// task: `co_await Save().ToItsEnd()` lets it run on. Forget() lets it run on by itself; a task that must not
// outlive a component is a routine (Component::StartRoutine). Take parameters by value, never write one as a
// capturing lambda, and ask your Refs again after every wait.
#pragma once

#include <atomic>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/at_work.h"

namespace engine {

// Some compilers (g++ before 12.3) destroy the captures of a lambda written inside a co_await expression
// twice. Where those are more than plain values, name the lambda first and pass the name.
template <class Lambda>
concept SafeInAwait = std::is_lvalue_reference_v<Lambda> || std::is_trivially_destructible_v<Lambda>;

// Cancelled is what awaiting a cancelled task throws.
class Cancelled : public std::exception {
 public:
  const char* what() const noexcept override { return "The task was cancelled"; }
};

class TaskCore;
class Tasks;

// Wait is a suspended coroutine's place in a queue. It lives in the coroutine's frame and leaves the queue with it.
class Wait {
 public:
  Wait() = default;
  Wait(const Wait&) = delete;
  Wait& operator=(const Wait&) = delete;
  virtual ~Wait() { Unlink(); }

 protected:
  virtual bool IsOver() { return true; }  // asked once in every later frame
  void Unlink();

 private:
  friend class TaskCore;
  friend class Tasks;
  friend class WaitList;
  Wait* previous_ = nullptr;
  Wait* next_ = nullptr;
  std::coroutine_handle<> frame_;
  TaskCore* core_ = nullptr;  // of the coroutine that waits
  int since_frame_ = 0;
};

class WaitList {
 public:
  WaitList() { ends_.previous_ = ends_.next_ = &ends_; }
  void Add(Wait& wait);
  void Take(WaitList& others);  // all of them, to the end of this list
  Wait* First() const { return ends_.next_ == &ends_ ? nullptr : ends_.next_; }
  Wait* After(const Wait& wait) const { return wait.next_ == &ends_ ? nullptr : wait.next_; }

 private:
  Wait ends_;
};

// TaskCore is what a task's handle, its coroutine and those who await it share.
class TaskCore {
 public:
  TaskCore() = default;
  TaskCore(const TaskCore&) = delete;
  virtual ~TaskCore() = default;

  bool IsDone() const { return !frame_; }
  void Cancel();

  static void* operator new(std::size_t size);
  static void operator delete(void* memory, std::size_t size);

 private:
  friend class CoreRef;
  friend class Tasks;
  friend class TaskPromise;
  template <class T>
  friend class Task;
  friend class TaskWait;
  friend class Component;
  friend class Routine;

  void Finish();
  void Destroy();
  void ThrowFailure() const;

  int users_ = 0;
  std::coroutine_handle<> frame_;  // none once it is done
  WaitList waiters_;
  std::exception_ptr failure_;
  bool cancelled_ = false;
  bool hosted_ = false;
  Ref<Object> author_ = AtWork::Who();
};

class CoreRef {
 public:
  CoreRef() = default;
  explicit CoreRef(TaskCore* core) : core_(core) {
    if (core_) ++core_->users_;
  }
  CoreRef(const CoreRef& other) : CoreRef(other.core_) {}
  CoreRef(CoreRef&& other) noexcept : core_(std::exchange(other.core_, nullptr)) {}
  CoreRef& operator=(CoreRef other) noexcept {
    std::swap(core_, other.core_);
    return *this;
  }
  ~CoreRef() {
    if (core_ && --core_->users_ == 0) delete core_;
  }
  TaskCore* operator->() const { return core_; }
  TaskCore* Get() const { return core_; }
  explicit operator bool() const { return core_ != nullptr; }

 private:
  TaskCore* core_ = nullptr;
};

class TaskPromise {
 public:
  std::suspend_never initial_suspend() noexcept { return {}; }
  std::suspend_never final_suspend() noexcept {
    core_->Finish();
    return {};
  }
  void unhandled_exception() { core_->failure_ = std::current_exception(); }
  TaskCore* Core() const { return core_.Get(); }

  static void* operator new(std::size_t size) { return TaskCore::operator new(size); }
  static void operator delete(void* memory, std::size_t size) { TaskCore::operator delete(memory, size); }

 protected:
  explicit TaskPromise(TaskCore* core) : core_(core) {}
  void Begin(std::coroutine_handle<> frame) { core_->frame_ = frame; }
  CoreRef core_;
};

class TaskWait : public Wait {
 public:
  // An awaiter that owns the task takes it along when it is cancelled itself.
  TaskWait(CoreRef core, bool owns) : awaited_(std::move(core)), owns_(owns) {}
  ~TaskWait() override {
    if (owns_ && suspended_) awaited_->Cancel();
  }
  bool await_ready() const { return !awaited_ || awaited_->IsDone(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> frame) {
    Suspend(frame, frame.promise().Core());
  }

 protected:
  void Suspend(std::coroutine_handle<> frame, TaskCore* core);
  void Resume();
  CoreRef awaited_;

 private:
  bool owns_;
  bool suspended_ = false;
};

template <class T>
class [[nodiscard]] Task {
  struct Result : TaskCore {
    std::optional<T> value;
  };

 public:
  struct promise_type : TaskPromise {
    promise_type() : TaskPromise(new Result) {}
    Task get_return_object() {
      Begin(std::coroutine_handle<promise_type>::from_promise(*this));
      return Task(core_);
    }
    template <class U>
    void return_value(U&& value) {
      static_cast<Result*>(Core())->value.emplace(std::forward<U>(value));
    }
  };

  Task() = default;  // stands for none; awaiting it is a mistake
  bool IsDone() const { return !core_ || core_->IsDone(); }
  // Cancel ends the task where it waits, together with what it awaits. Whoever awaits it gets Cancelled thrown.
  void Cancel() {
    if (core_) core_->Cancel();
  }
  void Forget() { core_ = {}; }
  // Take is for a task that is done: it gives the task's value, or throws what the task threw.
  T Take() {
    core_->ThrowFailure();
    return std::move(*static_cast<Result*>(core_.Get())->value);
  }

  class Awaiter : public TaskWait {
   public:
    using TaskWait::TaskWait;
    T await_resume() {
      Resume();
      return std::move(*static_cast<Result*>(awaited_.Get())->value);
    }
  };
  Awaiter operator co_await() && { return Awaiter(std::move(core_), true); }
  void operator co_await() & = delete;                        // a task with a name is moved, or awaited
  Awaiter ToItsEnd() const { return Awaiter(core_, false); }  // which runs on when its awaiter is cancelled

 private:
  friend class CancelSource;
  explicit Task(CoreRef core) : core_(std::move(core)) {}
  CoreRef core_;
};

template <>
class [[nodiscard]] Task<void> {
 public:
  struct promise_type : TaskPromise {
    promise_type() : TaskPromise(new TaskCore) {}
    Task get_return_object() {
      Begin(std::coroutine_handle<promise_type>::from_promise(*this));
      return Task(core_);
    }
    void return_void() {}
  };

  Task() = default;
  bool IsDone() const { return !core_ || core_->IsDone(); }
  void Cancel() {
    if (core_) core_->Cancel();
  }
  void Forget() { core_ = {}; }
  void Take() { core_->ThrowFailure(); }

  class Awaiter : public TaskWait {
   public:
    using TaskWait::TaskWait;
    void await_resume() { Resume(); }
  };
  Awaiter operator co_await() && { return Awaiter(std::move(core_), true); }
  void operator co_await() & = delete;                        // a task with a name is moved, or awaited
  Awaiter ToItsEnd() const { return Awaiter(core_, false); }  // which runs on when its awaiter is cancelled

 private:
  friend class CancelSource;
  friend class Component;
  explicit Task(CoreRef core) : core_(std::move(core)) {}
  CoreRef core_;
};

// Routine is a task that a component hosts. The handle may exist before there is one, and be kept after it ended.
class Routine {
 public:
  Routine() = default;
  bool IsRunning() const { return core_ && !core_->IsDone(); }
  void Stop() {
    if (core_) core_->Cancel();
  }

  class Awaiter : public TaskWait {
   public:
    explicit Awaiter(CoreRef core) : TaskWait(std::move(core), false) {}
    void await_resume() {}  // a routine that failed or was stopped has ended, too
  };
  Awaiter operator co_await() const { return Awaiter(core_); }

 private:
  friend class Component;
  explicit Routine(CoreRef core) : core_(std::move(core)) {}
  CoreRef core_;
};

// CancelSource cancels several tasks at once: it is a flag for those that ask, and ends those that were added.
class CancelSource {
 public:
  template <class T>
  void Add(const Task<T>& task) {
    if (cancelled_ && task.core_)
      task.core_->Cancel();
    else
      tasks_.push_back(task.core_);
  }
  bool IsCancelled() const { return cancelled_; }
  void Cancel();

 private:
  std::vector<CoreRef> tasks_;
  bool cancelled_ = false;
};

class FrameWait : public Wait {
 public:
  bool await_ready() const { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> frame) {
    Suspend(frame, frame.promise().Core());
  }
  void await_resume() const {}

 protected:
  virtual void Suspend(std::coroutine_handle<> frame, TaskCore* core);
};

// NextFrame goes on in the next frame.
class NextFrame : public FrameWait {};

// Seconds goes on once so much game time has passed since this frame; in the next frame at the earliest.
class Seconds : public FrameWait {
 public:
  explicit Seconds(float seconds) : left_(seconds) {}

 private:
  bool IsOver() override;
  double left_;
};

// `Until` tests its condition at once, then once a frame. What the test throws is thrown to whoever awaits.
class Until : public FrameWait {
 public:
  template <class Test>
  explicit Until(Test&& test) : test_(std::forward<Test>(test)) {
    static_assert(SafeInAwait<Test>, "Name this lambda first, then write Until{name}: see SafeInAwait");
  }
  bool await_ready() const { return test_(); }
  void await_resume() const {
    if (failure_) std::rethrow_exception(failure_);
  }

 private:
  bool IsOver() override;
  std::function<bool()> test_;
  std::exception_ptr failure_;
};

// EndOfFrame goes on when everything of this frame is done, drawing included.
class EndOfFrame : public FrameWait {
  void Suspend(std::coroutine_handle<> frame, TaskCore* core) override;
};

// `All` is done when all tasks are; it fails with the first in the list that failed, and the others run on.
Task<void> All(std::vector<Task<void>> tasks);

// Runs the work on another thread and goes on here with its result, or what it threw. The work owns what it
// uses.
void RunOnWorker(std::function<void()> work);
void FinishWorkers();  // blocks until no work is left; for tests and the end of the program

template <class Work, class Result = std::invoke_result_t<Work&>>
Task<Result> RunJob(Work work) {
  struct Job {
    explicit Job(Work work) : task(std::move(work)) {}
    Work task;
    std::conditional_t<std::is_void_v<Result>, char, std::optional<Result>> result{};
    std::exception_ptr failure;
    std::atomic<bool> done = false;
  };
  auto job = std::make_shared<Job>(std::move(work));
  RunOnWorker([job] {
    try {
      if constexpr (std::is_void_v<Result>)
        job->task();
      else
        job->result.emplace(job->task());
    } catch (...) {
      job->failure = std::current_exception();
    }
    job->done.store(true, std::memory_order_release);
  });
  co_await Until{[job = job.get()] { return job->done.load(std::memory_order_acquire); }};
  if (job->failure) std::rethrow_exception(job->failure);
  if constexpr (!std::is_void_v<Result>) co_return std::move(*job->result);
}

template <class Work>
auto OnWorker(Work&& work) {
  static_assert(SafeInAwait<Work>, "Name this lambda first, then write OnWorker(name): see SafeInAwait");
  return RunJob<std::decay_t<Work>>(std::forward<Work>(work));
}

// Tasks has the queues; the frame steps them (scene.h).
class Tasks {
 public:
  Tasks();
  ~Tasks();
  void Step();
  void StepEndOfFrame();

 private:
  friend class EndOfFrame;
  friend class FrameWait;
  friend class TaskCore;
  friend class TaskWait;
  static Tasks* running_;

  void Queue(WaitList& list, Wait& wait, std::coroutine_handle<> frame, TaskCore* core);
  void Test(Wait& wait);
  void ResumeReady();
  void Sweep();
  bool IsOnStack(const TaskCore& core) const;

  WaitList waiting_;
  WaitList ending_;
  WaitList ready_;
  TaskCore* current_ = nullptr;  // whose code runs now
  std::vector<CoreRef> doomed_;  // cancelled while their own code ran
};

}  // namespace engine
