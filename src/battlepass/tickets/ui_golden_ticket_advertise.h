// UIGoldenTicketAdvertise reminds a player without the golden ticket of the rewards that it would open at once.
#pragma once

#include <set>

#include "battlepass/tickets/ui_battle_pass_golden_ticket_base.h"

namespace game {

class UIGoldenTicketAdvertise final : public UIBattlePassGoldenTicketBase {
 public:
  static constexpr int FIRST_REWARD = 2;            // those before it are small
  static constexpr int REWARDS_FOR_SHOW_COUNT = 5;  // at least, reached or not
  static constexpr int UNLOCKED_REWARDS_LIMIT = 8;  // from here on a line says how many more there are

 protected:
  Analytics GetAnalytics() const override { return {"_golden_ticket_adv", "."}; }
  bool IsAdvert() const override { return true; }
  void Fill() override;

 private:
  void FillCards(int unlocked);
  void FillDecor(int unlocked);
  void FillRemainder(int unlocked);

  std::set<int> shown;  // steps of the golden row
};

}  // namespace game
