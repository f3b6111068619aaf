// The stock of boosters that a board draws on. Ids are those of the boosters' records.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"

namespace game {

struct ConfShopItemBooster;
struct M3ConfBooster;

class M3IBoostersInventory {
 public:
  virtual ~M3IBoostersInventory() = default;

  virtual bool IsLocked(const M3ConfBooster& conf) = 0;
  virtual std::int64_t GetTotalAmount(std::uint32_t id) = 0;
  virtual bool Spend(std::uint32_t id, std::int64_t amount, std::uint32_t level) = 0;
  virtual const ConfShopItemBooster* GetOffer(std::uint32_t id) = 0;
  virtual bool TryBuy(const ConfShopItemBooster& offer) = 0;

  // Victorious boosters belong to the level until it is won, burning ones to the level alone.
  virtual void AddVictorious(std::uint32_t id, std::int64_t amount) = 0;
  virtual void SaveVictorious(std::uint32_t id) = 0;
  virtual void AddBurning(std::uint32_t id, std::int64_t amount) = 0;
  virtual std::int64_t GetAmountBurning(std::uint32_t id) = 0;
  virtual void AddWinstreak(std::uint32_t id, std::int64_t amount) = 0;
  virtual std::int64_t GetAmountWinstreak(std::uint32_t id) = 0;
  virtual void MoveToTemporaryStorageBurning(std::uint32_t id, std::uint32_t simple_id) = 0;

  virtual void AddTemporary(std::uint32_t id) = 0;
  virtual void RemoveTemporary(std::uint32_t id) = 0;
  virtual bool HasTemporary(std::uint32_t id) = 0;
  virtual bool IsInfinity(std::uint32_t id) const = 0;  // endless for now
  virtual bool HasInfinityAtLevel(std::uint32_t proto_id, std::uint32_t level) = 0;
  virtual void DelInfinityAtLevel(std::uint32_t level) = 0;
};

}  // namespace game
