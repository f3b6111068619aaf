// Shows how far the chest of advertisements is, and offers its next video.
#pragma once

#include <string_view>

#include "common/settled_items.h"
#include "engine/motion/animator.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class AdsVideoChestReward;
struct AdShowResult;

// Start has to run before the other methods, since it binds the places and the chest that they
// use.
class UIAdsChest final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIAdsChest";

  void Start() override;
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("pleased"); }

 private:
  Place PanelPart(std::string_view path);
  void SetupButtons();
  void SetupTimer();
  void SetupTooltip();
  void ShowTooltip(bool show);

  void UpdateState();
  void UpdateProgress();
  void UpdateNextReward();

  void ShowAd();
  void OnAdComplete(const AdShowResult& result);
  void ShowResult(const SettledItems& rewards);

  Place show_btn, lock_show_btn, timer_panel;
  // Ref is bound by SetupTooltip; ShowTooltip uses it without a check.
  Ref<Animator> tooltip_anim;
  Place tooltip_bg_tap;
  // Null until Start. The idle mode owns the chest, so it must outlive this window.
  AdsVideoChestReward* ads_video_chest_reward = nullptr;
};

}  // namespace game
