#include "shop/offers/kinds/regular_kinds.h"

#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/core/offer_scheduler_periods.h"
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

namespace {

using SchedulerPtr = std::shared_ptr<OfferScheduler>;

template <class Conf>
const Conf* As(const ConfSpecialOffer& conf) {
  return dynamic_cast<const Conf*>(&conf);
}

SchedulerPtr RepeatAfter(std::uint32_t seconds) {
  return seconds != 0 ? std::make_shared<OfferSchedulerRepeat>(seconds) : nullptr;
}

SchedulerPtr OfTreasury(const ConfSpecialOfferTreasury& conf) {
  if (conf.repeat != 0 || conf.run_periods.empty()) return RepeatAfter(conf.repeat);
  return std::make_shared<OfferSchedulerPeriods>(conf.run_periods, conf.run_periods_availability_condition);
}

SchedulerPtr MakeScheduler(const ConfSpecialOffer& conf) {
  if (const auto* sale = As<ConfSpecialOfferSinglePackSale>(conf)) return RepeatAfter(sale->repeat);
  if (const auto* sale = As<ConfSpecialOfferTwoPackSale>(conf)) return RepeatAfter(sale->repeat);
  if (const auto* treasury = As<ConfSpecialOfferTreasury>(conf)) return OfTreasury(*treasury);
  if (const auto* currency = As<ConfSpecialOfferAdventBuyCurrency>(conf))
    return std::make_shared<OfferSchedulerAdvent>(currency->advent, *G::self->mesa_manager);
  if (As<ConfSpecialOfferDressSale>(conf)) return std::make_shared<OfferSchedulerDress>();
  if (As<ConfSpecialOfferSofa>(conf) || As<ConfSpecialOfferGoldXMultiply>(conf) ||
      As<ConfSpecialOfferGiftForPayment>(conf))
    return std::make_shared<OfferSchedulerRelaunch>();
  if (As<ConfSpecialOfferGoldenTicket>(conf) || As<ConfSpecialOfferProtractedFail>(conf))
    return std::make_shared<OfferSchedulerWithoutEnd>();
  return nullptr;
}

}  // namespace

std::unique_ptr<SpecialOffer> CreateRegularOffer(const ConfSpecialOffer& conf) {
  auto offer =
      MakeOfferOf<SpecialOffer, SpecialOfferSinglePackSale, SpecialOfferGoldenBox, SpecialOfferTwoPackSale,
                  SpecialOfferSofa, SpecialOfferGoldenTree, SpecialOfferGvntXMultiply, SpecialOfferGvntProlong,
                  SpecialOfferStarfall, SpecialOfferBlackFriday, SpecialOfferDressSale, SpecialOfferProtractedFail,
                  SpecialOfferGoldXMultiply, SpecialOfferTreasury, SpecialOfferBlackFriday21,
                  SpecialOfferBlackFriday21Announce, SpecialOfferGiftForPayment, SpecialOfferAdventBuyCurrency>(conf);
  for (const OfferKinds::Maker make : OfferKinds::of_features)
    if (!offer) offer = make(conf);
  if (!offer) offer = std::make_unique<SpecialOffer>(conf);
  offer->scheduler = MakeScheduler(conf);
  return offer;
}

}  // namespace game
