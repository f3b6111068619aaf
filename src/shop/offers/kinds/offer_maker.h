// Finds the class of offers that goes with a record.
#pragma once

#include <memory>

#include "records/offers/base.h"

namespace game {

template <class Offer, class Kind, class Conf>
std::unique_ptr<Offer> TryMakeOffer(const Conf& conf) {
  const auto* const own = dynamic_cast<const typename Kind::Record*>(&conf);
  return own ? std::make_unique<Kind>(*own) : nullptr;
}

// MakeOfferOf makes an offer of the first of these kinds whose record it is; null for any other.
template <class Offer, class... Kinds, class Conf>
std::unique_ptr<Offer> MakeOfferOf(const Conf& conf) {
  std::unique_ptr<Offer> offer;
  ((offer = TryMakeOffer<Offer, Kinds>(conf)) || ...);
  return offer;
}

}  // namespace game
