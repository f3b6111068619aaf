#include "shop/offers/kinds/special_offer_gvnt_prolong.h"

#include <algorithm>
#include <cmath>

#include "common/g.h"
#include "common/survive_failure.h"
#include "events/event_windows.h"
#include "events/gvnt_hub.h"
#include "save/configs.h"
#include "shop/offers/core/special_offers_manager.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"

namespace game {

std::int64_t SpecialOfferGvntProlong::MorePercent(const ConfSpecialOfferGvntProlong& conf) {
  const SpecialOffer* const next = G::self->special_offers->OfferByProtoId(conf.x_multiply_special_offer);
  const auto* const more = next ? dynamic_cast<const ConfSpecialOfferGvntXMultiply*>(next->conf) : nullptr;
  return more ? std::llrint(double(more->multiplier) * 100) : 0;
}

void SpecialOfferGvntProlong::OnFirstRun() {
  HideGvntAreaMarkers();
  if (IsInteractive()) ShowAtOnce();
}

// FindGvnt returns null when the event has been wound up, or the servers have dropped it or begun the next of its kind
// while its time was for sale. The next one is not what was sold, and would gain nothing.
GvntBase* SpecialOfferGvntProlong::FindGvnt() const {
  GvntBase* const gvnt = G::self->gvnt_hub->FindAvailable(sale_conf().gvnt_type);
  const bool can_go_on = gvnt && !GvntExtensions::IsIncoming(*gvnt) && !gvnt->progress().HasBeenFinished() &&
                         gvnt->progress().GetStartTime() <= start_stamp;
  return can_go_on ? gvnt : nullptr;
}

// The offers of all events share a pack, so a late payment comes to those of events that are long over, too.
void SpecialOfferGvntProlong::OnPurchase(const PurchaseRequest& request) {
  if (GvntBase* const gvnt = FindGvnt()) {
    ProlongGvnt(*gvnt);
    TryRunXMultiplySpecialOffer();
  }
  PackSale::OnPurchase(request);
}

// The servers may have given it more time than that meanwhile.
void SpecialOfferGvntProlong::ProlongGvnt(GvntBase& gvnt) const {
  gvnt.progress().SetProlongTime(std::max(sale_conf().prolong_duration, gvnt.SecondsLeft()));
  gvnt.progress().LayOver(gvnt.info);  // at once: the servers may not answer, and an event that is over is wound up
  gvnt.progress().is_ending_confirmed = false;  // the player is told of its new end, too, and may use what is left
  SurviveFailure(gvnt.hub.Sync(false)).Forget();
  ShowGvntAreaMarker();
}

void SpecialOfferGvntProlong::TryRunXMultiplySpecialOffer() const {
  const std::uint32_t id = sale_conf().x_multiply_special_offer;
  const SpecialOffersManager& offers = *G::self->special_offers;
  SpecialOffer* const offer = id != 0 ? offers.OfferByProtoId(id) : nullptr;
  if (offer) offers.GetSubManager<SpecialOffersSubManagerRegular>()->ForceStart(*offer);
}

}  // namespace game
