/*
 * Holds three personal sales of store packs: one with a single pack whose window depends on the
 * player's test group, one whose billing offer is its first pack, and one that offers two packs of
 * a price ladder. The last fixes its choice by storing SKUs in rewards, when it first runs or when
 * it is saved, and afterwards GetPackOffers reads them back before it looks at the ladder. An
 * ignored offer hands its lower price to the next one through previous_offer, which GetThreshold
 * reads.
 */
#include "shop/offers/personal/personal_pack_sales.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "records/analytics/shop_events.h"
#include "records/save/shop.h"
#include "shop/billing/payments_history.h"
#include "shop/offers/kinds/store_packs.h"

namespace game {

// Sale of a single pack

void SpecialOfferForYouSinglePackSale::OnFirstRun() {
  // A group that was already loaded from the save is kept, so the look does not change between
  // sessions.
  if (ab_group_index < 0 && conf->ab_test != 0) ab_group_index = G::self->ab_testing->GetGroupFromConf(conf->ab_test);
  PackSale::OnFirstRun();
}

const ConfUI& SpecialOfferForYouSinglePackSale::GetWindow() const {
  static constexpr auto NONE = std::size_t(-1);
  const auto& variants = conf->window_ab_test;
  // With two variants, group 1 takes variants[1]; group 2 and -1, which becomes the largest
  // size_t, fall back to conf->window.
  const std::size_t own = ab_group_index < 0 ? NONE : std::size_t(ab_group_index);
  return own < variants.size() ? variants[own].window : conf->window;
}

void SpecialOfferForYouSinglePackSale::LoadReward(const DataSpecialOfferForYouReward& row) {
  RememberPack(row.sku);
}

OfferPtr SpecialOfferForYouGoldenTree::GetBillingOffer() const {
  const OfferList packs = GetPackOffers();
  return packs.empty() ? nullptr : packs.front();
}

// Two packs for players who pay much

std::uint32_t SpecialOfferForYouSuperWhale::GetThreshold() const {
  constexpr std::uint32_t LARGE_PAYMENT = 20;
  const bool was_ignored = previous_offer && previous_offer->state == EnumSpecialOfferState::FinishedIgnored;
  return was_ignored ? previous_offer->GetNextMaxPayment()
                     : G::self->billing_history->GetLastPaymentAboveOrEqualThis(LARGE_PAYMENT);
}

// GetPackOffers returns the packs that were chosen; while the store lacks one, the next that fits.
OfferList SpecialOfferForYouSuperWhale::GetPackOffers() const {
  OfferList packs;
  const auto is_full = [&] { return packs.size() == MAX_PACKS_COUNT; };
  for (const ConfSpecialOfferForYouReward& chosen : rewards)
    if (const OfferPtr pack = is_full() ? nullptr : StorePacks::Resolve(chosen.pack_ref)) packs.push_back(pack);
  if (is_full()) return packs;

  const std::uint32_t threshold = GetThreshold();
  const auto& ladder = sale_conf().packs_ref;
  for (std::size_t i = 0; i < ladder.size() && !is_full(); ++i) {
    const OfferPtr pack = StorePacks::Resolve(ladder[i]);
    // The last two steps pass at any price, so a high threshold still fills the offer: with prices
    // 10, 20, 50, 100 a threshold of 20 gives 20 and 50, one of 100 gives 50 and 100.
    const bool is_of_the_last = i + MAX_PACKS_COUNT >= ladder.size();
    if (pack && (is_of_the_last || pack->usd_price >= threshold) && !StorePacks::Contains(packs, *pack))
      packs.push_back(pack);
  }
  return packs;
}

std::uint32_t SpecialOfferForYouSuperWhale::GetNextMaxPayment() const {
  const OfferList packs = GetPackOffers();
  // As a threshold, 0 lets the next offer begin at the ladder's first pack.
  return packs.size() == MAX_PACKS_COUNT ? std::min(packs[0]->usd_price, packs[1]->usd_price) : 0;
}

void SpecialOfferForYouSuperWhale::OnFirstRun() {
  for (const OfferPtr& pack : GetPackOffers()) RememberPack(pack->sku);
  PackSale::OnFirstRun();
}

const std::vector<ConfSpecialOfferForYouReward>& SpecialOfferForYouSuperWhale::GetOfferOffers() {
  // Saving an offer that still waits fixes its packs too, so a later payment does not change them.
  if (rewards.empty())
    for (const OfferPtr& pack : GetPackOffers()) RememberPack(pack->sku);
  return rewards;
}

void SpecialOfferForYouSuperWhale::LoadReward(const DataSpecialOfferForYouReward& row) {
  RememberPack(row.sku);
}

void SpecialOfferForYouSuperWhale::AnalyticsStartEventFill(EventSpecialOfferStart& event) const {
  SpecialOfferForYou::AnalyticsStartEventFill(event);
  ReportPackPrices(event, GetPackOffers());
}

bool SpecialOfferForYouSuperWhale::AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event,
                                                              const Offer* pack) const {
  ReportPackPrices(event, GetPackOffers());
  return SpecialOfferForYou::AnalyticsPurchaseEventFill(event, pack);
}

}  // namespace game
