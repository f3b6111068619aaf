// TryForOffer lets the bank show what a special offer adds to it. What fails costs this part, and the bank stays open.
#pragma once

#include "common/fence.h"
#include "shop/offers.h"

namespace game {

template <class Work>
bool TryForOffer(const SpecialOffer& offer, const Work& show) {
  return Fence("the bank's " + offer.conf->strid).Try("showing it", show);
}

}  // namespace game
