// Windows of special offers that others look for.
#pragma once

#include "shop/offers/windows/packs/ui_golden_tree_daily.h"
#include "shop/offers/windows/ui_special_offer_window.h"

namespace game {

class UIBlackFriday21 : public UISpecialOfferWindow {
 public:
  void OnSuccessfulPurchase() {}  // stub: shows its goods anew
};

}  // namespace game
