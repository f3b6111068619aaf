/*
 * Carries one greeting step from its start to its end. init asks CanRun and starts the work, then
 * execute polls until a callback, IsOver or a long rest turns the status to SUCCESS. The limited
 * reminders add a shared showing, which they check before and charge after reminding.
 */
#include "world/idle/tasks/enter_idle_task.h"

#include "common/fence.h"
#include "common/g.h"
#include "engine/scene/scene.h"
#include "tutorials/tutorial.h"
#include "ui/loading/loading_tasks.h"
#include "ui/ui.h"
#include "world/idle/activities/limiter.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void EnterIdleTask::init() {
  // A new token for each run: callbacks made by Later hold it weakly, so those of an earlier run
  // do nothing.
  run_ = std::make_shared<char>();
  seconds_at_rest = 0;
  // Set before Run, which may proceed at once; setting it afterwards would overwrite that SUCCESS.
  status = BHS::RUNNING;
  if (!CanRun()) {
    status = BHS::FAILURE;
    return;
  }
  try {
    Run();
  } catch (const CostItself&) {  // a window that could not open has nothing to wait for, and others stand behind it
    Proceed();
  }
}

BHS EnterIdleTask::execute() {
  if (status == BHS::RUNNING && (IsOver() || IsForgotten())) Proceed();
  return status;
}

bool EnterIdleTask::IsForgotten() {
  constexpr float PATIENCE = 10;  // longer than any of the camera's flights
  const bool rests = !UI::RequiresUserInteraction() && !UI::HaveOpenWindowOrDialog() && UI::input_enabled() &&
                     !UI::in_animation() && !G::self->tutorial->IsBusy() && !G::self->loader->IsBusy();
  // Any busy tick starts the count anew: 9 quiet seconds, a window, then 9 more do not end the
  // step.
  seconds_at_rest = rests ? seconds_at_rest + Scenes::Get().clock.delta : 0;
  return seconds_at_rest > PATIENCE;
}

EnterIdleTask::Action EnterIdleTask::Later(Action action) {
  return [run = std::weak_ptr(run_), action = std::move(action)] {
    if (!run.expired()) action();
  };
}

GameModeIdle& EnterIdleTask::owner() {
  return *G::self->idle_mode;
}

bool EnterIdleTaskForLimitedRemind::LimitIsReached() const {
  return G::self->uis_showing_limiter->IsMax();
}

void EnterIdleTaskForLimitedRemind::ConsiderInLimit() {
  G::self->uis_showing_limiter->Inc();
}

void EnterIdleTaskForLimitedRemind::Run() {
  // Charged after Remind, so a window that throws leaves the showing to the next reminder.
  Remind();
  ConsiderInLimit();
}

bool EnterIdleTaskForOpenUI::IsOver() {
  return !UI::RequiresUserInteraction();
}

}  // namespace game
