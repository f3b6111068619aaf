// Remembers which chip came through which portal in this turn, so that scripts can stop one from circling.
#pragma once

#include <cstdint>
#include <vector>

#include "match3/sim/board/pos.h"

namespace game {

class M3Chip;
class M3Portal;

class M3PortalsController {
 public:
  bool IsRepeatedPassageThroughPortal(const M3Portal& portal, const M3Chip& chip) const;  // more than once
  void SavePassageThroughPortal(const M3Portal& portal, const M3Chip& chip);
  void ResetHistoryOfPassageThroughPortals() { history.clear(); }

 private:
  struct PassageThroughPortal {
    M3Pos pos;
    const M3Chip* chip;
    std::uint32_t amount;
  };

  std::vector<PassageThroughPortal> history;
};

}  // namespace game
