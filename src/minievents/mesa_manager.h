// The running mini-events.
#pragma once

#include "engine/task.h"
#include "match3/sim/attachment.h"

namespace game {

class LevelSequence;

// What is played in a mini-event.
class IMesaGameplay {
 public:
  virtual ~IMesaGameplay() = default;
};

// A gameplay that counts match-3 levels.
class IMesaGameplayM3Attachable : public IMesaGameplay, public IM3MetaAttachment {};

class MesaBase {
 public:
  virtual ~MesaBase() = default;
  virtual bool IsActive() const = 0;

  IMesaGameplay* gameplay = nullptr;
};

class MesaManager {
 public:
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  void AfterGameLoaded() {}  // stub: takes the player's state over
  void Dispose() {}          // stub: ends the running ones
  void LoadFromLocal() {}  // stub: kept in the preferences
  void SaveToLocal() {}    // stub: the same
  virtual ~MesaManager() = default;
  virtual int Count() const { return 0; }                   // stub: the running ones
  virtual MesaBase* GetAt(int) const { return nullptr; }  // stub: the same
};

namespace MesaExtensions {
// Whether the sequence is the mini-event's own.
inline bool IsLevelSequenceRelevant(const MesaBase&, const LevelSequence*) { return false; }  // stub: its record
}  // namespace MesaExtensions

}  // namespace game
