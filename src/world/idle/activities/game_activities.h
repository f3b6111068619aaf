// GameActivities gives everything that wants the player's attention between levels its turn. Whoever is busy keeps it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/fence.h"

namespace game {

class IGameActivity {
 public:
  virtual ~IGameActivity() = default;
  virtual void Tick() = 0;
  virtual bool IsBusy() const = 0;
  virtual void Reset() = 0;
};

// An activity that has only so many turns until the player comes back from the next level.
class IGameActivityIdleOnce {
 public:
  virtual bool LimitIsMax() const = 0;
  virtual void ResetLimit() = 0;

 protected:
  ~IGameActivityIdleOnce() = default;
};

class GameActivities {
 public:
  template <class Activity, class... Args>
  Activity& Add(Args&&... args) {
    Add(std::make_unique<Activity>(std::forward<Args>(args)...));
    return static_cast<Activity&>(*activities.back());
  }
  void Add(std::unique_ptr<IGameActivity> activity) {
    activities.push_back(std::move(activity));
    fences.push_back(std::make_unique<Fence>("activity " + std::to_string(fences.size()) + " at home"));
  }

  void Tick();  // from where it stopped, at most to the end of the list
  bool IsBusy() const;
  void ResetIdleLimit();
  void Reset();

  bool hold = false;  // nobody gets a turn
  std::vector<std::unique_ptr<IGameActivity>> activities;
  std::function<void()> OnDebugChange;  // the turn has passed on

 private:
  void PassTurnTo(std::size_t index);

  std::vector<std::unique_ptr<Fence>> fences;  // one around each

  std::size_t current_activities = 0;
};

}  // namespace game
