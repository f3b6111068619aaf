// Most parts of a window that come and go have an animator with the states "open", which leads to "opened", and
// "close".
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/motion/animator.h"

namespace game {

inline bool IsOpen(const Animator& animator) {  // or just opening
  return animator.IsIn("open") || animator.IsIn("opened");
}

inline void OpenOnce(Animator& animator) {
  if (!IsOpen(animator)) animator.SetTrigger("open");
}

}  // namespace game
