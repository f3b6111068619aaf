// The player's river rumbles.
#pragma once

#include <functional>

#include "engine/task.h"
#include "match3/sim/attachment.h"

namespace game {

// A contest that goes down the river with every level won.
class RiverRumble : public IM3MetaAttachment {  // stub: the contest itself
 public:
  bool IsForHighSociety() const { return false; }  // stub: played on the champions' levels
  bool CanRetryM3() const { return true; }         // stub: whether a lost level may be tried again at once
};

// Tells the player that the next level will not count for the contest.
struct UIRiverRumbleWarning {
  static void Show(const std::function<void()>& play, const std::function<void()>& /*cancel*/) { play(); }  // stub: the window
};

class RiverRumbleHub {
 public:
  Task<bool> Sync() { co_return false; }  // stub: asks the servers
  void Tick() {}                          // stub: begins and ends contests
  void LoadFromLocal() {}  // stub: kept in the preferences
  void SaveToLocal() {}    // stub: the same
  virtual ~RiverRumbleHub() = default;
  virtual RiverRumble* FindFirstActive() const { return nullptr; }  // stub: the contest that runs now
};

}  // namespace game
