// A golden box fills with each victory. From a certain amount on its pack may be bought, which gives what the box
// holds.
#pragma once

#include "records/offers/packs.h"
#include "records/offers/personal.h"
#include "shop/offers/core/special_offer.h"
#include "shop/offers/personal/special_offer_for_you.h"

namespace game {

template <class Conf, class Base>
class GoldenBoxOf : public SpecialOfferOf<Conf, Base> {
 public:
  using SpecialOfferOf<Conf, Base>::SpecialOfferOf;

  std::int64_t total_points() const;  // that it holds
  std::int64_t shown_points() const;  // when its window was last open
  OfferPtr pack_offer() const;        // a copy that gives them; none: the store lacks it
  OfferList GetPackOffers() const override;
  OfferPtr GetBillingOffer() const override;  // none before it holds enough
  OfferPtr GetSoldOffer(const OfferPtr& pack) const override;
  bool PurchaseIsRelevant(const Offer& pack) const override;
  bool IsInteractive() const override;  // there is something in it
  void OnHUDIconClick(bool wait_other_ui) override;

 protected:
  struct Windows {
    const char *usual, *full, *claim;
  };
  virtual Windows GetWindows() const = 0;

  void OnFirstRun() override;
  void OnEnterIdle() override;
  void OnM3Win(UIQueue& uis, M3GameSession& game) override;
  void OnPurchase(const PurchaseRequest&) override { this->SetState(EnumSpecialOfferState::FinishedPurchased); }
  void OnFinish() override;
  void ShowWindowImpl(bool wait_other_ui) override;

 private:
  inline static bool once_remind = false;  // a window was shown since the program has started
};

class SpecialOfferGoldenBox final : public GoldenBoxOf<ConfSpecialOfferGoldenBox, SpecialOffer> {
 public:
  using GoldenBoxOf::GoldenBoxOf;

 private:
  Windows GetWindows() const override { return {"UIGoldenBox", "UIGoldenBoxFull", "UIGoldenBoxClaim"}; }
};

class SpecialOfferForYouGoldenBox final : public GoldenBoxOf<ConfSpecialOfferForYouGoldenBox, SpecialOfferForYou> {
 public:
  using GoldenBoxOf::GoldenBoxOf;

 private:
  Windows GetWindows() const override {
    return {"UIGoldenBoxForYou", "UIGoldenBoxForYouFull", "UIGoldenBoxForYouClaim"};
  }
  void OnFirstRun() override {
    have_icon = false;  // until something is in it
    GoldenBoxOf::OnFirstRun();
  }
};

}  // namespace game
