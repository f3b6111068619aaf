// Personal offers with several packs, each of which may be bought once. The player's limits remember which are.
#pragma once

#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/offers/personal.h"
#include "records/shared/limits_enums.h"
#include "shop/offers/personal/special_offer_for_you.h"

namespace game {

class MultiPackOffer : public SpecialOfferForYou {
 public:
  using SpecialOfferForYou::SpecialOfferForYou;

  bool IsPurchasedGood(std::int32_t index) const;  // a step, by its place among the limits
  bool IsPackBought(std::size_t index) const;      // by its place among the packs that the store has
  OfferList GetPackOffers() const override;
  OfferPtr GetBillingOffer() const override;  // the dearest that is left
  bool PurchaseIsRelevant(const Offer& pack) const override;
  bool IsInteractive() const override;
  EnumSpecialOfferState GetFinishedState() const override;

 protected:
  virtual const std::vector<ConfBillingItemRef>& GetPackRefs() const = 0;
  virtual const std::vector<EnumLimit>& GetSteps() const = 0;  // first those of the packs, in their order
  struct PackStep {
    OfferPtr pack;
    std::size_t index;  // among the steps
  };
  std::vector<PackStep> GetPacksLeft() const;  // that weren't bought yet
  bool AreAllStepsDone() const;
  void MarkStep(std::size_t index);
  void ManualAnalyticsPurchaseEvent(std::uint32_t usd, std::uint32_t coins, const std::string& sku,
                                    const std::string& transaction_id) const;

  void OnFirstRun() override;
  void OnPurchase(const PurchaseRequest& request) override;
  virtual void OnStepDone() = 0;
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase&, const Offer*) const override { return false; }
};

// SpecialOfferForYouThreeSteps has one step that is paid with coins. A player who has done all of them draws a last
// reward.
class SpecialOfferForYouThreeSteps final : public SpecialOfferOf<ConfSpecialOfferForYouThreeSteps, MultiPackOffer> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  bool IsGoodBought() const { return IsPurchasedGood(std::int32_t(sale_conf().limits.size()) - 1); }
  bool IsInteractive() const override;
  bool CheckPurchases();  // whether all is done; the last reward is granted then
  bool BuyGood();         // false: there are too few coins, or it is bought already, or not available
  void ShowCompleteDialog() override;

  SettledItems final_reward;  // empty until it is drawn
  Event<const ItemAmount&> OnGetFinalReward;

 private:
  const std::vector<ConfBillingItemRef>& GetPackRefs() const override { return sale_conf().packs_ref; }
  const std::vector<EnumLimit>& GetSteps() const override { return sale_conf().limits; }
  void OnFirstRun() override;
  void OnStepDone() override;
  void OnFinish() override;
};

class SpecialOfferForYouGiftsForPay final : public SpecialOfferOf<ConfSpecialOfferForYouGiftsForPay, MultiPackOffer> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  bool CheckPurchases() const;  // all are bought that the store has
  void TryFinished();           // its window has shown the last gift

 private:
  const std::vector<ConfBillingItemRef>& GetPackRefs() const override { return sale_conf().packs_ref; }
  const std::vector<EnumLimit>& GetSteps() const override { return sale_conf().limits; }
  void OnStepDone() override;
  void OnEnterIdle() override { TryFinished(); }
};

}  // namespace game
