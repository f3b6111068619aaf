// UIGvntWinStreaksInfo explains what a streak of won levels earns: how long it is, and the reward of each step.
#pragma once

#include <cstdint>

#include "events/popups/win_streak_box.h"
#include "events/windows/ui_gvnt_base.h"
#include "records/shared/shared.h"

namespace game {

class UIGvntWinStreaksInfo final : public UIGvntBase {
 public:
  struct Row {
    bool is_mahjong = false;  // its boxes hold numbers of one thing
  };

  void SafeStart() override;

  const Row* row = nullptr;
  std::uint32_t current_progress = 0, max_progress = 0;
  ItemAmount current_reward, max_reward;

 private:
  std::string GetText() const;
  void InitIcons();
  void SetupProgress();
  void SetupRewards();
  bool EarnsMore(std::uint32_t streak) const;
  float GetX(std::uint32_t streak);  // on the bar
  std::int64_t GetCurrentRewardAmount(int slot_number) const;
};

}  // namespace game
