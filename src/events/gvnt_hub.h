// The running live events.
#pragma once

#include <vector>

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
  std::vector<IGvnt*> available;  // stub: filled from the server's schedule
};

}  // namespace game
