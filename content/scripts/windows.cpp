#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// WindowScripts holds the functions that windows run.
Module WindowScripts() {
  Module windows("ui/windows");
  const Var flight("flight"), delay("delay"), alpha("alpha"), coin("coin"), path("path");

  // One coin flies to a counter.
  windows.Function(
      "fly_coin", {flight, delay, alpha},
      {Call("Wait", delay), Set(coin, Call("VFXCreate", Member(flight, "CoinsFlightAnimation.vfx_prefab"))),
       SetMember(coin, "VFX.manual", true), Defer({Call("VFXRemove", coin)}), CallOn(coin, "VFX.SetAlpha", alpha),
       Set(path, Member(flight, "CoinsFlightAnimation.path")),
       Call("M3UIMoveVFXAroundBezierCurve", coin, Member(path, "BezierPath.p0"), Member(path, "BezierPath.p1"),
            Member(path, "BezierPath.p2"), Member(path, "BezierPath.p3"),
            Member(flight, "CoinsFlightAnimation.lifetime"), TweenFuncType::QuadraticEaseIn)});
  return windows;
}

}  // namespace game::content
