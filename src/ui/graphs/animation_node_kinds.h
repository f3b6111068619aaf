// The kinds of steps of an animation graph. None fails: a step that lacks something logs it and is skipped.
#pragma once

#include "ui/graphs/animation_node.h"

namespace game {

NodePtr BuildAnimationLeaf(const AnimationNode& node, const AnimationNode::Bindings& bindings);  // none for other kinds

}  // namespace game
