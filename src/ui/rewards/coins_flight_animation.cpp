/*
 * Builds a burst with one script run per coin. A run gets its arguments on the interpreter's stack
 * right before it starts, and the runs go in parallel, so it is the delay argument that sets the
 * coins apart.
 */
#include "ui/rewards/coins_flight_animation.h"

#include <algorithm>

#include "common/g.h"
#include "records/progression/items.h"
#include "records/settings/services.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"

namespace game {

// Leaves out path, which OnCreated finds on the copy's own object, and ai, so the copy starts with
// no burst under way.
CoinsFlightAnimation::CoinsFlightAnimation(const CoinsFlightAnimation& other)
    : Component(other),
      CoinPrefab(other.CoinPrefab),
      CoinsAmount(other.CoinsAmount),
      DelayBetweenCoinsSec(other.DelayBetweenCoinsSec),
      FlightDurationSec(other.FlightDurationSec),
      FadingPercent(other.FadingPercent) {}

std::string CoinsFlightAnimation::GetVfxByStockItem(std::uint32_t currency) {
  return G::self->conf->Get<ProtoItem>(currency).fly_vfx;
}

NodePtr CoinsFlightAnimation::MakeScript() {
  const auto* const flight = G::self->conf->Find<ConfStandaloneScript>("@script/shop_coins");
  auto burst = std::make_unique<ParallelAllNode>();
  // Without a path or the script the burst stays empty.
  for (std::int32_t i = 0; path && flight && i < CoinsAmount; ++i) {
    const auto index = float(i);
    // With the defaults the sixth coin has index 5: an alpha of 0.75 and a delay of 0.5 seconds.
    const float alpha = std::clamp(1 - FadingPercent * index, 0.0f, 1.0f);
    const auto push_arguments = [this, delay = DelayBetweenCoinsSec * index, alpha] {
      Interpreter& interpreter = Interpreter::instance();
      interpreter.PushValue(DynVal::NewObj(this));
      interpreter.PushValue(DynVal::NewNum(delay));
      interpreter.PushValue(DynVal::NewNum(alpha));
    };
    burst->addChild(
        Script::Seq(MakeNode<SysScript::DelegateExecOnce>(push_arguments), MakeNode<VEXA_Node>(flight->script)));
  }
  return burst;
}

void CoinsFlightAnimation::FireAndForget() {
  if (!ai.IsBusy()) ai.Add(RunnableNode(MakeScript()));
}

}  // namespace game
