/*
 * Walks the list of activities from a remembered index, stopping at the first that is busy after
 * its tick. Activities and fences share their indices, so both must grow together.
 */
#include "world/idle/activities/game_activities.h"

namespace game {

void GameActivities::Tick() {
  if (hold || activities.empty()) return;
  for (; current_activities < activities.size(); PassTurnTo(current_activities + 1)) {
    IGameActivity& activity = *activities[current_activities];
    // A spent activity is passed over; continue still runs PassTurnTo.
    if (const auto* once = dynamic_cast<IGameActivityIdleOnce*>(&activity); once && once->LimitIsMax()) continue;
    if (fences[current_activities]->Try("its turn", [&] { activity.Tick(); }) && activity.IsBusy()) return;
  }
  PassTurnTo(0);
}

void GameActivities::PassTurnTo(std::size_t index) {
  current_activities = index;
  if (OnDebugChange) OnDebugChange();
}

bool GameActivities::IsBusy() const {
  // The index equals the size for a moment at the end of a round, while OnDebugChange is called.
  return current_activities < activities.size() && !fences[current_activities]->IsOut() &&
         activities[current_activities]->IsBusy();
}

void GameActivities::ResetIdleLimit() {
  for (const auto& activity : activities)
    if (auto* once = dynamic_cast<IGameActivityIdleOnce*>(activity.get())) once->ResetLimit();
}

void GameActivities::Reset() {
  for (std::size_t i = 0; i < activities.size(); ++i) fences[i]->TryAnyway("its end", [&] { activities[i]->Reset(); });
}

}  // namespace game
