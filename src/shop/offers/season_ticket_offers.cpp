/*
 * Keeps one offer for each golden ticket record and answers for them as an offers manager. An
 * offer has no clock of its own: it runs while its season is active with time left and the ticket
 * hasn't been bought. The lookups all pass through OfferByProtoId, which resolves the pack anew,
 * so a purchase is compared with the store's present pack.
 */
#include "shop/offers/season_ticket_offers.h"

#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "save/configs.h"
#include "shop/billing/billing.h"
#include "shop/offers/sale_offers.h"

namespace game {
namespace {

class SeasonTicket final : public SpecialOfferGoldenTicket {
 public:
  // Keeps only the record's address, so the configs must outlive the offer.
  explicit SeasonTicket(const ConfSpecialOfferGoldenTicket& record) { conf = &record; }

  const BattlePass* GetSeason() const {
    const BattlePass* season = G::self->battle_pass_hub->FindAvailableByProtoId(sale_conf().season);
    return season && season->IsActive() ? season : nullptr;
  }
  std::uint32_t GetOfferTimeLeft() const override { return GetSeason() ? GetSeason()->SecondsLeft() : 0; }
  bool IsRunning() const override {
    return GetOfferTimeLeft() > 0 && state != EnumSpecialOfferState::FinishedPurchased;
  }
  OfferPtr GetBillingOffer() const override { return pack_offer; }
  // Without a pack in the store no purchase can match, though the offer may be running.
  bool PurchaseIsRelevant(const Offer& pack) const override { return pack_offer && pack.sku == pack_offer->sku; }
};

}  // namespace

SeasonTicketOffers::SeasonTicketOffers(Configs& configs) {
  configs.Foreach<ConfSpecialOfferGoldenTicket>(
      [this](const ConfSpecialOfferGoldenTicket& record) { offers.push_back(std::make_unique<SeasonTicket>(record)); });
}

// The store's packs are made anew with its prices.
SpecialOffer* SeasonTicketOffers::OfferByProtoId(std::uint32_t id) const {
  for (const auto& offer : offers) {
    if (offer->conf->id != id) continue;
    // The cast holds because the constructor puts nothing but SeasonTicket in the list.
    auto& ticket = static_cast<SeasonTicket&>(*offer);
    ticket.pack_offer = G::self->billing->offers->ResolveRef(ticket.sale_conf().pack_ref);
    return &ticket;
  }
  return nullptr;
}

SpecialOffer* SeasonTicketOffers::ActiveOfferById(std::uint32_t id) const {
  SpecialOffer* offer = OfferByProtoId(id);
  return offer && offer->IsRunning() ? offer : nullptr;
}

std::vector<SpecialOffer*> SeasonTicketOffers::GetActiveOffers() const {
  std::vector<SpecialOffer*> active;
  for (const auto& offer : offers)
    if (SpecialOffer* running = ActiveOfferById(offer->conf->id)) active.push_back(running);
  return active;
}

// The ticket is the pack's own reward.
SpecialOffersManager::PurchaseRewards SeasonTicketOffers::GetRewardsForPurchase(const Offer& pack) const {
  PurchaseRewards rewards;
  // GetActiveOffers has to come first, as it also renews the pack that PurchaseIsRelevant compares
  // by sku.
  for (const SpecialOffer* offer : GetActiveOffers())
    if (offer->PurchaseIsRelevant(pack)) rewards.push_back({offer->conf->id, {}});
  return rewards;
}

}  // namespace game
