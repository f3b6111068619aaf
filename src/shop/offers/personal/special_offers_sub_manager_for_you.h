// SpecialOffersSubManagerForYou leads each player along a chain of personal offers, one at a time. A plan has a chain
// for each category of payers; what follows an offer depends on whether it was bought, and a purchase may lift the
// player into a higher category.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "records/save/shop.h"
#include "shop/billing/user_rfm.h"
#include "shop/offers/core/special_offers_sub_manager.h"

namespace game {

class SpecialOfferForYou;

class SpecialOffersSubManagerForYou final : public SpecialOffersSubManagerBase {
 public:
  SpecialOffersSubManagerForYou(const ConfSpecialOffersPlan& plan, SpecialOffersShared& shared);
  ~SpecialOffersSubManagerForYou() override;

  SpecialOfferForYou* GetActiveOffer() const { return active_offer; }
  bool StartOffer(SpecialOfferForYou& offer);  // false: its conditions don't hold, or it runs

  bool Check(bool can_start_offers) override;
  void OnBillingPurchase(const PurchaseRequest& request) override;
  void Load(DataGame& state) override;
  void Save(DataGame& state) override;
  SpecialOffer* OfferByProtoId(std::uint32_t id) override;  // made when there is none yet
  SpecialOffer* FindBegun(std::uint32_t id) const override;
  std::vector<SpecialOffer*> GetOffers() const override;
  std::vector<SpecialOffer*> GetActiveOffers() const override;
  OfferSchedulerDebug& GetDebugScheduler(SpecialOffer& offer) override;
  void RefreshActiveList() override;

  EnumPlayerRFMCategory player_rfm = EnumPlayerRFMCategory::Uncategorized;

 private:
  using Group = ConfSpecialOfferPlayByRFMGroup;
  struct Step {  // an offer's place in the plan
    const Group* group;
    const ConfSpecialOfferForYouMap* map;
  };

  // The plan
  static bool LeadsOn(const ConfSpecialOfferPlanForYou& plan);
  const ConfSpecialOfferPlanForYou& ChoisePlan() const;
  bool HasPlan() const;  // false: no offer begins
  void InitOffersList();
  std::optional<Step> FindStep(std::uint32_t offer_id) const;
  const ConfSpecialOfferForYou* GetFromPool(EnumPlayerRFMCategory category) const;  // the first of its chain
  EnumPlayerRFMCategory DefaultRFMBasedOnHistory() const;

  // Offers
  SpecialOfferForYou& CreateOffer(const ConfSpecialOfferForYou& conf);
  void Replace(SpecialOfferForYou& offer);  // it is the present one of its id
  SpecialOfferForYou* FindIncoming() const;
  const SpecialOfferForYou* LastStarted() const;  // or over; none in the beginning

  // The chain
  void FollowTheClock() const;
  bool CheckFinish();
  bool CheckStart();
  bool StartFromPool();
  bool StartIncomingOffer(SpecialOfferForYou& offer);
  bool TrySkipIncomingOffer(SpecialOfferForYou& offer);
  void MakeIncomingFromPool();
  void PrepareNextIncomingOffer(const Step& step, const SpecialOfferForYou& last, std::uint32_t earliest);
  const ConfSpecialOfferForYou* ChooseNext(const Step& step, const SpecialOfferForYou& last) const;
  static std::uint32_t GetNextOfferStartStamp(const Step& step, const SpecialOfferForYou& last);
  bool IsBreakQueue(const Group& group) const;
  void Enqueue(SpecialOfferForYou& offer, std::uint32_t start_stamp);
  void ClearHistory(const SpecialOfferForYou& offer);
  void ChangePauseForIncomingOffer();
  EnumPlayerRFMCategory GetRFMForPlayer() const;  // as it is saved

  const ConfSpecialOfferPlanForYou* plan_for_you;
  std::shared_ptr<OfferScheduler> scheduler;              // decides about all of them
  std::vector<std::unique_ptr<SpecialOfferForYou>> all;   // since the save was loaded
  std::vector<SpecialOfferForYou*> offers;                // the present one of each id
  std::vector<SpecialOfferForYou*> offers_queue;          // the history, the oldest first; the last may be incoming
  std::vector<DataSpecialOfferForYou> of_later_versions;  // rows of offers that this version can't show
  SpecialOfferForYou* active_offer = nullptr;
  const RFMBasedOnSpending rfm_calc;
};

}  // namespace game
