#include "match3/sim/board/kinds.h"

namespace game {

std::string KindName(std::uint32_t kind) {
  const EnumItem* item = tableOf(M3Chips::clear).find(static_cast<std::int32_t>(kind));
  return item ? std::string(item->name) : std::to_string(kind);
}

}  // namespace game
