// The main windows of the older seasons have the track alone. Windows with a timer have the screen to themselves, and
// tell when medals count double. Their track shows players without the ticket the medals that they have for the super
// prize, and offers the ticket on each reward that waits.
#pragma once

#include "battlepass/windows/ui_battle_pass_main_base.h"

namespace game {

class UIBattlePass final : public UIBattlePassMainBase {
 public:
  static constexpr const char* NAME = "UIBattlePass";
};

class UIBattlePassWithTimer final : public UIBattlePassMainBase {
 public:
  void OnClose() override;

 private:
  bool ShowsWhatTicketBrings() const override { return true; }
  void FillMore() override;
};

}  // namespace game
