// RemindBattlePassVipAd advertises the season's ticket at home; far into the season two advertisements take turns.
#pragma once

#include "world/idle/tasks/enter_idle_task.h"

namespace game {

class BattlePass;

class RemindBattlePassVipAd final : public EnterIdleTaskForLimitedRemind {
  enum class AdType { REGULAR, ALT };

  bool IsDue() override;
  void Remind() override;
  bool IsOver() override;

  BattlePass* battle_pass = nullptr;
  AdType ad_type = AdType::REGULAR;
};

}  // namespace game
