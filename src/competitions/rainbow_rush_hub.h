// The running rainbow rushes.
#pragma once

#include <vector>

#include "assets/dlc_resolvers.h"
#include "engine/base/task.h"
#include "match3/sim/board/attachment.h"

namespace game {

// A race of players to use the most rainbows.
class RainbowRush : public IM3Attachment, public IM3MetaAttachment, public IDLCDependent {
 public:
  virtual bool IsActive() const = 0;                  // between its start and its end
  virtual bool IsAllowed() const = 0;                 // may be offered to this player now
  virtual bool IsStarted() const { return false; }    // stub: the player's race
  virtual void SaveProgress() {}                      // stub: counts the level that was just won
  virtual bool IsFinished() const { return false; }   // stub: its state at the servers
  virtual bool IsCompleted() const { return false; }  // stub: the player has reached its goal
  BundleNames GetDLCDeps() const override { return {"event_rainbow_rush_prefabs", "ui_event_rainbow_rush"}; }

  std::int64_t last_score = 0;  // stub: of the last level
};

class RainbowRushHub {
 public:
  Task<bool> Sync(bool /*dev_skip_lock_check*/) { co_return false; }  // stub: asks the servers
  bool IsRemindOnPause() const { return false; }                      // stub: the player has put reminders off
  void LoadFromLocal() {}                                             // stub: kept in the preferences
  void SaveToLocal() {}                                               // stub: the same

  std::vector<RainbowRush*> available;  // stub: filled from the server's schedule
};

// Whether the player has been told of the rush.
struct RainbowRushExtensions {
  static bool HasWelcomed(const RainbowRush&, const RainbowRushHub&) { return false; }  // stub: kept in the limits
  static bool HasWelcomedForNewbie(const RainbowRush&, const RainbowRushHub&) { return false; }  // stub: the same
};

struct UIRainbowRushHelper {
  static bool CheckFullscreenDialog() { return false; }  // stub: welcomes, reminders and results

  inline static bool hold_check_fullscreen_dialog = false;
};

}  // namespace game
