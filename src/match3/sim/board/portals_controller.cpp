/*
 * Keeps one counter for each pair of portal position and chip, found by a linear search.
 */
#include "match3/sim/board/portals_controller.h"

#include "match3/sim/board/cell_object.h"

namespace game {

bool M3PortalsController::IsRepeatedPassageThroughPortal(const M3Portal& portal, const M3Chip& chip) const {
  // Chips are compared by address. The first saved passage sets the amount to 1, which is not yet
  // a repeat; the second makes it 2.
  for (const PassageThroughPortal& passage : history)
    if (passage.pos == portal.pos && passage.chip == &chip) return passage.amount > 1;
  return false;
}

void M3PortalsController::SavePassageThroughPortal(const M3Portal& portal, const M3Chip& chip) {
  for (PassageThroughPortal& passage : history) {
    if (passage.pos != portal.pos || passage.chip != &chip) continue;
    ++passage.amount;
    return;
  }
  history.push_back({portal.pos, &chip, 1});
}

}  // namespace game
