// A golden box fills with each victory. From a certain amount on its pack may be bought, which gives what the box
// holds.
#pragma once

#include "records/offers/packs.h"
#include "records/offers/personal.h"
#include "shop/offers/core/special_offer.h"
#include "shop/offers/personal/special_offer_for_you.h"

namespace game {

// IGoldenBox is what the windows of either kind of box need to know.
class IGoldenBox {
 public:
  virtual std::int64_t total_points() const = 0;   // that it holds
  virtual std::int64_t shown_points() const = 0;   // when its window was last open
  virtual std::int64_t points_max() const = 0;     // that it can hold
  virtual std::int64_t unlock_points() const = 0;  // from which on it is sold
  virtual void SetShownPoints(std::int64_t points) = 0;
  virtual std::int64_t GetPointsFor(const M3GameSession& game) const = 0;  // that winning it puts in
  virtual void Fill(const M3GameSession& game) = 0;                        // with those; a window shows it later

 protected:
  ~IGoldenBox() = default;
};

template <class Conf, class Base>
class GoldenBoxOf : public SpecialOfferOf<Conf, Base>, public IGoldenBox {
 public:
  using SpecialOfferOf<Conf, Base>::SpecialOfferOf;

  std::int64_t total_points() const override;
  std::int64_t shown_points() const override;
  std::int64_t points_max() const override { return this->conf->points_max; }
  std::int64_t unlock_points() const override { return this->sale_conf().unlock; }
  void SetShownPoints(std::int64_t points) override;
  std::int64_t GetPointsFor(const M3GameSession& game) const override;
  void Fill(const M3GameSession& game) override;
  OfferPtr pack_offer() const;  // a copy that gives them; none: the store lacks it
  OfferList GetPackOffers() const override;
  OfferPtr GetBillingOffer() const override;  // none before it holds enough
  OfferPtr GetSoldOffer(const OfferPtr& pack) const override;
  bool CanHonour() const override { return GetBillingOffer() != nullptr; }  // a box that has begun anew is empty
  bool PurchaseIsRelevant(const Offer& pack) const override;                // once it holds enough
  bool IsInteractive() const override;                                      // there is something in it, and it is sold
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
  std::int64_t unseen_points = 0;          // of the last victory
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
