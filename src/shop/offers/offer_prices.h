// Prices as the windows of offers write them.
#pragma once

#include <string>

namespace game {

class Offer;

class UIMarketingHelper {
 public:
  static std::string GetButtonTextFromOffer(const Offer& offer);  // "Buy" while the store is out of reach
  static std::string ResolveOldPrice(const Offer& offer);         // before the discount
};

}  // namespace game
