// IdIndex leads from ids to places in a list. It is made for tens of thousands of ids that are added once and looked up
// often.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"

namespace game {

class IdIndex {
 public:
  static constexpr std::int32_t NONE = -1;

  void reserve(std::size_t ids);
  void add(std::uint32_t id, std::int32_t place);  // of an id that is not there yet
  std::int32_t find(std::uint32_t id) const { return slots_.empty() ? NONE : slots_[SlotOf(id)].place; }
  void clear();

 private:
  struct Slot {
    std::uint32_t id = 0;
    std::int32_t place = NONE;
  };

  // SlotOf gives the slot that holds the id, or the free one where it would go.
  std::size_t SlotOf(std::uint32_t id) const {
    const std::size_t last = slots_.size() - 1;
    std::size_t at = (id * 0x9E3779B97F4A7C15u >> 32) & last;
    while (slots_[at].place != NONE && slots_[at].id != id) at = (at + 1) & last;
    return at;
  }

  std::vector<Slot> slots_;  // a power of two, at most half of them taken
  std::size_t count = 0;
};

}  // namespace game
