// Special offers, for those who ask about them. The additions of a kind stand in a header of their own, below
// shop/offers/kinds and shop/offers/personal.
#pragma once

#include "shop/offers/core/special_offer.h"
#include "shop/offers/core/special_offers_manager.h"
