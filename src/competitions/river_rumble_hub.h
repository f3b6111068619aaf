// The player's river rumbles.
#pragma once

#include "match3/sim/attachment.h"

namespace game {

// A contest that goes down the river with every level won.
class RiverRumble : public IM3MetaAttachment {};  // stub: the contest itself

class RiverRumbleHub {
 public:
  virtual ~RiverRumbleHub() = default;
  virtual RiverRumble* FindFirstActive() const { return nullptr; }  // stub: the contest that runs now
};

}  // namespace game
