#include "shop/ads/register_ads.h"

#include "shop/ads/windows/ui_ads_chest.h"
#include "shop/ads/windows/ui_ads_surprise_box_reward.h"
#include "shop/ads/windows/ui_chest_reward.h"
#include "shop/ads/windows/ui_offerwall_reward.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterAds() {
  WindowClass::Register<UIAdsChest>();
  WindowClass::Register<UIChestReward>();
  WindowClass::Register<UIOpenChest>();
  WindowClass::Register<UIAdsSurpriseBoxReward>();
  WindowClass::Register<UIOfferwallReward>();
  NeedsOpener::Add<UIAdsSurpriseBoxReward>();
}

}  // namespace game
