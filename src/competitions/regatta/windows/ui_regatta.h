// The regatta's window: the race of the player's round with all its boats. From here the player goes on to the next
// level, and at the end of the round gets the reward and leaves.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "competitions/regatta/regatta_rating.h"
#include "competitions/regatta/windows/ui_regatta_race.h"
#include "engine/base/event.h"
#include "ui/windows/show_options.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class Regatta;
class TimerView;

// UIRegattaBehaviour names the parts of the layout that the window needs.
class UIRegattaBehaviour final : public Component {
 public:
  static constexpr const char* NAME = "regatta_screen";
  static void Fields(auto& field) {
    field("help_btn", &UIRegattaBehaviour::help_btn);
    field("close_btn", &UIRegattaBehaviour::close_btn);
    field("play_btn", &UIRegattaBehaviour::play_btn);
    field("title", &UIRegattaBehaviour::title_txt);
    field("description", &UIRegattaBehaviour::description_txt);
    field("timer", &UIRegattaBehaviour::timer_txt);
    field("reward_tooltip", &UIRegattaBehaviour::reward_tooltip);
    field("players", &UIRegattaBehaviour::player_widgets);
  }

  Place help_btn, close_btn, play_btn, title_txt, description_txt, timer_txt, reward_tooltip;
  std::vector<Ref<UIRegattaPlayerWidget>> player_widgets;  // the player's first
};

class UIRegattaBase : public UIWindowBase {
 public:
  static void Open(Regatta& regatta, ShowOptions options = {});
  static void OpenFromIdleMode(Regatta& regatta);  // without the HUD

  void Start() override;
  void OnClose() override;
  void OnBackgroundClick() override { OnClosePressed(); }
  bool OnAndroidBack() override {
    OnClosePressed();
    return true;
  }

  Regatta* regatta = nullptr;                     // there before the window starts
  std::optional<RegattaRating> preloaded_rating;  // or else it asks the servers

 private:
  enum class Result { Open, Won, Lost };  // as far as it is known here
  Result CheckWon() const;

  void SetupStage();
  void SetupRating();
  void SetupTimer();
  void TryRunRoundTutorial();
  void UpdateTexts();
  std::string GetBtnName() const;
  std::string GetDescriptionText() const;

  void OnRatingUpdated(const RegattaRating& rating, bool success);
  void ShowErrorLoading();

  bool MustLeaveRound() const;
  void OnPlayPressed();
  void OnClosePressed();
  void LeaveRound(bool closes_anyway);
  static Task<void> DoLeaveRound(Ref<UIRegattaBase> window, Regatta& regatta, bool closes_anyway);
  // TryClaimRoundReward returns whether there was a reward. It is shown even if the window has gone by now.
  static bool TryClaimRoundReward(Ref<UIRegattaBase> window, Regatta& regatta);

  void ShowRewardsTooltip(Vec3 position, bool closes_on_tap);
  void CloseRewardsTooltip();

  Ref<UIRegattaBehaviour> behaviour;
  Ref<UIRegattaRace> race;
  Subscription on_rating;
  bool synced = false;  // the rating is the servers' own
  bool ui_closed = false;
};

class UIRegatta final : public UIRegattaBase {
 public:
  static constexpr const char* NAME = "UIRegatta";
};

}  // namespace game
