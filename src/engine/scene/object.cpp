#include "engine/scene/object.h"

#include <vector>

#include "engine/base/error.h"

namespace engine {
namespace {

struct Slot {
  Object* object;
  std::uint32_t generation;  // of the object in it, or of the next one
};

// Slot 0 is never taken: references to objects that are gone point there. The table outlives static objects.
struct Table {
  std::vector<Slot> slots{{nullptr, 1}};
  std::vector<std::uint32_t> free;
};
Table& Objects() {
  static auto* table = new Table;
  return *table;
}

// `first_slot` is where the table's slots begin. Nearly every line of the game follows a reference, so references look
// there without asking for the table.
constinit const Slot* first_slot = nullptr;

std::int32_t last_instance_id = 0;

}  // namespace

Object::Object() : instance_id_(++last_instance_id) {
  auto& [slots, free] = Objects();
  if (free.empty()) {
    slot_ = static_cast<std::uint32_t>(slots.size());
    slots.push_back({this, 1});
    first_slot = slots.data();
  } else {
    slot_ = free.back();
    free.pop_back();
    slots[slot_].object = this;
  }
}

Object::~Object() {
  MarkGone();
}

void Object::MarkGone() {
  if (slot_ == 0) return;
  auto& [slots, free] = Objects();
  slots[slot_].object = nullptr;
  if (++slots[slot_].generation != 0) free.push_back(slot_);
  slot_ = 0;
}

RefBase::RefBase(const Object* object) {
  if (!object) return;
  slot_ = object->slot_;
  generation_ = first_slot[slot_].generation;
}

Object* RefBase::Find() const {
  if (slot_ == 0) return nullptr;
  const Slot& slot = first_slot[slot_];
  return slot.generation == generation_ ? slot.object : nullptr;
}

void RefBase::FailGone() {
  throw Error("Reference to an object that is gone or was never set");
}

}  // namespace engine
