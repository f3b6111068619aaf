// BattlePassProgress is how far the player has come in one battle pass: when it began, which of its scenes were seen,
// and the rewards. BattlePassProgressTracker keeps one for every pass that the player has met.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "battlepass/battle_pass_part_rewards.h"
#include "save/persistent.h"

namespace game {

class BattlePass;
class BattlePassMigration;
class Configs;
struct BattlePassInfo;
struct DataBattlePassProgression;
struct ProtoBattlePass;

class BattlePassProgress {
 public:
  BattlePassProgress(const ProtoBattlePass& conf, std::uint32_t battle_pass_id, Configs& configs,
                     const IInventory& inventory);
  BattlePassProgress(const BattlePassProgress&) = delete;
  void Load(const DataBattlePassProgression& row, const DataGame& state);
  void Save(DataGame& state, std::uint32_t& row_id) const;

  bool HasSeenIntro() const { return HasBit(BIT_INTRO); }
  bool HasSeenOutro() const { return HasBit(BIT_OUTRO); }
  bool HasRemind() const { return HasBit(BIT_REMIND); }
  void SetSeenIntro(bool seen) { SetBit(cutscenes_mask, BIT_INTRO, seen); }
  void SetSeenOutro(bool seen) { SetBit(cutscenes_mask, BIT_OUTRO, seen); }
  void SetRemind(bool shown) { SetBit(cutscenes_mask, BIT_REMIND, shown); }
  bool IsOutroRewardsCollected() const { return (rewards_mask & 1 << BIT_REWARDS_COLLECTED) != 0; }
  void SetOutroRewardsCollected(bool collected) { SetBit(rewards_mask, BIT_REWARDS_COLLECTED, collected); }

  bool HasBeenStarted() const { return stime != 0; }
  std::uint32_t GetStartTime() const { return stime; }
  void RegisterStart(std::uint32_t stamp) { stime = stamp; }
  bool HasProgress() const { return HasBeenStarted() && HasSeenIntro(); }
  bool IsVip() const { return rewards.IsVip(); }
  // PrepareForEnding unlocks the rewards that the medals reach, and returns the medals that this costs. No reward waits
  // for its time any more: nobody would claim it later.
  std::int64_t PrepareForEnding(std::int64_t medals, std::uint32_t stamp);

  const ProtoBattlePass& conf;
  const std::uint32_t battle_pass_id;
  BattlePassPartRewards rewards;
  bool block_ending_with_rewards = false;  // a scene of the season is under way
  bool force_outro = false;                // the player has asked for the ending

 private:
  enum : std::int32_t { BIT_INTRO = 0, BIT_OUTRO = 1, BIT_REMIND = 4, BIT_REWARDS_COLLECTED = 0 };

  bool HasBit(std::int32_t bit) const { return (cutscenes_mask & 1 << bit) != 0; }
  static void SetBit(std::int32_t& mask, std::int32_t bit, bool value) {
    mask = value ? mask | 1 << bit : mask & ~(1 << bit);
  }

  std::int32_t cutscenes_mask = 0, rewards_mask = 0;
  std::uint32_t stime = 0;  // 0: not started
};

class BattlePassProgressTracker final : public IPersistent {
 public:
  BattlePassProgressTracker(Configs& configs, IInventory& inventory);
  ~BattlePassProgressTracker() override;

  BattlePassProgress& GetProgress(const BattlePass& pass);  // made when it is first asked for
  bool WaitsForEnding(std::uint32_t battle_pass_id) const;  // the player has begun the pass, and not seen its ending
  bool HasProgress(std::uint32_t season_id) const;
  std::uint32_t AmountStartedProgresses() const;

  // EnsureMigration puts back, after an upgrade of the client, what owned rewards have left in the world. True if it
  // did.
  bool EnsureMigration();

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  Configs& configs;
  IInventory& inventory;

 private:
  std::vector<std::unique_ptr<BattlePassProgress>> progresses;
  std::unique_ptr<BattlePassMigration> migration;  // until it was asked for
};

}  // namespace game
