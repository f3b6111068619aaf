// Script work as tasks: what can be run, and the managers that tick it once per frame until it ends.
#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "records/shared/shared.h"
#include "script/binding/native_types.h"
#include "script/runtime/block_nodes.h"
#include "script/runtime/function_nodes.h"

namespace game {

// A RunnableNode belongs to whoever holds it; nodes from the pools stay the pools'.
using RunnableNode = std::shared_ptr<BehaviorTreeNode>;

// ScriptNodeWrapper names a piece of script work: a tree that game code built, a function value, or a function in a
// script module.
struct ScriptNodeWrapper {
  ScriptNodeWrapper() = default;
  ScriptNodeWrapper(RunnableNode node) : node(std::move(node)) {}
  template <std::derived_from<BehaviorTreeNode> Node>
  ScriptNodeWrapper(std::unique_ptr<Node> node) : node(std::move(node)) {}
  ScriptNodeWrapper(const ConfVEXA& conf) : conf(conf) {}
  ScriptNodeWrapper(ScriptFunction fct) : fct(std::move(fct)) {}

  RunnableNode node;
  ConfVEXA conf;
  ScriptFunction fct;
};

// VEXA_Node is a call of a function that configuration names. The values on top of the stack when it starts are its
// arguments.
class VEXA_Node : public FuncBaseCallNode {
 public:
  explicit VEXA_Node(const ConfVEXA& conf);
  ~VEXA_Node() override;

  std::uint32_t module_id() const { return call.nname2; }
  std::uint32_t func_id() const { return call.nname1; }

  void init() override;
  void defer() override;

 private:
  AST_Call call;
  FuncCtx* fct = nullptr;
};

class Poolable_VEXA_Node final : public VEXA_Node {
 public:
  using VEXA_Node::VEXA_Node;
  bool pooling_busy = false;
};

// SequentialNodeSkipFailures is a sequence that goes on when a child fails.
class SequentialNodeSkipFailures final : public SequentialNode {
 public:
  BehaviorTreeInternalNode& addChild(NodePtr node) override;
};

// Script makes the usual composite nodes from their children, and handles script work.
class Script {
 public:
  template <class... Nodes>
  static std::unique_ptr<SequentialNode> Seq(Nodes... nodes) {
    return Make<SequentialNode>(std::move(nodes)...);
  }
  template <class... Nodes>
  static std::unique_ptr<PriorityNode> Prio(Nodes... nodes) {
    return Make<PriorityNode>(std::move(nodes)...);
  }
  template <class... Nodes>
  static std::unique_ptr<ParallelAllNode> ParalAll(Nodes... nodes) {
    return Make<ParallelAllNode>(std::move(nodes)...);
  }
  template <class... Nodes>
  static std::unique_ptr<ParallelNode> Paral(Nodes... nodes) {
    return Make<ParallelNode>(std::move(nodes)...);
  }
  template <class... Nodes>
  static std::unique_ptr<SequentialNodeSkipFailures> SeqSkipFailures(Nodes... nodes) {
    return Make<SequentialNodeSkipFailures>(std::move(nodes)...);
  }
  static NodePtr IgnoreFailures(NodePtr node);

  static RunnableNode Request(const ScriptNodeWrapper& wrapper);
  // Every requested node is given back, once it has ended or was stopped.
  static void Free(BehaviorTreeNode& node);
  static void PoolRemoveUnused();
  // Abandon stops a node for good. What the node does last may fail, which is only reported: whoever stops it has other
  // things to end.
  static void Abandon(BehaviorTreeNode& node);

  // GetError describes the error being handled: its message and where in the scripts it happened.
  static std::string GetError(const std::exception& error);

 private:
  template <class Node, class... Nodes>
  static std::unique_ptr<Node> Make(Nodes... nodes) {
    auto parent = std::make_unique<Node>();
    (parent->addChild(std::move(nodes)), ...);
    return parent;
  }

