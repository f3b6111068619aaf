/*
 * Sells the golden ticket of the season set in the sale's configuration and settles what the
 * ticket changes in the player's stocks. The store pack is looked up through pack_offer, which
 * picks it by the player's test group. FindSeason decides whether a ticket can be applied now, and
 * both CanHonour and OnPurchase rely on it. OnPurchase grants the rewards and finishes the offer;
 * OnFinishSeason later takes the extra lives back.
 */
#include "battlepass/tickets/special_offer_golden_ticket.h"

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/tickets/ui_golden_ticket_plate.h"
#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/stock_regenerators.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/kinds/store_packs.h"

namespace game {

std::shared_ptr<OfferScheduler> SpecialOfferGoldenTicket::MakeScheduler() const {
  return std::make_shared<OfferSchedulerWithoutEnd>();
}

std::int32_t SpecialOfferGoldenTicket::GetGroupABTestPackRef() const {
  const std::uint32_t test = sale_conf().ab_test_pack_ref;
  return test == 0 ? -1 : G::self->ab_testing->GetGroupFromConf(test);
}

OfferPtr SpecialOfferGoldenTicket::pack_offer() const {
  // Groups -1 and 0 both lead to pack_ref; only a group from 1 up gets pack_ref_alt.
  return StorePacks::Resolve(GetGroupABTestPackRef() > 0 ? sale_conf().pack_ref_alt : sale_conf().pack_ref);
}

OfferList SpecialOfferGoldenTicket::GetPackOffers() const {
  const OfferPtr pack = pack_offer();
  return pack ? OfferList{pack} : OfferList();
}

bool SpecialOfferGoldenTicket::PurchaseIsRelevant(const Offer& pack) const {
  return StorePacks::Contains(GetPackOffers(), pack);
}

bool SpecialOfferGoldenTicket::IsInteractive() const {
  return StorePacks::IsReady() && pack_offer();
}

EntityRoot* SpecialOfferGoldenTicket::MakeBankPlate(SceneObject& anchor, const BuyInBank& buy) const {
  BattlePass* const pass = G::self->battle_pass_hub->FindAvailableByProtoId(sale_conf().season);
  // The refusals come before the anchor is switched on, so they leave it as it was.
  if (!pass || !pass->IsActive() || !pass->GetProgress().HasSeenIntro()) return nullptr;
  if (!BattlePassExtensions::SellsTicket(*pass)) return nullptr;
  anchor.SetActive(true);
  // The season may end while the bank is open.
  const auto buy_in_time = [buy, pass, &anchor](const OfferPtr& pack, bool from_widget) {
    if (!pass->GoToEnding()) return buy(pack, from_widget);
    anchor.SetActive(false);
  };
  auto& plate = Entity::Reuse<UIGoldenTicketPlate>(pass->GetProto()->bank_plate_path);
  plate.Init(*this, G::self->special_offers->ReplaceOffer(pack_offer()), anchor, buy_in_time);
  return &plate;
}

// A season that is over still has its ending, before the next one takes the ticket away.
const BattlePass* SpecialOfferGoldenTicket::FindSeason() const {
  const BattlePassHub& hub = *G::self->battle_pass_hub;
  const BattlePass* const ended = hub.FindFinishedWithoutOutro();
  const BattlePass* const current = ended ? ended : hub.FindActive();
  // The season is compared only after the choice: if season 7 is finished without its outro and 8
  // is active, an offer for 8 gets null here.
  const bool is_its = current && current->Info.proto_id == sale_conf().season;
  return is_its && BattlePassExtensions::FindTicket(*current->GetProto()) ? current : nullptr;
}

void SpecialOfferGoldenTicket::OnPurchase(const PurchaseRequest& request) {
  const BattlePass* const pass = FindSeason();
  if (!pass) return;  // another season has it, and this one's is still for sale
  GameAnalytics::EventBegin(MakeEventBattlePass<EventApplyGoldenTicket>(*pass));
  const ProtoTicket& ticket = *BattlePassExtensions::FindTicket(*pass->GetProto());
  // The boxes are opened once, and the same result goes to the request and to the inventory, so
  // the request tells exactly what was granted.
  const SettledItems gifts = Inventory::OpenBoosterBoxIfExists(ticket.rewards, *G::self->conf);
  request.runtime_info->ticket_gifts = gifts;
  G::self->player_inventory->Add(gifts);
  // Lives are filled after Add, because the gifts may have raised their maximum.
  G::self->player_lives->Maximize();
  GameAnalytics::EventCommit();
  pass->ApplyGoldenTicket();
  finish_stamp = 0;  // it may be that of an earlier season
  SetState(EnumSpecialOfferState::FinishedPurchased);
}

void SpecialOfferGoldenTicket::OnFinishSeason(const BattlePass& season) {
  const ProtoTicket* const ticket = BattlePassExtensions::FindTicket(*season.GetProto());
  if (ticket && G::self->player_inventory->Has(ticket->id, 1)) {
    GameAnalytics::EventBegin(MakeEventBattlePass<EventSpendGoldenTicket>(season));
    // Only the M3_LIFE_MAX part of the rewards is taken back: a ticket that gave 3 has 3 spent
    // here, and only then are the lives lowered.
    const std::int64_t lent = BattlePassExtensions::GetAmountRewards(*ticket, std::uint32_t(EnumStock::M3_LIFE_MAX));
    G::self->player_inventory->Spend(EnumStock::M3_LIFE_MAX, lent);
    BattlePassExtensions::LowerLives();
    GameAnalytics::EventCommit();
  }
  // This stands outside the ticket check, so a running offer ends with the season even for a
  // player who holds no ticket.
  if (IsRunning()) SetState(EnumSpecialOfferState::FinishedPurchased);
}

}  // namespace game
