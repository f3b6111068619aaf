#include "save/id_index.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace game {

void IdIndex::reserve(std::size_t ids) {
  const std::size_t slots = std::bit_ceil(std::max<std::size_t>(ids * 2, 16));
  if (slots <= slots_.size()) return;
  for (const Slot& slot : std::exchange(slots_, std::vector<Slot>(slots)))
    if (slot.place != NONE) slots_[SlotOf(slot.id)] = slot;
}

void IdIndex::add(std::uint32_t id, std::int32_t place) {
  reserve(++count);
  slots_[SlotOf(id)] = {id, place};
}

void IdIndex::clear() {
  slots_.clear();
  count = 0;
}

}  // namespace game
