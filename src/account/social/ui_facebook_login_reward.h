// UIFacebookLoginReward invites the player to connect to the social network.
#pragma once

#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class FacebookLoginReward;

class UIFacebookLoginReward final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIFacebookLoginReward";

  void Start() override;
  bool OnAndroidBack() override;

  FacebookLoginReward* facebook_login_reward = nullptr;  // set by who opens it

 private:
  static constexpr float PATIENCE = 30;  // seconds

  void Login();
  Task<void> OfferAgain();

  Place login_btn;
};

}  // namespace game
