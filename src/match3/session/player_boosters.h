// The player's own boosters, as one level draws on them. Boosters that belong to the level rather than to the player
// lie in side stores and go with the level.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "match3/session/booster_shop.h"
#include "match3/sim/rules/booster_store.h"
#include "match3/sim/rules/boosters_inventory.h"

namespace game {

class IInventory;
class InfinityStock;
class LevelSequenceManager;
class M3IConfRepo;
class TemporaryBoosters;

class M3BoostersInventory : public M3IBoostersInventory {
 public:
  // Player refers to things that outlive the level. There may be no infinity stock.
  struct Player {
    IInventory& inventory;
    TemporaryBoosters& temporary_boosters;
    InfinityStock* infinity_stock;
    LevelSequenceManager& m3_levels;
    const M3IConfRepo& configs;
    std::function<std::int32_t(const ConfVEXA&)> GetVEXAValue;  // runs a script function for the number it leaves
  };

  explicit M3BoostersInventory(Player player) : player(std::move(player)) {}

  bool IsLocked(const M3ConfBooster& conf) override;
  std::int64_t GetTotalAmount(std::uint32_t id) override;
  bool Spend(std::uint32_t id, std::int64_t amount, std::uint32_t level) override;
  const ConfShopItemBooster* GetOffer(std::uint32_t id) override { return shop().GetOffer(id); }
  bool TryBuy(const ConfShopItemBooster& offer) override { return shop().ConfirmPurchase(offer); }

  void AddVictorious(std::uint32_t id, std::int64_t amount) override { storage.Add(id, amount); }
  void SaveVictorious(std::uint32_t id) override;
  ItemAmount* FindVictorious(std::uint32_t id) { return storage.Find(id); }
  std::int64_t GetAmountVictorious(std::uint32_t id) { return storage.GetAmount(id); }
  void ResetVictorious(std::uint32_t id) { storage.Reset(id); }
  void AddBurning(std::uint32_t id, std::int64_t amount) override;
  std::int64_t GetAmountBurning(std::uint32_t id) override;
  void AddWinstreak(std::uint32_t id, std::int64_t amount) override { winstreak_storage.Add(id, amount); }
  ItemAmount* FindWinstreak(std::uint32_t id) { return winstreak_storage.Find(id); }
  std::int64_t GetAmountWinstreak(std::uint32_t id) override { return winstreak_storage.GetAmount(id); }
  void MoveToTemporaryStorageBurning(std::uint32_t id, std::uint32_t simple_id) override;

  void AddTemporary(std::uint32_t id) override;
  void RemoveTemporary(std::uint32_t id) override;
  bool HasTemporary(std::uint32_t id) override;
  bool IsInfinity(std::uint32_t id) const override;
  bool HasInfinityAtLevel(std::uint32_t proto_id, std::uint32_t level) override;
  void DelInfinityAtLevel(std::uint32_t level) override;

  BoosterShop& shop();  // opened on first use

 private:
  bool SpendBurningInTemporaryStorage(std::uint32_t id, std::int64_t amount);
  bool SpendOfPlayer(std::uint32_t id, std::int64_t amount);

  Player player;
  M3BoosterStore storage;                           // victorious boosters
  std::vector<ItemAmount> burning_instant_storage;  // taken onto the level, one entry for each time
  M3BoosterStore winstreak_storage;
  std::optional<BoosterShop> _shop;
};

// MakePlayerBoosters makes the running player's boosters for one board.
std::shared_ptr<M3BoostersInventory> MakePlayerBoosters(const M3IConfRepo& configs);

}  // namespace game
