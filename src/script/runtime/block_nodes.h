// The composite, decorator and control nodes that script blocks and built-in functions compile to.
#pragma once

#include <cstdint>

#include "script/runtime/interpreter.h"

namespace game {

// StackBase is the top of the value stack when a block began. A block that lives on after a child failed takes away
// what the child had pushed: it may have failed in the middle of an expression.
class StackBase {
 public:
  void Set() { mark = Interpreter::instance().StackMark(); }
  void Restore() const {
    Interpreter& interpreter = Interpreter::instance();
    interpreter.PopValuesUntilMark(mark, interpreter.CurrentCtx());
  }

 private:
  std::uint64_t mark = 0;
};

// ScopeNode undoes its children when it ends.
class ScopeNode : public BehaviorTreeInternalNode {
 public:
  void deinit() override { deinitAndDeferChildren(0, Count()); }
  void defer() override {}
};

// GroupNode runs its children one after another. They are undone only when the block around it ends.
class GroupNode : public BehaviorTreeInternalNode {
 public:
  void init() override { currentPosition = 0; }
  void deinit() override { deinitChildren(currentPosition, 1); }
  BHS execute() override;
  void defer() override { deferChildren(Count()); }

 protected:
  int currentPosition = 0;
};

class BehaviorTreeDecoratorNode : public BehaviorTreeInternalNode {
 public:
  void init() override;
  void deinit() override { deinitChildren(0, 1); }
  BHS execute() override { return Child(0).run(); }
  void defer() override { deferChildren(Count()); }

 protected:
  StackBase base;
};

class SequentialNode : public ScopeNode {
 public:
  void init() override {
    currentPosition = 0;
    base.Set();
  }
  void deinit() override { deinitAndDeferChildren(currentPosition, 1); }
  BHS execute() override { return Sequence(); }

 protected:
  // Sequence gives the first result that is no success, else success.
  BHS Sequence();
  // Survives is true for a failure of a child that the block survives, not for one by which a return or a break leaves
  // it.
  bool Survives(BHS status) const;

  int currentPosition = 0;
  StackBase base;
};

// SequentialNode_ ends when a child fails, but succeeds.
class SequentialNode_ : public SequentialNode {
 public:
  BHS execute() override;
};

// EvalNode pushes whether its children succeeded, and succeeds.
class EvalNode : public SequentialNode {
 public:
  BHS execute() override;
};

// ForeverNode starts over at the next tick, whatever its children answer; only a break ends it.
class ForeverNode : public SequentialNode {
 public:
  BHS execute() override;
};

// MonitorFailureNode repeats its children, one round a tick, until one fails.
class MonitorFailureNode : public SequentialNode {
 public:
  BHS execute() override;
};

// MonitorSuccessNode retries its children, one round a tick, until all succeed.
class MonitorSuccessNode : public SequentialNode {
 public:
  BHS execute() override;
};

// BranchesNode has children that take turns within a tick. Each keeps its own values on the stack.
class BranchesNode : public ScopeNode {
 public:
  void init() override {}
  void deinit() override;
};

// ParallelNode runs all children in every tick; the first to finish decides. Without children it never ends.
class ParallelNode : public BranchesNode {
 public:
  BHS execute() override;
  BehaviorTreeInternalNode& addChild(NodePtr node) override;
};

// ParallelAllNode runs all children in every tick until all have succeeded or one fails.
class ParallelAllNode : public BranchesNode {
 public:
  BHS execute() override;
};

// PriorityNode runs its children one after another until one does not fail.
class PriorityNode : public ScopeNode {
 public:
  void init() override {
    currentPosition = -1;
    base.Set();
  }
  BHS execute() override;
  BehaviorTreeInternalNode& addChild(NodePtr node) override;

 private:
  int currentPosition = -1;
  StackBase base;
};

// IfNode has the children condition, body, condition, body, ..., and perhaps a last body for when no condition held.
class IfNode : public ScopeNode {
 public:
  void init() override;
  BHS execute() override;

 private:
  int curr_pos = 0;
  BehaviorTreeNode* selected = nullptr;
};

// LoopNode has two children, the condition and the body. A body that succeeds at once runs again in the same tick.
class LoopNode : public ScopeNode {
 public:
  void init() override;
  BHS execute() override;

 private:
  BHS last_body_status = BHS::NONE;
};

class InvertNode : public BehaviorTreeDecoratorNode {
 public:
  BHS execute() override;
};

// DeferNode runs its children once when the block around it ends, however it ends.
class DeferNode : public BehaviorTreeInternalNode {
 public:
  void init() override {}
  void deinit() override {}
  BHS execute() override { return result; }
  void defer() override;

  BHS result = BHS::SUCCESS;  // such that a parent isn't ended by it
};

// The built-in functions, under their script names.
namespace builtin {

class suspend : public BehaviorTreeTerminalNode {
 public:
  BHS execute() override { return BHS::RUNNING; }
};

class yield : public BehaviorTreeTerminalNode {
 public:
  BHS execute() override { return currStatus == BHS::NONE ? BHS::RUNNING : BHS::SUCCESS; }
};

class nop : public BehaviorTreeTerminalNode {};

class fail : public BehaviorTreeTerminalNode {
 public:
  BHS execute() override { return BHS::FAILURE; }
};

// `check` fails when the value on top of the stack is 0.
class check : public BehaviorTreeTerminalNode {
 public:
  BHS execute() override;
};

}  // namespace builtin

// ReturnNode and BreakNode fail, which unwinds the blocks up to the function body or the loop.
class ReturnNode : public InstantNode {
 public:
  ReturnNode() : InstantNode(BHS::FAILURE) {}
  void init() override;
};

class BreakNode : public InstantNode {
 public:
  BreakNode() : InstantNode(BHS::FAILURE) {}
  void init() override;
};

}  // namespace game
