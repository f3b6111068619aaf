// UIFacebookLoginReward invites the player to connect to the social network.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class FacebookLoginReward;

class UIFacebookLoginReward final : public UIWindowBase {
 public:
  static constexpr const char* kName = "UIFacebookLoginReward";

  void Start() override;
  bool OnAndroidBack() override;

  FacebookLoginReward* facebook_login_reward = nullptr;  // set by who opens it

 private:
  void Login();

  Place login_btn;
};

}  // namespace game
