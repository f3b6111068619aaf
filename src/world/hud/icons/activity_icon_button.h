// ActivityIconButton is the base of the HUD's icons: a component on a hidden container, which gets its body when the
// feature first shows. A feature overrides what its icon can do.
#pragma once

#include <string>

#include "ui/place.h"
#include "world/hud/icons/activity_icons.h"
#include "world/hud/icons/icon_reminder.h"

namespace game {

class ActivityIconButton : public Component, public IIdleHudActivityEventIcon {
 public:
  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;
  void Check() override {}
  void TryShow(bool) override {}
  bool IsVisible() const override { return Owner().IsActiveSelf(); }
  bool TryClaimPendingDisplayedScore() override { return false; }
  bool IsInAnimation() const override { return false; }
  void HandleLanguageChange() override {}

  // SetIconAnimParams without an asset takes as the body what already has this name below the container.
  void SetIconAnimParams(std::string asset, std::string name, std::string reminder_path);
  void SetIconReminders(IconReminders& list, IconReminder::Priority its_priority);
  void SetScoreAnimDelay(float seconds) { score_anim_delay = seconds; }

 protected:
  SceneObject* CreteIconAnim();  // the body with its reminder; none for an icon that has neither asset nor name

  std::string icon_anim_asset;
  std::string icon_anim_name;
  std::string icon_reminder;  // below the container
  float score_anim_delay = 0;
  IconReminders* icon_reminders = nullptr;  // its HUD's
  IconReminder::Priority priority = IconReminder::Priority::TMNT;
  Place icon_anim;
};

}  // namespace game
