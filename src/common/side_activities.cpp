#include "common/side_activities.h"

#include "common/survive_failure.h"

namespace game {

void SideActivityFrame::SyncEvery(double seconds) const {
  if (Passed(seconds)) SurviveFailure(activity.sync()).Forget();
}

void SideActivities::Add(SideActivity activity) {
  owned.push_back(std::make_unique<SideActivity>(std::move(activity)));
  list.push_back(owned.back().get());
}

Task<void> SideActivities::SyncAtStart() {
  std::vector<Task<void>> syncs;
  for (SideActivity* activity : list)
    if (activity->sync && activity->syncs_at_start) syncs.push_back(SurviveFailure(activity->sync()));
  return All(std::move(syncs));
}

void SideActivities::Check(double real_time, bool is_online) {
  for (SideActivity* activity : list)
    if (activity->check) activity->check({*activity, real_time, is_online});
}

bool SideActivities::CheckFullscreenDialogs() {
  for (SideActivity* activity : list)
    if (activity->check_fullscreen_dialog && activity->check_fullscreen_dialog()) return true;
  return false;
}

SideActivities::List SideActivities::ThoseWhoFollowInterruptedLevels() const {
  List found;
  for (SideActivity* activity : list)
    if (activity->follows_interrupted_levels) found.push_back(activity);
  return found;
}

}  // namespace game
