// IconFacebook offers the reward for signing in to the social network.
#pragma once

#include <functional>

#include "ui/place.h"
#include "world/hud/icons/icon_reminder.h"

namespace game {

class FacebookLoginReward;

class IconFacebook {
 public:
  IconFacebook(Place root, FacebookLoginReward& reward, std::function<bool()> is_allowed,
               IconReminders& icon_reminders);

  bool IsAvailable() const;
  bool IsActive() const { return icon->IsActive(); }
  void ShowIfNecessary();  // every frame

 private:
  void OnClick() const;

  const Ref<SceneObject> root, icon;
  FacebookLoginReward& facebook_login_reward;
  const std::function<bool()> facebook_is_allowed_cb;
};

}  // namespace game
