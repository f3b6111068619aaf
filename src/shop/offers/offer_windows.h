// Windows of special offers that others look for.
#pragma once

#include "shop/offers/windows/ui_special_offer_window.h"

namespace game {

class UIGoldenTreeDaily final : public UIWindowBase {  // stub: the day's fruit of a bought tree
 public:
  static constexpr const char* kName = "UIGoldenTreeDaily";
};

class UIBlackFriday21 : public UISpecialOfferWindow {
 public:
  void OnSuccessfulPurchase() {}  // stub: shows its goods anew
};

}  // namespace game
