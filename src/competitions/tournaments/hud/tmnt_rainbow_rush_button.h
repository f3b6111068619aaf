// The icon of the rainbow rush goes by the player's own race.
#pragma once

#include "competitions/tournaments/hud/tmnt_button.h"

namespace game {

class TmntRainbowRushButton final : public TmntButton {
 private:
  void OnClick(ITmnt& tmnt) override;
  void OnAfterCheck(ITmnt& tmnt) override;
  void InitSpecial() override;
  std::uint32_t TimerSecondsLeft() const override;
  void OnTimerRunOut() override;
  void ShowPlace(bool) override {}  // as OnAfterCheck says
  void UpdateMark() override;
  SceneObject* PlacePlate() override { return &Image("place_counter"); }
  void SetTextPlace(std::int32_t place) override { WriteRacePlace(place); }

  const TmntRainbowRush& rush() const { return dynamic_cast<const TmntRainbowRush&>(*last_tmnt); }
};

}  // namespace game
