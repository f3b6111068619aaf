/*
 * Puts shop offers into a wanted state without waiting for their schedule. Run finds an offer by
 * its short name, starts it and sets its remaining time; EndAll resets those that are active. Both
 * refresh the active lists afterwards, which don't follow from the changed state alone.
 */
#include "testing/game/staged_offers.h"

#include "common/g.h"
#include "progression/inventory/limits.h"
#include "records/save/shop.h"
#include "save/configs.h"
#include "shop/billing/billing.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/personal/special_offer_for_you.h"
#include "shop/offers/personal/special_offers_sub_manager_for_you.h"

namespace game {

OfferPtr StagedOffers::Pack(const std::string& short_name) {
  // at() throws std::out_of_range for a pack that billing doesn't list.
  return G::self->billing->offers->OffersBySKU().at("games.oakhollow.brellwick." + short_name);
}

SpecialOffer& StagedOffers::Run(const std::string& name, std::uint32_t seconds) {
  const SpecialOffersManager& offers = *G::self->special_offers;
  SpecialOffer& offer = Find(name);
  // Personal offers are started by their own manager, which is told to force this one; others get
  // their state through a saved row that is changed and loaded again.
  if (auto* const personal = dynamic_cast<SpecialOfferForYou*>(&offer)) {
    G::self->limits->Set({EnumLimit::reminder_session, offer.conf->id}, INT32_MAX, G::GetTimeStamp());
    auto& manager = *offers.GetSubManager<SpecialOffersSubManagerForYou>();
    manager.GetDebugScheduler(offer).ids_to_force_start.push_back(offer.conf->id);
    manager.StartOffer(*personal);
  } else {
    DataSpecialOffer row = offer.Save();
    row.state = EnumSpecialOfferState::Running;
    row.finish_stamp = 0;
    offer.Load(row);
  }
  // Dated back so that `seconds` remain: at 10,000 with a duration of 3,600 and 60 seconds wanted,
  // the start is 6,460 and the end 10,060.
  offer.start_stamp = G::GetTimeStamp() + seconds - offer.conf->duration;
  offers.SubManagerOf(offer)->RefreshActiveList();
  return offer;
}

SpecialOffer& StagedOffers::Find(const std::string& name) {
  SpecialOffer* const offer =
      G::self->special_offers->OfferByProtoId(G::self->conf->ValidID("@marketing/offer/" + name));
  if (!offer) throw Error("No plan has the offer " + name + ", or no window is registered under its name");
  return *offer;
}

void StagedOffers::EndAll() {
  for (SpecialOffer* offer : G::self->special_offers->GetActiveOffers()) offer->Reset();
  // Goes through all offers, not only the active ones, so each manager that has an offer renews
  // its list.
  for (SpecialOffer* offer : G::self->special_offers->GetOffers())
    G::self->special_offers->SubManagerOf(*offer)->RefreshActiveList();
}

}  // namespace game
