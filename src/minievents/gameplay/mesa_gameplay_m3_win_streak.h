// Wins in a row on the story's levels (the jigsaw). A loss takes the progress back to the last milestone.
#pragma once

#include <cstdint>
#include <vector>

#include "minievents/gameplay/mesa_gameplay_m3.h"

namespace game {

class MesaGameplayM3WinStreak final : public MesaGameplayM3 {
 public:
  MesaGameplayM3WinStreak(MesaBase& mesa, const ConfMesaGameplayM3WinStreak& conf);

  std::int32_t LevelSequencesCount() const { return std::int32_t(related_sequences.size()); }
  std::uint32_t LevelSequenceIdAt(std::int32_t i) const;
  // The milestone functions count from the present progress unless one is given. They return 0 when there is none
  // further on.
  std::int32_t GetPrevMilestoneProgress(std::int32_t progress) const;
  std::int32_t GetPrevMilestoneProgress() const { return GetPrevMilestoneProgress(current_progress); }
  std::int32_t GetNextMilestoneProgress(std::int32_t progress) const;
  std::int32_t GetNextMilestoneProgress() const { return GetNextMilestoneProgress(current_progress); }
  std::int32_t GetNextMilestoneIndex(std::int32_t progress) const;
  std::int32_t GetNextMilestoneIndex() const { return GetNextMilestoneIndex(current_progress); }

  void TrackVictory() override;
  void TrackLoss() override;

  std::int32_t GetProgressMax() const override { return mesa.conf.milestones.back().progress; }
  std::int32_t GetProgressCurrent() const override { return current_progress; }
  void Reset() override;
  void Save(DataMesaState& row) const override { row.current_progress = current_progress; }
  void Load(const DataMesaState& row) override { current_progress = std::int32_t(row.current_progress); }
  bool IsAvailable() const override { return GetProgressMax() > 0 && HasNextLevel(related_sequences); }
  bool IsLevelSequenceRelevant(std::uint32_t sequence_id) const override;

 private:
  void OnSessionStart(const M3GameSession& session) override;

  std::vector<LevelSequence*> related_sequences;
  std::int32_t current_progress = 0;
};

}  // namespace game
