// Questions about a board that its view adds to those of the rules.
#pragma once

#include "engine/motion/animator.h"
#include "match3/sim/extensions.h"

namespace game::M3Extensions {

inline bool HasParameters(const Animator& anim, NameHash name) {
  return anim.HasParameter(name);
}

}  // namespace game::M3Extensions
