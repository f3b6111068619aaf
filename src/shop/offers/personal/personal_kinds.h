// Makes the offer of a personal record.
#pragma once

#include <memory>

#include "shop/offers/personal/special_offer_for_you.h"

namespace game {

std::unique_ptr<SpecialOfferForYou> CreatePersonalOffer(const ConfSpecialOfferForYou& conf);

}  // namespace game
