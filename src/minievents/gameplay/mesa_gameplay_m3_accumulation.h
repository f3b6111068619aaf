// A run of levels whose rewards add up (the horoscope). Some of them can be tried only once; a player who wins all of
// those gets the final reward, too.
#pragma once

#include <cstdint>

#include "common/settled_items.h"
#include "minievents/gameplay/mesa_gameplay_m3.h"
#include "progression/inventory/available_items.h"
#include "records/match3/levels.h"

namespace game {

class MesaGameplayM3Accumulation final : public MesaGameplayM3 {
 public:
  MesaGameplayM3Accumulation(MesaBase& mesa, const ConfMesaGameplayM3Accumulation& conf);

  LevelSequence& level_sequence() const { return *level_sequence_; }
  void UpdateLevelSequence();  // the first whose condition holds
  bool IsAvailable() const override { return FindLevelSequence() != nullptr; }
  void SetLevelSequence(std::uint32_t id);

  // Levels are numbered from 1. Levels that can be tried only once are disposable. The functions without a number look
  // at the present level.
  bool IsLevelDisposable(std::int32_t number) const { return GetDisposableLevelIndex(number) >= 0; }
  bool IsLevelDisposable(const M3ConfLevel& level) const;
  bool IsLevelDisposable() const { return IsLevelDisposable(GetProgressCurrent() + 1); }
  std::int32_t GetDisposableLevelIndex(std::int32_t number) const;  // -1: it isn't one
  bool IsLevelWon(std::int32_t number) const;
  // The first item that a level gives this player; if it is a box, what is in it.
  SettledItems GetFirstLevelReward(std::int32_t number) const;
  SettledItems GetFirstLevelReward() const { return GetFirstLevelReward(GetProgressCurrent() + 1); }
  SettledItem GetFirstFinalReward() const { return GetAvailableItem(conf.final_rewards); }
  SettledItems GetSummaryCollectedRewards() const;
  std::int32_t GetCollectedRewardsAmount(std::int32_t progress) const;
  std::int32_t GetCollectedRewardsAmount() const { return GetCollectedRewardsAmount(GetProgressCurrent()); }
  bool IsFinalRewardAvailable(std::int32_t progress) const;
  bool IsFinalRewardAvailable() const { return IsFinalRewardAvailable(GetProgressCurrent()); }
  bool IsWonFinalReward() const;

  // GetLevelSequenceIndex counts the runs that the player has played past the first level; the series goes on by it.
  std::int64_t GetLevelSequenceIndex() const;
  void IncLevelSequenceIndexIfNeed();

  void TrackVictory() override;
  void TrackLoss() override;

  std::int32_t GetProgressMax() const override;
  std::int32_t GetProgressCurrent() const override;
  void Reset() override;
  void Save(DataMesaState& row) const override;
  void Load(const DataMesaState& row) override;
  void Dispose() override;
  bool IsLevelSequenceRelevant(std::uint32_t sequence_id) const override;

 private:
  void OnSessionStart(const M3GameSession& session) override;
  void Migration();
  const ConfM3LevelSequenceWithCondition* FindLevelSequence() const;

  const ConfMesaGameplayM3Accumulation& conf;
  LevelSequence* level_sequence_ = nullptr;
  std::int64_t won_levels = 0;  // a bit for each, by its number
  Subscription level_changes;
};

}  // namespace game
