// UIGoldenTicketPlate sells the season's golden ticket in the bank.
#pragma once

#include <functional>

#include "shop/billing/offer.h"
#include "ui/place.h"
#include "ui/windows/entity.h"

namespace game {

class SpecialOfferGoldenTicket;

class UIGoldenTicketPlate final : public EntityRoot {
 public:
  using Buy = std::function<void(const OfferPtr&, bool from_widget)>;

  void Init(const SpecialOfferGoldenTicket& offer, const OfferPtr& pack, SceneObject& parent, const Buy& buy);

  void OnReuse() {}
  void OnRelease() override {}

 private:
  static void SetupActionCard(Place card);
};

}  // namespace game
