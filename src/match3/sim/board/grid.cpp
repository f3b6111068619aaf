/*
 * Walks the linked neighbours of one cell by moving a single bit down through the link mask.
 */
#include "match3/sim/board/grid.h"

#include "match3/sim/specifics/specifics.h"

namespace game {

M3AdjacentIterator::M3AdjacentIterator(const M3ConfLevelSpecifics& specifics)
    : pos(M3Specifics::CellGetPos(specifics)), links(std::int32_t(M3Specifics::bowknot.CellGetLinks(specifics))) {}

bool M3AdjacentIterator::Next() {
  // The shift comes before the test, so the start value 16 is never tested itself. Links of 11
  // stop at 8, 2 and 1; after that ptr stays 0 and further calls keep returning false.
  do ptr >>= 1;
  while (ptr != 0 && (links & ptr) == 0);
  if (ptr == 0) return false;
  towards_current = static_cast<M3LinkDirection>(ptr);
  switch (towards_current) {
    case M3LinkDirection::LEFT: current = pos.to_left(); break;
    case M3LinkDirection::RIGHT: current = pos.to_right(); break;
    case M3LinkDirection::UP: current = pos.to_above(); break;
    default: current = pos.to_below(); break;
  }
  return true;
}

}  // namespace game
