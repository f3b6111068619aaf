// A track of steps, one for each level won (the serial). Losses cost lives; without any the player falls back to the
// last checkpoint. Each step has a reward; they are handed out together at a checkpoint, or at the end of the track,
// where the final one comes with them.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "analytics/ab_group.h"
#include "common/settled_items.h"
#include "minievents/gameplay/mesa_gameplay_m3.h"
#include "records/shared/ab_params_enums.h"

namespace game {

// The settings, with the player's variants.
class MesaGameplayM3CheckpointsProps {
 public:
  MesaGameplayM3CheckpointsProps(const ConfMesaGameplayM3Checkpoints& conf, ABTesting& ab_testing, std::uint32_t test)
      : conf(conf), group(ab_testing, test) {}

  std::uint32_t lives_max() const;
  std::uint32_t level_rewards_proto_id() const;
  const std::vector<std::int32_t>& checkpoints() const;
  EnumMesaCheckpointsLivesRecoveryKind lives_recovery_kind() const;
  EnumMesaCheckpointsRewardsClaimPoint rewards_claim_point() const;
  EnumMesaCheckpointsRewardsLossKind rewards_loss_kind() const;
  const std::string& background_theme() const;
  const std::vector<std::string>& checkpoints_prefabs() const;

  const ConfMesaGameplayM3Checkpoints& conf;
  const ABGroup group;
};

class MesaGameplayM3Checkpoints final : public MesaGameplayM3 {
 public:
  MesaGameplayM3Checkpoints(MesaBase& mesa, const ConfMesaGameplayM3Checkpoints& conf, std::uint32_t ab_test_proto_id);

  // Steps are counted from 0, their rewards from 1.
  const std::vector<ConfMesaM3CheckpointsReward>& GetRewards() const;
  const std::vector<std::int32_t>& GetCheckpoints() const { return gameplay_props.checkpoints(); }
  // GetReward and GetFinalReward return what this player gets, with boxes opened.
  SettledItems GetReward(std::int32_t step) const;
  SettledItems GetFinalReward() const;
  std::int64_t GetLivesAmount() const;
  std::int64_t GetLivesMaxAmount() const { return std::max<std::int64_t>(gameplay_props.lives_max(), 1); }
  bool IsStepFailed(std::int32_t step) const { return IsSet(failed_levels_mask, step); }
  bool IsStepComplete(std::int32_t step) const { return IsSet(complete_levels_mask, step); }
  bool IsRewardApplied(std::int32_t step) const { return IsSet(applied_rewards_mask, step); }
  bool IsRewardClaimed(std::int32_t step) const { return IsStepComplete(step) && !IsStepFailed(step); }
  bool CanBringSouvenir(std::int32_t step) const;  // neither won nor lost yet, and there is one for this player
  // GetCheckpointProgress returns where the stretch between checkpoints begins, and the index of the checkpoint there:
  // -1 before the first.
  std::pair<std::int32_t, std::int32_t> GetCheckpointProgress(std::int32_t progress) const;
  bool GivesAtTheEnd() const;  // and not at each station
  bool HandsOutAt(std::int32_t progress) const;
  std::string GetM3LevelStartRewardDescription() const;

  // PickCumulativeRewards returns what a range of rewards would give, with the final reward if it ends the track.
  SettledItems PickCumulativeRewards(std::int32_t first, std::int32_t last) const;
  SettledItems PickHandOut(const MesaUIEventApplyCumulativeRewards& uie) const;
  // Gives it, once: the event that has announced it is completed with it.
  void HandOut(const MesaUIEventApplyCumulativeRewards& uie);

  void TrackVictory() override;
  void TrackLoss() override;

  std::int32_t GetProgressMax() const override { return std::int32_t(GetRewards().size()); }
  std::int32_t GetProgressCurrent() const override { return current_progress; }
  std::int32_t CountGifts() const override { return GetProgressMax(); }
  void Reset() override;
  void Tick() override;
  void Save(DataMesaState& row) const override;
  void Load(const DataMesaState& row) override;
  bool IsAvailable() const override { return HasNextLevel(related_sequences); }
  bool IsLevelSequenceRelevant(std::uint32_t sequence_id) const override;

  const MesaGameplayM3CheckpointsProps gameplay_props;

 private:
  static bool IsSet(std::int64_t mask, std::int32_t step) { return (mask & std::int64_t{1} << step) != 0; }
  static void Set(std::int64_t& mask, std::int32_t step) { mask |= std::int64_t{1} << step; }

  bool EndsTheWay(const MesaUIEventApplyCumulativeRewards& uie) const;
  std::vector<std::size_t> FindOwedSteps(std::int32_t first, std::int32_t last) const;
  void RequireRewards(std::uint32_t id) const;
  bool HasArrived() const;
  void OnSessionStart(const M3GameSession& session) override;
  void TrackStageReached(std::int32_t step);
  void CompleteStep(std::int32_t step);
  void OnCheckpoint(std::int32_t station);
  void OweRewardsUpTo(std::int32_t step);
  void RollbackToCheckpoint();
  void SpendLive();
  void RestoreMaxLives();
  void TellOfLives(std::int64_t was);
  void ApplyCumulativeRewardsToPlayer(std::int32_t first, std::int32_t last);
  void ApplyFinalRewardToPlayer(const SettledItems& reward);

  std::vector<LevelSequence*> related_sequences;
  std::int32_t current_progress = 0;
  std::int64_t failed_levels_mask = 0;    // lost before they were won, so without a reward
  std::int64_t complete_levels_mask = 0;  // won at least once
  std::int64_t applied_rewards_mask = 0;  // whose reward the player has
};

}  // namespace game
