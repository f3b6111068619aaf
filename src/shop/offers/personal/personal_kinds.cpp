/*
 * Turns a personal offer record into its offer object. The kinds listed in MakeOfferOf are tried
 * against the record, and the caller owns the result.
 */
#include "shop/offers/personal/personal_kinds.h"

#include "shop/offers/kinds/golden_box.h"
#include "shop/offers/kinds/offer_maker.h"
#include "shop/offers/kinds/step_chain.h"
#include "shop/offers/personal/multi_pack_offers.h"
#include "shop/offers/personal/personal_pack_sales.h"
#include "shop/offers/personal/special_offer_for_you_decreasing_bonus.h"

namespace game {

std::unique_ptr<SpecialOfferForYou> CreatePersonalOffer(const ConfSpecialOfferForYou& conf) {
  auto offer =
      MakeOfferOf<SpecialOfferForYou, SpecialOfferForYouDecreasingBonus, SpecialOfferForYouThreeSteps,
                  SpecialOfferForYouSinglePackSale, SpecialOfferForYouGiftsForPay, SpecialOfferForYouSuperWhale,
                  SpecialOfferForYouTreasury, SpecialOfferForYouGoldenTree, SpecialOfferForYouGoldenBox>(conf);
  // A record that matches none of the kinds above still gets a plain SpecialOfferForYou, so
  // callers needn't expect null.
  return offer ? std::move(offer) : std::make_unique<SpecialOfferForYou>(conf);
}

}  // namespace game
