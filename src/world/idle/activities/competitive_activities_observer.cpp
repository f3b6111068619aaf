/*
 * Keeps a sorted list of pointers to activities that others own. Init fills it from the hubs and
 * managers of G, sorts it once and then subscribes to three of the hubs, whose events add and
 * remove entries from then on.
 */
#include "world/idle/activities/competitive_activities_observer.h"

#include <algorithm>

#include "common/g.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "events/gvnt_hub.h"
#include "minievents/mesa_manager.h"

namespace game {

template <class Hub>
void CompetitiveActivitiesObserver::Follow(Hub& hub) {
  handlers.push_back(hub.OnAdded.Subscribe([this](ICompetitiveActivity& activity) { OnAdded(activity); }));
  handlers.push_back(hub.OnRemoved.Subscribe([this](ICompetitiveActivity& activity) { OnRemoved(activity); }));
}

void CompetitiveActivitiesObserver::Init(const G& g) {
  // Without this a second Init would list activities twice and handle each event twice.
  Reset();
  list.assign(g.gvnt_hub->available.begin(), g.gvnt_hub->available.end());
  list.push_back(g.mesa_manager.Get());
  for (const auto& streak : g.win_streak_hub->all) list.push_back(streak.get());
  if (g.derby_hub->available) list.push_back(g.derby_hub->available.get());
  list.push_back(g.river_rumble_hub.Get());
  Sort();

  Follow(*g.gvnt_hub);
  Follow(*g.win_streak_hub);
  Follow(*g.derby_hub);
}

void CompetitiveActivitiesObserver::Reset() {
  handlers.clear();
  list.clear();
}

void CompetitiveActivitiesObserver::OnAdded(ICompetitiveActivity& activity) {
  list.push_back(&activity);
  Sort();
}

void CompetitiveActivitiesObserver::OnRemoved(ICompetitiveActivity& activity) {
  // Erasing keeps the order, so no sort is needed; an unknown activity is ignored.
  if (const auto found = std::ranges::find(list, &activity); found != list.end()) list.erase(found);
}

void CompetitiveActivitiesObserver::Sort() {
  // Equal priorities keep their order. Priorities are read only here, so the list is not reordered
  // as time passes.
  std::ranges::stable_sort(list, CompetitiveActivitiesUtils::SortByPriority);
}

}  // namespace game
