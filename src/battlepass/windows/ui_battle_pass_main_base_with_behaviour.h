// The main window of the newer seasons: the track, and beside it a tab of tasks if the season has any.
#pragma once

#include "battlepass/windows/ui_battle_pass_main_base.h"

namespace game {

class UIBattlePassQuestsBehaviour;

class UIBattlePassMainBaseWithBehaviour final : public UIBattlePassMainBase {
 public:
  static constexpr const char* NAME = "UIBattlePassMainBaseWithBehaviour";

  void SwitchTab() override;

 private:
  bool ShowsTasks() const override { return true; }
  void FillMore() override;
  void OnTicket() override;

  Ref<UIBattlePassQuestsBehaviour> quests;
};

}  // namespace game
