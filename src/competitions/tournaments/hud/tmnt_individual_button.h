// The individual tournament's icon also thanks the player for taking part, glows while rewards wait, and shows the way
// to the goals for golden medals after each level.
#pragma once

#include "competitions/tournaments/hud/tmnt_button.h"
#include "core/time/time_utils.h"

namespace game {

class TmntIndividualButton final : public TmntButton {
 private:
  void OnClick(ITmnt& tmnt) override;
  void OnAfterCheck(ITmnt& tmnt) override;
  Task<void> AfterScoreAdditionAnim() override;

  static void ShowUI(TmntIndividual& tmnt);

  TimeIntervalFlag highlight_interval{2};
};

}  // namespace game
