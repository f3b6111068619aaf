// Interface between the manager of special offers and those that look after one sort of them.
#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "records/offers/base.h"
#include "shop/billing/offer.h"

namespace game {

class M3GameSession;
class OfferScheduler;
class OfferSchedulerDebug;
class SpecialOffer;
class UIQueue;
struct DataGame;
struct PurchaseRequest;
struct SpecialOffersShared;

class SpecialOffersSubManagerBase {
 public:
  using PurchaseRewards = std::vector<std::pair<std::uint32_t, std::vector<ItemAmount>>>;  // by the offers' ids

  SpecialOffersSubManagerBase(const ConfSpecialOffersPlan& plan, SpecialOffersShared& shared)
      : plan(plan), shared(shared) {}
  virtual ~SpecialOffersSubManagerBase() = default;

  virtual bool Check(bool can_start_offers) = 0;  // whether an offer has begun
  virtual void Load(DataGame& state) = 0;
  virtual void Save(DataGame& state) = 0;

  virtual SpecialOffer* OfferByProtoId(std::uint32_t id) = 0;
  virtual std::vector<SpecialOffer*> GetOffers() const = 0;
  virtual std::vector<SpecialOffer*> GetActiveOffers() const = 0;
  SpecialOffer* ActiveOfferByProtoId(std::uint32_t id) const;
  SpecialOffer* ActiveOfferFromGroup(EnumSpecialOfferGroup group) const;
  virtual SpecialOffer* FindBegun(std::uint32_t id) const = 0;  // its latest run, which may be over
  virtual void ResetOffer(std::uint32_t) {}
  virtual OfferSchedulerDebug& GetDebugScheduler(SpecialOffer& offer) = 0;  // decides about this offer from now on

  // Events that running offers hear of
  void OnM3Win(UIQueue& uis, M3GameSession& game);
  void OnEnterIdle();
  void OnBillingPurchaseIntention(const Offer& pack);

  // Purchases, which also concern offers that ended while they were being paid for
  virtual void OnBillingPurchase(const PurchaseRequest& request);
  OfferPtr GetSoldOffer(OfferPtr pack) const;
  PurchaseRewards GetRewardsForPurchase(const Offer& pack) const;
  std::vector<SpecialOffer*> GetSellers(const Offer& pack) const;

  virtual void RefreshActiveList() = 0;  // and tells who listens

 protected:
  void WrapSchedulerWithDLCCheck(SpecialOffer& offer) const;
  // IsMissing is true for an offer that a release has removed, and for one whose kind or window this version lacks.
  static bool IsMissing(std::uint32_t offer_id);
  // A scheduler that the servers can command, in this one's place.
  static OfferSchedulerDebug& MakeDebugScheduler(std::shared_ptr<OfferScheduler>& scheduler);

  const ConfSpecialOffersPlan& plan;
  SpecialOffersShared& shared;
};

}  // namespace game
