// UIGoldXMultiply tells of more coins in the bank.
#pragma once

#include "shop/offers/offer_window.h"

namespace game {

class UIGoldXMultiply final : public UIOfferWindow {
 public:
  static constexpr const char *NAME = "UIGoldXMultiply", *ANALYTICS_UI_NAME = "gold_x_multiply";
  void Start() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("joy"); }
};

}  // namespace game
