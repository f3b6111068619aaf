// RegattaButton is the regatta's icon in the HUD: the time left, the player's place in the round, and a mark when the
// race has news. It leads into the next round, or to the race.
#pragma once

#include <cstdint>

#include "competitions/shared/rated_icon.h"
#include "ui/place.h"

namespace game {

class Regatta;
class TimerView;

class RegattaButton final : public RatedIcon {
 public:
  static constexpr const char *ASSET = "ui/idle_screen_icons/event/royal_regatta", *NAME = "royal_regatta",
                              *REMINDER = "royal_regatta_anim/royal_regatta_btn/image";

  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;
  void Check() override;
  void TryShow(bool show) override;
  bool TryClaimPendingDisplayedScore() override;
  void HandleLanguageChange() override { ShowTimeIsOver(); }

 private:
  void InitIcon();
  void ShowTimeIsOver();
  void UpdatePlace();
  void UpdateMark();
  void UpdateStage();
  void OnClick();
  SceneObject& ScoreAnchor() override;
  std::string ScoreTextPath() const override { return "help_reward_anim/text"; }
  std::string ScoreSound() const override { return "sound/ui/nestling/landing1"; }
  Place Part(const std::string& path) const;  // below the button's picture; none if the layout lacks it

  Regatta* last_regatta = nullptr;  // at the last check
  Ref<TimerView> timer;
  std::uint32_t last_stage = 0;  // whose background shows
};

}  // namespace game
