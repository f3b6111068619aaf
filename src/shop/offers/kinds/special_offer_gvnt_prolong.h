// SpecialOfferGvntProlong sells more time for a live event that ends.
#pragma once

#include "records/offers/multipliers.h"
#include "shop/offers/kinds/pack_sale.h"

namespace game {

class GvntBase;

class SpecialOfferGvntProlong final : public SpecialOfferOf<ConfSpecialOfferGvntProlong, PackSale<SpecialOffer>> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  // MorePercent is what the offer that follows a purchase adds to the event's rewards; 0 where none can follow.
  static std::int64_t MorePercent(const ConfSpecialOfferGvntProlong& conf);

  bool CanHonour() const override { return FindGvnt() != nullptr; }
  bool IsInteractive() const override { return CanHonour() && PackSale::IsInteractive(); }

 private:
  std::span<const ConfBillingItemRef> GetPackRefs() const override { return {&sale_conf().pack_ref, 1}; }
  GvntBase* FindGvnt() const;  // that can go on
  void OnFirstRun() override;
  void OnPurchase(const PurchaseRequest& request) override;
  void ProlongGvnt(GvntBase& gvnt) const;
  void TryRunXMultiplySpecialOffer() const;
};

}  // namespace game
