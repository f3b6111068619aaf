// RiverRumbleMainScreenButton is the river rumble's icon in the HUD.
#pragma once

#include "world/hud/icons/activity_icon_button.h"

namespace game {

class RiverRumbleMainScreenIconController;

class RiverRumbleMainScreenButton final : public ActivityIconButton {
 public:
  void Init(RiverRumbleMainScreenIconController& its_model);

  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;
  void Check() override;
  void TryShow(bool show) override { Owner().SetActive(show); }
  bool TryClaimPendingDisplayedScore() override;

 private:
  void ShowMark(bool show);

  // Init must set it before Check, TryGetEventInfo or TryClaimPendingDisplayedScore runs, as they
  // don't test it for null.
  RiverRumbleMainScreenIconController* model = nullptr;
  // The last result of TrySetupRewardToSlot, which Check hands back to it the next time.
  bool conditional_reward_active = false;
};

}  // namespace game
