// The names of the triggers and parameters that many animators have.
#pragma once

#include "engine/motion/animator.h"

namespace game::AnimHash {

inline constexpr engine::NameHash life = "life", damage = "damage", swallow = "swallow", flower = "flower";
// The text differs from the constant's name: an animator has to call this one "out", not "mouse".
inline constexpr engine::NameHash mouse = "out";
inline constexpr engine::NameHash open = "open", opened = "opened", close = "close", closed = "closed";
inline constexpr engine::NameHash click = "click", cancel = "cancel", unpress = "unpress", next = "next";
inline constexpr engine::NameHash reward = "reward", collect = "collect", collected = "collected";
// `break` is a keyword, so the constant has an underscore at its end, which the hashed text does
// not.
inline constexpr engine::NameHash normal = "normal", highlight = "highlight", break_ = "break", shake = "shake";

}  // namespace game::AnimHash
