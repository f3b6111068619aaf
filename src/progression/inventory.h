// What the player owns: amounts of items by prototype id.
#pragma once

#include <cstdint>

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

}  // namespace game
