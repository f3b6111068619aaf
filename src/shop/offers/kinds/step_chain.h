// StepChain gives its rewards one after the other: some steps are free, others are packs of the store. A counter in the
// player's limits says how many are taken, and with the last one the offer ends as bought.
#pragma once

#include <cstddef>
#include <optional>
#include <span>

#include "progression/inventory/limits.h"
#include "records/analytics/report.h"
#include "records/offers/packs.h"
#include "records/offers/personal.h"
#include "shop/offers/core/special_offer.h"
#include "shop/offers/personal/special_offer_for_you.h"

namespace game {

template <class Base>
class StepChain : public Base {
 public:
  using Base::Base;
  std::uint32_t GetLimitValue() const;  // of the counter: the number of the present step
  bool IsPurchasedGood(std::int32_t index) const { return index < std::int32_t(GetLimitValue()); }
  bool CheckPurchases() const;  // all are taken
  bool ClaimReward();           // false: the present step isn't free

  bool PurchaseIsRelevant(const Offer& pack) const override;  // of any step
  bool IsInteractive() const override;
  EnumSpecialOfferState GetFinishedState() const override;
  bool HasSteps() const override { return true; }
  void OnSuccessfulPurchase() override { IncLimit(); }

 protected:
  virtual LimitId GetCounter() const = 0;
  virtual std::size_t GetStepsCount() const = 0;
  virtual std::optional<ItemList> GetFreeRewards(std::size_t step) const = 0;  // none: it is paid
  virtual Poly<AnalyticsEvent> MakeClaimEvent() const = 0;
  virtual void SendAnalyticsWithRewardOrder() const = 0;

  void OnFirstRun() override;
  void OnPurchase(const PurchaseRequest& request) override;
  void OnFinish() override;

 private:
  void IncLimit();
  void OnStepTaken();
};

// A chain whose steps hold items or a pack, for everybody or for one player.
template <class Conf, class Base>
class TreasuryOf : public SpecialOfferOf<Conf, StepChain<Base>> {
 public:
  using SpecialOfferOf<Conf, StepChain<Base>>::SpecialOfferOf;

  OfferList GetPackOffers() const override;
  OfferPtr GetBillingOffer() const override;  // of the present step; none when that is free
  bool IsInteractive() const override;
  std::span<const ConfSPecialOfferTreasuryReward> GetRewards() const;  // the steps that are left

 protected:
  std::size_t GetStepsCount() const override { return this->sale_conf().rewards.size(); }
  std::optional<ItemList> GetFreeRewards(std::size_t step) const override;
  void SendAnalyticsWithRewardOrder() const override;
};

class SpecialOfferTreasury final : public TreasuryOf<ConfSpecialOfferTreasury, SpecialOffer> {
 public:
  using TreasuryOf::TreasuryOf;

  std::shared_ptr<OfferScheduler> MakeScheduler() const override;

 private:
  LimitId GetCounter() const override { return {sale_conf().reward_counter_limits, conf->id}; }
  Poly<AnalyticsEvent> MakeClaimEvent() const override;
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer* pack) const override;
};

class SpecialOfferForYouTreasury final : public TreasuryOf<ConfSpecialOfferForYouTreasury, SpecialOfferForYou> {
 public:
  using TreasuryOf::TreasuryOf;

 private:
  LimitId GetCounter() const override { return sale_conf().reward_counter_limits; }
  Poly<AnalyticsEvent> MakeClaimEvent() const override;
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase&, const Offer*) const override { return false; }
};

// A ladder of packs; those without a price are free steps.
class SpecialOfferBlackFriday21 final : public SpecialOfferOf<ConfSpecialOfferBlackFriday21, StepChain<SpecialOffer>> {
 public:
  using SpecialOfferOf::SpecialOfferOf;
  OfferList GetPackOffers() const override;
  OfferPtr GetNextPack() const override;

 private:
  LimitId GetCounter() const override { return sale_conf().reward_counter_limits; }
  std::size_t GetStepsCount() const override;
  std::optional<ItemList> GetFreeRewards(std::size_t step) const override;
  Poly<AnalyticsEvent> MakeClaimEvent() const override;
  void SendAnalyticsWithRewardOrder() const override;
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase&, const Offer*) const override { return false; }
};

// Tells of the ladder.
class SpecialOfferBlackFriday21Announce final : public SpecialOfferOf<ConfSpecialOfferBlackFriday21Announce> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

 private:
  void OnFirstRun() override { ShowAtOnce(); }
};

}  // namespace game
