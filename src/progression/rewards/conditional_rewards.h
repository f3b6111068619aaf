// ConditionalRewards are what a campaign adds to the results of other features. A feature asks beforehand what that
// would be, applies it with its own reward, and takes it from the queue when its window is ready to show it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "records/progression/conditional_rewards_enums.h"

namespace game {

class Billing;
class Configs;
class IInventory;
class Offer;
enum class EnumGvntType : std::int32_t;
enum class EnumTmntType : std::int32_t;
struct ConfConditionalRewards;
struct PurchaseRequest;

class ConditionalRewards {
 public:
  using Result = std::optional<SettledItems>;  // never an empty list

  ConditionalRewards(Configs& configs, const Billing* billing, IInventory& inventory);

  // TryGetActivityReward answers for any activity: what its subtype and argument mean is up to the activity.
  Result TryGetActivityReward(EnumActivityType type, std::int32_t subtype, std::uint32_t arg,
                              std::optional<bool> is_vip = {}) const;
  Result TryGetGvntReward(EnumGvntType type, std::uint32_t progress) const {
    return TryGetActivityReward(EnumActivityType::Gvnt, std::int32_t(type), progress);
  }
  Result TryGetTmntReward(EnumTmntType type, std::uint32_t place_or_milestone) const {
    return TryGetActivityReward(EnumActivityType::Tmnt, std::int32_t(type), place_or_milestone);
  }
  Result TryGetDerbyReward(std::uint32_t place) const {
    return TryGetActivityReward(EnumActivityType::Derby, 0, place);
  }
  Result TryGetRainbowRushReward(std::uint32_t place) const {
    return TryGetActivityReward(EnumActivityType::RainbowRush, 0, place);
  }
  Result TryGetRiverRumbleReward(std::uint32_t place) const {
    return TryGetActivityReward(EnumActivityType::RiverRumble, 0, place);
  }
  Result TryGetRegattaReward(std::uint32_t stage) const {
    return TryGetActivityReward(EnumActivityType::Regatta, 0, stage);
  }
  Result TryGetBillingPaymentReward(const Offer& offer) const;

  // The TryApply functions grant the reward and queue it to be shown. All that one event, pass or tournament has not
  // shown yet is shown together.
  Result TryApplyActivityReward(EnumActivityType type, std::uint32_t activity_id, std::int32_t subtype,
                                std::uint32_t arg, std::optional<bool> is_vip = {});
  Result TryApplyGvntReward(EnumGvntType type, std::uint32_t gvnt_id, std::uint32_t progress) {
    return TryApplyActivityReward(EnumActivityType::Gvnt, gvnt_id, std::int32_t(type), progress);
  }
  Result TryApplyTmntReward(EnumTmntType type, std::uint32_t tmnt_id, std::uint32_t place_or_milestone) {
    return TryApplyActivityReward(EnumActivityType::Tmnt, tmnt_id, std::int32_t(type), place_or_milestone);
  }
  Result TryApplyDerbyReward(std::uint32_t derby_id, std::uint32_t place) {
    return Apply(TryGetDerbyReward(place), {EnumActivityType::Derby, derby_id}, Queueing::Apart);
  }
  Result TryApplyRainbowRushReward(std::uint32_t rush_id, std::uint32_t place) {
    return Apply(TryGetRainbowRushReward(place), {EnumActivityType::RainbowRush, rush_id}, Queueing::Apart);
  }
  Result TryApplyRiverRumbleReward(std::uint32_t river_rumble_id, std::uint32_t place) {
    return Apply(TryGetRiverRumbleReward(place), {EnumActivityType::RiverRumble, river_rumble_id}, Queueing::Apart);
  }
  Result TryApplyRegattaReward(std::uint32_t regatta_id, std::uint32_t stage) {
    return Apply(TryGetRegattaReward(stage), {EnumActivityType::Regatta, regatta_id}, Queueing::Apart);
  }
  Result TryApplyBillingPaymentReward(const PurchaseRequest& request);

  // The queue is not saved: what is in it is in the inventory already.
  Result TryFindActivityAppliedReward(EnumActivityType type, std::uint32_t activity_id) const;
  Result TryDequeueActivityAppliedReward(EnumActivityType type, std::uint32_t activity_id);
  Result TryDequeueBillingPaymentAppliedReward(const std::string& transaction_id);

 private:
  // Occasion tells what a reward was given for: an activity, or else a payment.
  struct Occasion {
    bool operator==(const Occasion&) const = default;

    EnumActivityType activity_type = EnumActivityType::None;
    std::uint32_t activity_id = 0;
    std::string payment_transaction_id;
  };
  struct AppliedRewardSpec {
    Occasion occasion;
    SettledItems reward;
  };
  enum class Queueing { Merged, Apart };

  Result WhatIsAvailable(const std::vector<ItemAmount>& reward) const;

  const ConfConditionalRewards* FindFirstAvailableReward() const;  // the campaign in force
  Result Apply(Result result, const Occasion& occasion, Queueing queueing);
  Result Dequeue(const Occasion& occasion);

  Configs& configs;
  const Billing* billing;  // may be absent
  IInventory& inventory;
  std::vector<const ConfConditionalRewards*> list;
  std::vector<AppliedRewardSpec> applied_rewards_queue;
};

}  // namespace game
