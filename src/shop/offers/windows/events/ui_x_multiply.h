// The windows that tell of more medals in a season, and of more coins in the bank.
#pragma once

#include "engine/base/event.h"
#include "shop/offers/windows/ui_offer_window.h"

namespace game {

// Sells its pack by the way.
class UIBattlePassXMultiplyAnnounce final : public UIPackWindow {
 public:
  static constexpr const char* ANALYTICS_UI_NAME = "battle_pass_x_multiply";
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("happy"); }

 private:
  void Fill() override;
  bool HasSeason() const;  // with a ticket that can be sold
  void BuyPack();

  Subscription purchases;
};

class UIGoldXMultiply final : public UIOfferWindow {
 public:
  static constexpr const char *kName = "UIGoldXMultiply", *ANALYTICS_UI_NAME = "gold_x_multiply";
  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("joy"); }
};

}  // namespace game
