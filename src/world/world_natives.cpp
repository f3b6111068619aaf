#include "world/world_natives.h"

#include "world/bezier_path.h"

namespace game {

namespace {

template <int index>
Vec3 PointOf(BezierPath& path) {
  return path.Item(index);
}

}  // namespace

const NativeList& WorldNatives() {
  static const NativeList natives{
      Cls<BezierPath>("BezierPath")
          .ReadOnly<PointOf<0>>("p0")
          .ReadOnly<PointOf<1>>("p1")
          .ReadOnly<PointOf<2>>("p2")
          .ReadOnly<PointOf<3>>("p3")
          .ReadOnly<&BezierPath::easing>("easing:TweenFuncType"),
  };
  return natives;
}

}  // namespace game
