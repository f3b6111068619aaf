// The battle pass and the player's progress in it.
#pragma once

#include "match3/sim/attachment.h"

namespace game {

class ProtoBattlePass;

class IBattlePass : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;
  virtual bool IsAllowed() const = 0;
  virtual bool IsFinishedOrTimedOut() const = 0;
  virtual const ProtoBattlePass* GetProto() const = 0;
};

class BattlePassProgress {
 public:
  virtual ~BattlePassProgress() = default;
  virtual bool HasSeenIntro() const { return false; }  // stub: kept in the save
};

class BattlePassProgressTracker {
 public:
  virtual ~BattlePassProgressTracker() = default;
  virtual const BattlePassProgress* GetProgress(const IBattlePass&) const { return nullptr; }  // stub: the save
};

class BattlePassHub {
 public:
  virtual ~BattlePassHub() = default;
  virtual IBattlePass* FindActive() const { return nullptr; }  // stub: the season that runs now

  BattlePassProgressTracker* progress = nullptr;
};

}  // namespace game
