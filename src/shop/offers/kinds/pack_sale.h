// PackSale sells packs of the store, side by side, and ends with the first one that is bought. Regular and personal
// offers sell in the same way.
#pragma once

#include <span>

#include "records/offers/multipliers.h"
#include "records/offers/packs.h"
#include "shop/offers/core/special_offer.h"

namespace game {

template <class Base>
class PackSale : public Base {
 public:
  using Base::Base;

  OfferList GetPackOffers() const override;
  OfferPtr GetBillingOffer() const override;  // the dearest
  bool PurchaseIsRelevant(const Offer& pack) const override;
  bool IsInteractive() const override;

 protected:
  virtual std::span<const ConfBillingItemRef> GetPackRefs() const = 0;

  void OnFirstRun() override { this->ShowStartUIIfInteractive(); }
  void OnPurchase(const PurchaseRequest&) override { this->SetState(EnumSpecialOfferState::FinishedPurchased); }
};

class SpecialOfferSinglePackSale final : public SpecialOfferOf<ConfSpecialOfferSinglePackSale, PackSale<SpecialOffer>> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  std::shared_ptr<OfferScheduler> MakeScheduler() const override;

 private:
  std::span<const ConfBillingItemRef> GetPackRefs() const override { return {&sale_conf().pack_ref, 1}; }
};

class SpecialOfferTwoPackSale final : public SpecialOfferOf<ConfSpecialOfferTwoPackSale, PackSale<SpecialOffer>> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  std::shared_ptr<OfferScheduler> MakeScheduler() const override;

 private:
  std::span<const ConfBillingItemRef> GetPackRefs() const override { return sale_conf().pack_ref; }
  void AnalyticsStartEventFill(EventSpecialOfferStart& event) const override;
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer* pack) const override;
  bool CheckShouldShowUI() override { return came_unasked = true; }

  bool came_unasked = false;  // its window, at least once
};

class SpecialOfferSofa final : public SpecialOfferOf<ConfSpecialOfferSofa, PackSale<SpecialOffer>> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  std::shared_ptr<OfferScheduler> MakeScheduler() const override;

 private:
  std::span<const ConfBillingItemRef> GetPackRefs() const override { return sale_conf().packs_ref; }
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer* pack) const override;
};

// SpecialOfferGoldenTree gives its coins at once and then day by day. It shows its first pack alone.
class SpecialOfferGoldenTree final : public SpecialOfferOf<ConfSpecialOfferGoldenTree, PackSale<SpecialOffer>> {
 public:
  using SpecialOfferOf::SpecialOfferOf;
  OfferPtr GetBillingOffer() const override;

 private:
  std::span<const ConfBillingItemRef> GetPackRefs() const override { return sale_conf().packs_ref; }
};

// ReportPackPrices tells the prices of the packs in the reports of offers with several.
template <class Event>
void ReportPackPrices(Event& event, const OfferList& packs) {
  if (packs.size() > 0) event.offer_pack_1 = packs[0]->usd_price;
  if (packs.size() > 1) event.offer_pack_2 = packs[1]->usd_price;
  if (packs.size() > 2) event.offer_pack_3 = packs[2]->usd_price;
}

}  // namespace game
