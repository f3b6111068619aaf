/*
 * Runs coroutines frame by frame on the main thread and hands other work to two threads. A
 * coroutine that waits is linked into one of the lists: for a later test, for the end of the
 * frame, for another task's end, or ready to resume. Step and StepEndOfFrame empty those lists,
 * and a task that ends moves its waiters to the ready list. Waiting and cancelling go through
 * Tasks::running_, so a Tasks must exist before a coroutine first suspends. The workers share only
 * their own queue with the rest, under a mutex.
 */
#include "engine/base/task.h"

#include <pthread.h>

#include <array>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <new>
#include <thread>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/base/unobserved.h"
#include "engine/scene/scene.h"

namespace engine {
namespace {

constexpr std::size_t BLOCK = 64;

// Frames come and go all the time: freed ones wait here, by size, for the next of their kind.
struct Frames {
  struct Free {
    Free* next;
  };
  std::array<Free*, 33> by_size{};
};
// These lists have no lock, so frames and cores must be made and freed on one thread.
Frames frames;

std::function<void(const std::exception_ptr&)> unobserved_failure;
// `unseen` holds failed tasks that nobody has asked yet. While this list is all that holds one, nobody will.
std::vector<CoreRef> unseen;

// Workers are two threads that wait for work. They start with the first piece of it.
class Workers {
 public:
  // Workers are made with the first work, not before, so that they end before the libraries that the work uses.
  static inline bool exist = false;
  Workers() { exist = true; }
  ~Workers() {
    {
      std::lock_guard lock(mutex_);
      closing_ = true;
    }
    changed_.notify_all();
    for (auto& thread : threads_) thread.join();
  }
  void Run(std::function<void()> work) {
    {
      std::lock_guard lock(mutex_);
      if (threads_.empty())
        for (int i = 0; i < 2; ++i) threads_.emplace_back([this] { Serve(); });
      work_.push_back(std::move(work));
      // Counts queued and running work alike, so Finish also waits for work that has already left
      // the queue.
      ++unfinished_;
    }
    // Finish waits on the same condition as the workers. Waking a single thread could wake that
    // one and leave the work lying.
    changed_.notify_all();
  }
  void Finish() {
    std::unique_lock lock(mutex_);
    changed_.wait(lock, [this] { return unfinished_ == 0; });
  }

 private:
  void Serve() {
    std::unique_lock lock(mutex_);
    while (true) {
      changed_.wait(lock, [this] { return closing_ || !work_.empty(); });
      // An empty queue gets here only when closing, so work still queued at the end is done before
      // the threads stop.
      if (work_.empty()) return;
      auto work = std::move(work_.front());
      work_.pop_front();
      lock.unlock();
      work();
      // Frees what the work captured, outside the lock and before it counts as finished.
      work = nullptr;
      lock.lock();
      if (--unfinished_ == 0) changed_.notify_all();
    }
  }

  std::mutex mutex_;
  std::condition_variable changed_;
  std::deque<std::function<void()>> work_;
  std::vector<std::thread> threads_;
  int unfinished_ = 0;
  bool closing_ = false;
};

Workers& TheWorkers() {
  static Workers workers;
  // A forked copy of the program has none of the threads.
  [[maybe_unused]] static const int to_forks = pthread_atfork(nullptr, nullptr, [] { std::construct_at(&workers); });
  return workers;
}

bool IsCancellation(const std::exception_ptr& failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const Cancelled&) {
    return true;
  } catch (...) {
    return false;
  }
}

}  // namespace

void RunOnWorker(std::function<void()> work) {
  TheWorkers().Run(std::move(work));
}
void FinishWorkers() {
  // Without this test, finishing would make the workers when there never was any work.
  if (Workers::exist) TheWorkers().Finish();
}

// A null next_ means that the wait is in no list, so a second call does nothing.
void Wait::Unlink() {
  if (!next_) return;
  previous_->next_ = next_;
  next_->previous_ = previous_;
  previous_ = next_ = nullptr;
}

// The list is a ring through ends_, so an empty list needs no case of its own. A wait is in one
// list at most: adding it here takes it out of the other.
void WaitList::Add(Wait& wait) {
  wait.Unlink();
  wait.previous_ = ends_.previous_;
  wait.next_ = &ends_;
  ends_.previous_->next_ = &wait;
  ends_.previous_ = &wait;
}

void WaitList::Take(WaitList& others) {
  while (Wait* wait = others.First()) Add(*wait);
}

