// The three tracks of daily rewards.
#pragma once

#include <cstdint>

#include "progression/daily_rewards/daily_rewards_base.h"

namespace game {

class LevelSequenceManager;

// The calendar: one more day for each period in which the player comes. A player who stays away too long begins again.
class EnterRewards final : public DailyRewardsBase {
 public:
  EnterRewards(AutoIncrementIdFactory& ids, const ConfDailyRewards& conf, Configs& configs,
               LevelSequenceManager& levels, IInventory& inventory);

  void CheckIn(std::uint32_t time) override;
  void ClaimAll(std::uint32_t time) override;
  bool HaveUnlockedRewards(std::uint32_t time) override;  // none before its level
  bool AreGiven() const;                                  // to a player of this level, day by day

 private:
  EnumDailyRewardType Type() const override { return EnumDailyRewardType::ENTER; }
  void Init() override;
  bool NeedReset(std::uint32_t time) const override;
  bool InvalidDaysRewardCount() const;  // none of the variants has its shape
  void FixTimeTravel(std::uint32_t time);

  LevelSequenceManager& level_sequence_manager;
};

// A day for each golden tree coin that the player has. Days that are missed are lost.
class GoldenTreeRewards final : public DailyRewardsBase {
 public:
  GoldenTreeRewards(AutoIncrementIdFactory& ids, const ConfDailyRewards& conf, Configs& configs, IInventory& inventory)
      : DailyRewardsBase(ids, conf, configs, inventory) {}

  void CheckIn(std::uint32_t time) override;
  void ClaimAll(std::uint32_t time) override;
  std::int64_t GetDaysLeft() const;  // also those of a tree that was bought meanwhile

 private:
  EnumDailyRewardType Type() const override { return EnumDailyRewardType::GOLDEN_TREE; }
  void Init() override;
  bool NeedReset(std::uint32_t time) const override;
  void SkipRewards(std::uint32_t elapsed, std::uint32_t time);
  void FollowTheClockBack(std::uint32_t time);
};

// Milestones by the number of calendar days that were claimed, which an item of the inventory counts.
class MonthlyRewards final : public DailyRewardsBase {
 public:
  MonthlyRewards(AutoIncrementIdFactory& ids, const ConfDailyRewards& conf, Configs& configs, IInventory& inventory)
      : DailyRewardsBase(ids, conf, configs, inventory) {}

  void CheckIn(std::uint32_t time) override;
  void ClaimAll(std::uint32_t time) override;
  std::int64_t GetDaysCount() const;

 private:
  EnumDailyRewardType Type() const override { return EnumDailyRewardType::MONTHLY; }
  void Init() override;
  std::int32_t GetStatsDayIdentifier() const override;
};

}  // namespace game
