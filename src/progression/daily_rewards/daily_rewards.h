// DailyRewards pay the player for coming back, on three tracks that share one table of the save. A check-in unlocks
// what is due, and a claim hands it over. Operations name their track by its class.
#pragma once

#include <cstdint>
#include <tuple>
#include <vector>

#include "common/settled_items.h"
#include "progression/daily_rewards/daily_reward_tracks.h"
#include "save/auto_increment_id_factory.h"
#include "save/persistent.h"

namespace game {

class DailyRewards final : public IPersistent {
 public:
  using Day = DailyRewardsBase::Day;

  DailyRewards(Configs& configs, const ConfDailyRewards& conf, LevelSequenceManager& levels, IInventory& inventory);

  template <class Track>
  Track& Get() {
    return std::get<Track&>(std::tie(enter, golden_tree, monthly));
  }
  template <class Track>
  void CheckIn(std::uint32_t time) {
    Get<Track>().CheckIn(time);
  }
  template <class Track>
  void ClaimAll(std::uint32_t time) {
    Get<Track>().ClaimAll(time);
  }
  template <class Track>
  bool HaveUnlockedRewards(std::uint32_t time) {
    return Get<Track>().HaveUnlockedRewards(time);
  }
  template <class Track>
  std::uint32_t GetNextDayRewardTimeLeft(std::uint32_t time) {
    return Get<Track>().GetNextDayRewardTimeLeft(time);
  }
  template <class Track>
  SettledItems GetAllUnlocked() {
    return Get<Track>().GetAllUnlocked();
  }

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  AutoIncrementIdFactory ids;
  EnterRewards enter;
  GoldenTreeRewards golden_tree;
  MonthlyRewards monthly;
  std::vector<DataDailyReward> unknown;  // of a later version's tracks
};

}  // namespace game
