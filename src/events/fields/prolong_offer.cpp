/*
 * Finds an event's prolong offer through a config path made from the event's short alias, giving
 * null when the config or the offer list is absent.
 */
#include "events/fields/prolong_offer.h"

#include "events/gvnt_hub.h"
#include "progression/record_names.h"
#include "save/configs.h"
#include "shop/offers.h"

namespace game {

SpecialOffer* FindProlongOffer(const GvntBase& gvnt) {
  const auto* const conf =
      gvnt.hub.configs->Find<ConfBase>("@marketing/offer/gvnt/" + ShortAlias(&gvnt.base_config) + "/prolong");
  return conf && gvnt.hub.special_offers ? gvnt.hub.special_offers->OfferByProtoId(conf->id) : nullptr;
}

}  // namespace game
