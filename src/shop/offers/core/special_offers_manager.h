// SpecialOffersManager answers for all special offers: the regular ones of the plan, and the personal ones that follow
// what the player spends. Once a second it lets them begin, end and show their windows.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "save/persistent.h"
#include "shop/offers/core/special_offers_shared.h"
#include "shop/offers/core/special_offers_sub_manager.h"

namespace game {

class SpecialOffersManager final : public IPersistent {
 public:
  enum class EnumTickResult : std::int32_t { NONE = 0, START_OFFER = 1, SHOW_OFFER_UI = 2 };
  using PurchaseRewards = SpecialOffersSubManagerBase::PurchaseRewards;

  explicit SpecialOffersManager(const ConfSpecialOffersPlan& plan);
  void Destroy();  // it hears of no more purchases

  EnumTickResult Tick(bool can_start_offers);  // at most once a second, with and without leave to begin
  void Check(bool can_start_offers);
  bool CheckCompleteUI();  // whether an offer that has ended shows something
  void SetUIShowingLimiter(Limiter& limiter) { shared.ui_showing_limiter = &limiter; }
  [[nodiscard]] Subscription SubscribeToRefresh(std::function<void()> listener) {
    return shared.OnOffersRefreshed.Subscribe(std::move(listener));
  }

  // The regular offers come first.
  std::vector<SpecialOffer*> GetOffers() const;
  std::vector<SpecialOffer*> GetActiveOffers() const;
  SpecialOffer* OfferByProtoId(std::uint32_t id) const;  // also one that doesn't run
  SpecialOffer* ActiveOfferById(std::uint32_t id) const;
  SpecialOffer* FindBegun(std::uint32_t id) const;  // its latest run, which may be over
  SpecialOffer* ActiveOfferFromGroup(EnumSpecialOfferGroup group) const;
  bool OfferByGroupCheckState(EnumSpecialOfferGroup group, EnumSpecialOfferState expected_state) const;
  bool OfferByIDCheckState(std::uint32_t id, EnumSpecialOfferState expected_state) const;
  void ResetOffer(std::uint32_t id);  // as if it had never run
  SpecialOffersSubManagerBase* SubManagerOf(const SpecialOffer& offer) const;
  template <class SubManager>
  SubManager* GetSubManager() const {
    for (const auto& manager : sub_managers)
      if (auto* const found = dynamic_cast<SubManager*>(manager.get())) return found;
    return nullptr;
  }

  // Events of the game
  void OnM3Win(UIQueue& uis, M3GameSession& game);
  void OnEnterIdle();
  void OnBillingPurchaseIntention(const Offer& pack);
  void OnBillingPurchase(const PurchaseRequest& request);

  // Changes that running offers make to purchases
  OfferPtr ReplaceOffer(const OfferPtr& pack) const;  // what the bank shows in its place
  OfferPtr GetSoldOffer(const OfferPtr& pack) const;  // what a payment for it buys; none: nothing any more
  PurchaseRewards GetRewardsForPurchase(const Offer& pack) const;
  // Click tracking decides whether a purchase that begins counts as a click on its offer.
  void MonitoringClickAutoTrackingEnable() { tracks_clicks = true; }
  void MonitoringClickAutoTrackingDisable() { tracks_clicks = false; }

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  const ConfSpecialOffersPlan& plan;

 private:
  SpecialOffersShared shared;
  std::vector<std::unique_ptr<SpecialOffersSubManagerBase>> sub_managers;
  std::uint32_t prev_stamp = 0;        // of the last tick without leave to begin offers
  std::uint32_t prev_start_stamp = 0;  // of the last one with it
  bool tracks_clicks = true;
  Subscription on_purchase, on_intention;
};

struct SideActivity MakeSideActivity(SpecialOffersManager& offers);  // side_activity.cpp

}  // namespace game
