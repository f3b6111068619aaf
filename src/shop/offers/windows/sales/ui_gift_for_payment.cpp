/*
 * Hands the offer to the panel's behaviour component, with two callbacks through which it buys a
 * pack or closes this window.
 */
#include "shop/offers/windows/sales/ui_gift_for_payment.h"

#include "shop/offers/kinds/special_offer_gift_for_payment.h"
#include "shop/offers/ui_gift_for_payment_behaviour.h"

namespace game {

void UIGiftForPayment::Start() {
  EnsureComponent<UIGiftForPaymentBehaviour>().Init(
      OfferAs<SpecialOfferGiftForPayment>(), [this](const OfferPtr& pack) { BuyIfStoreAnswers(pack); },
      [this] { CloseSelf(); });
}

}  // namespace game
