// The nodes from which game code builds its own flows: waits, checks, callbacks, and work outside of the tree.
//
// Nodes that say "once" drop what they were given at the end of their run; make them anew for each use.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"
#include "script/nodes/animation_event_listener.h"
#include "script/runtime/block_nodes.h"
#include "script/runtime/task_manager.h"
#include "script/runtime/wait.h"

namespace game {

// ICoroutineTask is a node that needs a component to run its routines on; the task manager of the game gives it one.
class ICoroutineTask {
 public:
  virtual void SetRuntime(Component& runtime) = 0;

 protected:
  ~ICoroutineTask() = default;
};

// GameScriptTaskManager gives the nodes of each task the component on which they run their routines.
class GameScriptTaskManager final : public ScriptTaskManager {
 public:
  explicit GameScriptTaskManager(Component& owner, bool sequential_execution = false)
      : ScriptTaskManager(sequential_execution), env(owner) {}
  void Add(const ScriptNodeWrapper& wrapper) override;

 private:
  class Env final : public BehaviorVisitor {
   public:
    explicit Env(Component& owner) : owner(owner) {}
    void push() override {}
    void pop() override {}
    void visit(BehaviorTreeNode& node) override;

   private:
    Component& owner;
  };
  Env env;
};

namespace VEXAExtensions {

// TryAs gives the component as a T, or the T beside it on its object.
template <class T>
T* TryAs(const Ref<Component>& component) {
  if (!component) return nullptr;
  auto* self = dynamic_cast<T*>(component.Get());
  return self ? self : component->Owner().template Get<T>();
}

}  // namespace VEXAExtensions

namespace SysScript {

using Action = std::function<void()>;
using Condition = std::function<bool()>;

class WaitForSec final : public BehaviorTreeTerminalNode {
 public:
  explicit WaitForSec(float seconds) : duration(seconds) {}
  BHS execute() override;
  void deinit() override { duration = total_time = 0; }

 private:
  float duration;
  float total_time = 0;
};

class WaitForTicks final : public BehaviorTreeTerminalNode {
 public:
  explicit WaitForTicks(int ticks) : duration(ticks) {}
  BHS execute() override { return ++total_time <= static_cast<float>(duration) ? BHS::RUNNING : BHS::SUCCESS; }
  void deinit() override {
    duration = 0;
    total_time = 0;
  }

 private:
  int duration;
  float total_time = 0;
};

class DelegateCheck : public BehaviorTreeTerminalNode {
 public:
  explicit DelegateCheck(Condition cb) : cb(std::move(cb)) {}
  BHS execute() override { return cb() ? BHS::SUCCESS : BHS::FAILURE; }

 protected:
  Condition cb;
};

class DelegateCheckOnce : public DelegateCheck {
 public:
  using DelegateCheck::DelegateCheck;
  void deinit() override { cb = nullptr; }
};

class DelegateWaitWhile final : public DelegateCheckOnce {
 public:
  using DelegateCheckOnce::DelegateCheckOnce;
  BHS execute() override { return cb() ? BHS::RUNNING : BHS::SUCCESS; }
};

class DelegateWaitUntil final : public DelegateCheckOnce {
 public:
  using DelegateCheckOnce::DelegateCheckOnce;
  BHS execute() override { return cb() ? BHS::SUCCESS : BHS::RUNNING; }
};

// `If` asks once in its life and then always runs the same node.
class If final : public BehaviorTreeTerminalNode {
 public:
  If(Condition statment, NodePtr node_then, NodePtr node_else = MakeNode<builtin::nop>())
      : statment(std::move(statment)), node_then(std::move(node_then)), node_else(std::move(node_else)) {}
  BHS execute() override {
    if (result < 0) result = statment();
    return (result ? node_then : node_else)->run();
  }

 private:
  Condition statment;
  NodePtr node_then, node_else;
  int result = -1;
};

// DelegateExec calls its action at every run.
class DelegateExec final : public BehaviorTreeTerminalNode {
 public:
  explicit DelegateExec(Action cb) : cb(std::move(cb)) {}
  void init() override {
    if (cb) cb();
  }

 private:
  Action cb;
};

class DelegateExecOnce : public BehaviorTreeTerminalNode {
 public:
  explicit DelegateExecOnce(Action cb = nullptr) : cb(std::move(cb)) {}
  void Init(Action action) { cb = std::move(action); }
  void init() override {
    if (cb) cb();
  }
  void deinit() override { cb = nullptr; }

 private:
  Action cb;
};

// The second action runs once when the block around the node ends, however it ends.
class DelegateGuard final : public DelegateExecOnce {
 public:
  explicit DelegateGuard(Action init_action = nullptr, Action defer_action = nullptr)
      : DelegateExecOnce(std::move(init_action)), defer_action(std::move(defer_action)) {}
  void Init(Action init_action, Action on_defer) {
    DelegateExecOnce::Init(std::move(init_action));
    defer_action = std::move(on_defer);
  }
  void defer() override {
    if (const Action action = std::exchange(defer_action, nullptr)) action();
  }

