// Sources of an event's progress. GvntProgress keeps what the player has claimed and seen of it.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "records/events/rewards.h"

namespace game {

class Configs;
class IInventory;

class IGvntProgressConf {
 public:
  using Rewards = std::vector<ItemAmount>;  // as they are listed: the items may depend on conditions

  virtual ~IGvntProgressConf() = default;

  virtual std::int32_t GetCurrentProgress() const = 0;
  virtual std::int32_t GetMaxProgress() const = 0;
  virtual std::int32_t GetProgressForReward(std::int32_t reward_index) const = 0;
  virtual std::int32_t GetRewardsCount() const = 0;
  virtual std::int32_t GetPeriodicRewardsCount() const { return 0; }  // of those that follow, again and again
  virtual const Rewards& GetRewardAt(std::int32_t reward_index) const = 0;
  virtual const Rewards& GetRewardPriceAt(std::int32_t reward_index) const = 0;
  virtual bool UseRewardsProgress() const { return false; }  // the claimed rewards are the progress
  virtual bool IsShop() const { return false; }              // whose pieces the player buys in any order
  // LacksReward tells whether the player doesn't have what the reward gives for good, and so never got it.
  virtual bool LacksReward(std::int32_t /*reward_index*/) const { return false; }
  // Hands over the place in the shop of every item of the reward.
  virtual void ResetRewardItemsSeen(std::int32_t reward_index, const std::function<void(std::int32_t)>& reset) const;

 protected:
  static const Rewards NOTHING;
};

// GvntProgressOfShop is the base of progress that an event's shop describes.
class GvntProgressOfShop : public IGvntProgressConf {
 public:
  GvntProgressOfShop(Configs& configs, const ConfGvntDecorShop& shop, IInventory& inventory)
      : configs(configs), shop(shop), inventory(inventory) {}

  std::int32_t GetProgressForReward(std::int32_t reward_index) const override;
  std::int32_t GetRewardsCount() const override;
  const Rewards& GetRewardAt(std::int32_t reward_index) const override;
  const Rewards& GetRewardPriceAt(std::int32_t reward_index) const override;  // throws: milestones cost nothing
  void ResetRewardItemsSeen(std::int32_t reward_index, const std::function<void(std::int32_t)>& reset) const override;
  bool LacksReward(std::int32_t reward_index) const override;

 protected:
  Configs& configs;
  const ConfGvntDecorShop& shop;
  IInventory& inventory;
};

// GvntProgressDecorShop counts how much of the shop's decor the player owns. Pieces that an update has removed are not
// sold, and the way is shorter by them.
class GvntProgressDecorShop final : public GvntProgressOfShop {
 public:
  using GvntProgressOfShop::GvntProgressOfShop;

  std::int32_t GetCurrentProgress() const override;
  std::int32_t GetMaxProgress() const override;
  std::int32_t GetProgressForReward(std::int32_t reward_index) const override;
  bool IsShop() const override { return true; }
};

// GvntProgressCurrency counts how much of the shop's currency the player holds.
class GvntProgressCurrency final : public GvntProgressOfShop {
 public:
  using GvntProgressOfShop::GvntProgressOfShop;

  std::int32_t GetCurrentProgress() const override;
  std::int32_t GetMaxProgress() const override {
    return shop.milestones.empty() ? 0 : shop.milestones.back().progress_required;
  }
};

// GvntProgressExchange counts how many of the shop's exchanges were made.
class GvntProgressExchange final : public GvntProgressOfShop {
 public:
  using GvntProgressOfShop::GvntProgressOfShop;

  std::int32_t GetCurrentProgress() const override;
  std::int32_t GetMaxProgress() const override { return GetRewardsCount(); }
  std::int32_t GetProgressForReward(std::int32_t reward_index) const override { return reward_index + 1; }
  std::int32_t GetRewardsCount() const override { return std::int32_t(shop.exchange_sequence.size()); }
  std::int32_t GetPeriodicRewardsCount() const override { return std::int32_t(shop.periodic_exchange_sequence.size()); }
  const Rewards& GetRewardAt(std::int32_t reward_index) const override;
  const Rewards& GetRewardPriceAt(std::int32_t reward_index) const override;
  bool UseRewardsProgress() const override { return true; }
};

// GvntProgressConfDebug is for an event whose kind has no source: there is nothing to win, and no end to it.
class GvntProgressConfDebug final : public IGvntProgressConf {
 public:
  std::int32_t GetCurrentProgress() const override { return current; }
  std::int32_t GetMaxProgress() const override { return max; }
  std::int32_t GetProgressForReward(std::int32_t) const override { return max; }
  std::int32_t GetRewardsCount() const override { return 1; }
  const Rewards& GetRewardAt(std::int32_t) const override { return NOTHING; }
  const Rewards& GetRewardPriceAt(std::int32_t) const override { return NOTHING; }

  std::int32_t current = 0, max = 9999;
};

// GetExchangeAt returns a step of a shop's exchanges; those that repeat are counted after the others.
const ConfGvntExchangeSpec& GetExchangeAt(const ConfGvntDecorShop& shop, std::int32_t index);

}  // namespace game