void* TaskCore::operator new(std::size_t size) {
#ifndef __SANITIZE_ADDRESS__
  // Sizes round up to blocks of 64, so 100 bytes are kind 2 and get 128; a freed block then fits
  // every request of its kind. Kinds go up to 32, or 2048 bytes, and larger ones go straight to
  // the heap. Delete must work out the kind in the same way.
  const std::size_t kind = (size + BLOCK - 1) / BLOCK;
  if (kind < frames.by_size.size()) {
    if (auto* free = frames.by_size[kind]) {
      frames.by_size[kind] = free->next;
      return free;
    }
    return ::operator new(kind* BLOCK);
  }
#endif
  return ::operator new(size);
}

void TaskCore::operator delete(void* memory, std::size_t size) {
#ifndef __SANITIZE_ADDRESS__
  const std::size_t kind = (size + BLOCK - 1) / BLOCK;
  if (kind < frames.by_size.size()) {
    // The link is written into the freed block itself, so keeping it costs no memory.
    frames.by_size[kind] = new (memory) Frames::Free{frames.by_size[kind]};
    return;
  }
#endif
  ::operator delete(memory, size);
}

void SetUnobservedFailureHandler(std::function<void(const std::exception_ptr&)> handler) {
  unobserved_failure = std::move(handler);
  // Step calls the handler without asking whether there is one, so no failure may stay listed when
  // it changes.
  unseen.clear();
}

// A task that ends by another's cancellation is cancelled, too, and has not failed.
void TaskCore::Finish() {
  // From here on IsDone holds. The frame frees itself after its final suspend, so the handle must
  // not be used again.
  frame_ = nullptr;
  if (failure_ && IsCancellation(failure_)) {
    failure_ = nullptr;
    cancelled_ = true;
  }
  if (waiters_.First()) {
    Tasks::running_->ready_.Take(waiters_);
  } else if (hosted_ && failure_) {
    ReportFailure(author_.Get(), failure_, "a routine");
  } else if (failure_ && unobserved_failure) {
    unseen.emplace_back(this);
  }
}

void TaskCore::Cancel() {
  if (IsDone() || cancelled_) return;
  cancelled_ = true;
  // A frame whose code is running cannot be destroyed beneath it. Such a task is noted here, and
  // Sweep destroys it once control is back in the queues.
  if (Tasks::running_->IsOnStack(*this))
    Tasks::running_->doomed_.emplace_back(this);
  else
    Destroy();
}

void TaskCore::Destroy() {
  if (IsDone()) return;
  // Destroying the frame drops the promise's reference, which may be the last; waiters_ is still
  // needed after that.
  CoreRef alive(this);
  // The handle is cleared first, so a destructor in the frame that cancels this task again finds
  // it done.
  std::exchange(frame_, nullptr).destroy();
  Tasks::running_->ready_.Take(waiters_);
}

void TaskCore::ThrowFailure() const {
  // Whoever gets here learns of the failure, so it no longer counts as unseen.
  if (failure_) std::erase_if(unseen, [this](const CoreRef& core) { return core.Get() == this; });
  if (cancelled_) throw Cancelled();
  if (failure_) std::rethrow_exception(failure_);
}

void TaskWait::Suspend(std::coroutine_handle<> frame, TaskCore* core) {
  // While this is set, destroying an owning wait cancels the awaited task. Resume clears it, so a
  // wait that ended normally cancels nothing.
  suspended_ = true;
  Tasks::running_->Queue(awaited_->waiters_, *this, frame, core);
}

void TaskWait::Resume() {
  suspended_ = false;
  if (!awaited_) throw Error("A task that was never started was awaited");
  awaited_->ThrowFailure();
}

void CancelSource::Cancel() {
  cancelled_ = true;
  // The list is emptied before the loop, as cancelling runs destructors that may add to it. The
  // flag is already set, so a task added then is cancelled at once.
  for (auto& task : std::exchange(tasks_, {}))
    if (task) task->Cancel();
}

void FrameWait::Suspend(std::coroutine_handle<> frame, TaskCore* core) {
  Tasks::running_->Queue(Tasks::running_->waiting_, *this, frame, core);
}

void EndOfFrame::Suspend(std::coroutine_handle<> frame, TaskCore* core) {
  Tasks::running_->Queue(Tasks::running_->ending_, *this, frame, core);
}

bool Seconds::IsOver() {
  left_ -= Scenes::Get().clock.delta;
  return left_ <= 0;
}