 private:
  Action defer_action;
};

template <class T>
class DelegateWithArgExecOnce final : public BehaviorTreeTerminalNode {
 public:
  DelegateWithArgExecOnce(std::function<void(T)> cb, T arg1) { Init(std::move(cb), std::move(arg1)); }
  void Init(std::function<void(T)> action, T arg) {
    cb = std::move(action);
    arg1 = std::move(arg);
  }
  void init() override {
    if (cb) cb(arg1);
  }
  void deinit() override { cb = nullptr; }

 private:
  std::function<void(T)> cb;
  T arg1{};
};

// AwaitAsyncTask fails when the task fails, and reports why.
class AwaitAsyncTask final : public BehaviorTreeTerminalNode {
 public:
  explicit AwaitAsyncTask(std::function<Task<void>()> AsyncFunc) : AsyncFunc(std::move(AsyncFunc)) {}
  void init() override { task = AsyncFunc(); }
  BHS execute() override;
  void deinit() override { std::exchange(task, {}).Forget(); }  // a stopped node lets it go on

 private:
  std::function<Task<void>()> AsyncFunc;
  Task<void> task;
};

// A routine goes on when the node is stopped, as long as its component lives.
class PerformCoroutineTask final : public BehaviorTreeTerminalNode, public ICoroutineTask {
 public:
  explicit PerformCoroutineTask(std::function<Task<void>()> routine, Ref<Component> runtime = {})
      : runtime(runtime), routine(std::move(routine)) {}
  void SetRuntime(Component& component) override { runtime = &component; }
  void init() override { running = runtime->StartRoutine(routine()); }
  BHS execute() override { return running.IsRunning() ? BHS::RUNNING : BHS::SUCCESS; }
  void deinit() override { routine = nullptr; }

 private:
  Ref<Component> runtime;
  std::function<Task<void>()> routine;
  Routine running;
};

// ChangeTransformInLoop moves and scales an object there and back for as long as it is wanted. It ends when something
// else moves the object.
class ChangeTransformInLoop final : public BehaviorTreeTerminalNode {
 public:
  ChangeTransformInLoop(SceneObject& object, float duration, Condition IsNeedToLoop, Vec3 end_pos, Vec3 end_scale);
  BHS execute() override;
  void deinit() override;

 private:
  void Show(Vec3 position, Vec3 scale);
  void Step();

  float duration;
  float total_time = 0;
  bool growing_change = true;
  Vec3 init_pos, start_pos, end_pos;
  Vec3 init_scale, start_scale, end_scale;
  Vec3 shown_pos;
  Ref<SceneObject> object_;
  Condition IsNeedToLoop;
};

class DelegateWaitAnimEvent final : public BehaviorTreeTerminalNode {
 public:
  DelegateWaitAnimEvent(Component& animator, std::string desired_event)
      : animator(&animator), desired_event(std::move(desired_event)) {}
  void init() override;
  BHS execute() override { return event_reached ? BHS::SUCCESS : BHS::RUNNING; }
  void deinit() override;

 private:
  Ref<Component> animator;
  std::string desired_event;
  bool event_reached = false;
  Subscription listening;
};

// NodeSteps are the steps of a node, written as a coroutine: each co_yield gives a status or further steps that come
// first.
class NodeSteps {
 public:
  struct promise_type {
    static void* operator new(std::size_t size) { return FramePool::Take(size); }
    static void operator delete(void* frame, std::size_t size) { FramePool::Give(frame, size); }
    NodeSteps get_return_object() { return NodeSteps(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void unhandled_exception() { throw; }
    void return_void() {}
    std::suspend_always yield_value(BHS step) {
      status = step;
      return {};
    }
    std::suspend_always yield_value(NodeSteps steps) {
      nested = std::make_unique<NodeSteps>(std::move(steps));
      return {};
    }
    BHS status = BHS::NONE;
    std::unique_ptr<NodeSteps> nested;
  };

  explicit NodeSteps(std::coroutine_handle<promise_type> frame) : frame(frame) {}
  NodeSteps(NodeSteps&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
  NodeSteps& operator=(NodeSteps&& other) noexcept {
    std::swap(frame, other.frame);
    return *this;
  }
  ~NodeSteps() {
    if (frame) frame.destroy();
  }

  // Next goes one step on, and answers false once there is none left.
  bool Next() {
    if (frame.done()) return false;  // by an error
    frame.resume();
    return !frame.done();
  }
  promise_type& Step() const { return frame.promise(); }

 private:
  std::coroutine_handle<promise_type> frame;
};

// IEnumeratorNode is a node written as steps. They must end by yielding SUCCESS or FAILURE; without that the node
// fails.
class IEnumeratorNode : public BehaviorTreeTerminalNode {
 public:
  void init() override { routine_stack.push_back(Routine()); }
  BHS execute() override;
  void deinit() override { routine_stack.clear(); }

  template <class T>
  static NodeSteps Await(Task<T> task) {
    while (!task.IsDone()) co_yield BHS::RUNNING;
  }

 protected:
  virtual NodeSteps Routine() = 0;

 private:
  std::vector<NodeSteps> routine_stack;
};

}  // namespace SysScript
}  // namespace game
