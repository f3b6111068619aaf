// DummyProgress counts the pieces of a dummy's clothes that the player has, as long as it lives.
#pragma once

#include <cstdint>

#include "progression/inventory/inventory.h"

namespace game {

struct ConfClothesDummy;

class DummyProgress {
 public:
  DummyProgress(const ConfClothesDummy& conf, IInventory& inventory);
  DummyProgress(const DummyProgress&) = delete;

  std::int32_t GetCurrentProgress() const { return progress; }
  std::int32_t GetMaxProgress() const;
  bool IsComplete() const { return progress >= GetMaxProgress(); }

 private:
  void OnInventoryEvent(const InventoryEvent& event);

  const ConfClothesDummy& conf;
  std::int32_t progress = 0;
  Subscription on_inventory_event;
};

}  // namespace game
