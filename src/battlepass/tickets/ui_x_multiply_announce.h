// UIBattlePassXMultiplyAnnounce tells of more medals in a season, and sells the offer's pack by the way.
#pragma once

#include "engine/base/event.h"
#include "shop/offers/offer_window.h"

namespace game {

class UIBattlePassXMultiplyAnnounce final : public UIPackWindow {
 public:
  static constexpr const char* ANALYTICS_UI_NAME = "battle_pass_x_multiply";
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("happy"); }

 private:
  void Fill() override;
  void BuyPack();

  Subscription purchases;
};

}  // namespace game
