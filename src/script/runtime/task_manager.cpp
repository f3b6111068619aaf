/*
 * Turns script work into nodes that can be run, and ticks them until they end. Script::Request
 * lends a node and Script::Free gives it back, so whoever requests one must stop or finish it and
 * then free it exactly once. The task manager and the brain both follow this path: request, run in
 * a flow of their own, drop leftover values, free. Scripts can add, stop or remove work while they
 * run, themselves included, so lists are copied or walked by index and the removal of a running
 * script waits until it returns.
 */
#include "script/runtime/task_manager.h"

#include <algorithm>

#include "script/modules/symbols.h"

namespace game {

// VEXA_Node

VEXA_Node::VEXA_Node(const ConfVEXA& conf) : FuncBaseCallNode(&call) {
  // The base class got the address of call before call was constructed, so its fields are filled
  // in only here.
  call.nname1 = conf.fn;
  call.nname2 = conf.mod_id;
}

VEXA_Node::~VEXA_Node() {
  if (fct) FuncCtx::Del(fct);
}

void VEXA_Node::init() {
  Interpreter& interpreter = Interpreter::instance();
  // A node that ran while the modules were loaded anew still has the old function.
  if (fct && interpreter.Symbols().resolve(AST_Util::nname(call)) != &fct->fs) defer();
  // The function is looked up at the first start and again after defer has removed it. A name that
  // can't be found is reported and becomes a child that fails; an empty configuration becomes one
  // that does nothing.
  if (children.empty()) {
    const bool names_any = module_id() != 0 || func_id() != 0;
    if (names_any) interpreter.LoadModule(module_id());
    const auto* function =
        names_any ? dynamic_cast<FuncSymbol*>(interpreter.Symbols().resolve(AST_Util::Name(call))) : nullptr;
    if (function) {
      call.name = function->name.s;
      fct = FuncCtx::New(*function);
      // The node belongs to the function's context, so the tree only borrows it.
      AddBorrowed(fct->GetNode());
    } else if (names_any) {
      Util::Error("Could not load vexa func: " + std::to_string(func_id()) + " from module " +
                  std::to_string(module_id()));
      addChild(MakeNode<builtin::fail>());
    } else {
      addChild(MakeNode<builtin::nop>());
    }
  }
  FuncBaseCallNode::init();
}

void VEXA_Node::defer() {
  FuncBaseCallNode::defer();
  if (!fct) return;
  // Gives the context back, so the next init looks the function up again. Without a context the
  // children are left as they are.
  FuncCtx::Del(std::exchange(fct, nullptr));
  RemoveChildren();
}

// Script

BehaviorTreeInternalNode& SequentialNodeSkipFailures::addChild(NodePtr node) {
  return SequentialNode::addChild(Script::IgnoreFailures(std::move(node)));
}

NodePtr Script::IgnoreFailures(NodePtr node) {
  // When the node fails, the priority node goes on to nop, so the whole succeeds.
  return Prio(std::move(node), MakeNode<builtin::nop>());
}

RunnableNode Script::Request(const ScriptNodeWrapper& wrapper) {
  if (wrapper.node) return wrapper.node;
  // A shared_ptr that points to the node but owns nothing: letting go of it never deletes a node
  // of the pools.
  const auto borrowed = [](BehaviorTreeNode& node) { return RunnableNode(RunnableNode(), &node); };
  if (wrapper.fct) {
    // The context is retained for the borrower; Free releases it again.
    FuncCtx* fct = wrapper.fct.Get()->AutoClone();
    fct->Retain();
    fct->SetCalled(true);
    return borrowed(fct->GetCallNode());
  }
  auto& nodes = pool[wrapper.conf.mod_id];
  for (const auto& node : nodes) {
    if (node->pooling_busy || node->func_id() != wrapper.conf.fn) continue;
    node->pooling_busy = true;
    return borrowed(*node);
  }
  // The pool holds its nodes by unique_ptr, so they keep their addresses when the vector grows.
  nodes.push_back(std::make_unique<Poolable_VEXA_Node>(wrapper.conf));
  nodes.back()->pooling_busy = true;
  return borrowed(*nodes.back());
}

// Nodes of trees that game code built match neither case and are left to their holders. A context
// that is already back in its pool is skipped.
void Script::Free(BehaviorTreeNode& node) {
  if (auto* call = dynamic_cast<FuncUserCallNode*>(&node)) {
    FuncCtx* fct = call->GetFuncNode().fct;
    if (!fct || fct->IsPooled()) return;
    fct->SetCalled(false);
    fct->Release(true);
  } else if (auto* pooled = dynamic_cast<Poolable_VEXA_Node*>(&node)) {
    pooled->pooling_busy = false;
  }
}

void Script::PoolRemoveUnused() {
  // Busy nodes have to stay, since their borrowers hold plain pointers to them.
  for (auto& [module, nodes] : pool) std::erase_if(nodes, [](const auto& node) { return !node->pooling_busy; });
}

void Script::Abandon(BehaviorTreeNode& node) {
  try {
    node.stop();
  } catch (const std::exception& error) {
    Util::Error("A script could not end properly: " + GetError(error));
  }
}

std::string Script::GetError(const std::exception& error) {
  return error.what() + std::string(" \n; vexa : ") + Interpreter::instance().TraceOfError() + ";\n";
}

// ScriptTaskManager

void ScriptTaskManager::Add(const ScriptNodeWrapper& wrapper) {
  RunnableNode task = Script::Request(wrapper);
  // A tree that is already in the list isn't added a second time.
  if (unique_tasks.insert(task.get()).second) tasks.push_back(std::move(task));
}

void ScriptTaskManager::Tick() {
  // A task that fails stays in its place and must not keep those behind it from running.
  std::exception_ptr first_error;
  for (std::size_t i = 0; i < tasks.size();) {
    // A copy, so the node lives on when the task is taken from the list during its run.
    const RunnableNode task = tasks[i];
    try {
      RunTask(task);
    } catch (const std::exception& error) {
      try {
        HandleException(error);
      } catch (...) {
        if (!first_error) first_error = std::current_exception();
      }
    }
    // Goes on only if the task is still in its place. When A of [A, B] ends, B moves to index 0
    // and runs in this same tick, unless tasks run in sequence.
    if (i < tasks.size() && tasks[i] == task) ++i;
    if (sequential_execution) break;
  }
  if (first_error) std::rethrow_exception(first_error);
}

void ScriptTaskManager::RunTask(const RunnableNode& task) {
  const FreshFlow flow(Interpreter::instance());
  const ParallelContext context(Interpreter::instance(), *task);
  runs.push_back({task.get()});
  BHS status = BHS::RUNNING;
  Ending ending;
  // An error is held back until Tell, so the entry in runs is removed in any case. The status is
  // still RUNNING then, which keeps a failed task in the list.
  ending.Do([&] { status = task->run(); });
  const bool is_stopped = runs.back().is_stopped;
  runs.pop_back();
  if (is_stopped) Script::Abandon(*task);
  if (is_stopped || status != BHS::RUNNING) End(task);
  ending.Tell();
}

// A task has no use for a result.
void ScriptTaskManager::End(const RunnableNode& task) {
  Interpreter::instance().PopValuesUntilMark(0, task.get());
  Script::Free(*task);
  unique_tasks.erase(task.get());
  // The argument may refer to an element of tasks, so a copy is compared while erase moves the
  // elements.
  std::erase(tasks, RunnableNode(task));
}

void ScriptTaskManager::Stop() {
  // The list is emptied first, so tasks that are added while the old ones stop stay in it. The old
  // ones end in reverse order.
  for (const std::vector<RunnableNode> stopping = std::exchange(tasks, {});
       const RunnableNode& task : std::vector(stopping.rbegin(), stopping.rend())) {
    const auto run = std::ranges::find(runs, task.get(), &Run::task);
    if (run != runs.end()) {
      run->is_stopped = true;  // it ends when it comes back
      continue;
    }
    Script::Abandon(*task);
    End(task);
  }
}

void ScriptTaskManager::HandleException(const std::exception& error) {
  // Thrown while Tick handles the first error, which is how nested_exception gets hold of it.
  throw ScriptError(Script::GetError(error));
}

// ScriptBrainNode

ScriptBrainNode::~ScriptBrainNode() {
  reset();
  // doDel never frees the node of the main script, because it may come back after an override.
  if (env_main) Script::Free(*env_main->node);
}

BehaviorTreeNode& ScriptBrainNode::start(const ScriptNodeWrapper& wrapper, ScriptOpts opts, Callback cb, int tag) {
  const auto env = std::make_shared<NodeEnv>();
  env->node = Script::Request(wrapper);
  env->cb = std::move(cb);
  env->tag = tag;
  if (Has(opts, ScriptOpts::Override)) {
    // The first override becomes the main script. A later one takes out the script at the front:
    // with main M and override A, starting B clears A's flag, so M doesn't return in between, and
    // B brings M back when it ends.
    if (!env_main) {
      env_main = env;
    } else if (!envs.empty()) {
      envs.front()->overrides_main = false;  // the main script waits on, for the new one to end
      doDel(envs.front());
      env->overrides_main = true;
    }
    envs.insert(envs.begin(), env);
  } else {
    envs.push_back(env);
  }
  if (Has(opts, ScriptOpts::RunNow)) doRun(env);
  return *env->node;
}

BHS ScriptBrainNode::execute() {
  // Scripts may start or remove others here, so the loop uses an index and holds its own pointer
  // to the entry.
  for (std::size_t i = 0; i < envs.size(); ++i) doRun(NodeEnvPtr(envs[i]));
  while (!pending_removal.empty()) {
    const NodeEnvPtr env = pending_removal.back();
    pending_removal.pop_back();
    env->leaving = false;
    doDel(env);
  }
  return BHS::RUNNING;
}

void ScriptBrainNode::doRun(const NodeEnvPtr& env) {
  if (env->removed || env->leaving || !env->node) return;
  env->running = true;
  BHS status = BHS::RUNNING;
  try {
    const FreshFlow flow(Interpreter::instance());
    const ParallelContext context(Interpreter::instance(), *env->node);
    status = env->node->run();
  } catch (...) {
    // Without this the entry would count as running forever, and doDel could only postpone its
    // removal.
    env->running = false;
    throw;
  }
  env->running = false;
  if (status != BHS::RUNNING) doDel(env);
}

// Takes the pointer by value, since the caller's may be an element of envs, which is erased at the
// end.
void ScriptBrainNode::doDel(NodeEnvPtr env) {
  if (env->removed || !env->node) return;
  if (env->running) {
    // A running script goes on the list once, however often its removal is asked for; execute
    // finishes the job.
    if (!std::exchange(env->leaving, true)) pending_removal.push_back(env);
    return;
  }
  // Set before the node stops and the callback runs, so a removal that these ask for again returns
  // at once.
  env->removed = true;
  // Read before the node is stopped, since the callback is to hear how it ended by itself.
  const BHS status = env->node->currStatus;
  Script::Abandon(*env->node);
  Interpreter::instance().PopValuesUntilMark(0, env->node.get());
  if (env->cb) env->cb(*this, status);
  if (env != env_main) {
    Script::Free(*env->node);
    // The override has ended: a main script that was taken out returns to the front. One that is
    // still leaving only gets a mark, and its own removal, when it comes, is then called off
    // below.
    if (env->overrides_main && env_main->removed) {
      env_main->removed = false;
      envs.insert(envs.begin(), env_main);
    } else if (env->overrides_main && env_main->leaving) {
      env_main->starts_over = true;
    }
  } else if (std::exchange(env->starts_over, false)) {
    env->removed = false;
    return;
  }
  std::erase(envs, env);
}

void ScriptBrainNode::del(const BehaviorTreeNode& node) {
  for (const NodeEnvPtr& env : envs)
    if (env->node.get() == &node) return doDel(env);
}

void ScriptBrainNode::delByTag(int tag) {
  // Zero is the tag of scripts that were started without one, so it selects none.
  if (tag == 0) return;
  for (const NodeEnvPtr& env : std::vector(envs.rbegin(), envs.rend()))
    if (env->tag == tag) doDel(env);
}

void ScriptBrainNode::delOverrides() {
  for (const NodeEnvPtr& env : std::vector(envs.rbegin(), envs.rend()))
    if (env->overrides_main) doDel(env);
}

void ScriptBrainNode::stop() {
  for (const NodeEnvPtr& env : std::vector(envs.rbegin(), envs.rend())) {
    // Cleared first, or the end of an override would bring the main script back while all are
    // being stopped.
    env->overrides_main = env->starts_over = false;
    doDel(env);
  }
}

void ScriptBrainNode::reset() {
  stop();
  pending_removal.clear();
}

namespace VEXAExtensions {

void RunNodeOnce(Interpreter& interpreter, const ScriptNodeWrapper& wrapper, std::initializer_list<DynVal*> values) {
  const FreshFlow flow(interpreter);
  const RunnableNode node = Script::Request(wrapper);
  const BehaviorTreeNode* ctx = interpreter.CurrentCtx();
  const std::uint64_t before = interpreter.StackMark();
  for (DynVal* value : values)
    if (value) interpreter.PushValue(value);
  const std::uint64_t arguments = interpreter.StackMark();
  Ending ending;
  ending.Do([&] { node->run(); });
  if (node->currStatus == BHS::RUNNING) ending.Do([&] { node->stop(); });
  // Only the range between the two marks is cleared: unused arguments lie there, while a result
  // was pushed above them and stays.
  interpreter.PopValuesBetween(before, arguments, ctx);  // those that the function did not take
  Script::Free(*node);
  ending.Tell();
}

ScriptValue RunForResult(const ScriptNodeWrapper& wrapper, std::initializer_list<DynVal*> values) {
  Interpreter& interpreter = Interpreter::instance();
  const std::uint64_t mark = interpreter.StackMark();
  RunNodeOnce(interpreter, wrapper, values);
  ScriptValue result;
  // The mark was taken before the arguments, so an older value isn't mistaken for a result. The
  // result is made before the stack is cleared.
  if (interpreter.HasValueSince(mark)) result = ScriptValue(*interpreter.PeekValue());
  interpreter.PopValuesUntilMark(mark, interpreter.CurrentCtx());
  return result;
}

bool IsEmpty(std::uint64_t packed) {
  // Only the function id counts: a value of 5 has just a module id, so it is empty.
  return packed >> 32 == 0;
}
bool IsEmpty(const ScriptNodeWrapper& wrapper) {
  return wrapper.conf.fn == 0 && !wrapper.node && !wrapper.fct;
}

}  // namespace VEXAExtensions

}  // namespace game
