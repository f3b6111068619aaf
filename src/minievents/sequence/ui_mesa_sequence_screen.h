// The base of the big windows of mini-events with lives of their own: the coins, the lives, the time, the way into a
// level, and where rewards fly to.
#pragma once

#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "minievents/windows/mesa_reward_tooltip.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "shop/stock_counter.h"
#include "ui/rewards/rewards_flight_target.h"

namespace engine {
class ScrollView;
}

namespace game {

class UIMesaSequenceScreen : public UIMesaFullscreenBase, public IRewardsFlightTargetUI {
 public:
  void OnPlay() const;
  void ShowGuide() const;

  IRewardsFlightTarget* GetFlightTargetForCoins() override;
  IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t) override { return PlayButtonTarget(); }
  IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t) override { return PlayButtonTarget(); }
  IRewardsFlightTarget* GetFlightTargetForStar() override { return PlayButtonTarget(); }
  IRewardsFlightTarget* GetFlightTargetCustom(std::uint32_t) override { return nullptr; }
  bool IsReadyForRewardTargetFlight() override;
  std::uint32_t Priority() const override { return 0; }

  std::int32_t displayed_progress = 0;
  std::int64_t displayed_lives = 0;
  bool is_in_reward_intro_anim = false;  // while it shows where the gifts are

 protected:
  struct Parts {
    std::string coins, timer, help, lives;  // below the top panel
    std::string life_off;                   // below each life
    const char* guide;                      // a window
  };
  static constexpr const char *SAFE_AREA = "ui_safe_area/",
                              *PLAY = "ui_safe_area/play_btn_anchor/play_btn_anim/play_btn";

  virtual MesaBaseM3Sequence& Sequence() const = 0;
  virtual const Parts& GetParts() const = 0;
  virtual void OnLivesShown() {}

  void SetupScreen();
  void SetupPlayButton();
  void SetupLivesCounter(std::int64_t lives);
  std::int32_t ProgressBeforeReplay() const;  // keeps the window from giving away what is still to be shown
  static Task<void> AnimateScroll(Ref<ScrollView> scroll, float from, float to, float duration, bool eased = true);
  Task<void> HandleMesaFinished(EventPtr uie) override;

  Ref<ScrollView> scroll;
  MesaRewardTooltip tooltip;

 private:
  IRewardsFlightTarget* PlayButtonTarget();
  void OnLivesIndicatorClick() const;

  Ref<AnimatedStockCounterLabel> money_counter;
};

}  // namespace game
