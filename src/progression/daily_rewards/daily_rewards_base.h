// DailyRewardsBase is one track of daily rewards: a row of days that go from locked to unlocked to claimed. The save
// has a row for each item of each day.
#pragma once

#include <cstdint>
#include <vector>

#include "common/settled_items.h"
#include "records/save/player.h"

namespace game {

class AutoIncrementIdFactory;
class Configs;
class IInventory;
struct ConfDailyRewards;
struct DataGame;

class DailyRewardsBase {
 public:
  struct Day {
    std::uint32_t GetLastTime() const;

    std::int32_t index = 0;
    SettledItems items;
    EnumDailyRewardState state = EnumDailyRewardState::LOCKED;
    std::uint32_t create_time = 0, unlocked_time = 0, claimed_time = 0;
    std::uint32_t unlock_value = 0;      // of a milestone
    std::vector<std::size_t> data_link;  // its rows
  };

  virtual ~DailyRewardsBase() = default;

  virtual void CheckIn(std::uint32_t time) = 0;  // may make the days anew
  virtual void ClaimAll(std::uint32_t time) = 0;
  virtual bool HaveUnlockedRewards(std::uint32_t time);  // checks in
  std::uint32_t GetNextDayRewardTimeLeft(std::uint32_t time) const;
  SettledItems GetAllUnlocked() const;
  std::int32_t GetLockedCount() const;
  const std::vector<Day>& GetDays() const { return days; }

  void Load(const DataGame& state);
  void Save(DataGame& state);

  const ConfDailyRewards& conf;

 protected:
  DailyRewardsBase(AutoIncrementIdFactory& ids, const ConfDailyRewards& conf, Configs& configs, IInventory& inventory)
      : conf(conf), configs(configs), inventory(inventory), ids(ids) {}

  virtual EnumDailyRewardType Type() const = 0;
  virtual void Init() = 0;  // makes the rows of a new round
  virtual bool NeedReset(std::uint32_t time) const;
  virtual std::int32_t GetStatsDayIdentifier() const { return GetLastUnlockDayId() + 1; }
  std::uint32_t GetUnlockPeriod() const;
  bool HasMissedDays(std::uint32_t elapsed) const;

  void ResetRewards(std::uint32_t time);  // what is still unlocked is granted first
  void LockAllDays(std::uint32_t time);
  void UnlockNextReward(std::uint32_t time);
  void Unlock(Day& day, std::uint32_t time);
  std::int32_t GetLastUnlockDayId() const;  // -1: none is unlocked
  SettledItems ClaimAllUnlocked(std::uint32_t time);
  // AddDay settles what the day gives: which of its alternatives, and what is in a box.
  void AddDay(std::size_t day_index, const std::vector<ItemAmount>& rewards, std::uint32_t unlock_value = 0);

  Configs& configs;
  IInventory& inventory;
  std::vector<DataDailyReward> list;
  std::vector<Day> days;
  std::uint32_t last_action_time = 0;  // of the last reset or unlock

 private:
  void Refresh();  // the days from the rows
  bool IncorectDayIds();
  void UpdateData();  // the rows from the days

  AutoIncrementIdFactory& ids;
};

}  // namespace game
