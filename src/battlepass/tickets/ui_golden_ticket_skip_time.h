// UIGoldenTicketSkipTime opens where players without the golden ticket have to wait: for earned rewards, or for the
// next lasting task. It shows for how long, and that the ticket does away with it.
#pragma once

#include <cstddef>
#include <functional>

#include "battlepass/tickets/ui_battle_pass_golden_ticket_base.h"

namespace game {

class GlobalQuest;

class UIGoldenTicketSkipTime final : public UIBattlePassGoldenTicketBase {
 public:
  void Update() override;

 protected:
  Analytics GetAnalytics() const override { return {"_golden_ticket_skip_time", "_buy."}; }
  void Fill() override;

 private:
  void FillWaitForTask(const GlobalQuest& quest);
  void FillWaitForRewards();
  void ShowWaitingRewards();
  void FillBonuses();
  void SetupTimer(std::function<std::uint32_t()> seconds_left);
  const GlobalQuest* FindWaitingQuest() const;

  std::size_t rewards_shown = 0;
};

}  // namespace game
