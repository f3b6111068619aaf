// An action as one step of a window's closing, with the time that passes before the next.
#pragma once

#include <functional>

#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_anim_helper.h"

namespace game {

inline UIAnimHelper::Clip StepOf(std::function<void()> action, float then_seconds) {
  return RunnableNode(Script::Seq(MakeNode<SysScript::DelegateExecOnce>(std::move(action)),
                                  MakeNode<SysScript::WaitForSec>(then_seconds)));
}

}  // namespace game
