// CoinsFlightAnimation sends a burst of coins, or of any other currency, to the counter that it lies on. A script flies
// each of them along the path beside it.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "script/runtime/task_manager.h"
#include "ui/motion/bezier_path.h"

namespace game {

class CoinsFlightAnimation final : public Component {
 public:
  static constexpr const char* NAME = "coins_flight";
  static void Fields(auto& field) {
    field("coin", &CoinsFlightAnimation::CoinPrefab);
    field("amount", &CoinsFlightAnimation::CoinsAmount);
    field("delay_between", &CoinsFlightAnimation::DelayBetweenCoinsSec);
    field("duration", &CoinsFlightAnimation::FlightDurationSec);
    field("fading", &CoinsFlightAnimation::FadingPercent);
  }
  static std::string GetVfxByStockItem(std::uint32_t currency);  // throws for an unknown one

  CoinsFlightAnimation() = default;
  CoinsFlightAnimation(const CoinsFlightAnimation& other);

  void FireAndForget();  // nothing while a burst is under way
  NodePtr MakeScript();  // one burst, for a tree of the caller's

  void OnCreated() override { path = Owner().Get<BezierPath>(); }
  void Update() override { ai.Tick(); }

  std::string CoinPrefab = "ui/coin_fly_vfx";
  std::int32_t CoinsAmount = 6;
  float DelayBetweenCoinsSec = 0.1f;
  float FlightDurationSec = 1;
  float FadingPercent = 0.05f;  // less opaque with every coin
  Ref<BezierPath> path;

 private:
  ScriptTaskManager ai;
};

}  // namespace game
