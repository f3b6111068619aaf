// Makes the offer of a regular record, with the scheduler that its kind has.
#pragma once

#include <memory>

#include "shop/offers/core/special_offer.h"

namespace game {

// CreateRegularOffer makes an offer without a scheduler if it runs once, as most do.
std::unique_ptr<SpecialOffer> CreateRegularOffer(const ConfSpecialOffer& conf);

}  // namespace game
