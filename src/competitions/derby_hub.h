// The player's races against others, level by level.
#pragma once

#include "engine/task.h"
#include "match3/sim/attachment.h"

namespace game {

class DerbyHub : public IM3Attachment, public IM3MetaAttachment {
 public:
  void AttachToM3(M3Sim*) override {}             // stub: follows the board
  void DetachFromM3(M3Sim*) override {}           // stub: the same
  void AttachToM3Meta(GameModeM3&) override {}    // stub: follows level results
  void DetachFromM3Meta(GameModeM3&) override {}  // stub: the same

  Task<bool> Sync() { co_return false; }  // stub: asks the servers
  void Resume() {}                        // stub: asks again soon
  void LoadFromLocal() {}  // stub: kept in the preferences
  void SaveToLocal() {}    // stub: the same
};

}  // namespace game
