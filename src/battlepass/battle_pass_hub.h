// The battle pass and the player's progress in it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"

namespace game {

class LevelSequence;
struct ProtoBattlePass;

class IBattlePass : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;
  virtual bool IsAllowed() const = 0;
  virtual bool IsFinishedOrTimedOut() const = 0;
  virtual const ProtoBattlePass* GetProto() const = 0;
  virtual std::int64_t GetCurrencyAmount(const LevelSequence*) const { return 0; }  // stub: medals for the next level
  virtual std::uint32_t GetVipProtoId() const { return 0; }  // stub: the golden ticket of its rewards
  // How much quests of the season count, which depends on the attempt at a level.
  virtual bool IsM3FirstAttemptIncreaser(bool) const { return false; }       // stub: the season's trackers
  virtual std::string GetQuestProgressMultiplierText() const { return {}; }  // stub: the same
  virtual float PickQuestProgressMultiplier() const { return 1; }            // stub: the same
  virtual std::uint32_t GetQuestCurrency() const { return 0; }               // stub: the item that quests give

  std::uint32_t frtime = 0;  // stub: set from the schedule; when it really ends
};

class BattlePassProgress {
 public:
  virtual ~BattlePassProgress() = default;
  virtual bool HasSeenIntro() const { return false; }  // stub: kept in the save
};

class BattlePassProgressTracker {
 public:
  bool EnsureMigration() { return false; }  // stub: brings old states up to date
  virtual ~BattlePassProgressTracker() = default;
  virtual const BattlePassProgress* GetProgress(const IBattlePass&) const { return nullptr; }  // stub: the save
};

class BattlePassHub {
 public:
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  void Tick() {}                                                      // stub: ends passes whose time is over
  void LoadFromLocal() {}                                             // stub: kept in the preferences
  void SaveToLocal() {}                                               // stub: the same
  virtual ~BattlePassHub() = default;
  std::vector<IBattlePass*> GetAllAvailable() const { return {}; }  // stub: the servers' schedule
  virtual IBattlePass* FindActive() const { return nullptr; }       // stub: the season that runs now

  BattlePassProgressTracker* progress = nullptr;
};

}  // namespace game
