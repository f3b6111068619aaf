/*
 * Carries out the start and the abandoning of a node, and keeps the child lists of inner nodes.
 * Advance enters Begin for a node that isn't running; if the start throws, Finish is never
 * reached, so Begin itself undoes it. Inner nodes visit, run and undo through `children`, while
 * `owned` decides what is destroyed with them.
 */
#include "script/runtime/behavior_tree.h"

#include "script/runtime/interpreter.h"

namespace game {

const char* Name(BHS status) {
  switch (status) {
    case BHS::NONE: return "NONE";
    case BHS::SUCCESS: return "SUCCESS";
    case BHS::FAILURE: return "FAILURE";
    case BHS::RUNNING: return "RUNNING";
  }
  return "?";
}

BHS BehaviorTreeNode::Begin() {
  Interpreter& interpreter = Interpreter::instance();
  const std::uint64_t mark = interpreter.StackMark();
  bool is_prepared = false;
  try {
    init();
    is_prepared = true;
    return execute();
  } catch (...) {
    // The next tick starts this node afresh: what it did so far must not stay.
    interpreter.KeepTrace();
    EndFailedStart(is_prepared);
    interpreter.PopValuesUntilMark(mark, interpreter.CurrentCtx());
    throw;
  }
}

// EndFailedStart tells no errors of its own: the one that is on its way says what went wrong first.
void BehaviorTreeNode::EndFailedStart(bool is_prepared) {
  // The undo steps may change the flow, but whoever catches the error must find it as it was at
  // the throw.
  const ExecutionFlowState flow = Interpreter::instance().execution_flow_state;
  Ending ending;
  ending.Do([this] { deinit(); });
  if (is_prepared) ending.Do([this] { defer(); });
  Interpreter::instance().execution_flow_state = flow;
}

BHS BehaviorTreeNode::Test(bool& holds) {
  const BHS status = RunInBlock();
  if (status != BHS::FAILURE && status != BHS::RUNNING) holds = Interpreter::instance().PopPlain()->bval();
  return status;
}

void BehaviorTreeNode::stop() {
  Ending ending;
  // Only a node that waits still needs deinit; a finished one got it from Finish. A second stop
  // does nothing, as LeaveBlock has reset the status to NONE.
  if (currStatus == BHS::RUNNING) ending.Do([this] { deinit(); });
  ending.Do([this] { LeaveBlock(); });
  ending.Tell();
}

void BehaviorTreeInternalNode::accept(BehaviorVisitor& visitor) {
  visitor.visit(*this);
  visitor.push();
  for (BehaviorTreeNode* child : children) child->accept(visitor);
  visitor.pop();
}

BehaviorTreeInternalNode& BehaviorTreeInternalNode::addChild(NodePtr node) {
  children.push_back(node.get());
  owned.push_back(std::move(node));
  return *this;
}

void BehaviorTreeInternalNode::RemoveChildren() {
  children.clear();
  owned.clear();
}

NodePtr BehaviorTreeInternalNode::TakeFirst() {
  // There must be a child, and the first must be an owned one: both lists lose their front.
  NodePtr first = std::move(owned.front());
  owned.erase(owned.begin());
  children.erase(children.begin());
  return first;
}

void BehaviorTreeInternalNode::FailRunning() {
  throw Error("Node is RUNNING during defer: " + Interpreter::instance().GetStackTrace());
}

}  // namespace game
