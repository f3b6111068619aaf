// UIGvntWinStreaksReward shows after a won level which box the streak has earned, and how the streak goes on: its bar
// fills, and a better box flies into place. A lost streak goes back the same way. The mahjong event shows one box with
// a number, which counts up by what a bonus has added.
#pragma once

#include <cstdint>

#include "common/settled_items.h"
#include "engine/input/pointer_events.h"
#include "events/popups/win_streak_box.h"
#include "events/windows/ui_gvnt_base.h"
#include "records/shared/shared.h"
#include "ui/place.h"

namespace game {

class GvntWinStreaksRewards;
class LinearSmoothProgressBar;

class UIGvntWinStreaksReward final : public UIGvntBase, public PointerClickHandler {
 public:
  // The streak, and the streaks at which its reward and the next one begin.
  struct Progress {
    bool HasNext() const { return next_reward > reward; }
    std::uint32_t value = 0, reward = 0, next_reward = 0;
    ItemAmount next_buds;  // what the next reward is
  };
  struct Row {
    bool is_mahjong = false;
  };

  void SafeStart() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  void OnClose() override;
  bool OnAndroidBack() override;

  const Row* row = nullptr;
  SettledItems applied_reward, applied_bonus_reward;
  Progress current_progress, new_progress;  // before the win and after it
  std::uint32_t max_progress = 0;
  ItemAmount current_reward, new_reward, max_reward;  // amounts are buds, 1 to 3

 private:
  void InitAnims();
  void InitPlates();
  void InitRewardPlates();
  void InitCounterPlate();
  void InitWinStreakWidget();
  void InitBuds();
  SceneObject* FindBud(const char* group, const ItemAmount& reward);  // none for none
  void OnCardClick();
  void PlayVibration() const;

  float Ratio(std::uint32_t value, const Progress& range) const;
  void UpdateProgressBar(std::uint32_t value, const Progress& range);
  void UpdateProgressText(std::uint32_t value, const Progress& range);
  void OnFillProgress(float bar_value);

  Task<void> FillProgress();
  Task<void> UpgradeBuds();
  void SwitchBuds();
  Task<void> PlayBonusAnim();

  const GvntWinStreaksRewards* gvnt_ws = nullptr;
  GvntBoxSize box = GvntBoxSize::None;
  Ref<LinearSmoothProgressBar> progressbar;
  Place text_progress;
  Ref<SceneObject> current_main_bud_icon, next_main_bud_icon, current_progression_bud_icon, next_progression_bud_icon;
  float start_progress_percent = 0, finish_progress_percent = 0;
};

}  // namespace game
