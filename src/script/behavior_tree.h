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

#include "engine/engine_ns.h"

namespace game {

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
  BehaviorTreeNode(const BehaviorTreeNode&) = delete;
  BehaviorTreeNode& operator=(const BehaviorTreeNode&) = delete;
  virtual ~BehaviorTreeNode() = default;

  virtual void accept(BehaviorVisitor& visitor) { visitor.visit(*this); }
  virtual void init() = 0;
  virtual void deinit() = 0;
  virtual BHS execute() = 0;
  virtual void defer() = 0;

  BHS run();
  void stop();
  // The first half of run, for blocks that look at the result before they keep it: init unless running, and execute.
  BHS Advance() { return currStatus == BHS::RUNNING ? execute() : Begin(); }
  // The other half.
  void Finish(BHS status) {
    currStatus = status;
    if (status != BHS::RUNNING) deinit();
  }

  BHS currStatus = BHS::NONE;

 private:
  BHS Begin();
  void EndFailedStart() noexcept;
};

using NodePtr = std::unique_ptr<BehaviorTreeNode>;

class BehaviorTreeTerminalNode : public BehaviorTreeNode {
 public:
  void init() override {}
  void deinit() override {}
  BHS execute() override { return BHS::SUCCESS; }
  void defer() override {}
};

class BehaviorTreeInternalNode : public BehaviorTreeNode {
 public:
  void accept(BehaviorVisitor& visitor) override;
  // Answers the parent, so that calls can be chained.
  virtual BehaviorTreeInternalNode& addChild(NodePtr node);
  // The node stays somebody else's.
  void AddBorrowed(BehaviorTreeNode& node) { children.push_back(&node); }

  void RemoveChildren();

  const std::vector<BehaviorTreeNode*>& Children() const { return children; }

 protected:
  int Count() const { return static_cast<int>(children.size()); }
  BehaviorTreeNode& Child(int index) const { return *children[static_cast<std::size_t>(index)]; }

  void deinitChildren(int start, int len);
  void deferChildren(int count);
  void deinitAndDeferChildren(int start, int len);

  std::vector<BehaviorTreeNode*> children;

 private:
  std::vector<NodePtr> owned_;
};

template <std::derived_from<BehaviorTreeNode> Node, class... Args>
std::unique_ptr<Node> MakeNode(Args&&... args) {
  return std::make_unique<Node>(std::forward<Args>(args)...);
}

}  // namespace game
