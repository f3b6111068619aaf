// TryForOffer lets the bank show what a special offer adds to it. What fails costs this part, and the bank stays open.
#pragma once

#include "common/try_part.h"
#include "shop/offers.h"

namespace game {

template <class Work>
bool TryForOffer(const SpecialOffer& offer, const Work& show) {
  return TryPart("the bank's " + offer.conf->strid, "showing it", show);
}

}  // namespace game
