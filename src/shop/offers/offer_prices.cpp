#include "shop/offers/offer_prices.h"

#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "shop/billing/billing_configuration.h"
#include "shop/billing/offer.h"

namespace game {

std::string UIMarketingHelper::GetButtonTextFromOffer(const Offer& offer) {
  const bool is_available =
      BillingConfiguration::CheckAvailability(*G::self->billing) == BillingAvailability::Available;
  return is_available ? offer.local_price : L::T("Купить");
}

std::string UIMarketingHelper::ResolveOldPrice(const Offer& offer) {
  const std::uint32_t usual = offer.GetUsualUsdPrice();
  if (usual == offer.usd_price || offer.usd_price == 0) return offer.local_price;
  if (offer.local_price.ends_with('*')) return Format("${0}*", {usual});
  const std::string price = fmt::TryFmtMultipliedPrice(offer.local_price, float(usual) / float(offer.usd_price));
  return price.empty() ? Format("${0}", {usual}) : price;
}

}  // namespace game
