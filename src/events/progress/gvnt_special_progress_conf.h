// Sources of the progress in an event's special shop. It begins anew every minute, hour or day of the calendar.
#pragma once

#include "engine/base/event.h"
#include "events/progress/gvnt_progress_conf.h"

namespace game {

class GvntBase;
class GvntSpecialProgressTracker;

class IGvntSpecialProgressConf : public IGvntProgressConf {
 public:
  virtual void ResetProgress() = 0;
  virtual void ResetProgressIfNecessary() {}                // of a source that counts by itself
  virtual const GvntBase* gvnt() const { return nullptr; }  // none: there is no special shop
  virtual EnumTimeUnit reset_time_unit() const { return EnumTimeUnit::Day; }
  bool IsResetDue(std::uint32_t now);  // a new minute, hour or day has begun; the first call begins the first one

  std::uint32_t last_reset_time = 0;  // 0: never
};

class GvntSpecialProgressOfShop : public IGvntSpecialProgressConf {
 public:
  GvntSpecialProgressOfShop(GvntSpecialProgressTracker& tracker, const GvntBase& event, const ConfGvntDecorShop& shop,
                            std::uint32_t last_reset);

  const GvntBase* gvnt() const override { return &event; }
  EnumTimeUnit reset_time_unit() const override { return shop.reset_time_unit; }

 protected:
  bool IsOpen() const;  // the main rewards are won, and the player has seen so

  GvntSpecialProgressTracker& tracker;
  const GvntBase& event;
  const ConfGvntDecorShop& shop;
};

// Counts the currency that comes in while the shop is open. A new start takes it away.
class GvntSpecialProgressCurrency final : public GvntSpecialProgressOfShop {
 public:
  GvntSpecialProgressCurrency(GvntSpecialProgressTracker& tracker, const GvntBase& event, const ConfGvntDecorShop& shop,
                              std::uint32_t last_reset, std::vector<std::uint32_t> accepted_currencies);

  std::int32_t GetCurrentProgress() const override { return progress; }
  std::int32_t GetMaxProgress() const override {
    return shop.milestones.empty() ? 0 : shop.milestones.back().progress_required;
  }
  std::int32_t GetProgressForReward(std::int32_t reward_index) const override;
  std::int32_t GetRewardsCount() const override { return std::int32_t(shop.milestones.size()); }
  const Rewards& GetRewardAt(std::int32_t reward_index) const override;
  const Rewards& GetRewardPriceAt(std::int32_t) const override { return NOTHING; }
  void ResetProgress() override;
  void ResetProgressIfNecessary() override { TryReset(); }

 private:
  bool TryReset();  // whether a new start was due
  std::int32_t CalcProgress() const;
  void ResetPeriodic();
  void OnInventoryEvent(bool is_added, std::uint32_t item, std::int64_t amount);

  const std::vector<std::uint32_t> accepted_currencies;
  std::int32_t progress = 0;
  Subscription on_inventory;
};

// Counts the exchanges that were made.
class GvntSpecialProgressExchange final : public GvntSpecialProgressOfShop {
 public:
  using GvntSpecialProgressOfShop::GvntSpecialProgressOfShop;

  std::int32_t GetCurrentProgress() const override { return 0; }
  std::int32_t GetMaxProgress() const override { return GetRewardsCount(); }
  std::int32_t GetProgressForReward(std::int32_t reward_index) const override { return reward_index + 1; }
  std::int32_t GetRewardsCount() const override { return std::int32_t(shop.exchange_sequence.size()); }
  const Rewards& GetRewardAt(std::int32_t reward_index) const override {
    return GetExchangeAt(shop, reward_index).reward;
  }
  const Rewards& GetRewardPriceAt(std::int32_t reward_index) const override {
    return GetExchangeAt(shop, reward_index).price;
  }
  bool UseRewardsProgress() const override { return true; }
  void ResetProgress() override;
};

// GvntSpecialProgressMock is for an event without a special shop.
class GvntSpecialProgressMock final : public IGvntSpecialProgressConf {
 public:
  std::int32_t GetCurrentProgress() const override { return 0; }
  std::int32_t GetMaxProgress() const override { return 0; }
  std::int32_t GetProgressForReward(std::int32_t) const override { return 0; }
  std::int32_t GetRewardsCount() const override { return 0; }
  const Rewards& GetRewardAt(std::int32_t) const override { return NOTHING; }
  const Rewards& GetRewardPriceAt(std::int32_t) const override { return NOTHING; }
  void ResetProgress() override {}
};

// GvntSpecialProgressConfDebug is for a special shop that names no known progress.
class GvntSpecialProgressConfDebug final : public IGvntSpecialProgressConf {
 public:
  std::int32_t GetCurrentProgress() const override { return current; }
  std::int32_t GetMaxProgress() const override { return max; }
  std::int32_t GetProgressForReward(std::int32_t) const override { return max; }
  std::int32_t GetRewardsCount() const override { return 1; }
  const Rewards& GetRewardAt(std::int32_t) const override { return NOTHING; }
  const Rewards& GetRewardPriceAt(std::int32_t) const override { return NOTHING; }
  void ResetProgress() override {}
  EnumTimeUnit reset_time_unit() const override { return EnumTimeUnit::Minute; }

  std::int32_t current = 0, max = 9999;
};

}  // namespace game
