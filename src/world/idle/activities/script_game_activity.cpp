/*
 * Runs an activity's node sequence one step per turn, and tells when the idle screen is free for
 * activities. The status of the last run decides whether the activity is busy.
 */
#include "world/idle/activities/script_game_activity.h"

#include <utility>

#include "common/g.h"
#include "common/platform.h"
#include "script/runtime/interpreter.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void ScriptGameActivity::Tick() {
  is_ticking = true;
  try {
    RunLoop();
  } catch (const std::exception& error) {
    // Cleared before HandleException, which throws and would otherwise leave the flag set, so that
    // every later Reset would only be put off.
    is_ticking = false;
    HandleException(error);
  }
  is_ticking = false;
  if (std::exchange(reset_is_due, false)) Reset();
}

void ScriptGameActivity::RunLoop() {
  const ParallelContext context(Interpreter::instance(), loop);
  last_status = loop.run();
  // Stopping an ended sequence lets the next turn begin at its first node.
  if (last_status != BHS::RUNNING) loop.stop();
}

void ScriptGameActivity::Reset() {
  // Stopping the loop here would pull it from under the node that is running, so Tick does it
  // afterwards.
  if (is_ticking) {
    reset_is_due = true;
    return;
  }
  last_status = BHS::NONE;
  try {
    const ParallelContext context(Interpreter::instance(), loop);
    loop.stop();
  } catch (const std::exception& error) {
    HandleException(error);
  }
}

void ScriptGameActivity::HandleException(const std::exception& error) {
  throw ScriptError(Script::GetError(error));
}

bool IdleReadyForActivity::Success() {
  return GameModeIdle::IdleHUDExists() && !UI::RequiresUserInteraction() && !UI::HaveOpenWindowOrDialog() &&
         UI::input_enabled() && !G::self->tutorial->IsBusy();
}

bool FullscreenDialogMayCome() {
  const auto* const hud = UI::Find<UIIdleHudExt>();
  return hud && !hud->IsPlayingActivities() && IdleReadyForActivity::Success() && !Platform::InternetIsTurnedOff();
}

}  // namespace game
