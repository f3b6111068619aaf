// The window that lies over the world while nothing else does: the player's stocks and the way to everything.
#pragma once

#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/canvas/label.h"
#include "match3/mode/btn_play_next_level.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class AnimatedStockCounterLabel;

class UIIdleHud final
    : public UIWindowBase,
      public IRewardsFlightTargetUI {  // stub: everything but the play button, the coins, the stars and the lives
 public:
  static constexpr const char* kName = "UIIdleHud";

  void Start() override;
  void Update() override;
  void OnBackgroundClick() override {}
  bool OnAndroidBack() override { return false; }
  bool CanBeTop() const override { return false; }

  IRewardsFlightTarget* GetFlightTargetForCoins() override;
  IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t proto_id) override;
  IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t proto_id) override;
  IRewardsFlightTarget* GetFlightTargetForStar() override;
  IRewardsFlightTarget* GetFlightTargetCustom(std::uint32_t) override { return nullptr; }
  bool IsReadyForRewardTargetFlight() override { return true; }
  std::uint32_t Priority() const override { return 0; }

 private:
  void ShowLives();

  std::unique_ptr<BtnPlayNextLevel> play_button;
  Ref<AnimatedStockCounterLabel> money, stars;
  Ref<Label> lives, lives_time;
};

void RegisterWorld();  // its windows, once at start-up

}  // namespace game
