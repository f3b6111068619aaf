/*
 * Turns the written steps of a graph into AnimationNode values, and those into behaviour trees.
 * Read recurses through the layout's data once; BuildVexaNode recurses through the result at each
 * play, making groups here and leaves through BuildAnimationLeaf.
 */
#include "ui/graphs/animation_node.h"

#include "common/g.h"
#include "core/log.h"
#include "engine/base/error.h"
#include "engine/scene/field_values.h"
#include "script/nodes/flow_nodes.h"
#include "ui/graphs/animation_node_kinds.h"

namespace game {

AnimationNode AnimationNode::Read(const Data& written) {
  AnimationNode node;
  // A step is a record with one member, whose key must be a name from NamesOf.
  if (written.Members().size() != 1 || !ReadValue(Data(written.Members().front().first), {}, node.type))
    throw Error("No step of an animation graph: " + written.Print());
  const Data& body = written.Members().front().second;
  if (body.IsRecord()) node.params = body;
  for (const Data& child : body.Items()) node.children.push_back(Read(child));
  return node;
}

void AnimationNode::Play(const Bindings& bindings) const {
  if (!G::self) return;
  if (NodePtr tree = BuildVexaNode(bindings)) G::self->script_tasks->Add(std::move(tree));
}

NodePtr AnimationNode::BuildVexaNode(const Bindings& bindings) const {
  if (type == Type::Seq) return BuildGroup(Script::Seq(), bindings);
  if (type == Type::Paral) return BuildGroup(Script::Paral(), bindings);
  NodePtr leaf = BuildAnimationLeaf(*this, bindings);
  if (!leaf) Log::Error("Support type " + WriteValue({}, type).Text());
  return leaf;
}

// An unsupported child gives no node and is left out, so the rest of its group still plays.
NodePtr AnimationNode::BuildGroup(std::unique_ptr<BehaviorTreeInternalNode> group, const Bindings& bindings) const {
  for (const AnimationNode& child : children)
    if (NodePtr built = child.BuildVexaNode(bindings)) group->addChild(std::move(built));
  return group;
}

// A parameter that is absent or not a number gives the default.
float AnimationNode::GetFloatParam(std::string_view name, float default_value) const {
  const Data& value = params[name];
  return value.IsNumber() ? float(value.Number()) : default_value;
}

}  // namespace game
