// DecorReplacementMonitor opens the choice of styles for a piece of furniture on which the player holds a finger.
#pragma once

#include "records/shop/shop.h"
#include "world/decor/shop_monitor.h"

namespace game {

class DecorPlaceholder;

class DecorReplacementMonitor final : public ReplacementMonitorPredefined<ConfShopDecor> {
 public:
  using ReplacementMonitorPredefined::ReplacementMonitorPredefined;

  void OpenUIShop(SceneObject& target);  // as if the player had asked for it
  Shop GetShop(SceneObject& placeholder_go) override;

 private:
  Subscription SetupOnTapEvent() override;
  void OnIndicatorDone(SceneObject& done_object, const Shop& shop, bool complete) override;
  static bool Retarget(DecorPlaceholder& placeholder, const ConfShopDecor& shop);  // false: no window is open
  void Open(DecorPlaceholder& placeholder, const ConfShopDecor& shop);
};

}  // namespace game
