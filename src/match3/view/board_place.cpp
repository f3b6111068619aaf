#include "match3/view/board_place.h"

#include "match3/view/ui_m3.h"

namespace game {

std::optional<BoardPlace> BoardPlace::Find(float x, float y) {
  if (!UIM3::active) return std::nullopt;
  return BoardPlace{UIM3::active->items_holder.Get(), UIM3::active->M3ToUIPos(x, y)};
}

}  // namespace game
