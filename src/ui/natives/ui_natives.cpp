/*
 * Describes the coin flight and its path to scripts as read-only members, in one list that is
 * built at the first call and shared by later ones.
 */
#include "ui/natives/ui_natives.h"

#include "ui/motion/bezier_path.h"
#include "ui/rewards/coins_flight_animation.h"

namespace game {

namespace {

// The index is a template argument because ReadOnly takes its getter as one, so p0 to p3 each need
// a function of their own.
template <int index>
Vec3 PointOf(BezierPath& path) {
  return path.Item(index);
}

}  // namespace

const NativeList& UINatives() {
  static const NativeList natives{
      Cls<BezierPath>("BezierPath")
          .ReadOnly<PointOf<0>>("p0")
          .ReadOnly<PointOf<1>>("p1")
          .ReadOnly<PointOf<2>>("p2")
          .ReadOnly<PointOf<3>>("p3")
          .ReadOnly<&BezierPath::easing>("easing:TweenFuncType"),
      Cls<CoinsFlightAnimation>("CoinsFlightAnimation", "Component")
          .ReadOnly<&CoinsFlightAnimation::path>("path")
          .ReadOnly<&CoinsFlightAnimation::CoinPrefab>("vfx_prefab")
          .ReadOnly<&CoinsFlightAnimation::FlightDurationSec>("lifetime"),
  };
  return natives;
}

}  // namespace game
