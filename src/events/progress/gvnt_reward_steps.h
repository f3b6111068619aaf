// GvntRewardSteps are the steps at which an event gives its rewards, and how far the player has come on them. An event
// has up to two such ways: its main one, and that of its special shop.
#pragma once

#include <cstdint>
#include <map>

#include "common/settled_items.h"
#include "events/progress/gvnt_progress_conf.h"

namespace game {

class GvntRewardSteps {
 public:
  using Rewards = SettledItems;
  using Price = std::vector<ItemAmount>;

  explicit GvntRewardSteps(const IGvntProgressConf& source) : source(source) {}

  std::int32_t GetMaxProgress() const { return source.GetMaxProgress(); }
  std::int32_t GetRewardsCount() const { return source.GetRewardsCount(); }
  std::int32_t GetPeriodicRewardsCount() const { return source.GetPeriodicRewardsCount(); }
  std::int32_t GetTotalRewardsCount() const { return GetRewardsCount() + GetPeriodicRewardsCount(); }
  std::int32_t GetRewardsClaimed() const { return rewards_claimed; }
  // GetRewardAt, GetNextReward and GetNextRewardPrice return null where there is no such reward. A reward is what this
  // player gets: its items may depend on conditions.
  const Rewards* GetRewardAt(std::int32_t index) const;
  const Rewards* GetNextReward() const { return GetRewardAt(rewards_claimed); }
  const Price* GetNextRewardPrice() const;
  std::int32_t GetNextRewardProgress() const;
  float GetRewardProgress(std::int32_t index) const { return float(source.GetProgressForReward(index)); }

  // Windows go on from the progress that the player was last shown.
  std::int32_t GetLastSeenProgress() const { return progress_last_seen; }
  void UpdateLastSeenProgress(std::int32_t value) { progress_last_seen = value; }
  float GetLastSeenProgressPercent() const { return Share(progress_last_seen); }

  std::int32_t rewards_claimed = 0;  // also the next one's index
  std::int32_t progress_last_seen = 0;

 protected:
  float Share(std::int32_t progress) const;
  bool IsEnoughForNextReward(std::int32_t progress) const {
    return rewards_claimed < GetRewardsCount() && progress >= GetNextRewardProgress();
  }
  // A gift that is reached is news also where the progress has been seen: two gifts may wait at one place.
  bool IsNews(std::int32_t progress) const {
    return IsEnoughForNextReward(progress) || Share(progress) > GetLastSeenProgressPercent();
  }

 private:
  const IGvntProgressConf& source;
  // A claimed reward stays as it was given.
  mutable std::map<std::int32_t, Rewards> chosen;
};

}  // namespace game
