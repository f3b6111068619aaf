/*
 * Turns a personal offer's lasting state into a save row and back, and keeps the SKUs of the packs
 * it was given. LoadForYou empties rewards, so LoadReward must add the saved packs after it.
 */
#include "shop/offers/personal/special_offer_for_you.h"

#include <algorithm>

#include "records/analytics/shop_events.h"
#include "records/save/shop.h"
#include "save/configs.h"

namespace game {

DataSpecialOfferForYou SpecialOfferForYou::SaveForYou(std::uint32_t data_id) const {
  DataSpecialOfferForYou row;
  row.id = data_id;
  row.proto_id = conf->id;
  row.state = state;
  row.start_stamp = start_stamp;
  row.finish_stamp = finish_stamp;
  row.ab_group_index = ab_group_index;
  row.plan_id = plan ? plan->id : 0;
  return row;
}

void SpecialOfferForYou::LoadForYou(const DataSpecialOfferForYou& row) {
  rewards.clear();
  state = row.state;
  start_stamp = row.start_stamp;
  finish_stamp = row.finish_stamp;
  ab_group_index = row.ab_group_index;
  // A row with plan_id 0 leaves the plan that the offer already has.
  if (row.plan_id != 0) plan = G::self->conf->Find<ConfSpecialOfferPlanForYou>(row.plan_id);
}

void SpecialOfferForYou::RememberPack(const std::string& sku) {
  // rewards keeps the order in which SKUs were first added; a repeated one changes nothing.
  if (std::ranges::any_of(rewards, [&](const auto& known) { return known.pack_ref.explicit_sku == sku; })) return;
  rewards.emplace_back().pack_ref.explicit_sku = sku;
}

void SpecialOfferForYou::AnalyticsStartEventFill(EventSpecialOfferStart& event) const {
  if (plan) event.plan_id = plan->id;
}

bool SpecialOfferForYou::AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer*) const {
  if (plan) event.plan_id = plan->id;
  return true;
}

}  // namespace game
