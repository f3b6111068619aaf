// The rewards of granted steps pop out of the quest's bar, one after another, and fly to the middle of the screen.
#pragma once

#include <vector>

#include "script/runtime/task_manager.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIDailyQuestProgress;
struct ConfDailyQuestReward;

class UIDailyQuestRewardsOpenVFX final : public UIWindowBase, public IRewardsFlightTarget {
 public:
  static constexpr const char* NAME = "UIDailyQuestRewardsOpenVFX";

  bool IsBusy() const { return !has_popped_all || fly_scripts.IsBusy(); }

  void Start() override { StartRoutine(PopOutAll()); }
  void Update() override;
  SceneObject* GetRewardTransform() override { return Part("shuffle_in_vfx"); }
  void OnRewardFlightStart(const ItemAmount&) override {}
  void OnRewardFlightComplete(const ItemAmount&, SceneObject*, std::function<void()>) override {}

  // The quest's bar sets this, and closes the window. When the bar goes first, the window closes by itself.
  std::vector<const ConfDailyQuestReward*> rewards;
  Ref<const UIDailyQuestProgress> bar;
  Ref<SceneObject> origin;  // the bar's slot

 private:
  Task<void> PopOutAll();
  Task<void> PopOut(const ConfDailyQuestReward& reward, bool is_first);

  bool has_popped_all = false;
  ScriptTaskManager fly_scripts;
};

}  // namespace game
