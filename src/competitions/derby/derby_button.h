// DerbyButton is the derby's icon in the HUD: the time left, the player's place in the race, and a word when they are
// nearly through. It opens the race, or the invitation to one.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/task.h"
#include "ui/place.h"
#include "world/hud/icons/activity_icon_button.h"

namespace game {

class Derby;
class Race;
class TimerView;

class DerbyButton final : public ActivityIconButton {
 public:
  static constexpr std::uint32_t PLACE_REFRESH_SECONDS = 3;
  static constexpr std::uint32_t NEARLY_THROUGH = 3;  // points short of the target, in the second half

  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;
  void Check() override { TryShow(true); }
  void TryShow(bool show) override;

 private:
  static const Derby* FindDerby();  // one that has something to offer
  Place Part(std::string_view path) const;
  void InitIcon();
  void ShowPlace(const Derby& derby);
  void ShowMark(const Derby& derby, const Race* race);
  void ShowTime(const Race* race);
  void OnAppear(const Race* race);
  static Task<void> ShowTooltip(Place tooltip);
  static Task<void> ShowNewPoint(Ref<SceneObject> note);
  void OnClick();

  Ref<TimerView> timer;
  std::uint32_t timer_to_upgrade_place = 0;
  std::int64_t prev_place = -1;
};

}  // namespace game
