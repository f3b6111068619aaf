// Offers that sell nothing themselves: stars that count double, and more coins in the bank for players who fail.
#pragma once

#include "shop/offers/offer_window.h"

namespace game {

class UIStarfall final : public UIOfferWindow {
 public:
  static constexpr const char* NAME = "UIStarfall";
  void Start() override;

 private:
  void OnGreenBtnClick();
};

class UIProtractedFailConfirmation final : public UIOfferWindow {
 public:
  static constexpr const char *NAME = "UIProtractedFailConfirmation", *ANALYTICS_UI_NAME = "protracted_fail";
  void Start() override;

 private:
  void OnBank();
};

}  // namespace game
