#include "battlepass/tickets/medal_offers.h"

#include "shop/offers/kinds/store_packs.h"

namespace game {

bool SpecialOfferBattlePassXMultiplyAnnounce::CanHonour() const {
  const OfferPtr pack = GetBillingOffer();
  return pack && StorePacks::IsOfUseAlone(*pack);
}

void SpecialOfferBattlePassXMultiplyAnnounce::OnFirstRun() {
  if (IsInteractive()) ShowAtOnce();
}

}  // namespace game
