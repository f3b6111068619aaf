// UIDailyQuestRewardClaim shows what the reached steps of a daily quest give. A tap anywhere and the back key all
// collect it.
#pragma once

#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "engine/input/pointer_events.h"
#include "engine/motion/animator.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIDailyQuestRewardClaim final : public UIWindowBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIDailyQuestRewardClaim";

  void Start() override;
  void OnPointerClick(PointerEvent&) override { OnTap(); }
  void OnBackgroundClick() override { OnTap(); }
  bool OnAndroidBack() override;

  // Whoever opens the window sets what follows.
  SettledItems rewards;              // boxes among them are not shown
  std::function<void()> on_collect;  // the place for the grant
  std::function<void()> and_then;    // at the very end, after the window of cards if there are any

 private:
  void FillSingleSlot();
  void FillSlots();
  void OnTap();
  void CollectRewards();

  std::vector<SceneObject*> slots;
  float target_scale = 1;
  NameHash StateClose{"close_many_reward"};
  bool is_collected = false;
};

}  // namespace game
