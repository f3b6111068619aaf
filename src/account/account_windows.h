// The windows of the player's account and settings.
#pragma once

#include <functional>

#include "ui/windows/ui_window_base.h"

namespace game {

class FacebookLoginReward;
class RateGameReminder;

struct UISettings {
  static void Open() {}  // stub: the window, at once
};

struct UIRateGame {
  static void Show(RateGameReminder&, const std::function<void()>& on_close) { on_close(); }  // stub: the window
};

class UIFacebookLoginReward final : public UIWindowBase {  // stub: offers the reward for signing in
 public:
  static constexpr const char* kName = "UIFacebookLoginReward";

  FacebookLoginReward* facebook_login_reward = nullptr;
};

class CrossPromoShowcaseIndicator final : public Component {};  // stub: shows its mark when the publisher has news

}  // namespace game
