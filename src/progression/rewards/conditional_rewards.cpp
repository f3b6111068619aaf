#include "progression/rewards/conditional_rewards.h"

#include <algorithm>

#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/progression/conditional_rewards.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"
#include "shop/billing/billing.h"
#include "shop/billing/purchase_request.h"

namespace game {
namespace {

template <class Type>
bool AcceptsSubtype(const std::vector<Type>& types, std::int32_t subtype) {
  return types.empty() || std::ranges::find(types, Type(subtype)) != types.end();
}

template <class Spec, class Test>
ItemList RewardOfFirst(const std::vector<Spec>& specs, Test fits) {
  const auto spec = std::ranges::find_if(specs, fits);
  return spec == specs.end() ? ItemList() : spec->reward;
}

// No places are all places, and two are a range.
bool ContainsPlace(const std::vector<std::uint32_t>& places, std::uint32_t place) {
  if (places.empty()) return true;
  return places.size() == 1 ? place == places[0] : places[0] <= place && place <= places[1];
}

// MatchReward returns nothing for a node that is about other subtypes. A node about this one decides, even if it gives
// no reward.
std::optional<ItemList> MatchReward(const Poly<ConfConditionalRewardNode>& node, std::int32_t subtype,
                                    std::uint32_t arg, std::optional<bool> is_vip) {
  const auto by_progress = [&](const auto& spec) {
    return spec.progress == arg && (!is_vip || spec.is_vip == *is_vip);
  };
  const auto by_place = [&](const auto& spec) { return ContainsPlace(spec.places, arg); };

  if (const auto* gvnt = node.as<ConfConditionalRewardGvntNode>(); gvnt && AcceptsSubtype(gvnt->types, subtype))
    return RewardOfFirst(gvnt->progress_rewards, by_progress);
  if (const auto* pass = node.as<ConfConditionalRewardBattlePassNode>(); pass && AcceptsSubtype(pass->types, subtype))
    return RewardOfFirst(pass->progress_rewards, by_progress);
  if (const auto* tmnt = node.as<ConfConditionalRewardTmntPlaceNode>(); tmnt && AcceptsSubtype(tmnt->types, subtype))
    return RewardOfFirst(tmnt->place_rewards, by_place);
  if (const auto* tmnt = node.as<ConfConditionalRewardTmntMilestoneNode>();
      tmnt && AcceptsSubtype(tmnt->types, subtype))
    return RewardOfFirst(tmnt->milestone_rewards, [&](const auto& spec) { return spec.milestone == arg; });
  if (const auto* contest = node.as<ConfConditionalRewardContestPlaceNode>())
    return RewardOfFirst(contest->place_rewards, by_place);
  if (const auto* contest = node.as<ConfConditionalRewardContestStageNode>())
    return RewardOfFirst(contest->stage_rewards, [&](const auto& spec) { return spec.stage == arg; });
  return std::nullopt;
}

}  // namespace

ConditionalRewards::ConditionalRewards(Configs& configs, const Billing* billing, IInventory& inventory)
    : configs(configs), billing(billing), inventory(inventory) {
  configs.Foreach<ConfConditionalRewards>(
      [this](const ConfConditionalRewards& campaign) { list.push_back(&campaign); });
}

ConditionalRewards::Result ConditionalRewards::WhatIsAvailable(const ItemList& reward) const {
  const SettledItems available = Inventory::OpenBoosterBoxIfExists(reward, configs);
  return available.empty() ? std::nullopt : std::optional(available);
}

const ConfConditionalRewards* ConditionalRewards::FindFirstAvailableReward() const {
  for (const ConfConditionalRewards* campaign : list)
    if (CheckVEXACondition(campaign->availability_condition)) return campaign;
  return nullptr;
}

ConditionalRewards::Result ConditionalRewards::TryGetActivityReward(EnumActivityType type, std::int32_t subtype,
                                                                    std::uint32_t arg,
                                                                    std::optional<bool> is_vip) const {
  const ConfConditionalRewards* const campaign = FindFirstAvailableReward();
  if (!campaign) return {};
  const auto& activities = campaign->activities_nodes;
  const auto activity = std::ranges::find(activities, type, &ConfConditionalRewardActivityNode::activity_type);
  if (activity == activities.end()) return {};
  for (const auto& node : activity->reward_nodes)
    if (const auto reward = MatchReward(node, subtype, arg, is_vip)) return WhatIsAvailable(*reward);
  return {};
}

ConditionalRewards::Result ConditionalRewards::TryGetBillingPaymentReward(const Offer& offer) const {
  const ConfConditionalRewards* const campaign = billing ? FindFirstAvailableReward() : nullptr;
  if (!campaign) return {};
  for (const ConfConditionalRewardBillingPaymentNode& node : campaign->billing_payments_nodes)
    if (const OfferPtr pack = billing->offers->ResolveRef(node.pack_ref); pack && pack->sku == offer.sku)
      return WhatIsAvailable(node.reward);
  return {};
}

ConditionalRewards::Result ConditionalRewards::TryApplyActivityReward(EnumActivityType type, std::uint32_t activity_id,
                                                                      std::int32_t subtype, std::uint32_t arg,
                                                                      std::optional<bool> is_vip) {
  return Apply(TryGetActivityReward(type, subtype, arg, is_vip), {type, activity_id}, Queueing::Merged);
}

ConditionalRewards::Result ConditionalRewards::TryApplyBillingPaymentReward(const PurchaseRequest& request) {
  if (!request.offer) return {};
  return Apply(TryGetBillingPaymentReward(*request.offer), {.payment_transaction_id = request.transaction_id},
               Queueing::Apart);
}

ConditionalRewards::Result ConditionalRewards::Apply(Result result, const Occasion& occasion, Queueing queueing) {
  if (!result) return result;
  inventory.Add(*result);
  const auto queued = std::ranges::find(applied_rewards_queue, occasion, &AppliedRewardSpec::occasion);
  if (queueing == Queueing::Apart || queued == applied_rewards_queue.end()) {
    applied_rewards_queue.push_back({occasion, *result});
  } else {
    queued->reward.insert(queued->reward.end(), result->begin(), result->end());
    queued->reward = Collapse(queued->reward);
  }
  return result;
}

ConditionalRewards::Result ConditionalRewards::TryFindActivityAppliedReward(EnumActivityType type,
                                                                            std::uint32_t activity_id) const {
  const auto queued =
      std::ranges::find(applied_rewards_queue, Occasion{type, activity_id}, &AppliedRewardSpec::occasion);
  return queued == applied_rewards_queue.end() ? Result() : Result(queued->reward);
}

ConditionalRewards::Result ConditionalRewards::TryDequeueActivityAppliedReward(EnumActivityType type,
                                                                               std::uint32_t activity_id) {
  return Dequeue({type, activity_id});
}

ConditionalRewards::Result ConditionalRewards::TryDequeueBillingPaymentAppliedReward(
    const std::string& transaction_id) {
  return Dequeue({.payment_transaction_id = transaction_id});
}

ConditionalRewards::Result ConditionalRewards::Dequeue(const Occasion& occasion) {
  const auto queued = std::ranges::find(applied_rewards_queue, occasion, &AppliedRewardSpec::occasion);
  if (queued == applied_rewards_queue.end()) return {};
  Result result = std::move(queued->reward);
  applied_rewards_queue.erase(queued);
  return result;
}

}  // namespace game
