// The running regattas.
#pragma once

#include <vector>

#include "match3/sim/attachment.h"

namespace game {

// A race of teams over several rounds.
class Regatta : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;   // between its start and its end
  virtual bool IsAllowed() const = 0;  // may be offered to this player now
};

class RegattaHub {
 public:
  std::vector<Regatta*> available;  // stub: filled from the server's schedule
};

}  // namespace game
