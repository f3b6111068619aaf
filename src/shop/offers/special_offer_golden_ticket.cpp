// The offer that sells a season's golden ticket.
#include "analytics/game_analytics.h"
#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/stock_regenerators.h"
#include "shop/offers/sale_offers.h"

namespace game {

namespace {

const ProtoTicket& TicketOf(const BattlePass& season) {
  return G::self->conf->Get<ProtoTicket>(BattlePassExtensions::GetVipProtoId(season));
}

}  // namespace

void SpecialOfferGoldenTicket::OnPurchase() {
  const BattlePass* pass = G::self->battle_pass_hub->FindAvailableByProtoId(sale_conf().season);
  if (pass && pass->IsActive()) {
    GameAnalytics::EventBegin(MakeEventBattlePass<EventApplyGoldenTicket>(*pass));
    G::self->player_inventory->Add(TicketOf(*pass).rewards);
    // The rewards may raise the limit of lives, so lives are filled after Add; before it they
    // would be filled to the old limit only.
    G::self->player_lives->Maximize();
    GameAnalytics::EventCommit();
    pass->ApplyGoldenTicket();
  }
  state = EnumSpecialOfferState::FinishedPurchased;
  G::self->SaveStateLocal();
}

// Acts on the inventory only if the player holds the ticket. Of its rewards just the raised limit
// of lives is taken back; the others stay.
void SpecialOfferGoldenTicket::OnFinishSeason(const BattlePass& season) {
  const ProtoTicket& ticket = TicketOf(season);
  if (G::self->player_inventory->Has(ticket.id, 1)) {
    GameAnalytics::EventBegin(MakeEventBattlePass<EventSpendGoldenTicket>(season));
    const std::int64_t lent = BattlePassExtensions::GetAmountRewards(ticket, std::uint32_t(EnumStock::M3_LIFE_MAX));
    G::self->player_inventory->Spend(EnumStock::M3_LIFE_MAX, lent);
    // Asked after Spend, so that the lives are measured against the lowered limit.
    if (G::self->player_lives->IsMax()) G::self->player_lives->Maximize();
    GameAnalytics::EventCommit();
  }
  // An offer that wasn't bought gets the same final state, which IsRunning of a season's ticket
  // takes as its end.
  if (IsRunning()) state = EnumSpecialOfferState::FinishedPurchased;
}

}  // namespace game
