// UIRateGame asks whether the player likes the game; UILikeGame and UIDislikeGame thank them for the answer. The three
// share one layout.
#pragma once

#include <functional>
#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

class RateGameReminder;

class UIRateGame final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIRateGame";

  static void Show(RateGameReminder& reminder, const std::function<void()>& on_close);

  void Start() override;
  void OnBackgroundClick() override {}
  bool OnAndroidBack() override;

 private:
  void Postpone();
  void Answer(bool likes);

  RateGameReminder* rate_game_reminder = nullptr;  // none once the player has decided
};

class UIRatingThanks : public UIWindowBase {
 public:
  bool OnAndroidBack() override;

 protected:
  void Fill(bool likes, std::string thanks, std::string message, std::string button_text,
            std::function<void()> on_button);
};

class UILikeGame final : public UIRatingThanks {
 public:
  static constexpr const char* NAME = "UILikeGame";

  static void Show();
  void Start() override;
};

class UIDislikeGame final : public UIRatingThanks {
 public:
  static constexpr const char* NAME = "UIDislikeGame";

  static void Show();
  void Start() override;
  void OnBackgroundClick() override {}
};

}  // namespace game
