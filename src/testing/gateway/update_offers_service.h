// The servers' list of offers to update the game: empty, until a test fills it.
#pragma once

#include <vector>

#include "records/net/offer_calls.h"

namespace game {

class Gateway;

class UpdateOffersService {
 public:
  explicit UpdateOffersService(Gateway& gateway);

  std::vector<UpdateOfferInfo> offers;
};

}  // namespace game
