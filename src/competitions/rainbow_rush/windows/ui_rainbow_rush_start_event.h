// Greets the player in their first race of a rainbow rush.
#pragma once

#include <functional>

#include "common/settled_items.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_race_start.h"
#include "ui/windows/show_options.h"

namespace game {

class RainbowRush;

class UIRainbowRushStartEvent final : public UIRainbowRaceStart {
 public:
  static constexpr const char* NAME = "UIRainbowRushStartEvent";
  static void Open(RainbowRush& rush, SettledItems welcome_reward, ShowOptions options);

  RainbowRush* rush = nullptr;  // there before the window starts
  SettledItems welcome_reward;

 private:
  SettledItems GetWelcomeReward() const override { return welcome_reward; }
  void OpenTable(bool wait_other_ui) override;
};

}  // namespace game
