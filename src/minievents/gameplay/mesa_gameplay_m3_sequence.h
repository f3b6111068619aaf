// A run of levels with lives of its own (the foster kid, the nestling). A player who loses the last life begins at the
// first level again, when the lives have come back: after a while, or at once for money.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "minievents/gameplay/mesa_gameplay_m3.h"
#include "progression/inventory/inventory.h"

namespace game {

class MesaGameplayM3Sequence final : public MesaGameplayM3 {
 public:
  MesaGameplayM3Sequence(MesaBase& mesa, const ConfMesaGameplayM3Sequence& conf);

  LevelSequence& level_sequence() const { return *level_sequences[level_sequence_index]; }
  IInventory& inventory() const { return mesa.hub.inventory; }
  void SetLevelSequence(std::uint32_t id);  // an unknown or empty one changes nothing
  std::int64_t GetLivesMax() const { return std::max<std::int64_t>(conf.max_lives, 1); }
  std::int64_t GetLivesCurrent() const;
  std::uint32_t GetCooldownLeft() const;  // seconds
  bool LivesComeBackInTime() const { return GetCooldownLeft() < mesa.GetTimeLeft(); }
  ItemAmount GetCooldownSkipCost() const;
  void ResetProgress();
  void RestoreMaxLives();

  std::int32_t GetProgressMax() const override;
  std::int32_t GetProgressCurrent() const override;
  void Reset() override;
  void PurchaseLives() override;  // the player has what it costs
  void Save(DataMesaState& row) const override;
  void Load(const DataMesaState& row) override;
  void Tick() override;
  void Dispose() override;
  bool IsAvailable() const override { return GetProgressMax() > 0; }
  bool IsLevelSequenceRelevant(std::uint32_t sequence_id) const override;

 private:
  void OnSessionStart(const M3GameSession& session) override;
  void TrackVictory() override {}        // the sequence goes on by itself
  void TrackLoss() override { Tick(); }  // the wait for new lives begins at once: the player may leave the game now
  void OnLevelChange(std::int32_t prev, std::int32_t cur);
  void OnInventoryEvent(const InventoryEvent& event);
  void FollowLevelSequence();
  std::uint32_t GetLivesItem() const;

  const ConfMesaGameplayM3Sequence& conf;
  std::vector<LevelSequence*> level_sequences;  // the base, then those for players who are further
  std::size_t level_sequence_index = 0;
  std::uint32_t retry_stamp = 0;  // when the lives come back; 0: there are some
  Subscription inventory_events, level_changes;
};

}  // namespace game
