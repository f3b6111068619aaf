// RainbowRushButton is the rainbow rush's icon in the HUD: the time that is left, the player's place in the race, and a
// mark when there is something to see. It leads into a race, or to its table.
#pragma once

#include "competitions/shared/rated_icon.h"
#include "engine/base/engine_ns.h"

namespace game {

class RainbowRush;
class TimerView;

class RainbowRushButton final : public RatedIcon {
 public:
  static constexpr const char *ASSET = "ui/idle_screen_icons/feature/rainbow_rush", *NAME = "rainbow_rush",
                              *REMINDER = "rainbow_rush_anim/rainbow_rush_btn/image";

  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;
  void Check() override;
  void TryShow(bool show) override;
  bool TryClaimPendingDisplayedScore() override;
  void HandleLanguageChange() override;

 private:
  SceneObject& ScoreAnchor() override { return Image("rainbow_rush_anchor"); }
  std::string ScoreTextPath() const override { return "help_reward_anim/text"; }
  SceneObject* PlacePlate() override { return &Image("place_counter"); }
  void SetTextPlace(std::int32_t place) override { WriteRacePlace(place); }

  SceneObject& Image(const std::string& path) const;  // below the button's picture
  void InitIcon();
  void UpdateMark();
  void OnClick();

  RainbowRush* last_rush = nullptr;  // at the last check
  Ref<TimerView> timer;
};

}  // namespace game
