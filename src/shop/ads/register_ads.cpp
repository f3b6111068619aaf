/*
 * Binds the window types of advertising rewards to the prefabs they are registered with, all in
 * one call. The interim chest reward is the one registered without a tint, and the surprise box is
 * also added to the windows that need an opener.
 */
#include "shop/ads/register_ads.h"

#include "shop/ads/windows/ui_ads_chest.h"
#include "shop/ads/windows/ui_ads_surprise_box_reward.h"
#include "shop/ads/windows/ui_chest_reward.h"
#include "shop/ads/windows/ui_offerwall_reward.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterAds() {
  WindowClass::Register<UIAdsChest>({.prefab = "ui/advertising_chest"});
  WindowClass::Register<UIChestReward>({.prefab = "ui/advertising_interim_reward", .has_tint = false});
  WindowClass::Register<UIOpenChest>({.prefab = "ui/advertising_chest_full"});
  WindowClass::Register<UIAdsSurpriseBoxReward>({.prefab = "ui/surprise_box"});
  WindowClass::Register<UIOfferwallReward>({.prefab = "ui/bank_reward"});
  NeedsOpener::Add<UIAdsSurpriseBoxReward>();
}

}  // namespace game
