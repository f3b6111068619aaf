// SpecialOfferForYou is an offer that a personal plan has chosen for the player.
#pragma once

#include <vector>

#include "shop/offers/core/special_offer.h"

namespace game {

struct DataSpecialOfferForYou;
struct DataSpecialOfferForYouReward;

class SpecialOfferForYou : public SpecialOffer {
 public:
  explicit SpecialOfferForYou(const ConfSpecialOfferForYou& conf) : SpecialOffer(conf) {}

  DataSpecialOfferForYou SaveForYou(std::uint32_t data_id) const;
  void LoadForYou(const DataSpecialOfferForYou& row);
  virtual const std::vector<ConfSpecialOfferForYouReward>& GetOfferOffers() { return rewards; }  // to be saved
  virtual void LoadReward(const DataSpecialOfferForYouReward&) {}

  const ConfSpecialOfferPlanForYou* plan = nullptr;  // none: it was made without
  std::int32_t ab_group_index = -1;                  // -1: not chosen yet

 protected:
  void AnalyticsStartEventFill(EventSpecialOfferStart& event) const override;
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer* pack) const override;
  void RememberPack(const std::string& sku);  // once

  std::vector<ConfSpecialOfferForYouReward> rewards;  // packs that were chosen, by their SKU
};

}  // namespace game
