// SpecialOfferDressSale sells packs with a dress, which is put on at once. A scene leads up to it, and another follows.
#pragma once

#include "records/offers/packs.h"
#include "shop/offers/kinds/pack_sale.h"

namespace game {

class SpecialOfferDressSale final : public SpecialOfferOf<ConfSpecialOfferDressSale, PackSale<SpecialOffer>> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  std::shared_ptr<OfferScheduler> MakeScheduler() const override;
  const ConfBillingItemRef& GetRelevantBillingItemRef(const Offer& pack) const;  // or else the first
  bool IsInteractive() const override;                                           // also while the store can't be asked
  void ShowOfferWindow(std::function<void()> and_then) override;                 // it doesn't call back
  void ShowCompleteDialog() override;

 private:
  std::span<const ConfBillingItemRef> GetPackRefs() const override { return sale_conf().pack_ref; }
  void OnFirstRun() override;
  void OnPurchase(const PurchaseRequest& request) override;
  void OnFinish() override;
  void ShowStartUI() override;
  bool CheckShouldShowUI() override;
  void ShowWindowImpl(bool wait_other_ui) override;
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer* pack) const override;

  bool is_first_run = false;  // its window hasn't opened since it began
};

}  // namespace game
