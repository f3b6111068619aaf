// UIGoldenTicket tells what a season's golden ticket gives, and sells it. UIGoldenTicketAltAdvertise reminds players
// who have come far without it: all of that would be theirs at once.
#pragma once

#include <cstddef>

#include "battlepass/tickets/ui_battle_pass_golden_ticket_base.h"

namespace game {

class UIGoldenTicket : public UIBattlePassGoldenTicketBase {
 protected:
  Analytics GetAnalytics() const override { return {"_golden_ticket", "_buy."}; }
  void Fill() override;
  void FillRewards(std::size_t steps);  // of the first steps
  void FillBonusPlate();
};

class UIGoldenTicketAltAdvertise final : public UIGoldenTicket {
 protected:
  Analytics GetAnalytics() const override { return {"_golden_ticket_alt_adv", "."}; }
  bool IsAdvert() const override { return true; }
  void Fill() override;

 private:
  static std::string TimerFormatter(std::uint32_t seconds);
};

// Explains the booster that comes with the ticket.
class UIBattlePassPopUpBooster final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIBattlePassPopUpBooster";

  void Start() override;
  bool OnAndroidBack() override;
};

}  // namespace game
