/*
 * Starts a tutorial when the derived step names one by a nonzero id, and leaves the rest to the
 * shared RunTutorial. The forced and the idle step read their id from the current story node, the
 * contextual one asks for whatever is due.
 */
#include "world/idle/tasks/tutorial_tasks.h"

#include "common/g.h"
#include "common/settings.h"
#include "records/progression/stories.h"
#include "tutorials/contextual_tutorials.h"
#include "tutorials/tutorial.h"
#include "world/idle/game_mode_idle.h"

namespace game {

bool RunTutorial::CanRun() {
  return !Settings::GAME_DEBUG_SKIP_IDLE_TUTORIALS && GetTutorialId() != 0;
}

void RunTutorial::Run() {
  G::self->tutorial->RunTutorial(GetTutorialId(), {.on_complete = ProceedLater()});
}

// IsOver asks the tutorial itself: one that is cut off, by a level for example, never calls back.
bool RunTutorial::IsOver() {
  return !G::self->tutorial->IsBusy();
}

std::uint32_t RunForcedTutorial::GetTutorialId() const {
  return owner().current_story_node ? owner().current_story_node->force_tutorial_id : 0;
}

std::uint32_t RunIdleTutorial::GetTutorialId() const {
  return owner().current_story_node ? owner().current_story_node->idle_tutorial_id : 0;
}

std::uint32_t RunContextualTutorial::GetTutorialId() const {
  return G::self->contextual_tutorial->GetTutorialIdToRun(*G::self->gvnt_hub);
}

void RunContextualTutorial::Run() {
  // The id is read before the start, because a running tutorial may change which one is due next.
  const std::uint32_t id = GetTutorialId();
  RunTutorial::Run();
  // Counts starts, not failures, from 0 for a new id. The equality makes GiveUp come once, right
  // after the third start.
  if (++tries[id] == MOST_TRIES) G::self->contextual_tutorial->GiveUp(id);
}

}  // namespace game
