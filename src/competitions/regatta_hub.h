// The running regattas.
#pragma once

#include <vector>

#include "assets/dlc_resolvers.h"
#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"

namespace game {

class UIQueue;

// A race of teams over several rounds.
class Regatta : public IM3Attachment, public IM3MetaAttachment, public IDLCDependent {
 public:
  virtual bool IsActive() const = 0;                          // between its start and its end
  virtual bool IsAllowed() const = 0;                         // may be offered to this player now
  virtual bool IsFinishedOrTimeout() const { return false; }  // stub: its state at the servers
  BundleNames GetDLCDeps() const override { return {"event_royal_regatta_prefabs", "ui_event_royal_regatta"}; }
  virtual bool IsJoinedRound() const { return false; }  // stub: the player takes part
  virtual void EnqueueUIM3Victory(UIQueue&) {}          // stub: how the level moved the team on
  virtual void EnqueueUIM3Loss(UIQueue&) {}             // stub: the same

  std::int64_t my_last_claimed_score = 0;  // stub: of the last level
};

class RegattaHub {
 public:
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  bool IsRemindOnPause() const { return false; }                      // stub: the player has put reminders off
  void LoadFromLocal() {}                                             // stub: kept in the preferences
  void SaveToLocal() {}                                               // stub: the same

  std::vector<Regatta*> available;  // stub: filled from the server's schedule
};

struct UIRegattaHelper {
  static bool CheckFullscreenDialog() { return false; }  // stub: rounds that begin and end

  inline static bool hold_check_fullscreen_dialog = false;
};

}  // namespace game
