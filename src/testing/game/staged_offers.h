// Lets special offers run because a test or a visit says so, as if they had begun before the game was started: no
// window comes.
#pragma once

#include <cstdint>
#include <string>

#include "shop/billing/offer.h"
#include "shop/offers.h"

namespace game {

struct StagedOffers {
  // Run starts the offer of the record "@marketing/offer/NAME".
  static SpecialOffer& Run(const std::string& name, std::uint32_t seconds = 7200);
  static SpecialOffer& Find(const std::string& name);
  static void EndAll();
  static OfferPtr Pack(const std::string& short_name);
};

}  // namespace game
