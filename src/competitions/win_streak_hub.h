// The player's win streaks.
#pragma once

#include <vector>

#include "match3/sim/attachment.h"

namespace game {

// A run of won levels, of whatever kind.
class IWinStreak : public IM3Attachment, public IM3MetaAttachment {};

class WinStreakExt : public IWinStreak {
 public:
  virtual bool IsBee() const { return false; }  // stub: whether it looks like the bees' streak
};

class WinStreakHub {
 public:
  virtual ~WinStreakHub() = default;
  void Tick() {}  // stub: begins streaks anew
  virtual std::vector<IWinStreak*> GetAttachables() const { return {}; }  // stub: those that count levels now
};

}  // namespace game
