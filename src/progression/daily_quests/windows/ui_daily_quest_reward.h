// The box that a step of a daily quest gives.
#pragma once

#include "common/settled_items.h"
#include "progression/rewards/step_box.h"

namespace game {

class UIDailyQuestReward final : public UIStepBox {
 public:
  static constexpr const char* NAME = "UIDailyQuestReward";

  static void Show(int lockbox_index, SettledItems rewards, std::function<void()> collect_reward,
                   const SceneObject* src_tfm, std::function<void()> and_then);
};

}  // namespace game
