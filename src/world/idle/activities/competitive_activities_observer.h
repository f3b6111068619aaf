// CompetitiveActivitiesObserver lists the side activities that there are, the most urgent first.
#pragma once

#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class G;

class CompetitiveActivitiesObserver {
 public:
  void Init(const G& g);  // follows its hubs from now on
  void Reset();
  void OnAdded(ICompetitiveActivity& activity);
  void OnRemoved(ICompetitiveActivity& activity);

  std::vector<ICompetitiveActivity*> list;

 private:
  template <class Hub>
  void Follow(Hub& hub);
  void Sort();

  std::vector<Subscription> handlers;
};

}  // namespace game
