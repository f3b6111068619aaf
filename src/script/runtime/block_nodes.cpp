/*
 * Runs the children of a block and turns their answers into the block's own. Blocks that run
 * children in turn keep their position between ticks and go on from there. A FAILURE while the
 * flow is Regular is a plain failure, which some blocks survive after cutting the value stack back
 * to their base. A FAILURE while the flow is Return or Break is on its way out, and the values on
 * the stack stay.
 */
#include "script/runtime/block_nodes.h"

#include <string>

namespace game {

namespace {

// IsUnwinding tells whether a return or a break is on its way to the function or loop that takes it.
bool IsUnwinding() {
  return Interpreter::instance().execution_flow_state != ExecutionFlowState::Regular;
}

// RunBranch ticks a branch. It answers whether a return or a break leaves the block; its values then belong to the code
// around it.
bool RunBranch(BehaviorTreeNode& node) {
  Interpreter& interpreter = Interpreter::instance();
  const ParallelContext context(interpreter, node);
  node.Finish(node.Advance());
  if (!IsUnwinding()) return false;
  interpreter.HandValuesUp();
  return true;
}

// NONE is a branch that has not run since it was last undone, so it counts as unfinished and gets
// its turn.
bool IsFinished(const BehaviorTreeNode& node) {
  return node.currStatus != BHS::RUNNING && node.currStatus != BHS::NONE;
}

NodePtr WithResult(NodePtr node, BHS result) {
  if (auto* defer = dynamic_cast<DeferNode*>(node.get())) defer->result = result;
  return node;
}

}  // namespace

BHS GroupNode::execute() {
  for (; currentPosition < Count(); ++currentPosition) {
    const BHS status = Child(currentPosition).RunInBlock();
    if (status != BHS::SUCCESS) return status;
  }
  return BHS::SUCCESS;
}

void BehaviorTreeDecoratorNode::init() {
  if (Count() != 1) throw Error("One child is expected, given " + std::to_string(Count()));
  base.Set();
}

// currentPosition stays on the child that waited or failed: the next tick resumes there, and
// deinit ends that child alone before it undoes them all.
BHS SequentialNode::Sequence() {
  for (; currentPosition < Count(); ++currentPosition) {
    const BHS status = Child(currentPosition).RunInBlock();
    if (status != BHS::SUCCESS) return status;
  }
  return BHS::SUCCESS;
}

bool SequentialNode::Survives(BHS status) const {
  if (status != BHS::FAILURE || IsUnwinding()) return false;
  // The check above must come first: values that a return leaves on the stack have to outlast the
  // block.
  base.Restore();
  return true;
}

BHS SequentialNode_::execute() {
  const BHS status = Sequence();
  return Survives(status) ? BHS::SUCCESS : status;
}

BHS EvalNode::execute() {
  const BHS status = Sequence();
  if (status == BHS::RUNNING || IsUnwinding()) return status;
  // This cuts the stack back and so must come before the push, or the new bool would go as well.
  const bool failed = Survives(status);
  Interpreter::instance().PushValue(DynVal::NewBool(status == BHS::SUCCESS));
  return failed ? BHS::SUCCESS : status;
}

BHS ForeverNode::execute() {
  ExecutionFlowState& flow = Interpreter::instance().execution_flow_state;
  for (; currentPosition < Count(); ++currentPosition) {
    BehaviorTreeNode& child = Child(currentPosition);
    // run is split in two here, so that a break is back to Regular before Finish ends the child
    // and runs what it deferred.
    const BHS status = child.Advance();
    const bool broken = flow == ExecutionFlowState::Break;
    if (broken) flow = ExecutionFlowState::Regular;
    child.Finish(status);
    if (broken) {
      currentPosition = 0;
      // With SUCCESS here stop leaves out deinit; the Finish that follows execute calls it and
      // undoes the children.
      currStatus = BHS::SUCCESS;
      stop();
      return BHS::SUCCESS;
    }
    if (status == BHS::RUNNING) return currStatus = BHS::RUNNING;
    if (status == BHS::SUCCESS) continue;
    Survives(status);
    break;
  }
  // The node counts as running, so that stop ends the round properly.
  currentPosition = 0;
  // Finish turns the status that stop cleared back into RUNNING, so the next tick comes to execute
  // without init, and base keeps its mark.
  currStatus = BHS::RUNNING;
  stop();
  return BHS::RUNNING;
}

BHS MonitorFailureNode::execute() {
  const BHS status = Sequence();
  if (status == BHS::RUNNING || IsUnwinding()) return status;
  currentPosition = 0;
  if (Survives(status)) return BHS::SUCCESS;
  if (status == BHS::SUCCESS) stop();
  return BHS::RUNNING;
}

BHS MonitorSuccessNode::execute() {
  const BHS status = Sequence();
  if (status == BHS::RUNNING || IsUnwinding()) return status;
  currentPosition = 0;
  if (Survives(status)) stop();
  return status == BHS::SUCCESS ? BHS::SUCCESS : BHS::RUNNING;
}

void BranchesNode::deinit() {
  Ending ending;
  ending.Do([this] { ScopeNode::deinit(); });
  // Each branch has its values under its own node, so mark 0 drops whatever it still holds; what a
  // return took along was handed up before.
  for (const BehaviorTreeNode* child : children) Interpreter::instance().PopValuesUntilMark(0, child);
  ending.Tell();
}

BHS ParallelNode::execute() {
  for (BehaviorTreeNode* child : children) {
    if (IsFinished(*child)) continue;
    if (RunBranch(*child) || child->currStatus != BHS::RUNNING) return child->currStatus;
  }
  return BHS::RUNNING;
}

BehaviorTreeInternalNode& ParallelNode::addChild(NodePtr node) {
  // A defer answers RUNNING here, or it would be the first to finish and end the block in the
  // first tick.
  return ScopeNode::addChild(WithResult(std::move(node), BHS::RUNNING));
}

BHS ParallelAllNode::execute() {
  bool all_finished = true;
  for (BehaviorTreeNode* child : children) {
    if (IsFinished(*child)) continue;
    if (RunBranch(*child) || child->currStatus == BHS::FAILURE) return child->currStatus;
    if (child->currStatus == BHS::RUNNING) all_finished = false;
  }
  return all_finished ? BHS::SUCCESS : BHS::RUNNING;
}

BHS PriorityNode::execute() {
  if (children.empty()) return BHS::SUCCESS;
  if (currentPosition < 0) currentPosition = 0;
  for (; currentPosition < Count(); ++currentPosition) {
    const BHS status = Child(currentPosition).run();
    if (status != BHS::FAILURE || IsUnwinding()) return status;
    base.Restore();
  }
  currentPosition = -1;
  return BHS::FAILURE;
}

BehaviorTreeInternalNode& PriorityNode::addChild(NodePtr node) {
  // A defer answers FAILURE here, so that the search goes on to the next child.
  return ScopeNode::addChild(WithResult(std::move(node), BHS::FAILURE));
}

void IfNode::init() {
  if (Count() < 2) throw Error("Bad children count: " + std::to_string(Count()));
  selected = nullptr;
  curr_pos = 0;
}

// curr_pos and selected outlast the tick, so a waiting condition is resumed and a chosen body goes
// on with no further test. With five children and no condition that holds, curr_pos goes 0, 2, 4;
// 4 is the last index, and the odd count tells that a last body stands there. With four children,
// 4 is past the end and the block succeeds.
BHS IfNode::execute() {
  while (!selected) {
    bool holds = false;
    const BHS status = Child(curr_pos).Test(holds);
    if (status == BHS::FAILURE || status == BHS::RUNNING) return status;
    if (holds) {
      selected = &Child(curr_pos + 1);
    } else if (curr_pos += 2; curr_pos >= Count() - 1) {
      if (Count() % 2 == 0) return BHS::SUCCESS;
      selected = &Child(Count() - 1);
    }
  }
  return selected->run();
}

void LoopNode::init() {
  if (Count() != 2) throw Error("Bad children count: " + std::to_string(Count()));
  last_body_status = BHS::NONE;
}

BHS LoopNode::execute() {
  BehaviorTreeNode& condition = Child(0);
  BehaviorTreeNode& body = Child(1);
  ExecutionFlowState& flow = Interpreter::instance().execution_flow_state;
  while (true) {
    // A body that waits goes on without a new test of the condition.
    if (last_body_status != BHS::RUNNING) {
      bool holds = false;
      const BHS status = condition.Test(holds);
      if (status == BHS::FAILURE || status == BHS::RUNNING) return status;
      if (!holds) return BHS::SUCCESS;
    }
    last_body_status = body.run();
    if (flow == ExecutionFlowState::Break) {
      flow = ExecutionFlowState::Regular;
      condition.stop();
      body.stop();
      return BHS::SUCCESS;
    }
    if (last_body_status == BHS::FAILURE || last_body_status == BHS::RUNNING) return last_body_status;
  }
}

BHS InvertNode::execute() {
  const BHS status = BehaviorTreeDecoratorNode::execute();
  if (status == BHS::SUCCESS) return BHS::FAILURE;
  if (status != BHS::FAILURE || IsUnwinding()) return status;
  base.Restore();
  return BHS::SUCCESS;
}

void DeferNode::defer() {
  const FreshFlow flow(Interpreter::instance());
  StackBase base;
  base.Set();
  Ending ending;
  for (BehaviorTreeNode* child : children) ending.Do([child] { child->run(); });
  // With Util::DEBUG a waiting child stays RUNNING, and deferChildren throws over it.
  if (!Util::DEBUG) ending.Do([this] { deinitChildren(0, Count()); });  // nobody comes back to one that waits
  ending.Do([this] { deferChildren(Count()); });
  base.Restore();  // what the block around it returns lies below
  ending.Tell();
}

namespace builtin {

BHS check::execute() {
  return Interpreter::instance().PopPlain()->num() == 0 ? BHS::FAILURE : BHS::SUCCESS;
}

}  // namespace builtin

void ReturnNode::init() {
  Interpreter::instance().execution_flow_state = ExecutionFlowState::Return;
}
void BreakNode::init() {
  Interpreter::instance().execution_flow_state = ExecutionFlowState::Break;
}

}  // namespace game
