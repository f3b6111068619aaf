#include "world/idle/activities/game_activities.h"

namespace game {

void GameActivities::Tick() {
  if (hold || activities.empty()) return;
  for (; current_activities < activities.size(); PassTurnTo(current_activities + 1)) {
    IGameActivity& activity = *activities[current_activities];
    if (const auto* once = dynamic_cast<IGameActivityIdleOnce*>(&activity); once && once->LimitIsMax()) continue;
    activity.Tick();
    if (activity.IsBusy()) return;
  }
  PassTurnTo(0);
}

void GameActivities::PassTurnTo(std::size_t index) {
  current_activities = index;
  if (OnDebugChange) OnDebugChange();
}

bool GameActivities::IsBusy() const {
  return current_activities < activities.size() && activities[current_activities]->IsBusy();
}

void GameActivities::ResetIdleLimit() {
  for (const auto& activity : activities)
    if (auto* once = dynamic_cast<IGameActivityIdleOnce*>(activity.get())) once->ResetLimit();
}

void GameActivities::Reset() {
  for (const auto& activity : activities) activity->Reset();
}

}  // namespace game
