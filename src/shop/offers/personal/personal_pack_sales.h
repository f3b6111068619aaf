// Personal offers that sell their packs as the regular ones do.
#pragma once

#include "records/offers/personal.h"
#include "shop/offers/kinds/pack_sale.h"
#include "shop/offers/personal/special_offer_for_you.h"

namespace game {

// SpecialOfferForYouSinglePackSale has a window and an icon that depend on the group in its test.
class SpecialOfferForYouSinglePackSale final
    : public SpecialOfferOf<ConfSpecialOfferForYouSinglePackSale, PackSale<SpecialOfferForYou>> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  std::int32_t GetGroup() const override { return ab_group_index; }  // chosen when it first runs
  std::string GetIcon() const override { return OfGroup(conf->layout_ab_test, conf->panel_icon); }
  std::string GetIconRelativePath() const override {
    return OfGroup(conf->icon_relative_path_ab_test, conf->icon_relative_path);
  }
  std::string GetTimerRelativePath() const override {
    return OfGroup(conf->timer_relative_path_ab_test, conf->timer_relative_path);
  }
  void LoadReward(const DataSpecialOfferForYouReward& row) override;

 private:
  template <class T>
  const T& OfGroup(const std::vector<T>& variants, const T& usual) const {
    const bool has_own = ab_group_index >= 0 && ab_group_index < std::ssize(variants);
    return has_own ? variants[std::size_t(ab_group_index)] : usual;
  }
  std::span<const ConfBillingItemRef> GetPackRefs() const override { return {&sale_conf().pack_ref, 1}; }
  void OnFirstRun() override;
  const ConfUI& GetWindow() const override;
};

class SpecialOfferForYouGoldenTree final
    : public SpecialOfferOf<ConfSpecialOfferForYouGoldenTree, PackSale<SpecialOfferForYou>> {
 public:
  using SpecialOfferOf::SpecialOfferOf;
  OfferPtr GetBillingOffer() const override;  // the first

 private:
  std::span<const ConfBillingItemRef> GetPackRefs() const override { return sale_conf().packs_ref; }
};

// Two packs of a ladder, from where the player last paid. They stay the same until the offer ends.
class SpecialOfferForYouSuperWhale final
    : public SpecialOfferOf<ConfSpecialOfferForYouSuperWhale, PackSale<SpecialOfferForYou>> {
 public:
  static constexpr std::size_t MAX_PACKS_COUNT = 2;

  using SpecialOfferOf::SpecialOfferOf;

  OfferList GetPackOffers() const override;
  std::uint32_t GetNextMaxPayment() const;  // the price of the cheaper one; 0 without two
  const std::vector<ConfSpecialOfferForYouReward>& GetOfferOffers() override;
  void LoadReward(const DataSpecialOfferForYouReward& row) override;

  const SpecialOfferForYouSuperWhale* previous_offer = nullptr;  // the player's last offer, if it was one of these

 private:
  std::span<const ConfBillingItemRef> GetPackRefs() const override { return sale_conf().packs_ref; }
  std::uint32_t GetThreshold() const;  // the price from which on packs are offered
  void OnFirstRun() override;
  void AnalyticsStartEventFill(EventSpecialOfferStart& event) const override;
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer* pack) const override;
};

}  // namespace game