bool Until::IsOver() {
  try {
    return test_();
  } catch (...) {
    // Kept for await_resume, so that the exception surfaces in the waiting coroutine and not in
    // Step.
    failure_ = std::current_exception();
    return true;
  }
}

Task<void> All(std::vector<Task<void>> tasks) {
  // Cancels the tasks only if All itself is destroyed while it waits. Both ordinary ways out set
  // `ended`, so after a failure the others run on.
  struct Guard {
    std::vector<Task<void>>& tasks;
    bool ended = false;
    ~Guard() {
      if (!ended)
        for (auto& task : tasks) task.Cancel();
    }
  } guard{tasks};
  try {
    for (auto& task : tasks) co_await task.ToItsEnd();
  } catch (...) {
    guard.ended = true;
    throw;
  }
  guard.ended = true;
}

Tasks* Tasks::running_ = nullptr;

Tasks::Tasks() {
  running_ = this;
}

// Whoever still waits is ended: first its coroutine's outermost awaiter, which takes the others along. What that sets
// free may begin to wait in turn.
Tasks::~Tasks() {
  const auto first = [this]() -> Wait* {
    for (const WaitList* list : {&waiting_, &ending_, &ready_})
      if (Wait* wait = list->First()) return wait;
    return nullptr;
  };
  while (const Wait* wait = first()) {
    TaskCore* core = wait->core_;
    while (Wait* outer = core->waiters_.First()) core = outer->core_;
    core->cancelled_ = true;
    core->Destroy();
  }
  running_ = nullptr;
}

void Tasks::Queue(WaitList& list, Wait& wait, std::coroutine_handle<> frame, TaskCore* core) {
  wait.frame_ = frame;
  wait.core_ = core;
  // Test compares this with the current frame, so a wait is not asked in the frame in which it
  // began.
  wait.since_frame_ = Scenes::Get().clock.frame;
  list.Add(wait);
}

void Tasks::Step() {
  for (std::size_t i = 0; i < unseen.size();) {
    // More than one user means that a handle still exists and somebody may yet ask.
    if (unseen[i]->users_ > 1) {
      ++i;
      continue;
    }
    const CoreRef core = std::move(unseen[i]);
    unseen.erase(unseen.begin() + std::ptrdiff_t(i));
    if (!IsDealtWith(core->author_.Get(), core->failure_, "a task that nobody awaits"))
      unobserved_failure(core->failure_);
  }
  ResumeReady();
  // Taken into a list of its own, so that a coroutine that waits again lands in waiting_ and the
  // loop ends.
  WaitList due;
  due.Take(waiting_);
  while (Wait* wait = due.First()) {
    Test(*wait);
    ResumeReady();
  }
}

void Tasks::StepEndOfFrame() {
  WaitList due;
  due.Take(ending_);
  while (Wait* wait = due.First()) {
    ready_.Add(*wait);
    ResumeReady();
  }
}

// The test may cancel the very task that waits: then it is swept afterwards, not put back.
void Tasks::Test(Wait& wait) {
  if (wait.since_frame_ == Scenes::Get().clock.frame) return waiting_.Add(wait);
  wait.Unlink();
  CoreRef core(wait.core_);
  current_ = core.Get();
  const bool over = wait.IsOver();
  current_ = nullptr;
  (over ? ready_ : waiting_).Add(wait);
  Sweep();
}

void Tasks::ResumeReady() {
  // Inside a running coroutine nothing is resumed; the loop that runs it comes to the ready ones
  // afterwards.
  if (current_) return;
  while (Wait* wait = ready_.First()) {
    // Resuming may destroy the wait or queue it anew, so it leaves the list first, and the core is
    // held separately.
    wait->Unlink();
    CoreRef core(wait->core_);
    current_ = core.Get();
    const AtWork author(core->author_.Get());
    wait->frame_.resume();
    current_ = nullptr;
    Sweep();
  }
}

// Both callers clear current_ first, so what these destructors cancel is destroyed at once and not
// noted again.
void Tasks::Sweep() {
  while (!doomed_.empty()) {
    CoreRef core = std::move(doomed_.back());
    doomed_.pop_back();
    core->Destroy();
  }
}

// Goes outwards from the running task through the first waiter of each. If Outer awaits Inner and
// Inner runs, both are on the stack, since destroying Outer would take Inner's frame along.
bool Tasks::IsOnStack(const TaskCore& core) const {
  const TaskCore* at = current_;
  while (at && at != &core) {
    const Wait* outer = at->waiters_.First();
    at = outer ? outer->core_ : nullptr;
  }
  return at != nullptr;
}

}  // namespace engine
