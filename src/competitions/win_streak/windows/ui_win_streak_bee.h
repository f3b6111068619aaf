// The bee's win streak: three flowers, one for each step.
#pragma once

#include "competitions/win_streak/windows/ui_win_streak_main_base.h"

namespace game {

class UIWinStreakBee final : public UIWinStreakMainBase {
 public:
  static constexpr const char* NAME = "UIWinStreakBee";

  void Start() override;

 private:
  void InitAnims(std::uint32_t cur_step);
};

}  // namespace game
