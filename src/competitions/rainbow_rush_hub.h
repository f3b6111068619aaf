// The running rainbow rushes.
#pragma once

#include <vector>

#include "match3/sim/attachment.h"

namespace game {

// A race of players to use the most rainbows.
class RainbowRush : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;   // between its start and its end
  virtual bool IsAllowed() const = 0;  // may be offered to this player now
};

class RainbowRushHub {
 public:
  std::vector<RainbowRush*> available;  // stub: filled from the server's schedule
};

}  // namespace game
