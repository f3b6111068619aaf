// What the manager of special offers, its sub-managers and the offers have in common.
#pragma once

#include <deque>
#include <optional>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "shop/billing/offer.h"

namespace game {

class Limiter;
class SpecialOffer;

struct SpecialOffersShared {
  void Enqueue(std::deque<SpecialOffer*>& queue, SpecialOffer& offer);  // unless it waits there already
  bool IsBeingBought(const SpecialOffer& offer) const;

  std::deque<SpecialOffer*> start_ui_queue;     // whose windows wait to be shown unasked
  std::deque<SpecialOffer*> complete_ui_queue;  // the same when they have ended
  Limiter* ui_showing_limiter = nullptr;
  std::optional<Offer> being_bought;  // the pack that the player is paying for
  Event<> OnOffersRefreshed;          // offers have begun or ended
};

}  // namespace game
