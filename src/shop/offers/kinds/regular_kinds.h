// Makes the offer of a regular record, with the scheduler that its kind has.
#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "shop/offers/core/special_offer.h"
#include "shop/offers/kinds/offer_maker.h"

namespace game {

// CreateRegularOffer makes an offer without a scheduler if it runs once, as most do.
std::unique_ptr<SpecialOffer> CreateRegularOffer(const ConfSpecialOffer& conf);

// OfferKinds has the kinds of offers that other features bring with them. They add theirs as they register.
struct OfferKinds {
  using Maker = std::unique_ptr<SpecialOffer> (*)(const ConfSpecialOffer&);

  template <class... Kinds>
  static void Add() {
    const Maker make = [](const ConfSpecialOffer& conf) { return MakeOfferOf<SpecialOffer, Kinds...>(conf); };
    if (std::ranges::count(of_features, make) == 0) of_features.push_back(make);
  }

  inline static std::vector<Maker> of_features;
};

}  // namespace game
