/*
 * Shows a sign-in icon while its reward is unclaimed, allowed and unlocked. The constructor binds
 * the tap and the reminder, and ShowIfNecessary then switches the root by those conditions.
 */
#include "world/hud/parts/icon_facebook.h"

#include "account/account_windows.h"
#include "account/social/facebook_login_reward.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"

namespace game {

IconFacebook::IconFacebook(Place root, FacebookLoginReward& reward, std::function<bool()> is_allowed,
                           IconReminders& icon_reminders)
    : root(root),
      icon(root["fb_anim/fb_icon/image"]),
      facebook_login_reward(reward),
      facebook_is_allowed_cb(std::move(is_allowed)) {
  root["fb_anim/fb_icon"].OnPress([this] { OnClick(); });
  // Without a HaveIcon the reminder wants its mark whenever the root is active, so IsAvailable
  // alone decides.
  IconReminder::Setup(root, IconReminder::Priority::MAIL, icon_reminders, {.icon = icon.Get()});
}

bool IconFacebook::IsAvailable() const {
  return !facebook_login_reward.IsClaimed() && facebook_is_allowed_cb() && facebook_login_reward.ReminderIsUnlocked();
}

void IconFacebook::ShowIfNecessary() {
  root->SetActive(IsAvailable());
  if (root->IsActiveSelf()) UIHudElements::ShowMark(icon.Get(), true);
}

void IconFacebook::OnClick() const {
  InviteToFacebook({});
}

}  // namespace game
