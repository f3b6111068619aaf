#include "battlepass/tickets/medal_offers.h"

#include "battlepass/battle_pass_hub.h"
#include "battlepass/tickets/special_offer_golden_ticket.h"
#include "common/g.h"
#include "records/battlepass/battle_pass.h"
#include "shop/offers.h"
#include "shop/offers/kinds/store_packs.h"
#include "world/next_level.h"

namespace game {

bool SpecialOfferBattlePassXMultiply::IconExtraCondition() const {
  return G::self->battle_pass_hub->FindActive() && BonusOffer::IconExtraCondition();
}

void SpecialOfferBattlePassXMultiply::OnHUDIconClick(bool) {
  if (BattlePass* const season = G::self->battle_pass_hub->FindActive()) season->OpenMainUI();
}

// The medals count double after the announcement, if the season still runs then.
bool SpecialOfferBattlePassXMultiplyAnnounce::IsInteractive() const {
  const BattlePass* const pass = G::self->battle_pass_hub->FindAvailableByProtoId(sale_conf().season);
  return PackSale::IsInteractive() && pass && pass->IsActive() && pass->SecondsLeft() > GetOfferTimeLeft() &&
         UIM3Helper::HasNextLevel() &&
         dynamic_cast<SpecialOfferGoldenTicket*>(
             G::self->special_offers->OfferByProtoId(pass->GetProto()->offer_golden_ticket));
}

bool SpecialOfferBattlePassXMultiplyAnnounce::CanHonour() const {
  const OfferPtr pack = GetBillingOffer();
  return pack && StorePacks::IsOfUseAlone(*pack);
}

void SpecialOfferBattlePassXMultiplyAnnounce::OnFirstRun() {
  if (IsInteractive()) ShowAtOnce();
}

}  // namespace game
