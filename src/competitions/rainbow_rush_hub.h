// The running rainbow rushes.
#pragma once

#include <vector>

#include "engine/task.h"
#include "match3/sim/attachment.h"

namespace game {

// A race of players to use the most rainbows.
class RainbowRush : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;   // between its start and its end
  virtual bool IsAllowed() const = 0;  // may be offered to this player now
  virtual bool IsStarted() const { return false; }  // stub: the player's race
  virtual void SaveProgress() {}                    // stub: counts the level that was just won
};

class RainbowRushHub {
 public:
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  void LoadFromLocal() {}  // stub: kept in the preferences
  void SaveToLocal() {}    // stub: the same

  std::vector<RainbowRush*> available;  // stub: filled from the server's schedule
};

}  // namespace game
