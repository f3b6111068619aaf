// RewardMail is the envelope of one day in the window of daily rewards.
#pragma once

#include <string_view>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/scene_object.h"
#include "progression/daily_rewards/daily_rewards_base.h"
#include "ui/place.h"

namespace game {

// Keeps a part with a canvas of its own above its window, wherever that is drawn.
class CanvasSortingOrder final : public Component {
 public:
  static void Setup(Place part, Canvas& root_canvas, int offset);

  void LateUpdate() override;

 private:
  Ref<Canvas> root_canvas, canvas;
  int offset = 0;
};

class RewardMail {
 public:
  RewardMail(SceneObject& root, const DailyRewardsBase::Day& day) : day(day), root(&root) {}

  void AddReward(std::string_view icon_path, std::string_view count_path);
  void Setup(Canvas& root_canvas);

  bool IsDue() const { return day.state == EnumDailyRewardState::UNLOCKED; }
  void BreakSeal();
  void ShowWithoutSeal();
  void Mark(std::vector<SceneObject*>& slots, SettledItems& items);  // opens it, and adds what is to fly

  const DailyRewardsBase::Day day;  // as it was when the window opened

 private:
  void ShowMark();
  void ShowItems();

  Place root;
  std::vector<SceneObject*> reward_icons, reward_count;
};

}  // namespace game
