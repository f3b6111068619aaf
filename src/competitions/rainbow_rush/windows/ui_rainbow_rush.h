// The table of a race in a rainbow rush.
#pragma once

#include <functional>

#include "common/settled_items.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_race_table.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "ui/place.h"
#include "ui/windows/show_options.h"

namespace game {

class RainbowRush;

// Answers the questions UIRainbowRaceTable asks through its virtual functions, taking one
// RainbowRush as the source. The overrides are private, so code outside this class can reach them
// only through the base.
class UIRainbowRush final : public UIRainbowRaceTable {
 public:
  static constexpr const char* NAME = "UIRainbowRush";
  static void Open(RainbowRush& rush, ShowOptions options = {});
  static void OpenFromIdleMode(RainbowRush& rush);  // without the HUD

  RainbowRush* rush = nullptr;  // there before the window starts

 private:
  bool IsCompleted() const override;
  bool HasWon() const override;
  std::uint32_t SecondsLeft() const override;
  SettledItems GetFirstPlaceRewards() const override;
  Row GetOwnRow() const override;
  void Load() override;
  void Leave() override;
  void SetupRow(Place row, const Row& player, std::uint32_t place) override;
  const char* GuideName() const override { return "UIRainbowRushGuide"; }

  void OnLoadedNewRating();
  // Static, with the window and the rush passed as Ref, so the coroutine carries no hidden this
  // that would dangle if the window went away during a wait.
  static Task<void> LeaveRace(Ref<UIRainbowRush> window, Ref<RainbowRush> rush);
};

}  // namespace game
