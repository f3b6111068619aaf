/*
 * Counts the owned pieces once at the start and then follows inventory events, so reading the
 * progress needs no new search. The subscription holds this, which is why the object can't be
 * copied.
 */
#include "events/dresses/dummy_progress.h"

#include <algorithm>

#include "records/progression/dress_dummies.h"

namespace game {

DummyProgress::DummyProgress(const ConfClothesDummy& conf, IInventory& inventory) : conf(conf) {
  progress = std::int32_t(std::ranges::count_if(conf.items, [&](std::uint32_t id) { return inventory.Has(id, 1); }));
  on_inventory_event = inventory.GetEventsHandler().OnEvent.Subscribe(
      [this](const EventsSystem<InventoryEvent>::Payload& payload) { OnInventoryEvent(payload.e); });
}

std::int32_t DummyProgress::GetMaxProgress() const {
  return std::int32_t(std::ssize(conf.items));
}

void DummyProgress::OnInventoryEvent(const InventoryEvent& event) {
  if (!std::ranges::count(conf.items, event.proto_id)) return;
  const std::int64_t change = event.op == InventoryOp::Added ? event.amount : -event.amount;
  // The cap keeps progress within the number of pieces: at 5 of 5, one more added leaves 5.
  progress = std::int32_t(std::min<std::int64_t>(GetMaxProgress(), progress + change));
}

}  // namespace game
