// A position with a rotation, as scripts pass them around. A new one is all zeros, which is no rotation at all.
#pragma once

#include <limits>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"

namespace game {

struct TR {
  Vec3 t;
  Quat r{0, 0, 0, 0};

  static const Vec3 empty_vector;
  static const Quat empty_quaternion;
  static const TR empty;  // stands for none
};

inline const Vec3 TR::empty_vector{-std::numeric_limits<float>::infinity(), -std::numeric_limits<float>::infinity(),
                                   -std::numeric_limits<float>::infinity()};
inline const Quat TR::empty_quaternion{empty_vector.x, empty_vector.x, empty_vector.x, empty_vector.x};
inline const TR TR::empty{empty_vector, empty_quaternion};

}  // namespace game
