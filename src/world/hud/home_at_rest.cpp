#include "world/hud/home_at_rest.h"

#include <utility>

#include "analytics/measurements/perf_fps_optimizer.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "ui/ui.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {

// Cutscenes, which go on by themselves, hide the HUD.
void HomeAtRest::Update() {
  const bool rests = !PlayerMoves() && !UIIdleHudBase::IsHidden() && !UI::HaveOpenWindowOrDialog();
  seconds_ = rests ? seconds_ + Scenes::Get().clock.unscaled_delta : 0;
  if (seconds_ > RESTS_AFTER)
    PerfFPSOptimizer::HintIdle();
  else
    PerfFPSOptimizer::HintHigh();
}

void HomeAtRest::OnDisabled() {
  seconds_ = 0;
  PerfFPSOptimizer::HintHigh();
}

bool HomeAtRest::PlayerMoves() {
  const Input& input = Input::Get();
  const Vec2 before = std::exchange(pointer_, input.PointerPosition());
  return pointer_ != before || input.ButtonIsDown() || !input.Touches().empty() || input.Wheel() != Vec2{};
}

}  // namespace game
