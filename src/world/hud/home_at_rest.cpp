/*
 * Counts the seconds in which the player does nothing while the HUD is in view and no window is
 * open, and tells the frame rate optimizer each frame whether to idle.
 */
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
  // PlayerMoves stands first so that it runs each frame: it also stores the pointer, and a skipped
  // call would later compare with an old position.
  const bool rests = !PlayerMoves() && !UIIdleHudBase::IsHidden() && !UI::HaveOpenWindowOrDialog();
  seconds = rests ? seconds + Scenes::Get().clock.unscaled_delta : 0;
  if (seconds > RESTS_AFTER)
    PerfFPSOptimizer::HintIdle();
  else
    PerfFPSOptimizer::HintHigh();
}

void HomeAtRest::OnDisabled() {
  seconds = 0;
  // Update no longer runs once this is disabled, so the idle hint has to be withdrawn here.
  PerfFPSOptimizer::HintHigh();
}

bool HomeAtRest::PlayerMoves() {
  const Input& input = Input::Get();
  const Vec2 before = std::exchange(pointer, input.PointerPosition());
  return pointer != before || input.ButtonIsDown() || !input.Touches().empty() || input.Wheel() != Vec2{};
}

}  // namespace game
