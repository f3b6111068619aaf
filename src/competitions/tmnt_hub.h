// The running tournaments.
#pragma once

#include <cstdint>
#include <vector>

#include "match3/sim/attachment.h"

namespace game {

// A tournament, of whatever kind.
class ITmnt : public IM3Attachment, public IM3MetaAttachment {
 public:
  virtual bool IsActive() const = 0;   // between its start and its end
  virtual bool IsAllowed() const = 0;  // may be offered to this player now
};

// A tournament that takes levels of one sequence only.
class ITmntForLevelSequence {
 public:
  virtual ~ITmntForLevelSequence() = default;
  virtual std::uint32_t GetLevelSequenceId() const = 0;
};

// Its levels may be bonus levels.
class TmntBakeryMarathon : public ITmnt {};  // stub: the tournament itself

class TmntHub {
 public:
  std::vector<ITmnt*> available;  // stub: filled from the server's schedule
};

}  // namespace game
