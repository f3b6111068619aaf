// What the player owns: amounts of items by prototype id.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/events_system.h"
#include "engine/engine_ns.h"

namespace game {

class ConfShopOffer;

class IInventory {
 public:
  virtual ~IInventory() = default;

  virtual std::int64_t GetTotalAmount(std::uint32_t id) const = 0;
  virtual void SetTotalAmount(std::uint32_t id, std::int64_t amount) = 0;
  virtual void Add(std::uint32_t id, std::int64_t amount) = 0;
  virtual bool Spend(std::uint32_t id, std::int64_t amount) = 0;
  virtual bool Exchange(const ConfShopOffer& offer) = 0;  // the offer's price for its goods
};

enum class InventoryOp : std::int32_t { Added = 0, Spent = 1 };

struct InventoryEvent {
  InventoryOp op;
  std::uint32_t proto_id;
  std::int64_t amount;

  std::string ToString() const {
    return std::string(op == InventoryOp::Added ? "Added " : "Spent ") + std::to_string(proto_id) + " x" +
           std::to_string(amount);
  }
};

class InfinityStock;
struct ItemAmount;

class Inventory final : public IInventory {
 public:
  explicit Inventory(InfinityStock&) {}
  std::int64_t GetTotalAmount(std::uint32_t) const override { return 0; }  // stub: the player's items
  void SetTotalAmount(std::uint32_t, std::int64_t) override {}             // stub: the same
  void Add(std::uint32_t, std::int64_t) override {}                        // stub: the same
  bool Spend(std::uint32_t, std::int64_t) override { return false; }       // stub: the same
  bool Exchange(const ConfShopOffer&) override { return false; }           // stub: the same
  void CheckDefaultItems(const std::vector<ItemAmount>&) {}                // stub: gives what is missing

  EventsSystem<InventoryEvent> events;
};

struct InventoryItem {
  static void ResetIds() {}  // stub: starts the items' numbers anew
};

}  // namespace game
