/*
 * Turns a record into the offer of its kind: the built-in kinds are tried first, then those that
 * features have added, and a plain SpecialOffer takes what is left, so the result is never null.
 */
#include "shop/offers/kinds/regular_kinds.h"

#include "shop/offers/kinds/bonus_offers.h"
#include "shop/offers/kinds/gifts_offer.h"
#include "shop/offers/kinds/golden_box.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "shop/offers/kinds/offer_maker.h"
#include "shop/offers/kinds/pack_sale.h"
#include "shop/offers/kinds/special_offer_advent_buy_currency.h"
#include "shop/offers/kinds/special_offer_dress_sale.h"
#include "shop/offers/kinds/special_offer_gift_for_payment.h"
#include "shop/offers/kinds/special_offer_gvnt_prolong.h"
#include "shop/offers/kinds/step_chain.h"

namespace game {

std::unique_ptr<SpecialOffer> CreateRegularOffer(const ConfSpecialOffer& conf) {
  // The first kind whose record type matches wins, so a record derived from another one here must
  // have its kind listed earlier.
  auto offer =
      MakeOfferOf<SpecialOffer, SpecialOfferSinglePackSale, SpecialOfferGoldenBox, SpecialOfferTwoPackSale,
                  SpecialOfferSofa, SpecialOfferGoldenTree, SpecialOfferGvntXMultiply, SpecialOfferGvntProlong,
                  SpecialOfferStarfall, SpecialOfferBlackFriday, SpecialOfferDressSale, SpecialOfferProtractedFail,
                  SpecialOfferGoldXMultiply, SpecialOfferTreasury, SpecialOfferBlackFriday21,
                  SpecialOfferBlackFriday21Announce, SpecialOfferGiftForPayment, SpecialOfferAdventBuyCurrency>(conf);
  for (const OfferKinds::Maker make : OfferKinds::of_features)
    if (!offer) offer = make(conf);
  if (!offer) offer = std::make_unique<SpecialOffer>(conf);
  // MakeScheduler is virtual, so it is called on the finished object; within the base constructor
  // the kind's own version wouldn't run.
  offer->scheduler = offer->MakeScheduler();
  return offer;
}

}  // namespace game
