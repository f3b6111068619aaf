// Special offers, for those who ask about them. What one of their kinds adds stands in a header of its own, below
// shop/offers/kinds and shop/offers/personal.
#pragma once

#include "shop/offers/core/special_offer.h"
#include "shop/offers/core/special_offers_manager.h"