  // `pool` goes by module id.
  static inline auto& pool = *new std::unordered_map<std::uint32_t, std::vector<std::unique_ptr<Poolable_VEXA_Node>>>;
};

// ScriptError is an error that left a task, with the trace of the script; the one that it began with is nested in it.
class ScriptError : public Error, public std::nested_exception {
 public:
  using Error::Error;
};

class ScriptTaskManager {
 public:
  // In sequence only the first task runs; the next starts in the tick after it ended.
  explicit ScriptTaskManager(bool sequential_execution = false) : sequential_execution(sequential_execution) {}
  ScriptTaskManager(const ScriptTaskManager&) = delete;
  ScriptTaskManager& operator=(const ScriptTaskManager&) = delete;
  virtual ~ScriptTaskManager() { Stop(); }

  bool IsBusy() const { return !tasks.empty(); }
  virtual void Add(const ScriptNodeWrapper& wrapper);
  void Tick();
  void Stop();

 protected:
  virtual void HandleException(const std::exception& error);
  virtual void RunTask(const RunnableNode& task);

  std::vector<RunnableNode> tasks;
  std::unordered_set<const BehaviorTreeNode*> unique_tasks;
  bool sequential_execution;

 private:
  void End(const RunnableNode& task);

  struct Run {
    const BehaviorTreeNode* task;
    bool is_stopped = false;  // meanwhile
  };
  std::vector<Run> runs;  // in progress: a task may stop all, itself among them, and tick what it adds then
};

enum class ScriptOpts { None = 0, Override = 1, RunNow = 2 };
constexpr ScriptOpts operator|(ScriptOpts a, ScriptOpts b) {
  return ScriptOpts(int(a) | int(b));
}
constexpr bool Has(ScriptOpts opts, ScriptOpts wanted) {
  return (int(opts) & int(wanted)) != 0;
}

// ScriptBrainNode has the scripts of one character: a main one, and others that run beside it or in its place.
class ScriptBrainNode : public BehaviorTreeInternalNode {
 public:
  ~ScriptBrainNode() override;

  using Callback = std::function<void(ScriptBrainNode& brain, BHS status)>;

  // start answers the node that runs the script; the callback hears how it ended.
  BehaviorTreeNode& start(const ScriptNodeWrapper& wrapper, ScriptOpts opts = ScriptOpts::None, Callback cb = nullptr,
                          int tag = 0);
  void del(const BehaviorTreeNode& node);
  void delByTag(int tag);
  void delOverrides();
  void stop();
  void reset();

  void init() override {}
  void deinit() override {}
  void defer() override {}
  BHS execute() override;  // never ends

 private:
  struct NodeEnv {
    int tag = 0;
    RunnableNode node;
    Callback cb;
    bool running = false;
    bool removed = false;
    bool leaving = false;  // on pending_removal
    bool overrides_main = false;
    bool starts_over = false;  // the main one: its override ended before it had left
  };
  using NodeEnvPtr = std::shared_ptr<NodeEnv>;
  void doRun(const NodeEnvPtr& env);
  void doDel(NodeEnvPtr env);

  std::vector<NodeEnvPtr> envs;
  NodeEnvPtr env_main;
  std::vector<NodeEnvPtr> pending_removal;
};

// Small helpers around references to script functions.
namespace VEXAExtensions {

// RunNodeOnce runs the work for one tick with these values as its arguments; what still waits then is cut off. What it
// returns lies on top of the stack.
void RunNodeOnce(Interpreter& interpreter, const ScriptNodeWrapper& wrapper,
                 std::initializer_list<DynVal*> values = {});
// RunForResult does the same for a function with a result: it gives the result, or nil when there is none.
ScriptValue RunForResult(const ScriptNodeWrapper& wrapper, std::initializer_list<DynVal*> values = {});
bool IsEmpty(std::uint64_t packed);  // module id below, function id above
bool IsEmpty(const ScriptNodeWrapper& wrapper);

}  // namespace VEXAExtensions

}  // namespace game
