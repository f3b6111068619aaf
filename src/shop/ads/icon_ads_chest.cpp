/*
 * Works out the state of the chest's button from the test group and the chest's reward, and draws
 * it. Setup draws whatever the state is, while Refresh draws only a change. ResolveState never
 * gives unknown, so a first Refresh would draw even without Setup.
 */
#include "shop/ads/icon_ads_chest.h"

#include "analytics/ab_testing.h"
#include "common/object_tree.h"
#include "shop/ads/rewards/ads_video_chest_reward.h"
#include "shop/ads/windows/ui_ads_chest.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

// The group is read once here, so a later change of it doesn't reach this icon.
IconAdsChest::IconAdsChest(Place root, const AdsVideoChestReward& chest_reward, const ABTesting& ab_testing)
    : root(root),
      mark_animator(&root["chest_icon/image/club_icon_mark"].As<Animator>()),
      chest_reward(chest_reward),
      ab_group_idx(ab_testing.GetGroupFromConf("@ab_tests/ad_monetization")) {}

void IconAdsChest::Setup() {
  root["chest_icon"].As<Animator>().SetTrigger("Normal");
  root["chest_icon/image"].As<Animator>().SetTrigger("Opened");
  root["chest_icon"].OnPress([] { UI::OpenSync<UIAdsChest>(); });
  SetState(ResolveState());
}

void IconAdsChest::Refresh() {
  if (const AdsChestIconState state = ResolveState(); state != current_state) SetState(state);
}

AdsChestIconState IconAdsChest::ResolveState() const {
  if (ab_group_idx != GROUP_WITH_ICON || !chest_reward.IsAllowedByVideoService() ||
      !chest_reward.IsUnlockedByCondition())
    return AdsChestIconState::disabled;
  return chest_reward.IsUnlocked() ? AdsChestIconState::notify : AdsChestIconState::idle;
}

void IconAdsChest::SetState(AdsChestIconState state) {
  current_state = state;
  root.Show(state != AdsChestIconState::disabled);
  if (state == AdsChestIconState::disabled) return;
  const NameHash mark = state == AdsChestIconState::notify ? "opened" : "closed";
  // After idle, disabled and idle again the mark may still be in closed, and then it isn't played
  // a second time.
  if (!mark_animator->IsIn(mark)) mark_animator->Play(mark);
}

}  // namespace game
