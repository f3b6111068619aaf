// A stock of its own that starts with the same number of every booster: for boards without a player behind them.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "match3/sim/rules/booster_store.h"
#include "match3/sim/rules/boosters_inventory.h"

namespace game {

// Ordinary, temporary, victorious, burning and win-streak boosters are held apart, because Spend
// draws on them in a fixed order. Nothing is locked or endless here, so the level number plays no
// part.
class M3FakeBoostersInventory : public M3IBoostersInventory {
 public:
  explicit M3FakeBoostersInventory(std::int64_t boosters_amount);
  ~M3FakeBoostersInventory() override;

  bool IsLocked(const M3ConfBooster&) override { return false; }
  std::int64_t GetTotalAmount(std::uint32_t id) override;
  // The last one of an id can't be spent.
  bool Spend(std::uint32_t id, std::int64_t amount, std::uint32_t level) override;
  // The inventory owns the offer; the pointer must not be used after it is destroyed.
  const ConfShopItemBooster* GetOffer(std::uint32_t id) override;
  // Takes no payment and returns true for any offer.
  bool TryBuy(const ConfShopItemBooster& offer) override;

  // Victorious boosters go to storage, and SaveVictorious later moves them into items.
  void AddVictorious(std::uint32_t id, std::int64_t amount) override { storage.Add(id, amount); }
  void SaveVictorious(std::uint32_t id) override;
  ItemAmount* FindVictorious(std::uint32_t id) { return storage.Find(id); }
  std::int64_t GetAmountVictorious(std::uint32_t id) { return storage.GetAmount(id); }
  void ResetVictorious(std::uint32_t id) { storage.Reset(id); }
  void AddBurning(std::uint32_t id, std::int64_t amount) override { burning_storage.Add(id, amount); }
  ItemAmount* FindBurning(std::uint32_t id) { return burning_storage.Find(id); }
  std::int64_t GetAmountBurning(std::uint32_t id) override { return burning_storage.GetAmount(id); }
  void AddWinstreak(std::uint32_t id, std::int64_t amount) override { winstreak_storage.Add(id, amount); }
  ItemAmount* FindWinstreak(std::uint32_t id) { return winstreak_storage.Find(id); }
  std::int64_t GetAmountWinstreak(std::uint32_t id) override { return winstreak_storage.GetAmount(id); }
  // Does nothing: burning boosters stay in their own store.
  void MoveToTemporaryStorageBurning(std::uint32_t, std::uint32_t) override {}

  void AddTemporary(std::uint32_t id) override;
  // Removing an id that is not there has no effect.
  void RemoveTemporary(std::uint32_t id) override { std::erase(temporary_items, id); }
  bool HasTemporary(std::uint32_t id) override;
  // With no endless boosters, M3Boosters queues a charge for every starting booster it applies.
  bool IsInfinity(std::uint32_t) const override { return false; }
  bool HasInfinityAtLevel(std::uint32_t, std::uint32_t) override { return false; }
  void DelInfinityAtLevel(std::uint32_t) override {}

 private:
  // Ordinary stock. GetTotalAmount seeds a missing id with boosters_amount, so an absent entry
  // does not mean zero there.
  std::unordered_map<std::uint32_t, std::int64_t> items;
  std::vector<std::uint32_t> temporary_items;
  std::int64_t boosters_amount;
  M3BoosterStore storage, burning_storage, winstreak_storage;
  // Held by pointer so that offers already handed out keep their address when the map grows.
  std::unordered_map<std::uint32_t, std::unique_ptr<ConfShopItemBooster>> offers;
};

}  // namespace game
