// The battle pass and the player's progress in it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"

namespace game {

struct ProtoTicket;
class LevelSequence;
struct ProtoBattlePass;

class IBattlePass : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;
  virtual bool IsAllowed() const = 0;
  virtual bool IsFinishedOrTimedOut() const = 0;
  virtual const ProtoBattlePass* GetProto() const = 0;
  virtual bool IsTutorialComplete() const { return true; }                          // stub: kept in the save
  virtual std::uint32_t SecondsLeft() const { return 0; }                           // stub: by the schedule
  virtual void OpenMainUI() {}                                                      // stub: the window
  virtual std::int64_t GetCurrencyAmount(const LevelSequence*) const { return 0; }  // stub: medals for the next level
  virtual std::uint32_t GetVipProtoId() const { return 0; }  // stub: the golden ticket of its rewards
  virtual void OpenGoldenTicketInfoUI(std::function<void()> /*and_then*/, bool /*wait_other_ui*/) {
  }  // stub: the window

  // How much quests of the season count, which depends on the attempt at a level.
  virtual bool IsM3FirstAttemptIncreaser(bool) const { return false; }       // stub: the season's trackers
  virtual std::string GetQuestProgressMultiplierText() const { return {}; }  // stub: the same
  virtual float PickQuestProgressMultiplier() const { return 1; }            // stub: the same
  virtual std::uint32_t GetQuestCurrency() const { return 0; }               // stub: the item that quests give

  std::uint32_t id = 0;                       // stub: set from the schedule
  std::uint32_t frtime = 0;                   // stub: set from the schedule; when it really ends
  std::uint32_t pending_displayed_score = 0;  // stub: the medals of the last level
};

class BattlePassPartRewardsBase {
 public:
  virtual ~BattlePassPartRewardsBase() = default;
  // stub: how many regular rewards are unlocked
  virtual std::uint32_t GetUnlockProgress(std::uint32_t /*time_stamp*/, bool /*ignore_timestamp*/) const { return 0; }
};

class BattlePassProgress {
 public:
  virtual ~BattlePassProgress() = default;
  virtual bool HasSeenIntro() const { return false; }  // stub: kept in the save
  virtual bool HasSeenOutro() const { return false; }  // stub: the same
  virtual bool IsVip() const { return false; }         // stub: the player has the season's ticket

  BattlePassPartRewardsBase* rewards = nullptr;  // stub: made from the season's record
};

class BattlePassProgressTracker {
 public:
  bool EnsureMigration() { return false; }  // stub: brings old states up to date
  virtual ~BattlePassProgressTracker() = default;
  virtual const BattlePassProgress* GetProgress(const IBattlePass&) const { return nullptr; }  // stub: the save
};

// stub: the test bot's script functions TestRunBattlePass, TestBattlePass*, TestSetBattlePassRoyalCard and
// IsItBattlePassWithQuests
class BattlePassHub {
 public:
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  void Tick() {}                                                      // stub: ends passes whose time is over
  void LoadFromLocal() {}                                             // stub: kept in the preferences
  void SaveToLocal() {}                                               // stub: the same
  virtual ~BattlePassHub() = default;
  std::vector<IBattlePass*> GetAllAvailable() const { return {}; }                      // stub: the servers' schedule
  virtual IBattlePass* FindAvailableByProtoId(std::uint32_t) const { return nullptr; }  // stub: the same
  virtual IBattlePass* FindActive() const { return nullptr; }  // stub: the season that runs now

  BattlePassProgressTracker* progress = nullptr;
};

struct BattlePassExtensions {
  static std::uint32_t GetVipProtoId(const IBattlePass& pass) { return pass.GetVipProtoId(); }
  static std::int64_t GetAmountRewards(const ProtoTicket&, std::uint32_t /*item*/) {
    return 0;
  }  // stub: what comes with it
};

struct UIBattlePassHelper {
  static bool HasVip(const IBattlePass&) { return false; }  // stub: the player has the season's ticket
};

}  // namespace game
