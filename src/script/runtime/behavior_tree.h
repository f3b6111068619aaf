// Everything that runs in the script runtime is a tree of these nodes: script functions, their statements, the native
// functions, and the trees that game code builds by hand.
//
// Owners call run() once per tick until it answers something other than RUNNING, or stop() to abandon the tree.
// init prepares a run, deinit ends it when the node finishes or is stopped, and defer runs when the block around the
// node ends, last sibling first, to undo what the node left in place.
#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/engine_ns.h"
#include "script/runtime/ending.h"

namespace game {

// Switches of the whole runtime.
namespace Util {
inline bool DEBUG = false;  // checks that no running node is undone, and keeps the texts of names
}

enum class BHS : std::int32_t { NONE, SUCCESS, FAILURE, RUNNING };
const char* Name(BHS status);

class BehaviorTreeNode;

class BehaviorVisitor {
 public:
  virtual void push() = 0;  // the children of the node just visited follow
  virtual void pop() = 0;
  virtual void visit(BehaviorTreeNode& node) = 0;

 protected:
  ~BehaviorVisitor() = default;
};

class BehaviorTreeNode {
 public:
  BehaviorTreeNode() = default;
  // An instant node does all of its work in init and always answers this; its other steps do nothing and aren't called.
  explicit BehaviorTreeNode(BHS instant_answer) : instant_answer(instant_answer) {}
  BehaviorTreeNode(const BehaviorTreeNode&) = delete;
  BehaviorTreeNode& operator=(const BehaviorTreeNode&) = delete;
  virtual ~BehaviorTreeNode() = default;

  virtual void accept(BehaviorVisitor& visitor) { visitor.visit(*this); }
  virtual void init() = 0;
  virtual void deinit() = 0;
  virtual BHS execute() = 0;
  virtual void defer() = 0;

  BHS run() {
    Finish(Advance());
    return currStatus;
  }
  // RunInBlock does the same for a block that keeps the answer itself: instant nodes then have no status to reset.
  BHS RunInBlock() {
    if (!IsInstant()) return run();
    init();
    return instant_answer;
  }
  // `Test` runs the node as the condition of a block and, unless it failed or waits, takes the value that it left.
  virtual BHS Test(bool& holds);
  void stop();
  // Advance is the first half of run, for blocks that look at the result before they keep it: init unless running, and
  // execute.
  BHS Advance() {
    if (IsInstant()) {
      init();
      return instant_answer;
    }
    return currStatus == BHS::RUNNING ? execute() : Begin();
  }
  // Finish is the other half of run.
  void Finish(BHS status) {
    currStatus = status;
    if (status != BHS::RUNNING && !IsInstant()) deinit();
  }
  bool IsInstant() const { return instant_answer != BHS::NONE; }
  // LeaveBlock is called when the block around the node ends: it undoes what a run has left in place, once.
  void LeaveBlock() {
    if (std::exchange(currStatus, BHS::NONE) != BHS::NONE && !IsInstant()) defer();
  }

  BHS currStatus = BHS::NONE;

 private:
  BHS Begin();
  void EndFailedStart(bool is_prepared);

  const BHS instant_answer = BHS::NONE;
};

using NodePtr = std::unique_ptr<BehaviorTreeNode>;

class BehaviorTreeTerminalNode : public BehaviorTreeNode {
 public:
  using BehaviorTreeNode::BehaviorTreeNode;
  void init() override {}
  void deinit() override {}
  BHS execute() override { return BHS::SUCCESS; }
  void defer() override {}
};

// InstantNode is a leaf that acts at once: subclasses override init alone.
class InstantNode : public BehaviorTreeTerminalNode {
 public:
  explicit InstantNode(BHS answer = BHS::SUCCESS) : BehaviorTreeTerminalNode(answer), answer(answer) {}
  void deinit() final {}
  BHS execute() final { return answer; }
  void defer() final {}

 private:
  const BHS answer;
};

class BehaviorTreeInternalNode : public BehaviorTreeNode {
 public:
  void accept(BehaviorVisitor& visitor) override;
  // addChild answers the parent, so that calls can be chained.
  virtual BehaviorTreeInternalNode& addChild(NodePtr node);
  // A borrowed node stays somebody else's.
  void AddBorrowed(BehaviorTreeNode& node) { children.push_back(&node); }

  void RemoveChildren();
  NodePtr TakeFirst();

  const std::vector<BehaviorTreeNode*>& Children() const { return children; }

 protected:
  int Count() const { return static_cast<int>(children.size()); }
  BehaviorTreeNode& Child(int index) const { return *children[static_cast<std::size_t>(index)]; }

  // deinitChildren ends the children that run. As the next two functions, it gets to all of them, also when one fails
  // over it.
  void deinitChildren(int start, int len) {
    if (start < 0) return;
    Ending ending;
    for (int i = start; i < start + len && i < Count(); ++i) {
      BehaviorTreeNode& child = Child(i);
      if (child.currStatus != BHS::RUNNING) continue;
      ending.Do([&] { child.deinit(); });
      child.currStatus = BHS::SUCCESS;
    }
    ending.Tell();
  }
  // deferChildren undoes the children, the last first.
  void deferChildren(int count) {
    Ending ending;
    for (int i = count - 1; i >= 0; --i) {
      if (Util::DEBUG && Child(i).currStatus == BHS::RUNNING) FailRunning();
      ending.Do([&] { Child(i).LeaveBlock(); });
    }
    ending.Tell();
  }
  void deinitAndDeferChildren(int start, int len) {
    Ending ending;
    ending.Do([&] { deinitChildren(start, len); });
    for (int i = Count() - 1; i >= 0; --i) ending.Do([&] { Child(i).LeaveBlock(); });
    ending.Tell();
  }

  std::vector<BehaviorTreeNode*> children;

 private:
  [[noreturn]] static void FailRunning();

  std::vector<NodePtr> owned;
};

template <std::derived_from<BehaviorTreeNode> Node, class... Args>
std::unique_ptr<Node> MakeNode(Args&&... args) {
  return std::make_unique<Node>(std::forward<Args>(args)...);
}

}  // namespace game
