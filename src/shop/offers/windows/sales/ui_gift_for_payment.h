// UIGiftForPayment shows the packs that come with a gift. Its layout has the panel that does the rest.
#pragma once

#include "shop/offers/offer_window.h"

namespace game {

class UIGiftForPayment final : public UIOfferWindow {
 public:
  static constexpr const char* NAME = "UIGiftForPayment";
  void Start() override;
  bool OnAndroidBack() override { return true; }
};

}  // namespace game
