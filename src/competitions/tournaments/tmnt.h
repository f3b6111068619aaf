// A tournament, of whatever kind. The servers announce and rate it; here it only counts what the player does in levels.
//
// The hub makes a tournament anew when its state at the servers changes, so nobody keeps one longer than a level.
#pragma once

#include <cstdint>

#include "engine/base/event.h"
#include "match3/sim/board/attachment.h"
#include "records/net/tournaments.h"

namespace game {

class TmntHub;

class ITmnt : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual const TmntInfo& Info() const = 0;  // as the servers last told it
  virtual void SyncWithRemote(const TmntInfo& info) = 0;
  virtual std::uint32_t SecondsLeft(std::uint32_t local_now) const = 0;
  virtual bool IsAllowed() const = 0;                              // the player may take part now
  virtual bool RewardIsAllowed(const TmntPlace& place) const = 0;  // what the place has earned may be claimed
};

// Told of every item that comes into the inventory.
class ITmntItemCollect {
 public:
  virtual void OnItemCollect(std::uint32_t proto_id, std::int64_t amount) = 0;

 protected:
  ~ITmntItemCollect() = default;
};

// A tournament that takes levels of one sequence only.
class ITmntForLevelSequence {
 public:
  virtual std::uint32_t GetLevelSequenceId() const = 0;

 protected:
  ~ITmntForLevelSequence() = default;
};

class TmntBase : public ITmnt {
 public:
  TmntBase(TmntHub& hub, TmntInfo info) : hub(hub), info(info) {}
  TmntBase(const TmntBase&) = delete;

  const TmntInfo& Info() const override { return info; }
  void SyncWithRemote(const TmntInfo& new_info) override;
  std::uint32_t SecondsLeft(std::uint32_t local_now) const override;

  void AttachToM3(M3Sim* sim) override;
  void DetachFromM3(M3Sim* sim) override;
  void AttachToM3Meta(GameModeM3& meta) override;
  void DetachFromM3Meta(GameModeM3& meta) override;

  virtual std::uint32_t ClaimPendingDisplayedScore() = 0;  // what was gained since the last call, for the HUD to show
  TmntHub& Hub() const { return hub; }

 protected:
  // Each kind of tournament overrides these calls to count levels its own way. Attempts count those at the present
  // level, lost ones included.
  virtual void OnRemoteSync(const TmntInfo& /*new_info*/) {}  // the old one still holds
  virtual void OnLevelStart(std::uint32_t /*attempts*/) {}
  virtual void OnLevelFinished(std::uint32_t /*attempts*/) {}  // it was won
  virtual void OnAttachToM3() {}
  virtual void OnDetachFromM3() {}

  std::uint32_t GetLevelAttempts() const;
  void IncLevelAttempt();
  void ResetLevelAttempts();
  std::uint32_t LevelId() const;  // of the level that is played
  void AddMetric(std::uint32_t level, std::uint32_t value, std::uint32_t ctime = 0, std::uint32_t value_extra1 = 0);

  M3Sim* m3 = nullptr;  // none while a level that was interrupted is settled
  GameModeM3* m3_meta = nullptr;
  TmntHub& hub;
  TmntInfo info;

 private:
  void OnM3MetaGameEvent(std::int32_t event, std::uint32_t arg);

  Subscription on_meta_event;
};

}  // namespace game
