// The running live events.
#pragma once

#include <vector>

#include "engine/task.h"
#include "match3/sim/attachment.h"

namespace game {

// A live event, of whatever kind.
class IGvnt : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;   // between its start and its end
  virtual bool IsAllowed() const = 0;  // may be offered to this player now
};

class GvntHub {
 public:
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  void Tick() {}             // stub: ticks every running event
  void AfterGameLoaded() {}  // stub: takes the player's state over
  void LoadFromLocal() {}  // stub: kept in the preferences
  void SaveToLocal() {}    // stub: the same

  std::vector<IGvnt*> available;  // stub: filled from the server's schedule
};

class GvntProgressTracker {};          // stub: the player's progress in events
class GvntSpecialProgressTracker {};   // stub: the same, in special ones
class GvntBurningProgressTracker {};   // stub: progress that runs out
class MergeFieldsManager {};           // stub: the fields on which things are merged
class MahjongLevelSequenceManager {};  // stub: the levels of mahjong

}  // namespace game
