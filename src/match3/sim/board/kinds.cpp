/*
 * Looks kinds up in the tables of the records' enumerations, to name them or to tell regular chips
 * from others.
 */
#include "match3/sim/board/kinds.h"

#include "records/match3/board.h"

namespace game {

std::string KindName(std::uint32_t kind) {
  const EnumItem* item = TableOf(M3Chips::clear).find(std::int32_t(kind));
  return item ? std::string(item->name) : std::to_string(kind);
}

bool IsRegularChip(std::uint32_t kind) {
  return TableOf(M3RegularChips::clear).find(std::int32_t(kind)) != nullptr;
}

}  // namespace game
