#include "world/idle/tasks/enter_idle_task.h"

#include "common/g.h"
#include "ui/ui.h"
#include "world/idle/activities/limiter.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void EnterIdleTask::init() {
  run_ = std::make_shared<char>();
  status = BHS::RUNNING;
  if (CanRun())
    Run();
  else
    status = BHS::FAILURE;
}

BHS EnterIdleTask::execute() {
  if (status == BHS::RUNNING && IsOver()) Proceed();
  return status;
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
  Remind();
  ConsiderInLimit();
}

bool EnterIdleTaskForOpenUI::IsOver() {
  return !UI::RequiresUserInteraction();
}

}  // namespace game
